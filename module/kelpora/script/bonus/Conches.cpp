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

struct ConchPlay {
  std::string_view kind, popup, sign;
};
constexpr ConchPlay kPlays[] = {{"longnv", kDicePlay, "diceSign"},
                                {"longwang", kReelsPlay, "reelsSign"},
                                {"jinjielongwang", kReelsPlay, "reelsSign"},
                                {"sgcl", "popupAncientStart", "beadsSign"},
                                {"longtaizi", "popupDragonSoaring", "soaringSign"}};

// Whether another game is in the way: the same one, or one of dice and reels while the other is
// open.
bool isTaken(const ConchPlay& play) {
  const bool isEither = play.popup == kDicePlay || play.popup == kReelsPlay;
  return findPopup(play.popup) || (isEither && (findPopup(kDicePlay) || findPopup(kReelsPlay)));
}

void dropAtOnce(const Catch& caught, BonusPrize& win) {
  win.listed = Value::list();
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
  const auto found =
      std::ranges::find(kPlays, kind ? std::string_view(kind->name) : "", &ConchPlay::kind);
  if (found == std::end(kPlays)) return dropAtOnce(caught, *win);

  const bool isDice = found->popup == kDicePlay, waits = win->isOwn && isTaken(*found);
  if (isDice || waits) dropAtOnce(caught, *win);
  if (isDice && waits) return cmd("fish_conch_dice", {{"fishId", message["fishId"]}, {"dice", 0}});
  if (waits) return;
  if (found->popup == kReelsPlay && win->isOwn) flyReels(caught);
  // The dice start without conches, since their result isn't known yet.
  startBonusGame(found->popup, found->sign, message,
                 isDice ? winConches(caught.room, caught.seat, 0, Value::record()) : win);
}

const bool catches = Catch::addRules(
    {.name = "kvor_catch_conch_fish", .skill = "", .items = ""},
    {{.coins = false, .plate = false, .bounty = false, .prepare = payNothing, .showMore = pay}});

}  // namespace

int64_t conchesOf(const Value& caught) {
  int64_t sum = 0;
  for (const Value& conches : caught["conchDrop"]) sum += conches.toInt();
  return sum;
}

std::shared_ptr<BonusPrize> winConches(Room& room, SeatRecord& seat, int64_t conches,
                                       const Value& message) {
  constexpr float kCounter = 590;
  Value items = itemsOf(message["growId"], message["growCnt"]);
  const Value won = Value::list({{{"growId", Grow::KVOR_CONCH_ID}, {"value", conches}}});
  if (conches > 0) items.push(won[0]);
  auto win = std::make_shared<BonusPrize>(room, seat, nullptr, 1, 0, 0, items);
  win->listed = conches > 0 ? won : items;
  win->flying = items;
  win->counter = kCounter;
  if (message.has("conch")) seat.setItem(Grow::KVOR_CONCH_ID, message["conch"].toInt());
  return win;
}
