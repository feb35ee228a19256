/*
 * Decides what happens when a fish that pays conches is caught. The rule at the end calls
 * startGameOrPay(), which adds up the conches, builds the prize and looks up the game by the name
 * of the fish. The prize is then paid at once or given to the game. The dice differ: their conches
 * are paid before the game, which starts with an empty prize.
 */
#include "module/kelpora/script/bonus/Conches.h"

#include <algorithm>

#include "engine/node/Actions.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/sdk/pb/Cmd.h"

namespace {

struct ConchGame {
  std::string_view fishName, popupKey, signEffect;
};
constexpr ConchGame kConchGames[] = {{"longnv", kDicePopup, "diceSign"},
                                     {"longwang", kReelsPopup, "reelsSign"},
                                     {"jinjielongwang", kReelsPopup, "reelsSign"},
                                     {"sgcl", "popupAncientStart", "beadsSign"},
                                     {"longtaizi", "popupDragonSoaring", "soaringSign"}};

// Whether another game is in the way: the same one, or one of dice and reels while the other is
// open.
bool isBlocked(const ConchGame& game) {
  // Dice and reels block each other, while the other games are blocked only by themselves.
  const bool isDiceOrReels = game.popupKey == kDicePopup || game.popupKey == kReelsPopup;
  return findPopup(game.popupKey) ||
         (isDiceOrReels && (findPopup(kDicePopup) || findPopup(kReelsPopup)));
}

void payImmediately(const Catch& caught, BonusPrize& prize) {
  // With an empty list pay() opens no window, and the items fly from the fish at once.
  prize.listedItems = Value::list();
  prize.startPosition = caught.position;
  prize.pay();
}

// The slot machine flies from the fish to the middle of the screen, where its window opens.
void flyReels(const Catch& caught) {
  // The flight takes 0.8 s. The window of the reels stays hidden for 1 s, so it appears after the
  // machine has arrived.
  showEffect("flyingReels", caught.coinsLayer(), caught.position + Vec2{0, 150})
      .runAction(moveTo(0.8, FieldView::kMiddle));
}

void startGameOrPay(Catch& caught) {
  const Value& message = caught.message;
  const auto prize = makeConchPrize(caught.room, caught.seat, conchesWonIn(message), message);
  const FishKind* fishKind = tables().fish.getRecordById(int(message["kindId"].toInt()));
  // An unknown kind is searched as an empty name, which no row has, so its prize is paid without a
  // game.
  const auto game = std::ranges::find(kConchGames, fishKind ? std::string_view(fishKind->name) : "",
                                      &ConchGame::fishName);
  if (game == std::end(kConchGames)) return payImmediately(caught, *prize);

  // Only the local player's game can be blocked. For others no window opens, just the sign over
  // the gun.
  const bool isDice = game->popupKey == kDicePopup,
             isGameBlocked = prize->isOwn && isBlocked(*game);
  if (isDice || isGameBlocked) payImmediately(caught, *prize);
  // No window will ask for a bet here, so the server is told at once that there is none (0).
  if (isDice && isGameBlocked)
    return cmd("fish_conch_dice", {{"fishId", message["fishId"]}, {"dice", 0}});
  if (isGameBlocked) return;
  if (game->popupKey == kReelsPopup && prize->isOwn) flyReels(caught);
  // The dice start without conches, since their result isn't known yet.
  startBonusGame(game->popupKey, game->signEffect, message,
                 isDice ? makeConchPrize(caught.room, caught.seat, 0, Value::record()) : prize);
}

const bool areRulesAdded =
    Catch::addRules({.name = "kvor_catch_conch_fish", .skillField = "", .itemsField = ""},
                    {{.hasFlyingCoins = false,
                      .showsWinPlate = false,
                      .countsForBounty = false,
                      .beforeShowing = clearWonCoins,
                      .extraStep = startGameOrPay}});

}  // namespace

int64_t conchesWonIn(const Value& message) {
  int64_t total = 0;
  // The message can hold several amounts, which the reels show on separate panels: 1200 and 300
  // give 1500.
  for (const Value& conches : message["conchDrop"]) total += conches.toInt();
  return total;
}

std::shared_ptr<BonusPrize> makeConchPrize(Room& room, SeatRecord& seat, int64_t conches,
                                           const Value& message) {
  constexpr float kItemTargetX = 590;
  Value items = itemsOf(message["growId"], message["growCnt"]);
  const Value conchItems = Value::list({{{"growId", Grow::KVOR_CONCH_ID}, {"value", conches}}});
  if (conches > 0) items.push(conchItems[0]);
  // Without coins and fish kind, pay() skips the coin burst and the plate, and shows just the list
  // and the flying items.
  auto prize = std::make_shared<BonusPrize>(room, seat, nullptr, 1, 0, 0, items);
  // The list shows the conches alone if there are some, otherwise the other items. Both lists
  // replace the constructor's defaults, so the local player's items fly too.
  prize->listedItems = conches > 0 ? conchItems : items;
  prize->flyingItems = items;
  prize->itemTargetX = kItemTargetX;
  // The count is set to the server's new total, not increased by the win. A message without it,
  // such as the empty one for the dice, leaves the count as it is.
  if (message.has("conch")) seat.setItemCount(Grow::KVOR_CONCH_ID, message["conch"].toInt());
  return prize;
}
