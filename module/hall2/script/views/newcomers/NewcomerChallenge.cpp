// Tasks for newcomers in the rooms of the fishing game. A tap on a complete one claims its reward.
// A tap on the room of another one enters that room.
#include "module/game/controller/MainController.h"
#include "module/game/controller/RoomEntry.h"
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/data/TaskBoard.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

constexpr int kSecondsTaskType = 6;  // tasks that count seconds, but show minutes

bool isDragonZone(int zoneId) { return zoneId == 6 || zoneId == 10; }

// 0 stands for any room: the best one for the player is opened.
void enterZone(int zoneId) {
  const FishRooms& rooms = data().fishRooms;
  const int currentZoneId = mainController().curZoneId;
  // A current zone of 0 means that the player isn't in a room. If he is in one, a task for any
  // room is already satisfied by it, so he isn't moved.
  if (currentZoneId && (zoneId == 0 || zoneId == currentZoneId)) return newTip("当前已在目标渔场!");
  // The zone is resolved before the checks below, so that a zone picked here passes the same ones
  // as a zone named by the task.
  if (zoneId == 0) zoneId = rooms.checkQuickEnterGameThing();
  if (isDragonZone(zoneId)) {  // the treasure is only open at certain hours
    // 1 means open and 2 maintenance. Any other value counts as not yet open.
    const Value& openState = rooms.getDragonTreasureInfo()["openState"];
    if (openState == 2) return newTip("龙宫夺宝维护中...");
    if (openState != 1) return newTip("亲，还未到开放时间！");
  }
  // The first reason that applies is the one the player sees: used-up time, then membership, then
  // the cannon's level. Missing gold comes last, and without any reason the room is called not
  // open.
  const FishRooms::EntryCheck entryCheck = rooms.checkCanGoToZhiDingRoom(zoneId);
  if (entryCheck.canEnter) return roomEntry().enter({GamesData::kFishingId, zoneId});
  if (entryCheck.isTimeUsedUp) return newTip("会员奖券场时间已使用完，升级会员可重置时间");
  if (entryCheck.needsVip) return newTip("您还不是会员！");
  if (entryCheck.neededCannonLevel)
    return newTip("炮倍不足" + std::to_string(entryCheck.neededCannonLevel));
  newTip(entryCheck.neededGold ? "金币不足" + amountText(entryCheck.neededGold) : "房间暂未开放");
}

// The page is redrawn from the server's info. A tap goes through handleTap(), which either claims
// the reward or leads to the room by way of loadRoomsAndEnter() and enterZone().
struct RWTZ : ActivityPage {
  RWTZ() : ActivityPage({"hall2/res/NewerAct/RWTZ/RWTZ.csb", "active_novice_task_info"}) {}

  void show(const Value& info) override {
    showHeader(info);
    // Sorts a copy, so the order in the stored info stays as it was. The stable sort keeps the
    // server's order among tasks of the same group.
    std::vector<Value> tasks(info["taskInfo"].begin(), info["taskInfo"].end());
    std::ranges::stable_sort(tasks, {},
                             [](const Value& task) { return task["taskGroup"].toInt(); });
    fillGrid("Panel_task", "Image_taskItem", tasks,
             [this](const Row& row, const Value& task) { fillTask(row, task); });
    // Without tasks the red dot is left as it is.
    if (!tasks.empty()) setEntryRedDot(hasClaimableTask(tasks));
  }

  void showHeader(const Value& info) {
    showTimeLeft("Text_activeTime", info["alreadyActive"].toBool());
    const int64_t experience = info["curExp"].toInt(), maxExperience = info["configMaxExp"].toInt();
    part<LoadingBar>("LoadingBar_exp").setPercent(percentOf(experience, maxExperience));
    // Experience equal to the maximum is still shown as numbers. The text about the limit appears
    // when it is exceeded.
    setText("Panel_exp/Text_expValue",
            experience > maxExperience
                ? "获取经验值已达上限"
                : fullCountText(experience) + "/" + fullCountText(maxExperience));
  }

