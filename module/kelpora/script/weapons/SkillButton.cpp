/*
 * Turns a tap on a prop's button into a request to the server and shows the state of the prop.
 * tap() checks whether and how the prop can be used, then sends kvor_user_prop and starts a wait
 * that blocks more taps. The wait ends with startCountdown(), with handleRefusal() or after
 * kReplyTimeout. advance() moves this wait, the ring and the long press forward, while refresh()
 * works out the count, the price and the grey state anew.
 */
#include "module/kelpora/script/weapons/SkillButton.h"

#include <algorithm>

#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "engine/node/Label.h"
#include "engine/node/Sprite.h"
#include "engine/ui/Progress.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/utils/Elapsed.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/kelpora/script/weapons/PopupNoFreeSkillWarning.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr float kButtonScale = 0.85f, kPressedScale = 0.95f;
constexpr double kLongPressSeconds = 1;  // a longer press shows the description
constexpr double kReplyTimeout = 2;

}  // namespace

SkillButton::SkillButton(Room& room, const Prop& prop) : prop(prop), room_(room) {
  const Node& layout = addChild(loadLayout("kelpora/res/skills/SkillButton.csb"));
  setContentSize(layout.getContentSize());
  setAnchorPoint({0.5f, 0.5f});
  setScale(kButtonScale);
  setPicture("icon", "game/skill/" + prop.picture + ".png");
  if (const RoomItem* item = tables().items.getRecordById(prop.id)) {
    setText("Text_title", item->name);
    setText("Text_help", item->description);
    if (prop.id == room.zone.summonPropId) setText("Text_name", item->name);
  }
  Node& help = part("Panel_help");
  help.setPosition(help.getPosition() + prop.helpOffset);

  // Returns whether the press was short enough for a tap.
  const auto endPress = [this](const Touch& touch) {
    // Must be read before resetPress() sets the time to 0. A press of 1.2 seconds only closes the
    // description again and doesn't use the prop.
    const bool wasLongPress = pressedSeconds_ > kLongPressSeconds;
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
                          // endPress() has to come first, because it must reset the button even if
                          // the touch doesn't count as a tap.
                          if (endPress(touch) && isTap(*this, touch)) tap();
                        },
                    .cancelled = [endPress](const Touch& touch) { endPress(touch); }});
  scheduleUpdate([this, secondsSinceLastCall = Elapsed()](double) mutable {
    advance(secondsSinceLastCall());
  });
}

void SkillButton::resetPress() {
  pressedSeconds_ = 0;
  setScale(kButtonScale);
  setShown("Panel_help", false);
}

// --- Display ---

int64_t SkillButton::ownedCount() const {
  return room_.ownSeat() ? room_.ownSeat()->itemCount(prop.id) : 0;
}

// Some skins make the props cheaper.
int SkillButton::currentPrice() const {
  const SeatRecord* ownSeat = room_.ownSeat();
  // Without a seat there is no skin to ask, and the zone's summon prop gets no discount.
  if (!ownSeat || prop.id == room_.zone.summonPropId) return prop.price;
  // Rounding up favours the higher price: 15 diamonds with a factor of 0.9 make 13.5, so the price
  // is 14.
  return int(roundedUp(prop.price * tables().skins.skinOrDefault(ownSeat->skinId).propPriceFactor));
}

bool SkillButton::isFree() const {
  // Owned props come first, so this is false while the player has any, even if his free time is
  // still running.
  return !ownedCount() && prop.freeUntilItemId &&
         data().player.count(prop.freeUntilItemId) > VQTimeUtil::getCurrentSecondInt();
}

bool SkillButton::isBlocked() const {
  const SeatRecord* ownSeat = room_.ownSeat();
  const bool isFuryActive = ownSeat && ownSeat->runningPropId == KelporaDef::Prop_Violent;
  // The fury blocks the lock, but the lock doesn't block the fury.
  return (prop.id == KelporaDef::Prop_Lock && isFuryActive) ||
         (prop.isGunProp && room_.part<HeldWeapons>()->blocksProps());
}

