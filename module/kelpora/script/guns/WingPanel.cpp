/*
 * Shows what the player's shots cost with his wings, and runs the free auto-fire of the zone for
 * new players. Seat signals lead to show(), which is called for the player's own seat only. Server
 * messages arrive through the handlers registered at the end and change the auto-fire state, which
 * showFreeAutoFire() turns into texts and countdowns. A frame update then decides which of the two
 * auto-fire buttons is visible. Choosing a wing level only sends a command, and the panel changes
 * when the seat's record does.
 */
#include "module/kelpora/script/guns/WingPanel.h"

#include "engine/core/Text.h"
#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "engine/node/Label.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableChiBangSkin.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/component/Countdown.h"
#include "module/public/script/utils/DoubleTap.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Ask.h"
#include "module/sdk/pb/Cmd.h"

namespace {

std::string percentText(int64_t percent) { return std::to_string(percent) + "%"; }

std::string timeLeftText(int64_t seconds) { return timeText(seconds, TimeStyle::ShortClock); }

// The end time is kept among the player's counts, as a server time in seconds.
int64_t autoFireEndsAt() { return data().player.count(Grow::AUTO_CANNON_END_TIME_ID); }
// The second itself already counts as past, so a countdown that ends exactly now is over.
bool isPast(int64_t serverSecond) { return VQTimeUtil::getCurrentSecondInt() >= serverSecond; }

}  // namespace

WingPanel::WingPanel(Room& room)
    : room_(room),
      freeAutoFireState_(room.roomData.freeAutoFire.status),
      claimableAt_(room.roomData.freeAutoFire.claimableAt) {
  addChild(loadLayout("kelpora/res/guns/WingPanel.csb"));
  // Stays hidden until the player's own seat is reported, since position and costs depend on it.
  setVisible(false);
  const auto refresh = [this](const SeatRecord& seat) {
    if (seat.isSelf) show(seat);
  };
  room.playerSeated.connect(this, refresh);
  room.seatChanged.connect(this, refresh);

  click("Button_change1", SoundCue::Open, [this] {
    room_.part<GunMenu>()->close();
    showPopup("skin", {{"page", "wing"}});
  });
  click("Button_change2", SoundCue::Open, ignoreDoubleTap([this] { toggleLevelList(); }));
  click("Button_help", SoundCue::Open,
        ignoreDoubleTap([this] { setShown("Image_help", !part("Image_help").isVisible()); }));

  setShown("Node_auto", room.zone.hasNewcomerExtras);
  if (!room.zone.hasNewcomerExtras) return;
  // Zero is none of the enum's values and means that no status is stored yet. The end time then
  // decides between an auto-fire that still runs and none.
  if (!freeAutoFireState_) freeAutoFireState_ = isPast(autoFireEndsAt()) ? Unavailable : Claimed;
  click("Button_auto", SoundCue::None, [this] { handleAutoFireTap(); });
  click("Button_autostop", SoundCue::None, [this] { switchAutoFire(false); });
  showFreeAutoFire();
  // Auto-fire can be switched elsewhere, too.
  scheduleUpdate([this](double) {
    // The player may have no seat at this moment, so the pointer is checked before the weapon is
    // read.
    const SeatRecord* ownSeat = room_.ownSeat();
    const bool isOn = room_.part<Guns>()->isAutoFireOn, isClaimed = freeAutoFireState_ == Claimed;
    const bool hasWeapon = ownSeat && ownSeat->specialWeapon;
    // The start button serves both for claiming and for switching on. A special weapon hides both
    // buttons, and so does the state Unavailable.
    setShown("Button_auto",
             !hasWeapon && (freeAutoFireState_ == Unclaimed || (isClaimed && !isOn)));
    setShown("Button_autostop", !hasWeapon && isClaimed && isOn);
  });
}

// --- Wings ---

void WingPanel::show(const SeatRecord& ownSeat) {
  setVisible(true);
  // Between the gun and the props. Panels open on the side that is away from the gun.
  const Vec2 foot = room_.fieldView.gunFoot(ownSeat.seatNumber);
  // On the left the panel stands 126 to the right of the gun's foot, otherwise 126 to the left.
  // The help picture follows the same direction and lands at 160 or -120.
  const float directionX = room_.fieldView.isLeft(ownSeat.seatNumber) ? 1 : -1;
  setPosition(foot + Vec2{126 * directionX, 34});
  part("Image_help").setPositionX(20 + 140 * directionX);

  const auto& wing = ownSeat.wing;
  setShown("Button_change1", !wing.id);
  setShown("Button_change2", wing.id);
  setText("Button_change2/Text_name",
          percentText(tables().wings.surchargePercent(wing.id, wing.level)));
  const std::pair equippedWing(wing.id, wing.level);
  // The list closes here and not on the tap on a level, because only the changed record shows that
  // another wing or level is in use. Other changes of the seat leave an open list alone.
  if (std::exchange(equippedWing_, equippedWing) != equippedWing) setLevelListOpen(false);

  const auto costText = [&](int propId) {
    // Fourteen digits hide the rounding noise of the product: 1.1 times 3 reads 3.3 and not
    // 3.3000000000000003. Whole numbers get no decimals.
    return textf("%.14g", ownSeat.shotCostFactor(propId) * ownSeat.cannonLevel);
  };
  setText("Text_1", "普通：" + costText(0));
  setText("Text_2", "锁定：" + costText(KelporaDef::ItemID::Prop_Lock));
  setText("Text_3", "狂暴：" + costText(KelporaDef::ItemID::Prop_Violent));
}

