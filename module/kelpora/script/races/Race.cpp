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
                                       .hub = "popupGoldCoinRace",
                                       .tasks = "popupGoldCoinRaceTask",
                                       .result = "popupGoldCoinRaceResult",
                                       .info = "fish_match_info",
                                       .taskInfo = "fish_match_task_info",
                                       .restart = "fish_match_restart",
                                       .stateField = "matchState",
                                       .cost = "spendDiamond",
                                       .currencyName = "钻石",
                                       .currency = Grow::DIAMOND,
                                       .tooFew = "lackofdiamond",
                                       .figure = "jinchan"},
                                      {.zone = Zone::ScoreRace,
                                       .record = &FishRooms::scoreRace,
                                       .hub = "popupPointRace",
                                       .tasks = "popupPointRaceTask",
                                       .result = "popupPointRaceResult",
                                       .info = "fish_score_zone_info",
                                       .taskInfo = "fish_score_zone_task_info",
                                       .restart = "fish_score_zone_restart",
                                       .stateField = "state",
                                       .cost = "spendGold",
                                       .currencyName = "金币",
                                       .currency = Grow::GOLD,
                                       .tooFew = "lackofgold",
                                       .figure = "sunwukong"}}};

namespace {

enum State { Free, Running, Over };

}  // namespace

const RaceKind* raceOf(int zone) {
  const auto found = std::ranges::find(kRaces, zone, &RaceKind::zone);
  return found == kRaces.end() ? nullptr : &*found;
}

FishRace& RaceKind::race() const { return data().fishRooms.*record; }

std::string RaceKind::offer() const {
  if (!match().has(stateField)) return "";
  switch (match()[stateField].toInt()) {
    case Free:
      return "免费挑战";
    case Running:
      return "继续挑战";
    case Over:
      if (match().has(cost)) return newStart();
  }
  return "";
}

std::string RaceKind::newStart() const {
  const std::string text = "重新挑战";
  return match().has(cost) ? text + " " + amountText(match()[cost].toInt(), kAward) + currencyName
                           : text;
}

void RaceKind::takePart() const {
  const auto enter = [zone = zone] { roomEntry().enter({Kelpora::kId, zone}); };
  if (match()[stateField].toInt() != Over) return enter();
  startAgain(*director().getRunningScene(), enter);
}

void RaceKind::startAgain(const Node& owner, std::function<void()> then) const {
  if (data().player.grow(currency) < match()[cost].toInt()) return void(showPopup(tooFew));
  ask(owner, restart, {}, [then = std::move(then)](const Value&) { then(); });
}
