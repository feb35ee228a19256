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
#include "module/kelpora/script/hud/HudButtons.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/races/Race.h"
#include "module/kelpora/script/races/SeatScores.h"
#include "module/kelpora/script/races/TaskFish.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Cmd.h"

namespace {

bool isRace(const Zone& zone) { return raceOf(zone.id); }

class RaceHud : public PartsNode {
 public:
  explicit RaceHud(Room& room)
      : room_(room), race_(*raceOf(room.zone.id)), explained_(room.roomData.started) {
    addChild(loadLayout("kelpora/res/races/Hud.csb"));
    part("Node_top").setPositionY(room.getContentSize().height);
    setText("Text_scoreName", room.zone.name);
    click("taskBaseTop", SoundCue::Open, [this] { showPopup(race_.tasks); });
    addChild(make<SeatScores>(room));
    tasks_ = &part("Node_tasks").addChild(make<TaskFish>());
    room.caught.connect(this, [this](const Room::Caught& caught) {
      if (caught.seat.isSelf && caught.forTasks && race_.race().changeTaskHitFish(caught.kind.id))
        data().fishRooms.changed();
    });
    data().fishRooms.changed.connect(this, [this] { showTasks(); });
    constexpr double kSoon = 0.1;
    schedule([this] { runBonuses(); }, kSoon);
    cmd(race_.taskInfo);
  }

  // Shows the window with the tasks when the player enters the room, but not after a reconnection.
  void updateTasks(const Value& reply) {
    race_.race().taskInfo = reply;
    data().fishRooms.changed();
    if (!std::exchange(explained_, true)) performWithDelay([this] { showPopup(race_.tasks); }, 0.5);
  }

 private:
  void showTasks() {
    std::vector<Bounty::Target> targets;
    for (const Value& task : race_.race().taskInfo["taskInfo"])
      targets.push_back({.kind = int(task["fishKindId"].toInt()),
                         .count = int(task["needKillCount"].toInt()),
                         .done = int(task["alreadyKillCount"].toInt())});
    tasks_->show(targets);
  }

  // The bonus that ends first is in front.
  void runBonuses() {
    SeatRecord* own = room_.ownSeat();
    if (!own) return;
    struct Bonus {
      const char* badge;
      int64_t left;
    };
    constexpr const char* kBadges[] = {"tanLanBase", "tanLanBase2"};
    std::vector<Bonus> running;
    for (size_t i = 0; i < std::size(kBadges); ++i) {
      const int item = room_.zone.raceBonus[i];
      const int64_t left = item ? own->item(item) - VQTimeUtil::getCurrentSecondInt() : 0;
      setShown(kBadges[i], left > 0);
      if (left > 0) running.push_back({kBadges[i], left});
      constexpr int kFaster = 30;  // percent
      if (i == 1) own->fireBonus = left > 0 ? kFaster : 0;
    }
    std::ranges::stable_sort(running, {}, &Bonus::left);
    for (size_t i = 0; i < running.size(); ++i) {
      constexpr float kFirst = -86, kStep = 180;
      Node& badge = part(running[i].badge);
      badge.setPositionX(running.size() == 1 ? 0 : kFirst + kStep * float(i));
      badge.setScale(i ? 0.8f : 1);
      Parts(badge).setText("Text_word", std::to_string(running[i].left) + "s");
    }
  }

  Room& room_;
  const RaceKind& race_;
  bool explained_;
  TaskFish* tasks_;
};
REGISTER_ROOM_PART(RaceHud, RoomLayer::Menu, isRace);

const bool rank = addHudButton({.name = "But_rank",
                                .picture = "gameUI/rank.png",
                                .text = "排行",
                                .open =
                                    [] {
                                      if (const Room* room = Room::current())
                                        showPopup(raceOf(room->zone.id)->hub);
                                    },
                                .place = {Corner::Right, 2},
                                .inZone = isRace});

const bool marks = FishField::addHighlight([](Room& room, const FishKind& kind) {
  const RaceKind* race = raceOf(room.zone.id);
  return race && race->race().isTaskHitFish(kind.id);
});

void updateTasks(Room& room, const Value& reply) {
  if (auto* hud = room.part<RaceHud>()) hud->updateTasks(reply);
}
const bool tasks = Room::addHandlers(
    {{"fish_match_task_info", updateTasks}, {"fish_score_zone_task_info", updateTasks}});

// --- Some fish in races give a bonus for a limited time: a higher score or faster shots ---

// The field is the time when the bonus ends. A message without it gives no bonus.
void takeBonus(const Catch& caught, size_t bonus, const char* field) {
  const int64_t ends = caught.message[field].toInt();
  if (caught.seat.isSelf && ends > 0) caught.seat.setItem(caught.room.zone.raceBonus[bonus], ends);
}

const bool catches = Catch::addRules({"kvor_match_fish_catch"},
                                     {{.showMore =
                                           [](Catch& caught) {
                                             takeBonus(caught, 0, "timeAddScoreFishEndTime");
                                             takeBonus(caught, 1, "timeFireRateFishEndTime");
                                           }}}) &&
                     Catch::addRules({"kvor_score_whale_fish_catch"},
                                     {{.coins = false, .showMore = [](Catch& caught) {
                                         takeBonus(caught, 0, "timeWhaleEndTime");
                                       }}});

}  // namespace
