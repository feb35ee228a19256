// The three daily tasks of a room, one after the other. The current one slides out at the right
// edge. Its progress is counted here, too, so that the player sees it immediately.
#include <algorithm>

#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "engine/ui/Progress.h"
#include "module/kelpora/script/data/FishType.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/wins/WinAnimations.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/Items.h"

namespace {

using namespace KelporaDef;

// Keeps the current daily task in task_ and counts its progress from the player's catches and from
// server messages. Counting goes through addProgress(), which ignores whatever the current task
// isn't about, stores the new state in roomData.dailyTasks and redraws. That map, keyed by
// taskOrder, holds the unfinished tasks. A task that arrives while the map is empty begins at
// once, and later ones wait there. When the server reports completion, finishTask() erases the
// current task, shows the reward and begins the next one that waits.
constexpr int kAnySubject = -1;     // any fish or item; not 0, which is the type of common fish
constexpr int kLastTaskNumber = 3;  // its reward is in a box

std::string taskText(const Value& task) {
  constexpr std::pair<int, const char*> kFishTypeNames[] = {{FishType::EFT_NetGroup, "一网打尽"},
                                                            {FishType::EFT_King, "鱼王"},
                                                            {FishType::EFT_ElectricEel, "电鳗"},
                                                            {FishType::EFT_Bomb, "炸弹"},
                                                            {FishType::EFT_Boss, "BOSS"}};
  const std::string countText = amountText(task["taskTarget"].toInt());
  // Depending on the task type, this is the id of an item, the id of a fish or a type of fish.
  // Types that only count something don't use it.
  const int subject = int(task["taskKey"].toInt());
  switch (task["taskType"].toInt()) {
    case EDTT_CatchAnyFish:
      return "捕获" + countText + "条鱼,不限种类";
    case EDTT_GetFishCoin:
      return "获得" + countText + "金币";
    case EDTT_UpgradeCannon:
      return "升级至" + countText + "倍炮";
    case EDTT_FinishGameTask:
      return "完成" + countText + "次悬赏任务";
    case EDTT_GoldFishLottery:
      return "完成" + countText + "次黄金鱼抽奖";
    case EDTT_UseProp:
      if (const RoomItem* item = tables().items.getRecordById(subject))
        return "使用" + countText + "次" + item->name + "道具";
      return "";
    case EDTT_CatchOneKindFish:
      if (const FishKind* kind = tables().fish.getRecordById(subject))
        return "捕获" + countText + "条" + kind->chinesename;
      return "";
    case EDTT_CatchOneTypeFish:
      // Golden fish are counted as single fish, so they have a sentence of their own. The types in
      // the table above are counted as times.
      if (subject == FishType::EFT_Gold) return "捕获" + countText + "条黄金鱼";
      for (const auto& [fishType, name] : kFishTypeNames)
        if (fishType == subject) return "捕获" + countText + "次" + name;
  }
  // Reached by task types without a case and by fish types without a name. The task then has no
  // description.
  return "";
}

class DayTaskView : public PartsNode {
 public:
  explicit DayTaskView(Room& room) : room_(room) {
    addChild(loadLayout("kelpora/res/tasks/DayTask.csb"));
    setPosition(FieldView::kFieldSize.width, 130);
    // Stays invisible until beginTask() shows it, so a room without a daily task has no empty
    // panel.
    setVisible(false);
    click("Button_fold", SoundCue::Open, [this] {
      room_.part<GunMenu>()->close();
      // Toggles: while the bar is unfolded this passes true and folds it, otherwise it passes
      // false and unfolds it.
      setFolded(isUnfolded_);
    });
    room.fishCaught.connect(this, [this](const Room::CaughtFish& caught) {
      if (!caught.seat.isSelf) return;
      // Stands before the check of countsForTasks, because coins count even from catches that
      // don't count as fish. The calls below can't add up, since each has a different type and the
      // current task has only one.
      addProgress(EDTT_GetFishCoin, kAnySubject, caught.coins);
      if (!caught.countsForTasks) return;
      addProgress(EDTT_CatchAnyFish);
      addProgress(EDTT_CatchOneKindFish, caught.kind.id);
      addProgress(EDTT_CatchOneTypeFish, caught.kind.type);
    });
    // Continues after a reconnection with the progress that addProgress() stored in the room data.
    if (!room.roomData.dailyTasks.empty()) beginTask(room.roomData.dailyTasks.begin()->second);
  }

