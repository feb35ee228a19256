/*
 * Shows one prop and turns a tap on it into a request to the server. tap() decides whether the
 * prop comes from the stock, is free or costs diamonds, and the reply comes back through run() or
 * handleRefusal(). Until then replyTimeout_ blocks further taps, and after a success secondsLeft_
 * blocks them until the time is over. advance() counts both down in each frame, while refresh()
 * recomputes the whole display.
 */
#include "module/kelpora/script/skills/SkillButton.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/draw/Label.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layout.h"
#include "engine/ui/Progress.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/popup/PopupNoFreeSkillWarning.h"
#include "module/kelpora/script/room/Elapsed.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr float kScale = 0.85f, kPressedScale = 0.95f;
constexpr double kLongPressSeconds = 1;  // a longer press shows the description
// If no reply comes, the button accepts taps again after this many seconds.
constexpr double kReplyTimeout = 2;

}  // namespace

SkillButton::SkillButton(Room& room, const Prop& prop) : prop(prop), room_(room) {
  const Node& layout = addChild(loadLayout("kelpora/res/skills/SkillButton.csb"));
  setContentSize(layout.getContentSize());
  setAnchorPoint({0.5f, 0.5f});
  setScale(kScale);
  setPicture("icon", "game/skill/" + prop.picture + ".png");
  if (const RoomItem* item = tables().items.getRecordById(prop.id)) {
    setText("Text_title", item->name);
    setText("Text_help", item->description);
    if (prop.id == room.zone.summonProp) setText("Text_name", item->name);
  }
  Node& help = part("Panel_help");
  help.setPosition(help.getPosition() + prop.helpOffset);

  const auto endPress = [this](const Touch& touch) {
    // This is read before resetPress() sets heldSeconds_ to 0. The result is true only for the
    // touch that holds the press, and only if it was short, so reading the description does not
    // use the prop.
    const bool wasLongPress = heldSeconds_ > kLongPressSeconds;
    if (!press_.end(touch)) return false;
    resetPress();
    return !wasLongPress;
  };
  setTouchListener({.began =
                        [this](const Touch& touch) {
                          if (!press_.begin(touch)) return TouchClaim::No;
                          setScale(kPressedScale);
                          return TouchClaim::Yes;
                        },
                    .ended =
                        [this, endPress](const Touch& touch) {
                          if (endPress(touch) && isTap(*this, touch)) tap();
                        },
                    .cancelled = [endPress](const Touch& touch) { endPress(touch); }});
  scheduleUpdate([this, elapsed = Elapsed()](double) mutable { advance(elapsed()); });
}

void SkillButton::resetPress() {
  heldSeconds_ = 0;
  setScale(kScale);
  setShown("Panel_help", false);
}

// --- Display ---

int64_t SkillButton::count() const { return room_.ownSeat() ? room_.ownSeat()->item(prop.id) : 0; }

// Some skins make the props cheaper.
int SkillButton::price() const {
  const SeatRecord* ownSeat = room_.ownSeat();
  if (!ownSeat || prop.id == room_.zone.summonProp) return prop.price;
  // A price of 15 with a skillcut of 0.9 gives 13.5 and is rounded up to 14. The summoning prop
  // has returned its full price above.
  return int(roundedUp(prop.price * tables().skins.equipped(ownSeat->skinId).skillcut));
}

bool SkillButton::isFree() const {
  // The player's value for freeUntilItem is the second at which the free use ends. Owned props
  // come first, so a player who has some is not offered the free use.
  return !count() && prop.freeUntilItem &&
         data().player.grow(prop.freeUntilItem) > VQTimeUtil::getCurrentSecondInt();
}

bool SkillButton::isBlocked() const {
  const SeatRecord* ownSeat = room_.ownSeat();
  const bool inFury = ownSeat && ownSeat->runningProp == KelporaDef::Prop_Violent;
  // The lock cannot be used during fury, and a prop that shoots has to wait while the held weapons
  // block props.
  return (prop.id == KelporaDef::Prop_Lock && inFury) ||
         (prop.shoots && room_.part<HeldWeapons>()->blocksProps());
}

