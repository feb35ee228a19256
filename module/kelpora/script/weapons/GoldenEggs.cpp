#include "module/kelpora/script/weapons/GoldenEggs.h"

#include <algorithm>

#include "engine/draw/Sprite.h"
#include "engine/layout/Layout.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/utils/Units.h"
#include "module/kelpora/script/weapons/Pickup.h"
#include "module/kelpora/script/weapons/TimedButton.h"
#include "module/public/script/mvc/Parts.h"
#include "module/sdk/pb/Cmd.h"

namespace {

std::string nameOf(int64_t eggId) { return "Egg" + std::to_string(eggId); }

}  // namespace

// After `cleared` the server sends the unopened eggs again.
GoldenEggs::GoldenEggs(Room& room) : room_(room) {
  room.cleared.connect(this, [this] {
    if (room_.awaitsState()) removeAllChildren();
  });
  room.playerLeft.connect(this, [this](int seat) {
    for (const auto& egg : getChildren())
      if (egg->getTag() == seat) egg->removeFromParent();
  });
}

// In a row from the gun towards the middle of the screen.
Vec2 GoldenEggs::freePosition(int seat) const {
  constexpr float kFirstDistance = 100, kStep = 90;
  const float inward = room_.fieldView.isLeft(seat) ? 1 : -1;
  const auto isTaken = [&](Vec2 position) {
    return std::ranges::any_of(
        getChildren(), [position](const auto& egg) { return egg->getPosition() == position; });
  };
  Vec2 freePoint = room_.fieldView.inFrontOf(seat, 130) + Vec2{kFirstDistance * inward, 0};
  while (isTaken(freePoint)) freePoint.x += kStep * inward;
  return freePoint;
}

void GoldenEggs::add(const SeatRecord& seat, int64_t eggId, double seconds) {
  if (findChild(nameOf(eggId))) return;
  const Vec2 position = freePosition(seat.seat);
  Node& button = addChild(loadLayout("kelpora/res/weapons/Egg.csb"), 0, nameOf(eggId));
  button.setTag(seat.seat);
  button.setPosition(position);
  if (seat.isSelf)
    return pressAfter(button, seconds, [eggId] { cmd("fish_open_egg", {{"eggId", eggId}}); });
  Parts(button).part("Button").setTouchEnabled(false);
  button.performWithDelay([&button] { button.removeFromParent(); }, seconds);
}

void GoldenEggs::remove(int64_t eggId) {
  if (Node* button = findChild(nameOf(eggId))) button->removeFromParent();
}

REGISTER_ROOM_PART(GoldenEggs, RoomLayer::Seats);

namespace {

// The time runs from the server's message on.
void add(Room& room, const SeatRecord& seat, const Value& prize, double elapsed = 0) {
  room.part<GoldenEggs>()->add(seat, prize["eggId"].toInt(),
                               secondsOf(prize["residueTime"]) - elapsed);
}

void giveEgg(Catch& caught) {
  Room& room = caught.room;
  // If `dead` is false, the fish was caught earlier, and the server sends its unopened egg again.
  if (!caught.message["dead"].toBool()) return add(room, caught.seat, caught.message);
  flyToHand(room, caught.seat, make<Sprite>("game/popup/picV213_game_egg.png"), caught.from,
            room.part<GoldenEggs>()->freePosition(caught.seat.seat), kFishDeathSeconds,
            [&room, prize = caught.message](SeatRecord& seat) {
              add(room, seat, prize, kPickupSeconds);
            });
}

const bool catches = Catch::addRules(
    {.name = "fish_egg_catch", .fish = "eggId", .level = "", .skill = ""}, {{.coins = false,
                                                                             .itemsAfter = 0.5,
                                                                             .plate = false,
                                                                             .prepare = payNothing,
                                                                             .showMore = giveEgg}});

const bool eggs = Room::addHandlers({
    {"fish_open_egg_fail",
     [](Room& room, const Value& notice) {
       if (notice["failId"] == 1) room.part<GoldenEggs>()->remove(notice["eggId"].toInt());
     }},
});

}  // namespace