void SkillButton::refresh() {
  // A block ends the countdown for good. The ring doesn't come back when the block is over.
  if (isBlocked()) secondsLeft_ = 0;
  // The display uses the player's data, while tap() decides with the seat's count from
  // ownedCount().
  const int64_t displayedCount = data().player.displayedCount(prop.id);
  setShown("Image_count", secondsLeft_ <= 0);
  setShown("Text_count", displayedCount > 0);
  setShown("Text_free", isFree());
  setShown("Node_price", !displayedCount && !isFree());
  setText("Text_count", std::min<int64_t>(displayedCount, 9999));
  setText("Text_price", currentPrice());
  part("icon").setGrey(isBlocked());
  // totalSeconds_ starts at 1, so this division also works before the first countdown.
  part<RadialProgress>("Radial_left").setPercent(float(secondsLeft_ / totalSeconds_ * 100));
}

void SkillButton::startCountdown(double secondsLeft, double totalSeconds) {
  secondsLeft_ = secondsLeft;
  totalSeconds_ = totalSeconds;
  replySecondsLeft_ = 0;
  refresh();
  // The payment is shown only now, when the server has accepted the use. The exchange clears the
  // flag, so one payment is shown once.
  if (std::exchange(paysWithoutAsking_, false)) showPayment();
}

void SkillButton::handleRefusal() {
  replySecondsLeft_ = 0;
  // Otherwise the next countdown would show a payment that didn't take place.
  paysWithoutAsking_ = false;
}

void SkillButton::advance(double seconds) {
  replySecondsLeft_ = std::max(0., replySecondsLeft_ - seconds);
  // The time is added only while the button is down, because && skips the right side otherwise.
  if (press_.isDown() && (pressedSeconds_ += seconds) > kLongPressSeconds)
    setShown("Panel_help", true);
  if (secondsLeft_ <= 0) return;
  secondsLeft_ = std::max(0., secondsLeft_ - seconds);
  // During the countdown only the ring changes. The last step needs refresh(), which shows
  // Image_count again.
  secondsLeft_ > 0
      ? part<RadialProgress>("Radial_left").setPercent(float(secondsLeft_ / totalSeconds_ * 100))
      : refresh();
}

// --- Use ---

void SkillButton::tap() {
  sounds().playEffect("ClickItemBtn");
  SeatRecord* ownSeat = room_.ownSeat();
  if (!ownSeat || secondsLeft_ > 0 || replySecondsLeft_ > 0 || isBlocked()) return;
  room_.part<GunMenu>()->close();
  // A gun prop is of use only with shots, so it isn't spent while the player can't pay for one.
  if (prop.isGunProp && room_.zone.shotsCostCoins && !ownSeat->canPayShot(prop.id))
    return newTip("金币不足", 3);
  if (ownedCount()) return useProp();
  if (*prop.vipNeededTip && !data().player.count(Grow::VIP)) return newTip(prop.vipNeededTip, 3);
  if (isFree()) return useProp();
  if (data().player.count(Grow::DIAMOND) < currentPrice()) return void(showPopup("lackofdiamond"));
  // Read before the question, because the popup can switch the setting off. A player who was asked
  // doesn't see the amount rise from the button as well.
  paysWithoutAsking_ = !KelporaUserDefault::asksBeforeDiamondPayment.get();
  // The popup may outlive the button. The callback therefore has its own copy of the id and a weak
  // reference, and sends the request even if the button is gone.
  askBeforeDiamondPayment([propId = prop.id, button = Weak(this)] {
    // The wait starts when the player confirms, so time spent in the popup doesn't count.
    if (button) button->replySecondsLeft_ = kReplyTimeout;
    cmd("kvor_user_prop", {{"propType", propId}});
  });
}

void SkillButton::useProp() {
  replySecondsLeft_ = kReplyTimeout;
  cmd("kvor_user_prop", {{"propType", prop.id}});
}

void SkillButton::showPayment() {
  auto& label = addChild(make<Label>("-" + std::to_string(currentPrice()), 24), 6);
  label.setTextColor({255, 255, 0});
  label.setPosition(40, 100);
  // As a child of the label, the icon rises and disappears together with it.
  auto& icon = label.addChild(make<Sprite>("game/popup/zuanshi.png"));
  icon.setPosition(label.getContentSize().width + 16, label.getContentSize().height / 2);
  label.runAction(sequence(moveBy(0.8, {0, 30}), removeSelf()));
}
