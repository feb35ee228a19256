/*
 * Describes both races in one table and holds the steps they share: finding a race by its zone,
 * wording its button, and entering or restarting it. Each entry names its own record, messages and
 * fields, so the functions work for either race without branches. enter() reads the state from the
 * server's record, and a race that is over goes through payRestart() first, which continues only
 * in the reply to its request.
 */
#include "module/kelpora/script/races/Race.h"

#include <algorithm>

#include "engine/scene/Director.h"
#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/public/script/utils/Amounts.h"
#include "module/sdk/pb/Ask.h"

const std::array<RaceKind, 2> kRaces{{{.zone = Zone::GoldRace,
                                       .record = &FishRooms::goldRace,
                                       .hubPopup = "popupGoldCoinRace",
                                       .tasksPopup = "popupGoldCoinRaceTask",
                                       .resultPopup = "popupGoldCoinRaceResult",
                                       .infoRequest = "fish_match_info",
                                       .taskInfoRequest = "fish_match_task_info",
                                       .restartRequest = "fish_match_restart",
                                       .stateField = "matchState",
                                       .costField = "spendDiamond",
                                       .currencyName = "钻石",
                                       .currency = Grow::DIAMOND,
                                       .tooFewPopup = "lackofdiamond",
                                       .figure = "jinchan"},
                                      {.zone = Zone::ScoreRace,
                                       .record = &FishRooms::scoreRace,
                                       .hubPopup = "popupPointRace",
                                       .tasksPopup = "popupPointRaceTask",
                                       .resultPopup = "popupPointRaceResult",
                                       .infoRequest = "fish_score_zone_info",
                                       .taskInfoRequest = "fish_score_zone_task_info",
                                       .restartRequest = "fish_score_zone_restart",
                                       .stateField = "state",
                                       .costField = "spendGold",
                                       .currencyName = "金币",
                                       .currency = Grow::GOLD,
                                       .tooFewPopup = "lackofgold",
                                       .figure = "sunwukong"}}};

namespace {

// These are the numbers in the server's state field, 0, 1 and 2, so their order must not change.
enum State { Free, Running, Over };

}  // namespace

const RaceKind* raceOf(int zone) {
  const auto found = std::ranges::find(kRaces, zone, &RaceKind::zone);
  // The pointer leads into kRaces, which lives as long as the program, so callers may keep it.
  return found == kRaces.end() ? nullptr : &*found;
}

// The member pointer is applied at each call, so both races use this one accessor.
FishRace& RaceKind::race() const { return data().fishRooms.*record; }

std::string RaceKind::buttonText() const {
  // Without the state field there is no state to choose a text by, and the button stays without
  // one.
  if (!match().has(stateField)) return "";
  switch (match()[stateField].toInt()) {
    case Free:
      return "免费挑战";
    case Running:
      return "继续挑战";
    case Over:
      // A race that is over but has no price leaves the switch and gets the empty text, as does a
      // state that isn't listed.
      if (match().has(costField)) return restartText();
  }
  return "";
}

std::string RaceKind::restartText() const {
  const std::string text = "重新挑战";
  return match().has(costField)
             ? text + " " + amountText(match()[costField].toInt(), kAwardStyle) + currencyName
             : text;
}

void RaceKind::enter() const {
  // The zone is copied into the lambda because it may run after enter() has returned, when the
  // reply to the payment arrives.
  const auto enterRoom = [zone = zone] { roomEntry().enter({Kelpora::kId, zone}); };
  // Only a race that is over costs something. A free or running one, or one with another state, is
  // entered at once.
  if (match()[stateField].toInt() != Over) return enterRoom();
  payRestart(*director().getRunningScene(), enterRoom);
}

void RaceKind::payRestart(const Node& owner, std::function<void()> paid) const {
  // Owning exactly the price is enough: with a price of 500, a balance of 500 sends the request
  // and 499 opens the popup. In the second case `paid` is never called.
  if (data().player.grow(currency) < match()[costField].toInt())
    return void(showPopup(tooFewPopup));
  // `paid` runs in the callback of the request, so the room isn't entered before that.
  ask(owner, restartRequest, {}, [paid = std::move(paid)](const Value&) { paid(); });
}
