/*
 * Runs the whole flight as one action sequence on the icon, which waits, grows to 1.3 times its
 * size, shrinks back while it moves, and then removes itself.
 */
#include "module/kelpora/script/weapons/Pickup.h"

#include "engine/node/Actions.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"

void flyToOwner(Room& room, const SeatRecord& winner, Ref<Node> icon, Vec2 from, Vec2 to,
                double delay, std::function<void(SeatRecord&)> onArrived) {
  Node& flyingIcon = room.part<HeldWeapons>()->addChild(std::move(icon), 1);
  const float scale = flyingIcon.getScale();
  flyingIcon.setPosition(from);
  // Keeps the user id instead of the seat record, because the player can leave during the flight.
  const auto arrive = [&room, userId = winner.userId, onArrived = std::move(onArrived)] {
    if (SeatRecord* seat = room.roomData.getPlayerInfoByUserId(userId)) onArrived(*seat);
  };
  // The 0.2 and 0.5 seconds must add up to the 0.7 in kPickupSeconds.
  flyingIcon.runAction(sequence(wait(delay), scaleTo(0.2, 1.3f * scale),
                                together(scaleTo(0.5, scale), moveTo(0.5, to)), call(arrive),
                                removeSelf()));
}
