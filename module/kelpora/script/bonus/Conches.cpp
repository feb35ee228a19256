#include "module/kelpora/script/bonus/Conches.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/sdk/pb/Cmd.h"

namespace {

struct ConchGame {
  std::string_view kind, popup, sign;
};
constexpr ConchGame kConchGames[] = {{"longnv", kDicePopup, "diceSign"},
                                     {"longwang", kReelsPopup, "reelsSign"},
                                     {"jinjielongwang", kReelsPopup, "reelsSign"},
                                     {"sgcl", "popupAncientStart", "beadsSign"},
                                     {"longtaizi", "popupDragonSoaring", "soaringSign"}};

// Whether another game is in the way: the same one, or one of dice and reels while the other is
// open.
bool isBlocked(const ConchGame& game) {
  const bool isDiceOrReels = game.popup == kDicePopup || game.popup == kReelsPopup;
  return findPopup(game.popup) ||
         (isDiceOrReels && (findPopup(kDicePopup) || findPopup(kReelsPopup)));
}

void dropImmediately(const Catch& caught, BonusPrize& win) {
  win.listedItems = Value::list();
  win.from = caught.from;
  win.settle();
}

// The slot machine flies from the fish to the middle of the screen, where its window opens.
void flyReels(const Catch& caught) {
  showEffect("flyingReels", caught.coins(), caught.from + Vec2{0, 150})
      .runAction(moveTo(0.8, FieldView::kMiddle));
}

void pay(Catch& caught) {
  const Value& message = caught.message;
  const auto win = winConches(caught.room, caught.seat, conchesOf(message), message);
  const FishKind* kind = tables().fish.getRecordById(int(message["kindId"].toInt()));
  const auto game =
      std::ranges::find(kConchGames, kind ? std::string_view(kind->name) : "", &ConchGame::kind);
  if (game == std::end(kConchGames)) return dropImmediately(caught, *win);

  const bool isDice = game->popup == kDicePopup, mustWait = win->isOwn && isBlocked(*game);
  if (isDice || mustWait) dropImmediately(caught, *win);
  if (isDice && mustWait)
    return cmd("fish_conch_dice", {{"fishId", message["fishId"]}, {"dice", 0}});
  if (mustWait) return;
  if (game->popup == kReelsPopup && win->isOwn) flyReels(caught);
  // The dice start without conches, since their result isn't known yet.
  startBonusGame(game->popup, game->sign, message,
                 isDice ? winConches(caught.room, caught.seat, 0, Value::record()) : win);
}

const bool catches = Catch::addRules({.name = "kvor_catch_conch_fish", .skill = "", .items = ""},
                                     {{.coins = false,
                                       .plate = false,
                                       .countsForBounty = false,
                                       .prepare = payNothing,
                                       .showMore = pay}});

}  // namespace

int64_t conchesOf(const Value& caught) {
  int64_t total = 0;
  for (const Value& conches : caught["conchDrop"]) total += conches.toInt();
  return total;
}

std::shared_ptr<BonusPrize> winConches(Room& room, SeatRecord& seat, int64_t conches,
                                       const Value& message) {
  constexpr float kCounterX = 590;
  Value items = itemsOf(message["growId"], message["growCnt"]);
  const Value conchItems = Value::list({{{"growId", Grow::KVOR_CONCH_ID}, {"value", conches}}});
  if (conches > 0) items.push(conchItems[0]);
  auto win = std::make_shared<BonusPrize>(room, seat, nullptr, 1, 0, 0, items);
  win->listedItems = conches > 0 ? conchItems : items;
  win->flyingItems = items;
  win->counterX = kCounterX;
  if (message.has("conch")) seat.setItem(Grow::KVOR_CONCH_ID, message["conch"].toInt());
  return win;
}
