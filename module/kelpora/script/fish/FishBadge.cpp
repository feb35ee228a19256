/*
 * Builds a small node tree from the sign of a fish kind: an optional bubble, one piece of art and
 * an optional number label. The constructor adds the parts in drawing order and ends with
 * setMirrored(), which places the whole badge. Later calls change only the number, the side or,
 * during a boss sign, the visibility.
 */
#include "module/kelpora/script/fish/FishBadge.h"

#include "engine/layout/Skeleton.h"
#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/utils/Effects.h"

namespace {

constexpr float kBubbleScale = 0.85f, kIconSize = 54;  // the icon fits into the bubble

// A figure wins over an item, and an item over a picture. An item without a table record still
// gets an icon, from its id.
Ref<Node> makeArt(const FishSign& sign) {
  if (!sign.figure.empty()) {
    auto skeleton = make<Skeleton>(tables().resources.figurePath(sign.figure));
    skeleton->play();
    return skeleton;
  }
  if (!sign.itemId) return make<Sprite>(sign.picture + ".png");
  const RoomItem* item = tables().items.getRecordById(sign.itemId);
  auto icon = make<Sprite>(item ? item->picture() : itemIconPath(sign.itemId));
  icon->setContentSize({kIconSize, kIconSize});
  return icon;
}

}  // namespace

// The badge keeps a reference to the sign, so the kind must outlive it.
FishBadge::FishBadge(const FishKind& kind) : sign_(kind.sign) {
  if (sign_.bubblePos) {
    auto& bubble = addChild(make<Skeleton>(tables().resources.figurePath("BY_PFDJ_G")));
    bubble.setPosition(*sign_.bubblePos);
    bubble.setScale(kBubbleScale);
    bubble.play();
  }
  if (sign_.itemId || !sign_.picture.empty() || !sign_.figure.empty()) addArt(sign_);
  if (kind.hasCoinCounter) addGatheredCoins(0);
  setMirrored(false);
}

void FishBadge::addArt(const FishSign& sign) {
  Node& art = addChild(makeArt(sign));
  art.setPosition(sign.artPos);
  art.setScale(sign.artScale);
  if (sign.bobs)
    art.runAction(repeatForever(sequence(ease(Ease::SineInOut, moveBy(0.625, {0, -16})),
                                         ease(Ease::SineInOut, moveBy(0.625, {0, 16})))));
}

void FishBadge::setMirrored(bool isMirrored) {
  // Without a mirroredPos the two negations of y cancel out: (10, 50) becomes (10, -50) and then
  // (10, 50) again.
  const Vec2 mirroredPosition = sign_.mirroredPos.value_or(Vec2{sign_.pos.x, -sign_.pos.y});
  setPosition(isMirrored ? Vec2{mirroredPosition.x, -mirroredPosition.y} : sign_.pos);
  setScale(isMirrored ? -sign_.scale : sign_.scale, sign_.scale);
}

void FishBadge::showBossSign() {
  // The list is copied before the effect is added, so the effect itself isn't hidden.
  const Children hiddenChildren = getChildren();
  for (const auto& child : hiddenChildren) child->setVisible(false);
  showEffect("bossSign", *this, {}, [hiddenChildren] {
    for (const auto& child : hiddenChildren) child->setVisible(true);
  });
}

void FishBadge::setNumberText(const std::string& text) {
  if (!numberLabel_) {
    numberLabel_ = &addChild(make<BitmapLabel>("font/num_base.fnt"));
    numberLabel_->setPosition(0, 60);
  }
  numberLabel_->setText(text);
}

void FishBadge::setMultiplier(int64_t multiplier) {
  setNumberText("x" + std::to_string(multiplier));
}

void FishBadge::addGatheredCoins(int64_t coins) {
  gatheredCoins_ += coins;
  // Only the text is rounded down, the sum stays exact: 57,300 shows 56,000 and 123,456 shows
  // 120,000.
  const int64_t roundingStep = gatheredCoins_ < 100'000 ? 2'000 : 10'000;
  setNumberText(std::to_string(gatheredCoins_ / roundingStep * roundingStep));
}
