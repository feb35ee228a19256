// The panel of a race in the room: the player's tasks at the upper edge, his score and bullets, the
// scores of the others next to their guns, and the time left for his bonuses.
#include <algorithm>

#include "engine/layout/Layout.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/room/HudButtons.h"
#include "module/kelpora/script/tasks/Race.h"
#include "module/kelpora/script/tasks/SeatScores.h"
#include "module/kelpora/script/tasks/TaskFish.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Cmd.h"

namespace {

bool hasRace(const Zone& zone) { return raceOf(zone.id); }

class RaceHud : public PartsNode {
 public:
  explicit RaceHud(Room& room)
      : room_(room), race_(*raceOf(room.zone.id)), hasShownTasks_(room.roomData.hasReceivedState) {
    addChild(loadLayout("kelpora/res/races/Hud.csb"));
    part("Node_top").setPositionY(room.getContentSize().height);
    setText("Text_scoreName", room.zone.name);
    click("taskBaseTop", SoundCue::Open, [this] { showPopup(race_.tasksPopup); });
    addChild(make<SeatScores>(room));
    taskFishBar_ = &part("Node_tasks").addChild(make<TaskFishBar>());
    room.fishCaught.connect(this, [this](const Room::CaughtFish& caught) {
      if (caught.seat.isSelf && caught.countsForTasks &&
          race_.serverData().countCatchForTasks(caught.kind.id))
        data().fishRooms.changed();
    });
    data().fishRooms.changed.connect(this, [this] { showTasks(); });
    if (room.roomData.hasReceivedState)  // after a reconnection
      room.playerSeated.connect(this, [this](const SeatRecord& player) {
        if (player.isSelf) showMissedResult();
      });
    constexpr double kBonusUpdateSeconds = 0.1;
    schedule([this] { updateBonuses(); }, kBonusUpdateSeconds);
    cmd(race_.taskInfoRequest);
  }

  // Shows the window with the tasks when the player enters the room, but not after a reconnection.
  void updateTasks(const Value& reply) {
    race_.serverData().taskInfo = reply;
    data().fishRooms.changed();
    if (!std::exchange(hasShownTasks_, true))
      performWithDelay([this] { showPopup(race_.tasksPopup); }, 0.5);
  }

 private:
  // If the race ended while the connection was lost, only this popup offers a new start.
  void showMissedResult() {
    race_.requestInfo(*this, [this](const Value&) {
      if (race_.isOver()) showPopup(race_.resultPopup);
    });
  }

  void showTasks() {
    std::vector<Bounty::CatchTarget> targets;
    for (const Value& task : race_.serverData().taskInfo["taskInfo"])
      targets.push_back({.kindId = int(task["fishKindId"].toInt()),
                         .neededCount = int(task["needKillCount"].toInt()),
                         .caughtCount = int(task["alreadyKillCount"].toInt())});
    taskFishBar_->show(targets);
  }

  // The count of a bonus item is the time when the bonus ends. The bonus that ends first is in
  // front.
  void updateBonuses() {
    SeatRecord* ownSeat = room_.ownSeat();
    if (!ownSeat) return;
    struct Bonus {
      const char* badgeName;
      int64_t secondsLeft;
    };
    constexpr const char* kBadgeNames[] = {"tanLanBase", "tanLanBase2"};
    std::vector<Bonus> runningBonuses;
    for (size_t i = 0; i < std::size(kBadgeNames); ++i) {
      const int bonusItemId = room_.zone.raceBonusIds[i];
      const int64_t secondsLeft =
          bonusItemId ? ownSeat->itemCount(bonusItemId) - VQTimeUtil::getCurrentSecondInt() : 0;
      setShown(kBadgeNames[i], secondsLeft > 0);
      if (secondsLeft > 0) runningBonuses.push_back({kBadgeNames[i], secondsLeft});
      constexpr int kFireRateBonusPercent = 30;
      if (i == 1) ownSeat->fireRateBonusPercent = secondsLeft > 0 ? kFireRateBonusPercent : 0;
    }
    std::ranges::stable_sort(runningBonuses, {}, &Bonus::secondsLeft);
    for (size_t i = 0; i < runningBonuses.size(); ++i) {
      constexpr float kFirstX = -86, kBadgeStep = 180;
      Node& badge = part(runningBonuses[i].badgeName);
      badge.setPositionX(runningBonuses.size() == 1 ? 0 : kFirstX + kBadgeStep * float(i));
      badge.setScale(i ? 0.8f : 1);
      Parts(badge).setText("Text_word", std::to_string(runningBonuses[i].secondsLeft) + "s");
    }
  }

  Room& room_;
  const RaceKind& race_;
  bool hasShownTasks_;
  TaskFishBar* taskFishBar_;
};
REGISTER_ROOM_PART(RaceHud, RoomLayer::Menu, hasRace);

const bool isRankButtonAdded =
    registerHudButton({.name = "But_rank",
                       .picture = "gameUI/rank.png",
                       .text = "排行",
                       .open =
                           [] {
                             if (const Room* room = Room::current())
                               showPopup(raceOf(room->zone.id)->mainPopup);
                           },
                       .place = {Side::Right, 2},
                       .isInZone = hasRace});

const bool isHighlightAdded = FishField::addHighlightRule([](Room& room, const FishKind& kind) {
  const RaceKind* race = raceOf(room.zone.id);
  return race && race->serverData().isNeededForTask(kind.id);
});

void updateTasks(Room& room, const Value& reply) {
  if (auto* hud = room.part<RaceHud>()) hud->updateTasks(reply);
}
const bool areHandlersAdded = Room::addHandlers(
    {{"fish_match_task_info", updateTasks}, {"fish_score_zone_task_info", updateTasks}});

// --- Some fish in races give a bonus for a limited time: a higher score or faster shots ---

// A message without an end time gives no bonus.
void applyBonus(const Catch& caught, size_t bonusIndex, const char* endTimeField) {
  const int64_t endsAt = caught.message[endTimeField].toInt();
  if (caught.seat.isSelf && endsAt > 0)
    caught.seat.setItemCount(caught.room.zone.raceBonusIds[bonusIndex], endsAt);
}

const bool areCatchRulesAdded =
    Catch::addRules({"kvor_match_fish_catch"},
                    {{.extraStep =
                          [](Catch& caught) {
                            applyBonus(caught, 0, "timeAddScoreFishEndTime");
                            applyBonus(caught, 1, "timeFireRateFishEndTime");
                          }}}) &&
    Catch::addRules({"kvor_score_whale_fish_catch"},
                    {{.hasFlyingCoins = false, .extraStep = [](Catch& caught) {
                        applyBonus(caught, 0, "timeWhaleEndTime");
                      }}});

}  // namespace
