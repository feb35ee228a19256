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

bool shoots(int prop) { return prop == KelporaDef::Prop_Lock || prop == KelporaDef::Prop_Violent; }

// Shows the prop's name over the gun of the player who used it. It replaces an older name there.
void showName(Room& room, const SeatRecord& seat, int prop) {
  static const std::map<int, const char*> kPlates{{KelporaDef::Prop_Lock, "sd-1"},
                                                  {KelporaDef::Prop_Frozen, "bg_freeze"},
                                                  {KelporaDef::Prop_Violent, "bg_fury"},
                                                  {KelporaDef::Prop_Summon, "bg_summon"}};
  const auto plate =
      kPlates.contains(prop) ? kPlates.find(prop) : kPlates.find(KelporaDef::Prop_Summon);
  Node& drops = *room.part<Coins>();
  const std::string name = std::string(kPropName) + std::to_string(seat.seat);
  if (Node* before = drops.findChild(name)) before->removeFromParent();
  const auto place = freePlace(room, seat.seat);
  if (!place) return;  // there are too many plates already
  Node& shown = showEffect("propName", drops, *place);
  shown.setName(name);
  for (const char* part : {"plate", "echo"})
    effectPart(shown, part)
        .addChild(make<Sprite>(std::string("game/skill/") + plate->second + ".png"));
  if (const RoomItem* item = tables().items.getRecordById(plate->first))
    setEffectText(shown, "name", item->name);
}

// Updates the item that the player paid with. If it is the local player, the prop's button shows
// the remaining time.
void pay(Room& room, SeatRecord& seat, const Value& used, double left, double total) {
  seat.setItem(int(used["goodsType"].toInt()), used["goodsCnt"].toInt());
  room.seatChanged(seat);
  if (!seat.isSelf) return;
  if (SkillButton* button = room.part<SkillBar>()->button(int(used["propType"].toInt())))
    button->run(std::max(left, 0.), total);
}

void start(Room& room, SeatRecord& seat, const Value& used) {
  const int prop = int(used["propType"].toInt());
  const double life = secondsOf(used["lifeTime"]);
  const double passed = std::max(0., room.clock.now() - room.clock.at(used["startTime"]));
  if (passed >= life) return;
  if (shoots(prop) && !seat.weapon) {  // a special weapon has priority
    seat.runningProp = prop;
    seat.skillTime = life - passed;
    if (prop == KelporaDef::Prop_Violent && seat.isSelf) {
      sounds().playEffect("KuangBaoSkill");
      if (!tables().skins.worn(seat.skinId).autoLock) newTip("点击屏幕定点攻击");
    }
  }
  // The cooldown of a freeze is longer than the freeze itself.
  const double runs = prop == KelporaDef::Prop_Frozen ? secondsOf(used["cdTime"]) : life;
  pay(room, seat, used, runs - passed, runs);
  if (runs > passed) showName(room, seat, prop);
}

// A lamp flies to the place where the summoned fish appears, and arrives at the same time.
void sendLamp(Room& room, const SeatRecord& seat, Vec2 to, double flight) {
  constexpr double kBurst = 0.3;
  Node& drops = *room.part<Coins>();
  const Vec2 from = room.fieldView.foot(seat.seat);
  const auto burst = [&drops, to] { showEffect("lampBurst", drops, to); };
  if (flight <= kBurst) return burst();
  showEffect("lamp", drops, from)
      .runAction(sequence(moveTo(flight - kBurst, to), call(burst), removeSelf()));
}

void summon(Room& room, SeatRecord& seat, const Value& used) {
  const int prop = int(used["propType"].toInt());
  const Vec2 at = room.fieldView.toScreen(pointOf(used));
  sounds().playEffect("SummonEffect");
  Winnings(room, seat, itemsOf(used["awardId"], used["awardCnt"])).fall(at);
  const double cools = secondsOf(used["cdTime"]);
  pay(room, seat, used, cools, cools);
  showName(room, seat, prop);
  sendLamp(room, seat, at, room.clock.at(used["activedTime"]) - room.clock.now());
  if (prop == room.zone.summonProp && !room.zone.summonEffect.empty())
    showEffect("seagod", *room.part<Coins>(), at - Vec2{0, 100});
}

const bool handlers = Room::addHandlers({
    {"kvor_user_prop", start},
    {"kvor_user_prop_summon", summon},
    {"kvor_user_prop_fail",
     [](Room& room, const Value& refused) {
       if (auto* button = room.part<SkillBar>()->button(int(refused["propType"].toInt())))
         button->refused();
     }},
});

}  // namespace
