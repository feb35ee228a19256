/*
 * Answers the lottery fish message with a plate for the sum and, if lotteryFee is above 0, a card
 * that flies to a counter near the top edge.
 */
#include "module/kelpora/script/catches/Lottery.h"

#include "engine/action/Actions.h"
#include "module/kelpora/script/catches/Plates.h"
#include "module/kelpora/script/effects/Effects.h"

namespace {

// The usual plate is off, because showLottery() puts up its own.
const bool lottery = Catch::addRules({.name = "kvor_lottery_fish_catch",
                                      .win = "fishGold",
                                      .level = "",
                                      .skill = "skilltypeid",
                                      .items = ""},
                                     {{.plate = false, .showMore = [](Catch& caught) {
                                         if (caught.fish.size())
                                           showLottery(caught, caught.fish.front(), caught.message);
                                       }}});

}  // namespace

void flyCard(Room& room, Vec2 from) {
  // The card stays for 0.57 + 0.2 = 0.77 s, flies for 0.5 s and then removes itself.
  constexpr double kShownSeconds = 0.57, kFlightSeconds = 0.5;
  const Vec2 counter{540, room.fieldView.visibleArea().top() - 50};
  showEffect("card", *room.part<Coins>(), from)
      .runAction(
          sequence(wait(kShownSeconds + 0.2), moveTo(kFlightSeconds, counter), removeSelf()));
}

void showLottery(const Catch& caught, const Catch::CaughtFish& prey, const Value& won) {
  // A formation gets no plate, but its card can still fly.
  if (!prey.fish->isFormation) showLotteryPlate(caught.room, caught.seat, prey.win);
  if (won["lotteryFee"].toInt() > 0) flyCard(caught.room, prey.fish->getPosition());
}
