#include "module/kelpora/script/guns/WingPanel.h"

#include "engine/action/Actions.h"
#include "engine/core/Text.h"
#include "engine/draw/Label.h"
#include "engine/layout/Layout.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/TableChiBangSkin.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/public/script/component/Countdown.h"
#include "module/public/script/utils/DoubleTap.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Ask.h"
#include "module/sdk/pb/Cmd.h"

namespace {

std::string percent(int64_t number) { return std::to_string(number) + "%"; }

std::string leftText(int64_t seconds) { return timeText(seconds, TimeStyle::ShortClock); }

int64_t autoFireEnds() { return data().player.grow(Grow::AUTO_CANNON_END_TIME_ID); }
bool isOver(int64_t seconds) { return VQTimeUtil::getCurrentSecondInt() >= seconds; }

}  // namespace

WingPanel::WingPanel(Room& room)
    : room_(room),
      newcomer_(room.roomData.freeAutoFire.status),
      claimableAt_(room.roomData.freeAutoFire.claimableAt) {
  addChild(loadLayout("kelpora/res/guns/WingPanel.csb"));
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
  click("Button_change2", SoundCue::Open, ignoreDoubleTap([this] { toggleLevels(); }));
  click("Button_help", SoundCue::Open,
        ignoreDoubleTap([this] { setShown("Image_help", !part("Image_help").isVisible()); }));

  setShown("Node_auto", room.zone.newcomerExtras);
  if (!room.zone.newcomerExtras) return;
  if (!newcomer_) newcomer_ = isOver(autoFireEnds()) ? Nothing : Claimed;
  click("Button_auto", SoundCue::None, [this] { tapAuto(); });
  click("Button_autostop", SoundCue::None, [this] { setAutoFire(false); });
  showNewcomer();
  // Auto-fire can be switched elsewhere, too.
  scheduleUpdate([this](double) {
    const SeatRecord* own = room_.ownSeat();
    const bool on = room_.part<Guns>()->autoFire, runs = newcomer_ == Claimed;
    const bool rests = own && own->weapon;
    setShown("Button_auto", !rests && (newcomer_ == Claimable || (runs && !on)));
    setShown("Button_autostop", !rests && runs && on);
  });
}

// --- Wings ---

void WingPanel::show(const SeatRecord& own) {
  setVisible(true);
  // Between the gun and the props. Panels open on the side that is away from the gun.
  const Vec2 foot = room_.fieldView.foot(own.seat);
  const float inward = room_.fieldView.isLeft(own.seat) ? 1 : -1;
  setPosition(foot + Vec2{126 * inward, 34});
  part("Image_help").setPositionX(20 + 140 * inward);

  const auto& wing = own.wing;
  setShown("Button_change1", !wing.id);
  setShown("Button_change2", wing.id);
  setText("Button_change2/Text_name", percent(tables().wings.surcharge(wing.id, wing.level)));
  const std::pair worn(wing.id, wing.level);
  if (std::exchange(worn_, worn) != worn) openLevels(false);

  const auto cost = [&](int prop) {
    return textf("%.14g", own.shotMultiple(prop) * own.cannonLevel);
  };
  setText("Text_1", "普通：" + cost(0));
  setText("Text_2", "锁定：" + cost(KelporaDef::ItemID::Prop_Lock));
  setText("Text_3", "狂暴：" + cost(KelporaDef::ItemID::Prop_Violent));
}

void WingPanel::toggleLevels() {
  const bool opens = !part("Panel_list").isVisible();
  if (const SeatRecord* own = room_.ownSeat(); own && opens) showLevels(*own);
  openLevels(opens);
  room_.part<GunMenu>()->close();
}

// The levels take the place of the button for new players.
void WingPanel::openLevels(bool open) {
  setShown("Panel_list", open);
  setShown("Button_help", open);
  setShown("Image_help", false);
  setShown("Node_auto", !open && room_.zone.newcomerExtras);
}

void WingPanel::showLevels(const SeatRecord& own) {
  const int64_t highest = data().player.grow(Grow::WING_LV_ID);
  Value levels = Value::list();
  for (int64_t level = highest; level >= 0; --level) levels.push(level);
  Node& list = part("Panel_list");
  list.setContentSize({76, 30 + 48 * float(highest + 1)});
  part("Button_help").setPositionY(list.getPositionY() + list.getContentSize().height + 24);
  const int wing = own.wing.id;
  const auto fill = [wing](Row row, const Value& level) {
    row.setText("Text_num", percent(tables().wings.surcharge(wing, int(level.toInt()))));
    row.click(SoundCue::Open, [level] { cmd("fish_switch_wing_lv", {{"wingUseLv", level}}); });
  };
  fillPanel("Panel_list", "Panel_item", levels, fill, 6);
}

// --- Auto-fire for new players ---

void WingPanel::setNewcomer(const Value& status) {
  newcomer_ = int(status["statusId"].toInt(Nothing));
  claimableAt_ = status["receiveTime"].toInt();
  showNewcomer();
}

void WingPanel::showNewcomer() {
  const int64_t ends = newcomer_ == Claimable ? claimableAt_ : autoFireEnds();
  const bool isDue = isOver(ends);
  if (newcomer_ == Claimed && isDue) {
    newcomer_ = Nothing;
    setAutoFire(false);
  }
  for (const char* button : {"Button_auto", "Button_autostop"}) {
    auto& time = part<Label>(std::string(button) + "/Text_time");
    stopCountdown(time);
    if (newcomer_ == Claimable && isDue)
      time.setText("点击领取");
    else if (newcomer_ != Nothing)
      countdown(time, ends * 1000, [this] { showNewcomer(); }, leftText);
  }
  setText("Button_auto/Text_name", newcomer_ == Claimed ? "剩余时间" : "自动开炮");
}

void WingPanel::tapAuto() {
  if (newcomer_ == Claimable)
    cmd("fish_new_player_auto_cannon");
  else
    setAutoFire(true);
}

void WingPanel::setAutoFire(bool on) {
  room_.part<Guns>()->autoFire = on && !isOver(autoFireEnds());
}

void WingPanel::claimed(const Value& reply) {
  if (!checkReply("fish_new_player_auto_cannon", reply)) return;
  data().player.setGrows(reply["growId"], reply["growValue"]);
  newcomer_ = Claimed;
  showNewcomer();
  Node& word = part("Image_auto");
  word.stopAllActions();
  word.runAction(sequence(::show(), wait(5), hide()));
}

REGISTER_ROOM_PART(WingPanel, RoomLayer::Seats);

static const bool newcomers = Room::addHandlers({
    {"fish_new_player_auto_cannon_info",
     [](Room& room, const Value& status) { room.part<WingPanel>()->setNewcomer(status); }},
    {"fish_new_player_auto_cannon",
     [](Room& room, const Value& reply) { room.part<WingPanel>()->claimed(reply); }},
});
