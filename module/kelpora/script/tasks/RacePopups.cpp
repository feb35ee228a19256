// The windows of a race: the race itself with its ranking, its tasks, and its result.
#include "module/game/controller/RoomEntry.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/fish/FishBody.h"
#include "module/kelpora/script/tasks/Race.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/wins/Winnings.h"

namespace {

// The players in this room, best score first. Each is {name, score, own}.
Value playerScores(const Room& room) {
  std::vector<Value> players;
  for (const SeatRecord& seat : room.roomData.seats)
    if (room.seat(seat.seatNumber))
      players.push_back({{"name", seat.nickName},
                         {"score", seat.itemCount(room.zone.raceScoreId)},
                         {"own", seat.isSelf}});
  // The sort is stable, so equal scores keep the order of the seats. Scores of 300, 500 and 300
  // become 500, 300, 300 and get the ranks 1, 2 and 3, as the rank is just the position in the
  // list.
  std::ranges::stable_sort(players, std::greater{},
                           [](const Value& player) { return player["score"].toInt(); });
  return players;
}

// The main window can also open outside a room, so this checks for a room before its zone. Callers
// rely on that when they use Room::current() after a true result.
bool isInRace(const RaceKind& race) {
  const Room* room = Room::current();
  return room && room->zone.id == race.zoneId;
}

void showScores(const Parts& parts, const RaceKind& race) {
  // Outside the race the list is filled with nothing, and Room::current() isn't dereferenced.
  parts.fillList("ListView_ranks", "Panel_rank",
                 isInRace(race) ? playerScores(*Room::current()) : Value::list(),
                 [](const Row& row, const Value& player) {
                   row.setText("Text_rank", std::to_string(row.index + 1));
                   row.setText("Text_name", player["name"], 240);
                   row.setText("Text_score", amountText(player["score"].toInt()));
                   row.setChosen(player["own"].toBool());
                 });
}

// --- The race: its opening hours, and the ranking or the button to take part ---

class RaceMainPopup : public ViewBase {
 public:
  explicit RaceMainPopup(const RaceKind& race)
      : ViewBase("kelpora/res/races/Hub.csb"), race_(race) {}

 private:
  void onCreate() override {
    constexpr double kPollSeconds = 300;
    setText("Text_title", tables().zones[race_.zoneId].name);
    showFish(part("Node_figure"), race_.figureName, {340, 260});
    observe(data().fishRooms.changed, [this] { refresh(); });
    // `race` is bound to the row in kRaces, not to the popup. It therefore stays valid after
    // removeSelf(), when members of this window must not be used any more.
    click("Button_take", SoundCue::Open, [this, &race = race_] {
      removeSelf();
      race.enter();
    });
    const auto request = [this] { race_.requestInfo(*this); };
    // The timer repeats the request every 300 seconds. The direct call after it gets the first
    // data without that wait, and refresh() shows what is already known until the reply comes.
    schedule(request, kPollSeconds);
    request();
    refresh();
  }
  void refresh() {
    // An empty text means that the player can't take part now. It hides the button and switches
    // the state text to the notice that registration isn't open.
    const std::string buttonText = race_.enterButtonText();
    const bool isRacing = isInRace(race_);
    setText("Text_hours", "开放时间：" + race_.matchInfo()["startTime"].toText());
    // The ranking and the invitation exclude each other: a player who is already in this race's
    // room sees only the ranking.
    setShown("Panel_ranks", isRacing);
    setShown("Text_state", !isRacing);
    setText("Text_state",
            buttonText.empty() ? "尚未在报名时间" : "完成捕鱼任务，累积积分\n赢取排行奖励");
    setShown("Button_take", !isRacing && !buttonText.empty());
    setText("Button_take", buttonText);
    showScores(*this, race_);
  }

  const RaceKind& race_;
};

// --- The tasks, and the fish that give a bonus ---

class RaceTasks : public ViewBase {
 public:
  explicit RaceTasks(const RaceKind& race) : ViewBase("kelpora/res/races/Tasks.csb"), race_(race) {}

