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

std::string nameOf(int64_t egg) { return "Egg" + std::to_string(egg); }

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
Vec2 GoldenEggs::place(int seat) const {
  constexpr float kFirst = 100, kStep = 90;
  const float inward = room_.fieldView.isLeft(seat) ? 1 : -1;
  const auto isTaken = [&](Vec2 at) {
    return std::ranges::any_of(getChildren(),
                               [at](const auto& egg) { return egg->getPosition() == at; });
  };
  Vec2 free = room_.fieldView.inFrontOf(seat, 130) + Vec2{kFirst * inward, 0};
  while (isTaken(free)) free.x += kStep * inward;
  return free;
}

void GoldenEggs::add(const SeatRecord& seat, int64_t egg, double seconds) {
  if (findChild(nameOf(egg))) return;
  const Vec2 at = place(seat.seat);
  Node& button = addChild(loadLayout("kelpora/res/weapons/Egg.csb"), 0, nameOf(egg));
  button.setTag(seat.seat);
  button.setPosition(at);
  if (seat.isSelf)
    return pressAfter(button, seconds, [egg] { cmd("fish_open_egg", {{"eggId", egg}}); });
  Parts(button).part("Button").setTouchEnabled(false);
  button.performWithDelay([&button] { button.removeFromParent(); }, seconds);
}

void GoldenEggs::remove(int64_t egg) {
  if (Node* button = findChild(nameOf(egg))) button->removeFromParent();
}

REGISTER_ROOM_PART(GoldenEggs, RoomLayer::Seats);

namespace {

// The time runs from the server's message on.
void add(Room& room, const SeatRecord& seat, const Value& won, double passed = 0) {
  room.part<GoldenEggs>()->add(seat, won["eggId"].toInt(), secondsOf(won["residueTime"]) - passed);
}

void give(Catch& caught) {
  Room& room = caught.room;
  // If `dead` is false, the fish was caught earlier, and the server sends its unopened egg again.
  if (!caught.message["dead"].toBool()) return add(room, caught.seat, caught.message);
  flyToHand(room, caught.seat, make<Sprite>("game/popup/picV213_game_egg.png"), caught.from,
            room.part<GoldenEggs>()->place(caught.seat.seat), kAfterFish,
            [&room, won = caught.message](SeatRecord& seat) { add(room, seat, won, kPickedUp); });
}

const bool catches = Catch::addRules(
    {.name = "fish_egg_catch", .fish = "eggId", .level = "", .skill = ""},
    {{.coins = false, .itemsAfter = 0.5, .plate = false, .prepare = payNothing, .showMore = give}});

const bool eggs = Room::addHandlers({
    {"fish_open_egg_fail",
     [](Room& room, const Value& refused) {
       if (refused["failId"] == 1) room.part<GoldenEggs>()->remove(refused["eggId"].toInt());
     }},
});

}  // namespace
