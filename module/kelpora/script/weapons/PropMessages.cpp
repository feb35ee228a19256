// Handles the messages about used props, which the server sends to all seats.
#include <algorithm>
#include <map>

#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/Units.h"
#include "module/kelpora/script/weapons/EnergySkills.h"
#include "module/kelpora/script/weapons/SkillBar.h"
#include "module/kelpora/script/weapons/SkillButton.h"
#include "module/kelpora/script/wins/Coins.h"
#include "module/kelpora/script/wins/Plates.h"
#include "module/kelpora/script/wins/Winnings.h"
#include "module/public/script/utils/Items.h"
#include "module/public/script/utils/MessageBox.h"

namespace {

bool isGunProp(int propId) {
  return propId == KelporaDef::Prop_Lock || propId == KelporaDef::Prop_Violent;
}

// Shows the prop's name over the gun of the player who used it. It replaces an older name there.
void showPropName(Room& room, const SeatRecord& seat, int propId) {
  static const std::map<int, const char*> kPlatePictures{{KelporaDef::Prop_Lock, "sd-1"},
                                                         {KelporaDef::Prop_Frozen, "bg_freeze"},
                                                         {KelporaDef::Prop_Violent, "bg_fury"},
                                                         {KelporaDef::Prop_Summon, "bg_summon"}};
  // A prop without an entry falls back to the entry of Prop_Summon, for the picture and also for
  // the item name below.
  const auto idAndPicture = kPlatePictures.contains(propId)
                                ? kPlatePictures.find(propId)
                                : kPlatePictures.find(KelporaDef::Prop_Summon);
  Node& effectLayer = *room.part<Coins>();
  // All seats share this layer. The seat number in the name lets the next call find the plate of
  // the same seat.
  const std::string nodeName = std::string(kPropLabelNodeName) + std::to_string(seat.seatNumber);
  // The old plate goes even if there is then no free position for the new one.
  if (Node* previousPlate = effectLayer.findChild(nodeName)) previousPlate->removeFromParent();
  auto position = freePlatePosition(room, seat.seatNumber);
  if (!position) return;  // there are too many plates already
  constexpr float kSkillPanelHeight = 110;
  if (seat.isSelf && room.part<EnergySkills>()->isOpen()) position->y += kSkillPanelHeight;
  Node& effect = showEffect("propName", effectLayer, *position);
  effect.setName(nodeName);
  for (const char* part : {"plate", "echo"})
    effectPart(effect, part)
        .addChild(make<Sprite>(std::string("game/skill/") + idAndPicture->second + ".png"));
  if (const RoomItem* item = tables().items.getRecordById(idAndPicture->first))
    setEffectText(effect, "name", item->name);
}

// Updates the item that the player paid with. If it is the local player, the prop's button shows
// the remaining time.
void updateItemAndButton(Room& room, SeatRecord& seat, const Value& notice, double secondsLeft,
                         double totalSeconds) {
  // goodsType is the item that was paid with and propType is the prop that was used, so the count
  // and the button are looked up by different ids.
  seat.setItemCount(int(notice["goodsType"].toInt()), notice["goodsCnt"].toInt());
  room.seatChanged(seat);
  if (!seat.isSelf) return;
  // The call is needed even with 0 seconds left, because startCountdown() also ends the button's
  // wait for the server's reply.
  if (SkillButton* button = room.part<SkillBar>()->button(int(notice["propType"].toInt())))
    button->startCountdown(std::max(secondsLeft, 0.), totalSeconds);
}

// Works out how much of the prop is left from its start time. With a lifeTime of 10 seconds and a
// message handled 3 seconds after startTime, the seat gets 7 seconds.
void handleUsedProp(Room& room, SeatRecord& seat, const Value& notice) {
  const int propId = int(notice["propType"].toInt());
  const double activeSeconds = secondsFromMillis(notice["lifeTime"]);
  // If the start lies slightly ahead of the room's clock, the result is 0, so that the prop can't
  // last longer than activeSeconds.
  const double elapsed =
      std::max(0., room.clock.now() - room.clock.toRoomTime(notice["startTime"]));
  if (elapsed >= activeSeconds) return;
  // Only the lock and the fury are stored in the seat. Other props get just the countdown and the
  // plate.
  if (isGunProp(propId) && !seat.specialWeapon) {  // a special weapon has priority
    seat.runningPropId = propId;
    seat.propSecondsLeft = activeSeconds - elapsed;
    if (propId == KelporaDef::Prop_Violent && seat.isSelf) {
      sounds().playEffect("KuangBaoSkill");
      // The tip tells the player to tap the screen to choose where to attack. It is left out for a
      // skin with autoLock.
      if (!tables().skins.skinOrDefault(seat.skinId).autoLock) newTip("点击屏幕定点攻击");
    }
  }
  // The cooldown of a freeze is longer than the freeze itself.
  const double countdownSeconds =
      propId == KelporaDef::Prop_Frozen ? secondsFromMillis(notice["cdTime"]) : activeSeconds;
  // For example, a freeze with a cdTime of 15 seconds that started 3 seconds ago passes 12 of 15,
  // so the ring starts at 80 percent.
  updateItemAndButton(room, seat, notice, countdownSeconds - elapsed, countdownSeconds);
  if (countdownSeconds > elapsed) showPropName(room, seat, propId);
}

// A lamp flies to the place where the summoned fish appears, and arrives at the same time.
void sendLamp(Room& room, const SeatRecord& seat, Vec2 to, double flightSeconds) {
  // The lamp leaves this much time for the burst. With flightSeconds of 2 it moves for 1.7
  // seconds. At 0.3 or less, also below 0, only the burst is shown.
  constexpr double kBurstSeconds = 0.3;
  Node& effectLayer = *room.part<Coins>();
  const Vec2 from = room.fieldView.gunFoot(seat.seatNumber);
  const auto burst = [&effectLayer, to] { showEffect("lampBurst", effectLayer, to); };
  if (flightSeconds <= kBurstSeconds) return burst();
  showEffect("lamp", effectLayer, from)
      .runAction(sequence(moveTo(flightSeconds - kBurstSeconds, to), call(burst), removeSelf()));
}

void handleSummon(Room& room, SeatRecord& seat, const Value& notice) {
  const int propId = int(notice["propType"].toInt());
  // The winnings, the lamp and the extra effect below all use this point, already converted to the
  // view of the own seat.
  const Vec2 position = room.fieldView.flipForOwnSeat(serverPointOf(notice));
  sounds().playEffect("SummonEffect");
  Winnings(room, seat, itemsOf(notice["awardId"], notice["awardCnt"])).flyToWinner(position);
  // Unlike in handleUsedProp(), no elapsed time is subtracted, so the ring starts full.
  const double cooldownSeconds = secondsFromMillis(notice["cdTime"]);
  updateItemAndButton(room, seat, notice, cooldownSeconds, cooldownSeconds);
  showPropName(room, seat, propId);
  // The difference is negative if the message is handled after activedTime. sendLamp() accepts
  // that.
  sendLamp(room, seat, position, room.clock.toRoomTime(notice["activedTime"]) - room.clock.now());
  // Only the zone's own summon prop gets this effect. The text in summonEffect just switches it
  // on, since the effect shown is always "seagod".
  if (propId == room.zone.summonPropId && !room.zone.summonEffect.empty())
    showEffect("seagod", *room.part<Coins>(), position - Vec2{0, 100});
}

// Initialising this constant registers the handlers, so its value isn't read.
const bool areHandlersAdded = Room::addHandlers({
    {"kvor_user_prop", handleUsedProp},
    {"kvor_user_prop_summon", handleSummon},
    {"kvor_user_prop_fail",
     [](Room& room, const Value& notice) {
       // Lets the player tap this button again at once, instead of after its reply timeout.
       if (auto* button = room.part<SkillBar>()->button(int(notice["propType"].toInt())))
         button->handleRefusal();
     }},
});

}  // namespace
