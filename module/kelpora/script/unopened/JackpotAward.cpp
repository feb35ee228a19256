// Shows a prize of the lottery. A first prize fills the screen, the others are shown on a plate. If
// another player has won, the plate is small and over his seat. Only JackpotSlot uses this.
// The game doesn't open it yet.
#include "engine/node/Actions.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/unopened/JackpotSlot.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/Numbers.h"
#include "module/kelpora/script/wins/Coins.h"
#include "module/kelpora/script/wins/WinAnimations.h"
#include "module/kelpora/script/wins/Winnings.h"

namespace {

// Seconds from the start of the display until the coins or items fly. With a first prize the
// bonuses fly 1.5 s before the winner's coins, otherwise 0.5 s after them.
constexpr double kFirstPrizeDelay = 6, kPrizeDelay = 4, kBonusDelay = 4.5;

// The amount counts up from a tenth of the prize, so 500,000 starts at 50,000 and takes 1.5 s.
void showFirstPrize(Room& room, const SeatRecord& seat, const JackpotResult& result) {
  Node& effect = showEffect("firstPrize", *room.part<WinAnimations>(), FieldView::kMiddle);
  setEffectText(effect, "name", "恭喜 " + seat.nickName + " 赢得 " + result.poolShareText(), 900);
  effectPart(effect, "amount")
      .runAction(sequence(countTo(1.5, result.coins / 10, result.coins),
                          call([&effect, coins = result.coins] {
                            // Writes the exact total with commas once the count has ended. The
                            // coins are captured by value because the reference to the result may
                            // be gone by then.
                            setEffectText(effect, "amount", withCommas(coins));
                          })));
}

// Each winning grade other than First and Second gets the plate of the third prize, even one above
// Third.
void showPlate(Room& room, const SeatRecord& seat, const JackpotResult& result) {
  const bool isSecondPrize = result.grade == JackpotResult::Second;
  const char* effectName = seat.isSelf ? (isSecondPrize ? "ownSecondPrize" : "ownThirdPrize")
                                       : (isSecondPrize ? "secondPrize" : "thirdPrize");
  const Vec2 position =
      seat.isSelf ? FieldView::kMiddle : room.fieldView.inFrontOf(seat.seatNumber, 180);
  setEffectText(showEffect(effectName, *room.part<Coins>(), position), "amount",
                withCommas(result.coins));
}

}  // namespace

// If the winner's seat is empty or the grade wins nothing, nothing is shown and the bonuses aren't
// paid either.
void showJackpotPrize(Room& room, const JackpotResult& result) {
  SeatRecord* seat = room.seat(result.seatNumber);
  if (!seat || !result.isWon()) return;
  const bool isFirstPrize = result.grade == JackpotResult::First;
  isFirstPrize ? showFirstPrize(room, *seat, result) : showPlate(room, *seat, result);

  Coins& coins = *room.part<Coins>();
  // The winnings are built now but fly later. The shared pointer lets copies of the callback share
  // one Winnings object. The timer runs on the Coins node, so it doesn't depend on the slot
  // machine.
  const auto payLater = [&coins](Winnings winnings, double delay) {
    const auto keptWinnings = std::make_shared<Winnings>(std::move(winnings));
    coins.performWithDelay([keptWinnings] { keptWinnings->flyToWinner(FieldView::kMiddle); },
                           delay);
  };
  payLater({room, *seat, Value::list({{{"growId", Grow::GOLD}, {"value", result.coins}}})},
           isFirstPrize ? kFirstPrizeDelay : kPrizeDelay);
  // A bonus for a seat that is empty now is skipped.
  for (const auto& [seatNumber, items] : result.bonuses)
    if (SeatRecord* otherSeat = room.seat(seatNumber))
      payLater({room, *otherSeat, items}, kBonusDelay);
}