 private:
  void onCreate() override {
    observe(data().fishRooms.changed, [this] { refresh(); });
    refresh();
  }
  static void showFishKind(const Row& row, int kindId) {
    // An id that is missing in the table gives null, and the row then gets an empty name.
    const FishKind* fish = tables().fish.getRecordById(kindId);
    row.setText("Text_name", fish ? fish->chinesename : "", 150);
    // refresh() can fill the same row again, and without this the new fish would be added on top
    // of the old one.
    row.part("Node_fish").removeAllChildren();
    showFish(row.part("Node_fish"), kindId, {190, 112});
  }
  void refresh() {
    const Value& info = race_.serverData().taskInfo;
    setShown("Text_none", info["taskInfo"].empty());
    fillPanel("Panel_tasks", "Panel_task", info["taskInfo"], [](const Row& row, const Value& task) {
      const int64_t caughtCount = task["alreadyKillCount"].toInt(),
                    neededCount = task["needKillCount"].toInt();
      showFishKind(row, int(task["fishKindId"].toInt()));
      row.setText("Text_count", progressText(caughtCount, neededCount));
      // Compares with >=, so a count beyond the goal is complete as well.
      row.setShown("Image_done", caughtCount >= neededCount);
    });
    fillPanel("Panel_specials", "Panel_special", info["specialFishKillInfo"],
              [](const Row& row, const Value& fish) {
                showFishKind(row, int(fish["fishKindId"].toInt()));
                row.setText("Text_count", "已捕获 " + std::to_string(fish["killCount"].toInt()));
              });
    const bool hasSpecialFish = !info["specialFishKillInfo"].empty();
    setShown("text_specials", hasSpecialFish);
    // The tasks move up from 280 to 400 to make room for the special fish below them.
    part("Panel_tasks").setPositionY(hasSpecialFish ? 400 : 280);
    // Without special fish, a few tasks are enlarged to fill the window.
    const float tasksScale = 3.3f / float(std::max<size_t>(1, info["taskInfo"].size()));
    // Without special fish, one task gives 3.3 and two give 1.65, both limited to 1.5; three give
    // 1.1; four give 0.825, which is raised to 1. The divisor is at least 1, so an empty list is
    // no problem.
    part("Panel_tasks").setScale(hasSpecialFish ? 1 : std::clamp(tasksScale, 1.f, 1.5f));
  }

  const RaceKind& race_;
};

// --- The result, with the buttons to start again and to leave ---

class RaceResult : public ViewBase {
 public:
  explicit RaceResult(const RaceKind& race)
      : ViewBase("kelpora/res/races/Result.csb"), race_(race) {}

 private:
  void onCreate() override {
    const Room* room = Room::current();
    // isInRace() comes first because it guarantees that `room` isn't null. Without an own seat the
    // score is 0.
    const int64_t score =
        isInRace(race_) && room->ownSeat() ? room->ownSeat()->itemCount(room->zone.raceScoreId) : 0;
    setText("Text_score", "本场积分 " + amountText(score));
    showScores(*this, race_);
    const auto showPrice = [this] { setText("Button_again", race_.restartButtonText()); };
    // This is the second way to continue, besides the reply to the payment: if the record says
    // that the race isn't over any more after he tried to pay, the new start has taken place.
    observe(data().fishRooms.changed, [this, showPrice] {
      showPrice();
      // The connection was lost before the reply to his payment.
      if (hasTriedToPay_ && !race_.isOver()) continueRace();
    });
    showPrice();
    race_.requestInfo(*this);  // the price can rise each time
    click("Button_again", SoundCue::Open, [this] {
      // Remembered before the request is sent, and only if the race is over at that moment.
      // Otherwise any later change of the data would look like a successful payment.
      hasTriedToPay_ = race_.isOver();
      race_.payForRestart(*this, [this] { continueRace(); });
    });
    click("Button_leave", SoundCue::Close, [this] {
      removeSelf();
      roomEntry().leave();
    });
  }
  void continueRace() {
    // A new start needs the current tasks. Their reply is handled by the room's message handlers,
    // not by this window, so it can be closed right away.
    cmd(race_.taskInfoRequest);
    removeSelf();
  }

