#include "module/kelpora/script/weapons/Pickup.h"

#include "engine/action/Actions.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"

void flyToHand(Room& room, const SeatRecord& winner, Ref<Node> icon, Vec2 from, Vec2 to,
               double delay, std::function<void(SeatRecord&)> arrived) {
  Node& flying = room.part<HeldWeapons>()->addChild(std::move(icon), 1);
  const float scale = flying.getScale();
  flying.setPosition(from);
  const auto arrive = [&room, id = winner.userId, arrived = std::move(arrived)] {
    if (SeatRecord* seat = room.roomData.getPlayerInfoByUserId(id)) arrived(*seat);
  };
  flying.runAction(sequence(wait(delay), scaleTo(0.2, 1.3f * scale),
                            spawn(scaleTo(0.5, scale), moveTo(0.5, to)), call(arrive),
                            removeSelf()));
}
