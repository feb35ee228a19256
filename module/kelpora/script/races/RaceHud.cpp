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

// Decides in which zones the panel, its button and its constructor are used, so raceOf() isn't
// null there.
bool isRace(const Zone& zone) { return raceOf(zone.id); }

// The tasks take one path: the constructor asks for them, updateTasks() stores the reply and emits
// `changed`, and showTasks() draws what is stored. The player's own catches change the same record
// and use the same signal. The bonuses don't take part in this; they are polled from the items of
// the own seat.
class RaceHud : public PartsNode {
 public:
  // Dereferences raceOf() without a check, so the panel may only be made in a zone that isRace()
  // accepts.
  explicit RaceHud(Room& room)
      : room_(room), race_(*raceOf(room.zone.id)), tasksShown_(room.roomData.started) {
    addChild(loadLayout("kelpora/res/races/Hud.csb"));
    part("Node_top").setPositionY(room.getContentSize().height);
    setText("Text_scoreName", room.zone.name);
    click("taskBaseTop", SoundCue::Open, [this] { showPopup(race_.tasksPopup); });
    addChild(make<SeatScores>(room));
    taskFish_ = &part("Node_tasks").addChild(make<TaskFish>());
    // Catches of other players and those that don't count for tasks are ignored. The signal
    // follows only if changeTaskHitFish() returns true, which spares a redraw for other fish.
    room.caught.connect(this, [this](const Room::Caught& caught) {
      if (caught.seat.isSelf && caught.forTasks && race_.race().changeTaskHitFish(caught.kind.id))
        data().fishRooms.changed();
    });
    data().fishRooms.changed.connect(this, [this] { showTasks(); });
    constexpr double kBonusUpdateSeconds = 0.1;
    schedule([this] { updateBonuses(); }, kBonusUpdateSeconds);
    // The reply comes back through the handlers at the end of this panel's code, which pass it to
    // updateTasks().
    cmd(race_.taskInfoRequest);
  }

  // Shows the window with the tasks when the player enters the room, but not after a reconnection.
  void updateTasks(const Value& reply) {
    // The reply must be stored before the signal, because showTasks() reads the tasks from the
    // record and not from an argument.
    race_.race().taskInfo = reply;
    data().fishRooms.changed();
    // exchange() returns the old value and leaves true behind, so only the first reply can open
    // the window, and later ones just refresh the counts.
    if (!std::exchange(tasksShown_, true))
      performWithDelay([this] { showPopup(race_.tasksPopup); }, 0.5);
  }

 private:
  void showTasks() {
    std::vector<Bounty::Target> targets;
    for (const Value& task : race_.race().taskInfo["taskInfo"])
      targets.push_back({.kind = int(task["fishKindId"].toInt()),
                         .needed = int(task["needKillCount"].toInt()),
                         .caught = int(task["alreadyKillCount"].toInt())});
    // The complete list is passed each time. TaskFish finds out itself whether the fish or only
    // the numbers have changed.
    taskFish_->show(targets);
  }

