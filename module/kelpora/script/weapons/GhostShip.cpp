// The ghost ship that a player has called crosses the room. The fish that it hits are reported as a
// catch, see CommonCatches.cpp.
#include "engine/node/Actions.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/Units.h"
#include "module/kelpora/script/wins/Coins.h"

namespace {

// Moves the ship from 300 points left of the field to 300 points right of it, so that it appears
// and vanishes out of sight. The wake and the ship are children of one node, which carries both
// along and removes them together at the end.
void sail(Room& room, const Value& message) {
  constexpr float kOutsideDistance = 300, kMiddleY = 360;
  const bool isGolden = message["shipmasterId"].toInt() == 1;
  Coins& coinsLayer = *room.part<Coins>();
  Node& ship = coinsLayer.addChild(make<Node>(), -1, "GhostShip");
  showEffect("ghostShipWake", ship, {-300, 30});
  showEffect(isGolden ? "goldenGhostShip" : "ghostShip", ship, {50, 50});
  ship.setPosition(-kOutsideDistance, kMiddleY);
  ship.runAction(sequence(moveTo(secondsFromMillis(message["animTime"]),
                                 {FieldView::kFieldSize.width + kOutsideDistance, kMiddleY}),
                          removeSelf()));
  // Added to the layer and not to the ship, so the announcement doesn't travel with it.
  showEffect("ghostShipComes", coinsLayer, {640, kMiddleY + 250});
  for (const char* sound : {"GhostShipAni", "GhostShipBtn"}) sounds().playEffect(sound);
}

const bool areHandlersAdded = Room::addHandlers({
    {"fish_call_ghost_ship",
     [](Room& room, SeatRecord& seat, const Value& message) {
       // The message contains the new count, not a difference, and it is stored only for the
       // player's own seat.
       if (seat.isSelf)
         seat.setItemCount(Grow::DRAGON_BALL_GREEN_ID, message["dragonBallGreen"].toInt());
       sail(room, message);
     }},
});

}  // namespace