  // Progress counts immediately, but the task is displayed only after some seconds.
  void beginTask(const Value& task, double delay = 0) {
    constexpr double kUnfoldedSeconds = 5;
    task_ = task;
    // This task measures the cannon level, not a number of upgrades, so it starts at the level
    // already reached. At level 100 with a goal of 150 the bar starts at 100/150.
    if (hasType(EDTT_UpgradeCannon) && room_.ownSeat())
      task_.set("curTaskProgress", room_.ownSeat()->unlockedCannonLevel);
    refresh();
    // Runs on the whole view, while the slide itself runs on the bar. That is why finishTask() can
    // stop this sequence without leaving the bar halfway.
    runAction(sequence(wait(delay), show(), call([this] { setFolded(false); }),
                       wait(kUnfoldedSeconds), call([this] { setFolded(true); })));
  }

  // `subject` is the fish or item, if the task is about one.
  void addProgress(int taskType, int subject = kAnySubject, int64_t amount = 1) {
    // Without a particular subject only the type must match. Otherwise taskKey must match too, so
    // a catch of fish 12 doesn't count for a task about fish 15.
    if (!hasType(taskType) || (subject != kAnySubject && task_["taskKey"] != subject)) return;
    // The progress of the cannon task is the cannon level itself.
    const int64_t previousProgress =
        taskType == EDTT_UpgradeCannon ? 0 : task_["curTaskProgress"].toInt();
    // May exceed the goal for a moment: 980 of 1000 coins plus 50 gives 1030, which refresh() then
    // cuts to 1000. For the cannon, 0 plus the new level replaces the old progress.
    task_.set("curTaskProgress", previousProgress + amount);
    // After a reconnection, another view continues with this progress.
    room_.roomData.dailyTasks[int(task_["taskOrder"].toInt())] = task_;
    refresh();
  }

  void finishTask(SeatRecord& ownSeat, const Value& rewardItems) {
    // Without a current task there is nothing to close, so the items just fly to the player.
    if (!task_) return Winnings(room_, ownSeat, rewardItems).flyToWinner({640, 400});
    // Read before task_ is cleared below, because both the erasing and the choice of the box need
    // it.
    const int taskNumber = int(task_["taskOrder"].toInt());
    room_.roomData.dailyTasks.erase(taskNumber);
    // Cancels a showing or folding that is still pending from beginTask(). It could otherwise make
    // the finished task visible again.
    stopAllActions();
    setVisible(false);
    task_ = {};
    room_.part<WinAnimations>()->showTaskReward(Winnings(room_, ownSeat, rewardItems), {1000, 360},
                                                taskNumber == kLastTaskNumber);
    const auto& waitingTasks = room_.roomData.dailyTasks;
    constexpr double kNextTaskDelay = 4;
    // The next task counts from now on but appears only after 4 seconds, which leaves time for the
    // reward.
    if (!waitingTasks.empty()) beginTask(waitingTasks.begin()->second, kNextTaskDelay);
  }

 private:
  bool hasType(int taskType) const { return task_["taskType"] == taskType; }

  void refresh() {
    // A goal of at least 1 keeps the range of the clamp valid and prevents a division by zero in
    // the bar below.
    const int64_t goal = std::max<int64_t>(1, task_["taskTarget"].toInt()),
                  progress = std::clamp<int64_t>(task_["curTaskProgress"].toInt(), 0, goal);
    task_.set("curTaskProgress", progress);
    setText("Text_task", taskText(task_), 250);
    // A star takes 3 bytes in UTF-8, so the second task keeps 6 bytes, which are two stars.
    // Cutting at another multiple would split a character.
    setText("Text_stars", std::string("★★★").substr(0, 3 * size_t(task_["taskOrder"].toInt())));
    setText("Text_progress", progressText(progress, goal));
    part<LoadingBar>("Bar_progress").setPercent(100 * float(progress) / float(goal));
    const Value award = itemsOf(task_["awardGrowId"], task_["awardGrowCnt"])[0];
    const RoomItem* item = tables().items.getRecordById(int(award["growId"].toInt()));
    // The last task names only the box and not its content. For the others, an item that isn't in
    // the table leaves the text empty.
    setText("Text_award", task_["taskOrder"] == kLastTaskNumber ? "奖励：宝箱"
                          : item ? "奖励：" + item->name + "x" + amountText(award["value"].toInt())
                                 : "");
  }

