// Handles the messages about used props, which the server sends to all seats.
#include <algorithm>
#include <map>

#include "engine/action/Actions.h"
#include "engine/draw/Sprite.h"
#include "module/kelpora/script/animations/Winnings.h"
#include "module/kelpora/script/catches/Plates.h"
#include "module/kelpora/script/coins/Coins.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/skills/SkillBar.h"
#include "module/kelpora/script/skills/SkillButton.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/Units.h"
#include "module/public/script/utils/Items.h"
#include "module/public/script/utils/MessageBox.h"

namespace {

bool isGunProp(int prop) {
  return prop == KelporaDef::Prop_Lock || prop == KelporaDef::Prop_Violent;
}

// Shows the prop's name over the gun of the player who used it. It replaces an older name there.
void showName(Room& room, const SeatRecord& seat, int prop) {
  static const std::map<int, const char*> kPlatePictures{{KelporaDef::Prop_Lock, "sd-1"},
                                                         {KelporaDef::Prop_Frozen, "bg_freeze"},
                                                         {KelporaDef::Prop_Violent, "bg_fury"},
                                                         {KelporaDef::Prop_Summon, "bg_summon"}};
  // A prop that is not in the map borrows the entry of Prop_Summon, and with it the item name that
  // is shown below.
  const auto plate = kPlatePictures.contains(prop) ? kPlatePictures.find(prop)
                                                   : kPlatePictures.find(KelporaDef::Prop_Summon);
  Node& coins = *room.part<Coins>();
  // The name contains the seat, so each gun has at most one plate. The old plate is removed before
  // a place is sought, so it is gone even if there is no place for the new one.
  const std::string name = std::string(kPropName) + std::to_string(seat.seat);
  if (Node* previous = coins.findChild(name)) previous->removeFromParent();
  const auto position = freePlace(room, seat.seat);
  if (!position) return;  // there are too many plates already
  Node& effect = showEffect("propName", coins, *position);
  effect.setName(name);
  for (const char* part : {"plate", "echo"})
    effectPart(effect, part)
        .addChild(make<Sprite>(std::string("game/skill/") + plate->second + ".png"));
  if (const RoomItem* item = tables().items.getRecordById(plate->first))
    setEffectText(effect, "name", item->name);
}

// Updates the item that the player paid with. If it is the local player, the prop's button shows
// the remaining time.
void updateItem(Room& room, SeatRecord& seat, const Value& notice, double secondsLeft,
                double totalSeconds) {
  // The count in the message is set as it is, not subtracted, so the same message twice does not
  // deduct twice. The signal after it makes the SkillBar refresh its buttons, and run() comes
  // last, when the new count is already in the seat.
  seat.setItem(int(notice["goodsType"].toInt()), notice["goodsCnt"].toInt());
  room.seatChanged(seat);
  if (!seat.isSelf) return;
  if (SkillButton* button = room.part<SkillBar>()->button(int(notice["propType"].toInt())))
    button->run(std::max(secondsLeft, 0.), totalSeconds);
}

void handleProp(Room& room, SeatRecord& seat, const Value& notice) {
  const int prop = int(notice["propType"].toInt());
  const double activeSeconds = secondsOf(notice["lifeTime"]);
  // If the room's clock lies before startTime, the difference would be negative and the prop would
  // last too long, so it is raised to 0.
  const double elapsed = std::max(0., room.clock.now() - room.clock.at(notice["startTime"]));
  if (elapsed >= activeSeconds) return;
  if (isGunProp(prop) && !seat.weapon) {  // a special weapon has priority
    seat.runningProp = prop;
    // A message that arrives 4 s after the start of a 10 s prop leaves 6 s. LockLines and
    // SkillButton read runningProp, the first to choose its cross-hair and the second to block the
    // lock during fury.
    seat.propSecondsLeft = activeSeconds - elapsed;
    if (prop == KelporaDef::Prop_Violent && seat.isSelf) {
      sounds().playEffect("KuangBaoSkill");
      // The tip tells the player to tap a target, which a skin with autoLock makes needless.
      if (!tables().skins.equipped(seat.skinId).autoLock) newTip("点击屏幕定点攻击");
    }
  }
  // The cooldown of a freeze is longer than the freeze itself.
  const double buttonSeconds =
      prop == KelporaDef::Prop_Frozen ? secondsOf(notice["cdTime"]) : activeSeconds;
  updateItem(room, seat, notice, buttonSeconds - elapsed, buttonSeconds);
  if (buttonSeconds > elapsed) showName(room, seat, prop);
}

// A lamp flies to the place where the summoned fish appears, and arrives at the same time.
void sendLamp(Room& room, const SeatRecord& seat, Vec2 to, double flightSeconds) {
  constexpr double kBurstSeconds = 0.3;
  Node& coins = *room.part<Coins>();
  const Vec2 from = room.fieldView.foot(seat.seat);
  // The target is copied because the burst may run only when the lamp arrives, after this function
  // has returned.
  const auto burst = [&coins, to] { showEffect("lampBurst", coins, to); };
  // The last 0.3 s belong to the burst, so in a flight of 2 s the lamp moves for 1.7 s. If 0.3 s
  // or less remain, or the time has already passed, only the burst is shown.
  if (flightSeconds <= kBurstSeconds) return burst();
  showEffect("lamp", coins, from)
      .runAction(sequence(moveTo(flightSeconds - kBurstSeconds, to), call(burst), removeSelf()));
}

void handleSummon(Room& room, SeatRecord& seat, const Value& notice) {
  const int prop = int(notice["propType"].toInt());
  const Vec2 position = room.fieldView.toScreen(pointOf(notice));
  sounds().playEffect("SummonEffect");
  Winnings(room, seat, itemsOf(notice["awardId"], notice["awardCnt"])).flyToWinner(position);
  const double cooldownSeconds = secondsOf(notice["cdTime"]);
  // The whole cooldown is both the time left and the total, so the button's ring starts full.
  updateItem(room, seat, notice, cooldownSeconds, cooldownSeconds);
  showName(room, seat, prop);
  // The difference is the time until the fish appears. It is negative for a late message, which
  // sendLamp() accepts.
  sendLamp(room, seat, position, room.clock.at(notice["activedTime"]) - room.clock.now());
  if (prop == room.zone.summonProp && !room.zone.summonEffect.empty())
    showEffect("seagod", *room.part<Coins>(), position - Vec2{0, 100});
}

const bool handlers = Room::addHandlers({
    {"kvor_user_prop", handleProp},
    {"kvor_user_prop_summon", handleSummon},
    {"kvor_user_prop_fail",
     [](Room& room, const Value& notice) {
       // A refusal lets the player tap again before the button's wait for a reply has run out.
       if (auto* button = room.part<SkillBar>()->button(int(notice["propType"].toInt())))
         button->handleRefusal();
     }},
});

}  // namespace