void WingPanel::toggleLevelList() {
  const bool isOpening = !part("Panel_list").isVisible();
  // The rows are filled anew on each opening, because the highest level and the wing may have
  // changed since the last one.
  if (const SeatRecord* ownSeat = room_.ownSeat(); ownSeat && isOpening) fillLevelList(*ownSeat);
  setLevelListOpen(isOpening);
  room_.part<GunMenu>()->close();
}

// The levels take the place of the button for new players.
void WingPanel::setLevelListOpen(bool isOpen) {
  setShown("Panel_list", isOpen);
  setShown("Button_help", isOpen);
  // The help picture is opened by a button that is visible only with the list. Hiding it on each
  // change keeps it from staying behind without that button.
  setShown("Image_help", false);
  setShown("Node_auto", !isOpen && room_.zone.hasNewcomerExtras);
}

void WingPanel::fillLevelList(const SeatRecord& ownSeat) {
  const int64_t maxLevel = data().player.count(Grow::WING_LV_ID);
  Value levels = Value::list();
  // Runs from the highest level down to and including 0, so there is one row more than the highest
  // level. With 3 there are four rows and a height of 30 + 4 * 48 = 222.
  for (int64_t level = maxLevel; level >= 0; --level) levels.push(level);
  Node& list = part("Panel_list");
  list.setContentSize({76, 30 + 48 * float(maxLevel + 1)});
  // Uses the height set just before, so that the button stays above the list however many levels
  // there are.
  part("Button_help").setPositionY(list.getPositionY() + list.getContentSize().height + 24);
  const int wingId = ownSeat.wing.id;
  const auto fill = [wingId](Row row, const Value& level) {
    row.setText("Text_num",
                percentText(tables().wings.surchargePercent(wingId, int(level.toInt()))));
    // The level is captured by value, because the tap comes long after this row has been filled.
    row.click(SoundCue::Open, [level] { cmd("fish_switch_wing_lv", {{"wingUseLv", level}}); });
  };
  fillPanel("Panel_list", "Panel_item", levels, fill, 6);
}

// --- Auto-fire for new players ---

void WingPanel::handleFreeAutoFireStatus(const Value& status) {
  // Both values must be stored before the redraw, which picks the end of the countdown from them.
  freeAutoFireState_ = int(status["statusId"].toInt(Unavailable));
  claimableAt_ = status["receiveTime"].toInt();
  showFreeAutoFire();
}

// The countdown has two meanings: the wait until claiming is possible, or the time that a claimed
// auto-fire has left. When it runs out, it calls this method again, which moves on to the next
// text or state.
void WingPanel::showFreeAutoFire() {
  const int64_t countdownEndsAt = freeAutoFireState_ == Unclaimed ? claimableAt_ : autoFireEndsAt();
  const bool isCountdownOver = isPast(countdownEndsAt);
  // The claimed time has run out, so the state falls back and a running auto-fire is stopped. The
  // loop below then starts no new countdown.
  if (freeAutoFireState_ == Claimed && isCountdownOver) {
    freeAutoFireState_ = Unavailable;
    switchAutoFire(false);
  }
  for (const char* button : {"Button_auto", "Button_autostop"}) {
    auto& timeLabel = part<Label>(std::string(button) + "/Text_time");
    // An earlier countdown would otherwise go on writing its time over the new text.
    stopCountdown(timeLabel);
    // Three cases: ready to be claimed shows a fixed text, a pending wait or a running time counts
    // down, and Unavailable gets neither. The countdown takes milliseconds, hence the factor of
    // 1000.
    if (freeAutoFireState_ == Unclaimed && isCountdownOver)
      timeLabel.setText("点击领取");
    else if (freeAutoFireState_ != Unavailable)
      showCountdown(
          timeLabel, countdownEndsAt * 1000, [this] { showFreeAutoFire(); }, timeLeftText);
  }
  setText("Button_auto/Text_name", freeAutoFireState_ == Claimed ? "剩余时间" : "自动开炮");
}

// A claim only sends the request. The state changes to Claimed when the reply reaches
// handleClaimReply().
void WingPanel::handleAutoFireTap() {
  if (freeAutoFireState_ == Unclaimed)
    cmd("fish_new_player_auto_cannon");
  else
    switchAutoFire(true);
}

void WingPanel::switchAutoFire(bool isOn) {
  // Switching off works at any time, but switching on has no effect once the end time has passed.
  room_.part<Guns>()->isAutoFireOn = isOn && !isPast(autoFireEndsAt());
}

void WingPanel::handleClaimReply(const Value& reply) {
  if (!checkReply("fish_new_player_auto_cannon", reply)) return;
  // The counts must be set first. showFreeAutoFire() reads the end time from them, and with the
  // state Claimed and an old end time it would fall back to Unavailable at once.
  data().player.setGrows(reply["growId"], reply["growValue"]);
  freeAutoFireState_ = Claimed;
  showFreeAutoFire();
  Node& picture = part("Image_auto");
  // Stops the hiding left over from an earlier reply, which could otherwise cut the new five
  // seconds short.
  picture.stopAllActions();
  // The leading colons are needed because plain show would name this class's own method.
  picture.runAction(sequence(::show(), wait(5), hide()));
}

REGISTER_ROOM_PART(WingPanel, RoomLayer::Seats);

// The variable exists for its initialiser, which adds the handlers when the program's static
// objects are set up.
static const bool areHandlersAdded = Room::addHandlers({
    {"fish_new_player_auto_cannon_info",
     [](Room& room, const Value& status) {
       room.part<WingPanel>()->handleFreeAutoFireStatus(status);
     }},
    {"fish_new_player_auto_cannon",
     [](Room& room, const Value& reply) { room.part<WingPanel>()->handleClaimReply(reply); }},
});
