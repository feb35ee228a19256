#include "module/kelpora/script/guns/Wallet.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/layout/Layout.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Head.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/guns/Titles.h"
#include "module/kelpora/script/room/SeatRecord.h"
#include "module/public/script/mvc/Parts.h"

namespace {

constexpr Color kOwn{155, 209, 243}, kOther{80, 174, 235};

constexpr float kRoom = 84;  // width for a number, also while it is enlarged

void pulse(Node& part, Vec2 normal = {1, 1}) {
  constexpr int kPulse = 1;
  constexpr float kMore = 1.15f;
  part.stopActionByTag(kPulse);
  part.setScale(normal.x, normal.y);
  part.runAction(sequence(scaleTo(0.15, kMore * normal.x, kMore * normal.y), wait(0.18),
                          scaleTo(0.15, normal.x, normal.y)),
                 kPulse);
}

}  // namespace

Wallet::Wallet(const SeatRecord& player, Vec2 toMiddle, bool countsCoins)
    : player_(player),
      countsCoins_(countsCoins),
      toMiddle_(toMiddle),
      panel_(loadLayout("kelpora/res/guns/Wallet.csb")) {
  addChild(panel_);
  for (const char* row : {"Row_gold", "Row_diamond", "Text_gold", "Text_diamond"}) {
    Node& line = panel_->child(row);
    line.setPositionY(line.getPositionY() * toMiddle_.y);
  }
  for (const char* number : {"Text_gold", "Text_diamond"})
    panel_->child(number).setColor(player.isSelf ? kOwn : kOther);
  show();
  scheduleUpdate([this](double) { show(); });
}

// Called each frame, because held back coins are released bit by bit. For the player himself, the
// lobby's data is newer than the room's.
void Wallet::show() {
  const PlayerStore& store = data().player;
  const int vip = player_.isSelf ? int(store.grow(Grow::VIP)) : player_.vip;
  const std::array face{player_.figureId, vip, player_.useHeadFrameType, player_.useTitleType};
  if (std::exchange(face_, face) != face) showFace();
  setGold(player_.purse().shown());
  setDiamonds(player_.isSelf ? store.displayedCount(Grow::DIAMOND) : player_.item(Grow::DIAMOND));
}

void Wallet::showFace() {
  const auto& [head, vip, frame, worn] = face_;
  showHead(*panel_, head, vip, frame);
  const Title* title = titleOf(worn);
  const Parts parts(*panel_);
  parts.setShown("Image_title", title);
  if (title) parts.setPicture("Image_title", title->border);
}

void Wallet::setGold(int64_t gold) {
  if (std::exchange(gold_, gold) == gold) return;
  Parts(*panel_).setText("Text_gold", countsCoins_ ? Value(gold) : Value("锁  定"), kRoom);
}

void Wallet::setDiamonds(int64_t count) {
  const int64_t before = std::exchange(diamonds_, count);
  if (before == count) return;
  if (player_.isSelf && before > 0 && count < before) {
    pulse(panel_->child("Text_diamond"));
    flash(make<Label>(std::to_string(count - before), 21, kOwn));
  }
  Parts(*panel_).setText("Text_diamond", count, kRoom);
}

// Next to the panel, towards the middle of the screen. The place above or below the panel is used
// by the coupons and the energy ring.
void Wallet::flash(Ref<Label> label) {
  if (flashed_) flashed_->removeFromParent();
  flashed_ = label;
  label->setAnchorPoint({toMiddle_.x > 0 ? 0.f : 1.f, 0.5f});
  panel_->addChild(label, 1).setPosition(62 * toMiddle_.x, 62 * toMiddle_.y);
  label->runAction(sequence(wait(0.7), fadeOut(0.2), removeSelf()));
}

void Wallet::won(int64_t coins) {
  if (coins <= 0) return;
  auto sum = make<BitmapLabel>(player_.isSelf ? "font/goldnum.fnt" : "font/silverNum.fnt",
                               "+" + std::to_string(coins));
  constexpr float kBeforeGun = 110;
  sum->setScale(std::min(0.8f, kBeforeGun / sum->getContentSize().width));
  flash(sum);
  if (!player_.isSelf) return;
  Node& number = panel_->child("Text_gold");
  pulse(number, {std::min(1.f, kRoom / std::max(1.f, number.getContentSize().width)), 1});
  pulse(panel_->child("Row_gold/icon"), {0.5f, 0.5f});  // the coins land there
}