  // If the task isn't complete, its room is marked with ">".
  void fillTask(const Row& row, const Value& task) {
    const int zoneId = int(task["zoneId"].toInt());
    // The progress is capped at the goal. A task of seconds with a goal of 600 and a progress of
    // 90 shows 1/10, since both are divided by 60 and rounded down.
    const int64_t countPerShownUnit = task["taskType"] == kSecondsTaskType ? 60 : 1,
                  goal = task["totalProgress"].toInt(),
                  reachedCount = std::min(goal, task["curProgress"].toInt());
    // Zone 0 has no name of its own, because the task can be done in any room.
    const std::string roomName = zoneId ? data().fishRooms.getZoneName(zoneId) : "任意渔场";
    row.setText("Text_fisheryName", task["isComplete"].toBool() ? roomName : roomName + " >", 170);
    row.setText("Text_taskName", task["name"], 276);
    row.setText("Text_expValue", amountText(reachedCount / countPerShownUnit) + "/" +
                                     amountText(goal / countPerShownUnit));
    row.setShown("Image_frame", taskState(task) == AwardState::Claimable);
    row.fillPanel("Panel_items", "Panel_item", firstFew(itemsOf(task), 3), showItem, 6);
    // The limits are kept per group, not per task, so the entry of the task's group is searched
    // for.
    for (const Value& group : currentInfo()["groupLimitInfo"]) {
      if (group["taskGroup"] != task["taskGroup"]) continue;
      const int64_t finishedCount = group["alreadyFinishCount"].toInt(),
                    limit = group["limitCount"].toInt();
      row.setText("Text_finshTimes", fullCountText(finishedCount) + "/" + fullCountText(limit));
      // The stamp needs both: this task's reward is claimed, and the group has reached its limit.
      // A claimed task in a group at 2/5 doesn't get it.
      row.setShown("Image_finish", task["alreadyGetAward"].toBool() && finishedCount == limit);
    }
    // The row and the room panel inside it share one handler, and the flag tells which was tapped.
    // The task is copied, since the tap comes later.
    row.click([this, task] { handleTap(task, false); });
    row.click("Panel_fishery", [this, task] { handleTap(task, true); });
  }

  // A complete task claims its reward wherever it is tapped. An incomplete one reacts just to its
  // room, and asks before the player leaves for it.
  void handleTap(const Value& task, bool isRoomTapped) {
    if (!currentInfo()["alreadyActive"].toBool()) return newTip("活动未激活!");
    if (task["isComplete"].toBool())
      return claimReward("active_novice_task_award", {{"taskId", task["taskId"]}});
    if (!isRoomTapped) return;
    newDialog(*this, "是否进入捕鱼场完成任务?",
              [this, zoneId = int(task["zoneId"].toInt())] { loadRoomsAndEnter(zoneId); });
  }

  // First loads the data that decides whether the player may enter.
  void loadRoomsAndEnter(int zoneId) {
    const Value requestFields{{"gameId", GamesData::kFishingId}};
    // A dragon zone needs a second request, because enterZone() reads the opening state of the
    // treasure. The other zones are entered as soon as the rooms are known.
    const auto onRoomsLoaded = [=, this](const Value&) {
      if (!isDragonZone(zoneId)) return enterZone(zoneId);
      askServer(*this, "fish_conch_zone_info", requestFields,
                [zoneId](const Value&) { enterZone(zoneId); });
    };
    // If the rooms are already loaded, the step after the request is called directly with an empty
    // reply, which it doesn't read.
    if (!data().fishRooms.getClassicRoomData().empty()) return onRoomsLoaded({});
    askServer(*this, "fish_zone_info", requestFields, onRoomsLoaded);
  }
};

}  // namespace

REGISTER_ACTIVITY(209, RWTZ, "任务挑战");