void SkillButton::refresh() {
  // A blocked button loses its remaining time, as the lock does when fury begins.
  if (isBlocked()) secondsLeft_ = 0;
  const int64_t count = data().player.displayedCount(prop.id);
  setShown("Image_count", secondsLeft_ <= 0);
  setShown("Text_count", count > 0);
  setShown("Text_free", isFree());
  setShown("Node_price", !count && !isFree());
  setText("Text_count", std::min<int64_t>(count, 9999));
  setText("Text_price", price());
  part("icon").setGrey(isBlocked());
  part<RadialProgress>("Radial_left").setPercent(float(secondsLeft_ / totalSeconds_ * 100));
}

void SkillButton::run(double secondsLeft, double totalSeconds) {
  secondsLeft_ = secondsLeft;
  totalSeconds_ = totalSeconds;
  replyTimeout_ = 0;
  refresh();
  // The flag is cleared as it is read, so a later use from the stock does not show a payment
  // again.
  if (std::exchange(paysWithoutAsking_, false)) showPayment();
}

void SkillButton::handleRefusal() {
  replyTimeout_ = 0;
  paysWithoutAsking_ = false;
}

void SkillButton::advance(double seconds) {
  replyTimeout_ = std::max(0., replyTimeout_ - seconds);
  if (press_.isDown() && (heldSeconds_ += seconds) > kLongPressSeconds)
    setShown("Panel_help", true);
  if (secondsLeft_ <= 0) return;
  secondsLeft_ = std::max(0., secondsLeft_ - seconds);
  // While time is left only the ring changes. At 0 the full refresh brings Image_count back.
  secondsLeft_ > 0
      ? part<RadialProgress>("Radial_left").setPercent(float(secondsLeft_ / totalSeconds_ * 100))
      : refresh();
}

// --- Use ---

void SkillButton::tap() {
  sounds().playEffect("ClickItemBtn");
  SeatRecord* ownSeat = room_.ownSeat();
  if (!ownSeat || secondsLeft_ > 0 || replyTimeout_ > 0 || isBlocked()) return;
  room_.part<GunMenu>()->close();
  if (prop.shoots && room_.zone.coinCheck && !ownSeat->canShoot(prop.id)) return newTip("金币不足");
  if (count()) return use();
  // Owned props were used above, so this stops only players without stock. It comes before the
  // free use, so a prop with this tip needs VIP for that as well.
  if (*prop.noVipTip && !data().player.grow(Grow::VIP)) return newTip(prop.noVipTip);
  if (isFree()) return use();
  if (data().player.grow(Grow::DIAMOND) < price()) return void(showPopup("lackofdiamond"));
  // This is kept until the reply: run() then shows the payment that no question announced, and
  // handleRefusal() drops it.
  paysWithoutAsking_ = !KelporaUserDefault::noFreeSkillWarning.get();
  // The button may be gone when the player answers, so the id is copied and the button is held
  // weakly. The request is sent either way, but the wait for a reply begins only here.
  askBeforeDiamonds([id = prop.id, button = Weak(this)] {
    if (button) button->replyTimeout_ = kReplyTimeout;
    cmd("kvor_user_prop", {{"propType", id}});
  });
}

void SkillButton::use() {
  replyTimeout_ = kReplyTimeout;
  cmd("kvor_user_prop", {{"propType", prop.id}});
}

void SkillButton::showPayment() {
  auto& label = addChild(make<Label>("-" + std::to_string(price()), 24), 6);
  label.setTextColor({255, 255, 0});
  label.setPosition(40, 100);
  auto& icon = label.addChild(make<Sprite>("game/popup/zuanshi.png"));
  icon.setPosition(label.getContentSize().width + 16, label.getContentSize().height / 2);
  label.runAction(sequence(moveBy(0.8, {0, 30}), removeSelf()));
}