  // The bonus that ends first is in front.
  void updateBonuses() {
    SeatRecord* ownSeat = room_.ownSeat();
    // Without an own seat there are no items to read, so the badges stay as they are until a later
    // pass.
    if (!ownSeat) return;
    struct Bonus {
      const char* badge;
      int64_t secondsLeft;
    };
    // The order is that of raceBonus in the zone, and applyBonus() uses the same indexes: 0 for
    // the higher score, 1 for the faster shots.
    constexpr const char* kBadges[] = {"tanLanBase", "tanLanBase2"};
    std::vector<Bonus> runningBonuses;
    for (size_t i = 0; i < std::size(kBadges); ++i) {
      const int item = room_.zone.raceBonus[i];
      // The item holds the second at which the bonus ends, not an amount: an end at 1000 and a
      // current second of 988 leave 12. Item 0 stands for a bonus that the zone doesn't have.
      const int64_t secondsLeft =
          item ? ownSeat->item(item) - VQTimeUtil::getCurrentSecondInt() : 0;
      setShown(kBadges[i], secondsLeft > 0);
      if (secondsLeft > 0) runningBonuses.push_back({kBadges[i], secondsLeft});
      constexpr int kFireBonus = 30;  // percent
      // Written in each pass, also as 0, because this is what ends the faster shots when their
      // time is over.
      if (i == 1) ownSeat->fireBonus = secondsLeft > 0 ? kFireBonus : 0;
    }
    // With equal times the badges keep the order of kBadges, so they don't swap places between two
    // passes.
    std::ranges::stable_sort(runningBonuses, {}, &Bonus::secondsLeft);
    for (size_t i = 0; i < runningBonuses.size(); ++i) {
      constexpr float kFirstX = -86, kBadgeStep = 180;
      Node& badge = part(runningBonuses[i].badge);
      // A single badge is in the middle at 0; two are at -86 and 94, the second one smaller.
      badge.setPositionX(runningBonuses.size() == 1 ? 0 : kFirstX + kBadgeStep * float(i));
      badge.setScale(i ? 0.8f : 1);
      Parts(badge).setText("Text_word", std::to_string(runningBonuses[i].secondsLeft) + "s");
    }
  }

  Room& room_;
  const RaceKind& race_;
  bool tasksShown_;
  TaskFish* taskFish_;
};
REGISTER_ROOM_PART(RaceHud, RoomLayer::Menu, isRace);

const bool rank = addHudButton({.name = "But_rank",
                                .picture = "gameUI/rank.png",
                                .text = "排行",
                                .open =
                                    [] {
                                      // A room may be absent, but its zone needs no check: the
                                      // button exists only where isRace() is true.
                                      if (const Room* room = Room::current())
                                        showPopup(raceOf(room->zone.id)->hubPopup);
                                    },
                                .place = {Corner::Right, 2},
                                .inZone = isRace});

const bool highlight = FishField::addHighlight([](Room& room, const FishKind& kind) {
  // Fish are tested in rooms without a race as well, so null is a normal result here.
  const RaceKind* race = raceOf(room.zone.id);
  return race && race->race().isTaskHitFish(kind.id);
});

// Finds the panel through the room, because the handlers are registered before any panel exists. A
// reply that finds no panel is dropped.
void updateTasks(Room& room, const Value& reply) {
  if (auto* hud = room.part<RaceHud>()) hud->updateTasks(reply);
}
// The names must match taskInfoRequest of the two entries in kRaces, or the reply to the panel's
// request wouldn't arrive here.
const bool handlers = Room::addHandlers(
    {{"fish_match_task_info", updateTasks}, {"fish_score_zone_task_info", updateTasks}});

// --- Some fish in races give a bonus for a limited time: a higher score or faster shots ---

// The field is the time when the bonus ends. A message without it gives no bonus.
void applyBonus(const Catch& caught, size_t bonus, const char* field) {
  const int64_t endsAt = caught.message[field].toInt();
  // The end time goes into the item that updateBonuses() reads, so the badge appears at its next
  // pass, about 0.1 s later.
  if (caught.seat.isSelf && endsAt > 0)
    caught.seat.setItem(caught.room.zone.raceBonus[bonus], endsAt);
}

// The rules are registered while the program starts. The second call runs only if the first
// returns true.
const bool catches = Catch::addRules({"kvor_match_fish_catch"},
                                     {{.showMore =
                                           [](Catch& caught) {
                                             applyBonus(caught, 0, "timeAddScoreFishEndTime");
                                             applyBonus(caught, 1, "timeFireRateFishEndTime");
                                           }}}) &&
                     Catch::addRules({"kvor_score_whale_fish_catch"},
                                     {{.coins = false, .showMore = [](Catch& caught) {
                                         applyBonus(caught, 0, "timeWhaleEndTime");
                                       }}});

}  // namespace
