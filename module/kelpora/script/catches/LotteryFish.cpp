/*
 * Shows the win of a lottery fish: a plate with its own sum, and a flying card if the record has a
 * fee. The rule's extra step passes the message itself as the record.
 */
#include "module/kelpora/script/catches/LotteryFish.h"

#include "engine/node/Actions.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/wins/Plates.h"

namespace {

// As a sum field is named, handleCatch() doesn't correct the sum by the new gold total.
const bool areRulesAdded =
    Catch::addRules({.name = "kvor_lottery_fish_catch",
                     .wonCoinsField = "fishGold",
                     .cannonLevelField = "",
                     .skillField = "skilltypeid",
                     .itemsField = ""},
                    {{.showsWinPlate = false, .extraStep = [](Catch& caught) {
                        // The list is empty if the fish had already left the field.
                        if (caught.fishList.size())
                          showLotteryWin(caught, caught.fishList.front(), caught.message);
                      }}});

}  // namespace

void showFlyingLotteryCard(Room& room, Vec2 from) {
  constexpr double kShownSeconds = 0.57, kFlightSeconds = 0.5;
  const Vec2 counterPosition{540, room.fieldView.visibleArea().top() - 50};
  showEffect("card", *room.part<Coins>(), from)
      .runAction(sequence(wait(kShownSeconds + 0.2), moveTo(kFlightSeconds, counterPosition),
                          removeSelf()));
}

void showLotteryWin(const Catch& caught, const Catch::CaughtFish& caughtFish,
                    const Value& lotteryRecord) {
  // A formation gets no plate, but its card can still fly.
  if (!caughtFish.fish->isFormation)
    showLotteryWinPlate(caught.room, caught.seat, caughtFish.wonCoins);
  if (lotteryRecord["lotteryFee"].toInt() > 0)
    showFlyingLotteryCard(caught.room, caughtFish.fish->getPosition());
}
