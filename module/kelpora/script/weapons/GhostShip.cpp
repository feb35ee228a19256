// The ghost ship that a player has called crosses the room. The fish that it hits are reported as a
// catch, see CommonCatches.cpp.
#include "engine/action/Actions.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/coins/Coins.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/Units.h"

namespace {

void sail(Room& room, const Value& call) {
  constexpr float kBeyond = 300, kMiddle = 360;
  const bool isGolden = call["shipmasterId"].toInt() == 1;
  Coins& drops = *room.part<Coins>();
  Node& ship = drops.addChild(make<Node>(), -1, "GhostShip");
  showEffect("ghostShipWake", ship, {-300, 30});
  showEffect(isGolden ? "goldenGhostShip" : "ghostShip", ship, {50, 50});
  ship.setPosition(-kBeyond, kMiddle);
  ship.runAction(
      sequence(moveTo(secondsOf(call["animTime"]), {FieldView::kField.width + kBeyond, kMiddle}),
               removeSelf()));
  showEffect("ghostShipComes", drops, {640, kMiddle + 250});
  for (const char* sound : {"GhostShipAni", "GhostShipBtn"}) sounds().playEffect(sound);
}

const bool ship = Room::addHandlers({
    {"fish_call_ghost_ship",
     [](Room& room, SeatRecord& seat, const Value& call) {
       if (seat.isSelf) seat.setItem(Grow::DRAGON_BALL_GREEN_ID, call["dragonBallGreen"].toInt());
       sail(room, call);
     }},
});

}  // namespace
