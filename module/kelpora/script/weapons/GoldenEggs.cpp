/*
 * Keeps a button for each unopened egg beside its owner's gun and connects it with the catch that
 * won it. A catch runs giveEgg(), which lets a picture fly to the next free place and calls add()
 * on arrival, or calls add() directly for an egg that the server sends again. The children of the
 * node are the only record of the eggs: their name holds the id, their tag the seat, and their
 * position marks a place as taken.
 */
#include "module/kelpora/script/weapons/GoldenEggs.h"

#include <algorithm>

#include "engine/layout/Layout.h"
#include "engine/node/Sprite.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/utils/Units.h"
#include "module/kelpora/script/weapons/Pickup.h"
#include "module/kelpora/script/weapons/TimedButton.h"
#include "module/public/script/mvc/Parts.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// An id of 7 gives "Egg7". add() and remove() must both use this name, since it is the only way to
// find an egg.
std::string nodeNameOf(int64_t eggId) { return "Egg" + std::to_string(eggId); }

}  // namespace

// After `cleared` the server sends the unopened eggs again.
GoldenEggs::GoldenEggs(Room& room) : room_(room) {
  room.cleared.connect(this, [this] {
    if (room_.awaitsState()) removeAllChildren();
  });
  room.playerLeft.connect(this, [this](int seatNumber) {
    for (const auto& egg : getChildren())
      if (egg->getTag() == seatNumber) egg->removeFromParent();
  });
}

// In a row from the gun towards the middle of the screen.
Vec2 GoldenEggs::freePosition(int seatNumber) const {
  // The first place is 100 points beside the gun and the next ones follow at 190, 280 and so on,
  // to the right for a seat on the left and to the left otherwise. Gaps are filled first: if the
  // egg at 190 is gone, the next one goes there.
  constexpr float kFirstDistance = 100, kEggDistance = 90;
  const float directionX = room_.fieldView.isLeft(seatNumber) ? 1 : -1;
  // Comparing exactly works because every position comes from the same start and the same
  // additions. Eggs that are moved or animated would no longer count as taken.
  const auto isTaken = [&](Vec2 position) {
    return std::ranges::any_of(
        getChildren(), [position](const auto& egg) { return egg->getPosition() == position; });
  };
  Vec2 freePoint =
      room_.fieldView.inFrontOf(seatNumber, 130) + Vec2{kFirstDistance * directionX, 0};
  while (isTaken(freePoint)) freePoint.x += kEggDistance * directionX;
  return freePoint;
}

void GoldenEggs::add(const SeatRecord& seat, int64_t eggId, double secondsLeft) {
  // An egg that is sent twice keeps its first button and its running countdown.
  if (findChild(nodeNameOf(eggId))) return;
  const Vec2 position = freePosition(seat.seatNumber);
  Node& button = addChild(loadLayout("kelpora/res/weapons/Egg.csb"), 0, nodeNameOf(eggId));
  // The tag is how the handler of playerLeft finds the eggs of a seat.
  button.setTag(seat.seatNumber);
  button.setPosition(position);
  // Only the owner can open his egg. For the others the button is just a picture that disappears
  // when the time is over.
  if (seat.isSelf)
    return setUpTimedButton(button, secondsLeft,
                            [eggId] { cmd("fish_open_egg", {{"eggId", eggId}}); });
  Parts(button).part("Button").setTouchEnabled(false);
  button.performWithDelay([&button] { button.removeFromParent(); }, secondsLeft);
}

void GoldenEggs::remove(int64_t eggId) {
  if (Node* button = findChild(nodeNameOf(eggId))) button->removeFromParent();
}

REGISTER_ROOM_PART(GoldenEggs, RoomLayer::Seats);

namespace {

// The time runs from the server's message on.
void addEgg(Room& room, const SeatRecord& seat, const Value& eggRecord, double elapsed = 0) {
  room.part<GoldenEggs>()->add(seat, eggRecord["eggId"].toInt(),
                               secondsFromMillis(eggRecord["residueTime"]) - elapsed);
}

void giveEgg(Catch& caught) {
  Room& room = caught.room;
  // If `dead` is false, the fish was caught earlier, and the server sends its unopened egg again.
  if (!caught.message["dead"].toBool()) return addEgg(room, caught.seat, caught.message);
  // The callback runs after the flight, so it keeps a copy of the message. The flight time is
  // subtracted there, because the egg's time has been running since the message arrived.
  flyToOwner(room, caught.seat, make<Sprite>("game/popup/picV213_game_egg.png"), caught.position,
             room.part<GoldenEggs>()->freePosition(caught.seat.seatNumber), kFishDeathSeconds,
             [&room, eggRecord = caught.message](SeatRecord& seat) {
               addEgg(room, seat, eggRecord, kPickupSeconds);
             });
}

// The prize comes only when the egg is opened, so this catch shows neither coins nor a win plate;
// the egg is given in the extra step.
const bool areRulesAdded = Catch::addRules(
    {.name = "fish_egg_catch", .fishField = "eggId", .cannonLevelField = "", .skillField = ""},
    {{.hasFlyingCoins = false,
      .itemDelay = 0.5,
      .showsWinPlate = false,
      .beforeShowing = clearWonCoins,
      .extraStep = giveEgg}});

const bool areHandlersAdded = Room::addHandlers({
    {"fish_open_egg_fail",
     [](Room& room, const Value& notice) {
       // Only this code removes the egg; after any other failure its button stays.
       if (notice["failId"] == 1) room.part<GoldenEggs>()->remove(notice["eggId"].toInt());
     }},
});

}  // namespace