  const RaceKind& race_;
  bool hasTriedToPay_ = false;
};

// The initializer runs once at startup to register three popups for each race. The factories
// capture a reference to the element of kRaces, which outlives the loop. The result window closes
// by its buttons only, so the player has to choose between a new start and leaving.
const bool arePopupsAdded = [] {
  for (const RaceKind& race : kRaces) {
    addPopup(race.mainPopup, [&race] { return Ref<ViewBase>(make<RaceMainPopup>(race)); });
    addPopup(race.tasksPopup, [&race] { return Ref<ViewBase>(make<RaceTasks>(race)); });
    addPopup(
        race.resultPopup, [&race] { return Ref<ViewBase>(make<RaceResult>(race)); },
        PopupKind::ClosedByButtonsOnly);
  }
  return true;
}();

// --- Server messages ---

void showRaceResult(Room& room, SeatRecord& seat, const Value& notice) {
  const RaceKind* race = raceOf(room.zone.id);
  // Results of other players are ignored, and so are zones without a race.
  if (!seat.isSelf || !race) return;
  showPopup(race->resultPopup, notice);
  giveAndShowItems(room, itemsOf(notice["firstGrowIds"], notice["firstValues"]));
}

// Marks a task as complete when the server reports it, even if this client hasn't seen the last
// catch.
void markTaskCompleted(const RaceKind& race, const Value& taskId) {
  // Sets the caught count to the needed one, so 7 of 10 becomes 10 of 10 and the task window marks
  // it as done. If no task has this id, no count changes, but the observers are still notified.
  Value& info = race.serverData().taskInfo;
  for (size_t i = 0; i < info["taskInfo"].size(); ++i)
    if (Value& task = info.at("taskInfo").at(i); task["taskId"] == taskId)
      task.set("alreadyKillCount", task["needKillCount"]);
  data().fishRooms.changed();
}

// Pays the reward of a task. For some tasks a list shows it, too.
void giveTaskReward(Room& room, const Value& notice) {
  constexpr int kListedTaskType = 2;
  // Comes before the reward, because the branch for listed tasks returns early.
  if (const RaceKind* race = raceOf(room.zone.id)) markTaskCompleted(*race, notice["taskId"]);
  const Value items = itemsOf(notice);
  if (notice["taskType"] == kListedTaskType) return giveAndShowItems(room, items);
  // The other rewards fly to the player's own seat. Without a seat or without items nothing is
  // shown.
  if (room.ownSeat() && !items.empty()) Winnings(room, *room.ownSeat(), items).flyToWinner();
}

void handleRaceState(Room& room, const Value& message) {
  constexpr int kOverState = 2, kMaintenanceState = 3;
  // Lets only messages for this game and this room's zone through, and only if the zone has a
  // race.
  if (message["gameId"] != Kelpora::kId || message["zoneId"] != room.zone.id ||
      !raceOf(room.zone.id))
    return;
  const int64_t state = message["state"].toInt();
  if (state == kOverState || state == kMaintenanceState)
    newDialog(state == kOverState ? "比赛已结束" : "临时维护", [] { roomEntry().leave(); });
}

// Both races share the handlers. These find the race by the room's zone, not by the name of the
// message.
const bool areHandlersAdded = Room::addHandlers({{"fish_match_score_award", showRaceResult},
                                                 {"fish_score_zone_award", showRaceResult},
                                                 {"fish_match_task_award", giveTaskReward},
                                                 {"fish_score_zone_task_award", giveTaskReward},
                                                 {"game_match_boradcast", handleRaceState}});

}  // namespace
