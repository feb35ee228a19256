/*
 * Describes both races as rows of one constant table and implements the steps they share, so that
 * callers need no branch for each race. raceOf() finds a row by its zone, and the strings in the
 * row select the messages, the popups and the fields of the server's record. requestInfo() loads
 * that record, and isOver(), the button texts and the price all read it, so they are only as fresh
 * as the last update. enter() goes straight into the room unless the race is over; then
 * payForRestart() has to succeed first.
 */
#include "module/kelpora/script/tasks/Race.h"

#include <algorithm>

#include "engine/scene/Director.h"
#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Requests.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/utils/Amounts.h"

// The two servers' records name the same things differently, for example the state is "matchState"
// in one and "state" in the other. serverDataField is a pointer to a member, so a row leads to the
// live data and holds no copy.
const std::array<RaceKind, 2> kRaces{{{.zoneId = Zone::GoldRace,
                                       .serverDataField = &FishRooms::goldRace,
                                       .mainPopup = "popupGoldCoinRace",
                                       .tasksPopup = "popupGoldCoinRaceTask",
                                       .resultPopup = "popupGoldCoinRaceResult",
                                       .infoRequest = "fish_match_info",
                                       .taskInfoRequest = "fish_match_task_info",
                                       .restartRequest = "fish_match_restart",
                                       .stateField = "matchState",
                                       .costField = "spendDiamond",
                                       .currencyName = "钻石",
                                       .currencyId = Grow::DIAMOND,
                                       .notEnoughMoneyPopup = "lackofdiamond",
                                       .figureName = "jinchan"},
                                      {.zoneId = Zone::ScoreRace,
                                       .serverDataField = &FishRooms::scoreRace,
                                       .mainPopup = "popupPointRace",
                                       .tasksPopup = "popupPointRaceTask",
                                       .resultPopup = "popupPointRaceResult",
                                       .infoRequest = "fish_score_zone_info",
                                       .taskInfoRequest = "fish_score_zone_task_info",
                                       .restartRequest = "fish_score_zone_restart",
                                       .stateField = "state",
                                       .costField = "spendGold",
                                       .currencyName = "金币",
                                       .currencyId = Grow::GOLD,
                                       .notEnoughMoneyPopup = "lackofgold",
                                       .figureName = "sunwukong"}}};

namespace {

// What the player can do: start for free, continue, or pay for a new start.
enum AttemptState { FreeStart, Running, Over };

}  // namespace

// The result points into kRaces, so it can be kept for as long as the program runs.
const RaceKind* raceOf(int zoneId) {
  const auto found = std::ranges::find(kRaces, zoneId, &RaceKind::zoneId);
  return found == kRaces.end() ? nullptr : &*found;
}

FishRace& RaceKind::serverData() const { return data().fishRooms.*serverDataField; }

bool RaceKind::isOver() const { return matchInfo()[stateField].toInt() == Over; }

void RaceKind::requestInfo(const Node& owner, ReplyCallback done) const {
  // Only the message of the gold race carries the game id; the other is sent with an empty record.
  const bool needsGameId = serverDataField == &FishRooms::goldRace;
  loadFromServer(owner, infoRequest,
                 needsGameId ? Value{{"gameId", Kelpora::kId}} : Value::record(), std::move(done));
}

std::string RaceKind::enterButtonText() const {
  // FreeStart is 0, so a record without a state has to be sorted out before the number is read.
  if (!matchInfo().has(stateField)) return "";
  switch (matchInfo()[stateField].toInt()) {
    case FreeStart:
      return "免费挑战";
    case Running:
      return "继续挑战";
    case Over:
      // If the race is over but no price is known, control leaves the switch and the result is "",
      // as for an unknown state.
      if (matchInfo().has(costField)) return restartButtonText();
  }
  return "";
}

std::string RaceKind::restartButtonText() const {
  const std::string text = "重新挑战";
  return matchInfo().has(costField)
             ? text + " " + amountText(matchInfo()[costField].toInt(), kAwardAmountStyle) +
                   currencyName
             : text;
}

void RaceKind::enter() const {
  const auto enterRoom = [zone = zoneId] { roomEntry().enter({Kelpora::kId, zone}); };
  if (!isOver()) return enterRoom();
  // The running scene is the owner because the window that called enter() may have closed itself
  // already, as RaceMainPopup does.
  payForRestart(*director().getRunningScene(), enterRoom);
}

void RaceKind::payForRestart(const Node& owner, std::function<void()> onPaid) const {
  // Without enough money nothing is sent and `onPaid` isn't called. Otherwise it runs only when
  // the server's reply is handled.
  if (data().player.count(currencyId) < matchInfo()[costField].toInt())
    return void(showPopup(notEnoughMoneyPopup));
  askServer(owner, restartRequest, {}, [onPaid = std::move(onPaid)](const Value&) { onPaid(); });
}
