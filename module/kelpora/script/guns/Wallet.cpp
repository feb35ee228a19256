/*
 * Keeps one seat's panel in step with that seat's record by polling. On each frame refresh() reads
 * the profile, coins and diamonds and hands them on, and the nodes are touched only if a value
 * differs from the one kept from the last time. Spent diamonds and won coins also appear for a
 * moment as a label beside the panel. Both use the same place through showBriefly(), so a newer
 * label pushes out the older one.
 */
#include "module/kelpora/script/guns/Wallet.h"

#include <algorithm>

#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Head.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/guns/Titles.h"
#include "module/kelpora/script/room/SeatRecord.h"
#include "module/public/script/mvc/Parts.h"

namespace {

constexpr Color kOwnColor{155, 209, 243}, kOtherColor{80, 174, 235};

constexpr float kMaxNumberWidth = 84;  // also while it is enlarged

// The caller passes the scale at rest, because the node's current scale may be that of a pulse
// still under way. A rest scale of 0.5 peaks at 0.575 and returns to 0.5.
void pulse(Node& node, Vec2 normalScale = {1, 1}) {
  constexpr int kPulseTag = 1;
  constexpr float kPulseScale = 1.15f;
  node.stopActionByTag(kPulseTag);
  node.setScale(normalScale.x, normalScale.y);
  node.runAction(sequence(scaleTo(0.15, kPulseScale * normalScale.x, kPulseScale * normalScale.y),
                          wait(0.18), scaleTo(0.15, normalScale.x, normalScale.y)),
                 kPulseTag);
}

}  // namespace

Wallet::Wallet(const SeatRecord& player, Vec2 inwardDirection, bool shotsCostCoins)
    : player_(player),
      shotsCostCoins_(shotsCostCoins),
      inwardDirection_(inwardDirection),
      panel_(loadLayout("kelpora/res/guns/Wallet.csb")) {
  addChild(panel_);
  // A y of -1 mirrors these parts vertically, so a height of 20 becomes -20 for seats on the
  // opposite side.
  for (const char* partName : {"Row_gold", "Row_diamond", "Text_gold", "Text_diamond"}) {
    Node& node = panel_->child(partName);
    node.setPositionY(node.getPositionY() * inwardDirection_.y);
  }
  for (const char* labelName : {"Text_gold", "Text_diamond"})
    panel_->child(labelName).setColor(player.isSelf ? kOwnColor : kOtherColor);
  refresh();
  scheduleUpdate([this](double) { refresh(); });
}

// Called each frame, because held back coins are released bit by bit. For the player himself, the
// lobby's data is newer than the room's.
void Wallet::refresh() {
  const PlayerStore& store = data().player;
  const int vipLevel = player_.isSelf ? int(store.count(Grow::VIP)) : player_.vipLevel;
  // The order must match the one that showProfile() unpacks, and the four values need one common
  // type for the array to be deduced.
  const std::array profile{player_.figureId, vipLevel, player_.useHeadFrameType,
                           player_.useTitleType};
  // The exchange stores the new profile before showProfile() reads it from the field, and yields
  // the old one for the comparison.
  if (std::exchange(profile_, profile) != profile) showProfile();
  setGold(player_.purse().shownAmount());
  setDiamonds(player_.isSelf ? store.displayedCount(Grow::DIAMOND)
                             : player_.itemCount(Grow::DIAMOND));
}

void Wallet::showProfile() {
  const auto& [avatar, vipLevel, frameType, titleType] = profile_;
  showHead(*panel_, avatar, vipLevel, frameType);
  const Title* title = titleOf(titleType);
  const Parts parts(*panel_);
  parts.setShown("Image_title", title);
  if (title) parts.setPicture("Image_title", title->walletFramePath);
}

void Wallet::setGold(int64_t gold) {
  // The field starts at -1, so a first amount of 0 still writes the text.
  if (std::exchange(gold_, gold) == gold) return;
  Parts(*panel_).setText("Text_gold", shotsCostCoins_ ? Value(gold) : Value("锁  定"),
                         kMaxNumberWidth);
}

void Wallet::setDiamonds(int64_t count) {
  const int64_t previous = std::exchange(diamonds_, count);
  if (previous == count) return;
  // The field starts at 0, so the first amount to arrive isn't taken for a change worth
  // announcing. A fall from 50 to 30 shows 20, and a rise only changes the number.
  if (player_.isSelf && previous > 0 && count < previous) {
    pulse(panel_->child("Text_diamond"));
    showBriefly(make<Label>(std::to_string(count - previous), 21, kOwnColor));
  }
  Parts(*panel_).setText("Text_diamond", count, kMaxNumberWidth);
}

// Next to the panel, towards the middle of the screen. The place above or below the panel is used
// by the coupons and the energy ring.
void Wallet::showBriefly(Ref<Label> label) {
  // A label removes itself after 0.9 seconds. One that is still there has to go first, or the two
  // would overlap.
  if (briefLabel_) briefLabel_->removeFromParent();
  briefLabel_ = label;
  // The label is anchored at its edge nearest the panel, so longer text grows towards the middle
  // of the screen and not over the panel.
  label->setAnchorPoint({inwardDirection_.x > 0 ? 0.f : 1.f, 0.5f});
  panel_->addChild(label, 1).setPosition(62 * inwardDirection_.x, 62 * inwardDirection_.y);
  label->runAction(sequence(wait(0.7), fadeOut(0.2), removeSelf()));
}

void Wallet::showWonCoins(int64_t coins) {
  if (coins <= 0) return;
  auto label = make<BitmapLabel>(player_.isSelf ? "font/goldnum.fnt" : "font/silverNum.fnt",
                                 "+" + std::to_string(coins));
  constexpr float kMaxWidth = 110;
  // Up to a width of 137.5 the scale stays at 0.8. Beyond that it shrinks to fit: a width of 200
  // gives 0.55.
  label->setScale(std::min(0.8f, kMaxWidth / label->getContentSize().width));
  showBriefly(label);
  if (!player_.isSelf) return;
  Node& number = panel_->child("Text_gold");
  // A number wider than the limit rests at a narrower horizontal scale, and the pulse must return
  // to that one: a width of 168 gives 0.5. The inner maximum prevents a division by zero for an
  // empty text.
  pulse(number, {std::min(1.f, kMaxNumberWidth / std::max(1.f, number.getContentSize().width)), 1});
  pulse(panel_->child("Row_gold/icon"), {0.5f, 0.5f});  // the coins land there
}