  void setFolded(bool isFolded) {
    constexpr double kSlideSeconds = 0.3;
    constexpr float kSlideDistance = 290;
    Node& bar = part("Panel_bar");
    // The slide is relative, so a second one during the first would leave the bar in the wrong
    // place. A call during a slide is dropped, not made up for later.
    if (isUnfolded_ != isFolded || bar.actionCount()) return;  // nothing to do, or still moving
    isUnfolded_ = !isFolded;
    bar.runAction(moveBy(kSlideSeconds, {isFolded ? kSlideDistance : -kSlideDistance, 0}));
  }

  Room& room_;
  Value task_;
  // Must agree with where the bar really is. It isn't reset between tasks, so the next one starts
  // from the state in which the last one left the bar.
  bool isUnfolded_ = false;
};
REGISTER_ROOM_PART(DayTaskView, RoomLayer::Menu);

void countUsedProp(Room& room, SeatRecord& seat, const Value& notice) {
  if (seat.isSelf)
    room.part<DayTaskView>()->addProgress(EDTT_UseProp, int(notice["propType"].toInt()));
}

const bool areHandlersAdded = Room::addHandlers({
    {"kvor_create_daily_task",
     [](Room& room, SeatRecord& seat, const Value& task) {
       if (!seat.isSelf) return;
       auto& tasks = room.roomData.dailyTasks;
       tasks[int(task["taskOrder"].toInt())] = task;
       // With more entries another task is still current, and finishTask() will get to this one
       // later.
       if (tasks.size() == 1) room.part<DayTaskView>()->beginTask(task);
     }},
    {"kvor_daily_task_complete",
     [](Room& room, SeatRecord& seat, const Value& notice) {
       if (seat.isSelf)
         room.part<DayTaskView>()->finishTask(
             seat, itemsOf(notice["awardGrowId"], notice["awardGrowCnt"]));
     }},
    {"kvor_user_prop", countUsedProp},
    {"kvor_user_prop_summon", countUsedProp},
    {"fish_cannon_upgrade",
     [](Room& room, SeatRecord& seat, const Value& reply) {
       if (seat.isSelf)
         room.part<DayTaskView>()->addProgress(EDTT_UpgradeCannon, kAnySubject,
                                               reply["level"].toInt());
     }},
    {"kvor_time_task_complete",
     [](Room& room, SeatRecord& seat, const Value&) {
       // Counts only if the winner's seat is the player's own. A bounty won by somebody else adds
       // nothing.
       if (seat.isSelf) room.part<DayTaskView>()->addProgress(EDTT_FinishGameTask);
     }},
    {"fish_lotter",
     [](Room& room, SeatRecord& seat, const Value&) {
       if (seat.isSelf) room.part<DayTaskView>()->addProgress(EDTT_GoldFishLottery);
     }},
    // fishCaught doesn't report the coins of the sky gun.
    {"fish_starry_sky_shoot",
     [](Room& room, const Value& shot) {
       // Skips failed shots and those of other players. The coins are the bullet level times the
       // multiplier, so level 100 with multiplier 50 adds 5000.
       if (shot["failId"].toInt() == 0 && shot["seat"] == room.roomData.ownSeatNumber)
         room.part<DayTaskView>()->addProgress(
             EDTT_GetFishCoin, kAnySubject,
             shot["bulletLevel"].toInt() * shot["starrySkyMulti"].toInt());
     }},
});

}  // namespace
