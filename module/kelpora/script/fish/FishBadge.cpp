#include "module/kelpora/script/fish/FishBadge.h"

#include "engine/action/Actions.h"
#include "engine/anim/Skeleton.h"
#include "engine/draw/Sprite.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/effects/Effects.h"

namespace {

constexpr float kBubbleScale = 0.85f, kIconSize = 54;  // the icon fits into the bubble

Ref<Node> makeArt(const FishSign& sign) {
  if (!sign.figure.empty()) {
    auto skeleton = make<Skeleton>(tables().resources.figure(sign.figure));
    skeleton->play();
    return skeleton;
  }
  if (!sign.item) return make<Sprite>(sign.picture + ".png");
  const RoomItem* item = tables().items.getRecordById(sign.item);
  auto icon = make<Sprite>(item ? item->picture() : itemIcon(sign.item));
  icon->setContentSize({kIconSize, kIconSize});
  return icon;
}

}  // namespace

FishBadge::FishBadge(const FishKind& kind) : sign_(kind.sign) {
  if (sign_.ring) {
    auto& bubble = addChild(make<Skeleton>(tables().resources.figure("BY_PFDJ_G")));
    bubble.setPosition(*sign_.ring);
    bubble.setScale(kBubbleScale);
    bubble.play();
  }
  if (sign_.item || !sign_.picture.empty() || !sign_.figure.empty()) addArt(sign_);
  if (kind.coinCounter) addCoins(0);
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
  const Vec2 mirroredPosition = sign_.mirrored.value_or(Vec2{sign_.pos.x, -sign_.pos.y});
  setPosition(isMirrored ? Vec2{mirroredPosition.x, -mirroredPosition.y} : sign_.pos);
  setScale(isMirrored ? -sign_.scale : sign_.scale, sign_.scale);
}

void FishBadge::showBossSign() {
  const Children hidden = getChildren();
  for (const auto& child : hidden) child->setVisible(false);
  showEffect("bossSign", *this, {}, [hidden] {
    for (const auto& child : hidden) child->setVisible(true);
  });
}

void FishBadge::setNumber(const std::string& text) {
  if (!numberLabel_) {
    numberLabel_ = &addChild(make<BitmapLabel>("font/num_base.fnt"));
    numberLabel_->setPosition(0, 60);
  }
  numberLabel_->setText(text);
}

void FishBadge::setScore(int64_t score) { setNumber("x" + std::to_string(score)); }

void FishBadge::addCoins(int64_t coins) {
  coins_ += coins;
  const int64_t step = coins_ < 100'000 ? 2'000 : 10'000;
  setNumber(std::to_string(coins_ / step * step));
}
