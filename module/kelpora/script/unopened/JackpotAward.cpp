// Shows a prize of the lottery. A first prize fills the screen, the others are shown on a plate. If
// another player has won, the plate is small and over his seat. Only JackpotSlot uses this.
// The game doesn't open it yet.
#include "engine/action/Actions.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/animations/WinAnimations.h"
#include "module/kelpora/script/animations/Winnings.h"
#include "module/kelpora/script/coins/Coins.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/effects/Numbers.h"
#include "module/kelpora/script/unopened/JackpotSlot.h"

namespace {

constexpr double kFirstPaid = 6, kPaid = 4, kBonus = 4.5;  // s

void showFirst(Room& room, const SeatRecord& seat, const JackpotResult& won) {
  Node& show = showEffect("firstPrize", *room.part<WinAnimations>(), FieldView::kMiddle);
  setEffectText(show, "name", "恭喜 " + seat.nickName + " 赢得 " + won.shareText(), 900);
  effectPart(show, "amount")
      .runAction(sequence(countTo(1.5, won.coins / 10, won.coins), call([&show, coins = won.coins] {
                            setEffectText(show, "amount", withCommas(coins));
                          })));
}

void showPlate(Room& room, const SeatRecord& seat, const JackpotResult& won) {
  const bool second = won.grade == JackpotResult::Second;
  const char* effect = seat.isSelf ? (second ? "ownSecondPrize" : "ownThirdPrize")
                                   : (second ? "secondPrize" : "thirdPrize");
  const Vec2 place = seat.isSelf ? FieldView::kMiddle : room.fieldView.inFrontOf(seat.seat, 180);
  setEffectText(showEffect(effect, *room.part<Coins>(), place), "amount", withCommas(won.coins));
}

}  // namespace

void celebrate(Room& room, const JackpotResult& won) {
  SeatRecord* seat = room.seat(won.seat);
  if (!seat || !won.isWon()) return;
  const bool first = won.grade == JackpotResult::First;
  first ? showFirst(room, *seat, won) : showPlate(room, *seat, won);

  Coins& coins = *room.part<Coins>();
  const auto give = [&coins](Winnings winnings, double delay) {
    const auto held = std::make_shared<Winnings>(std::move(winnings));
    coins.performWithDelay([held] { held->fall(FieldView::kMiddle); }, delay);
  };
  give({room, *seat, Value::list({{{"growId", Grow::GOLD}, {"value", won.coins}}})},
       first ? kFirstPaid : kPaid);
  for (const auto& [winner, items] : won.bonuses)
    if (SeatRecord* other = room.seat(winner)) give({room, *other, items}, kBonus);
}
