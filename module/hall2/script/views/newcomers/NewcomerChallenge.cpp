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

constexpr int kTimedType = 6;  // the type of tasks that count seconds

bool isDragonZone(int zone) { return zone == 6 || zone == 10; }

void enterZone(int zone) {
  const FishRooms& rooms = data().fishRooms;
  const int current = mainController().curZoneId;
  if (current && (zone == 0 || zone == current)) return newTip("当前已在目标渔场!");
  if (zone == 0) zone = rooms.checkQuickEnterGameThing();
  if (isDragonZone(zone)) {  // the treasure is only open at certain hours
    const Value& state = rooms.getDragonTreasureInfo()["openState"];
    if (state == 2) return newTip("龙宫夺宝维护中...");
    if (state != 1) return newTip("亲，还未到开放时间！");
  }
  const FishRooms::Entry entry = rooms.checkCanGoToZhiDingRoom(zone);
  if (entry.canEnter) return roomEntry().enter({GamesData::kFishingId, zone});
  if (entry.isTimeUsedUp) return newTip("会员奖券场时间已使用完，升级会员可重置时间");
  if (entry.needsVip) return newTip("您还不是会员！");
  if (entry.neededCannonLevel) return newTip("炮倍不足" + std::to_string(entry.neededCannonLevel));
  newTip(entry.neededGold ? "金币不足" + amountText(entry.neededGold) : "房间暂未开放");
}

struct RWTZ : ActivityPage {
  RWTZ() : ActivityPage({"hall2/res/NewerAct/RWTZ/RWTZ.csb", "active_novice_task_info"}) {}

  void show(const Value& info) override {
    showHeader(info);
    std::vector<Value> tasks(info["taskInfo"].begin(), info["taskInfo"].end());
    std::ranges::stable_sort(tasks, {},
                             [](const Value& task) { return task["taskGroup"].toInt(); });
    fillGrid("Panel_task", "Image_taskItem", tasks,
             [this](const Row& row, const Value& task) { fillTask(row, task); });
    if (!tasks.empty()) setEntryRedDot(hasClaimable(tasks));
  }

  void showHeader(const Value& info) {
    showTimeLeft("Text_activeTime", info["alreadyActive"].toBool());
    const int64_t exp = info["curExp"].toInt(), maxExp = info["configMaxExp"].toInt();
    part<LoadingBar>("LoadingBar_exp").setPercent(percentOf(exp, maxExp));
    setText("Panel_exp/Text_expValue",
            exp > maxExp ? "获取经验值已达上限" : allDigits(exp) + "/" + allDigits(maxExp));
  }

  // If the task isn't complete, its room is marked with ">".
  void fillTask(const Row& row, const Value& task) {
    const int zone = int(task["zoneId"].toInt());
    const int64_t unit = task["taskType"] == kTimedType ? 60 : 1,
                  goal = task["totalProgress"].toInt(),
                  reached = std::min(goal, task["curProgress"].toInt());
    const std::string room = zone ? data().fishRooms.getZoneName(zone) : "任意渔场";
    row.setText("Text_fisheryName", task["isComplete"].toBool() ? room : room + " >", 170);
    row.setText("Text_taskName", task["name"], 276);
    row.setText("Text_expValue", amountText(reached / unit) + "/" + amountText(goal / unit));
    row.setShown("Image_frame", taskState(task) == AwardState::Claimable);
    row.fillPanel("Panel_items", "Panel_item", firstFew(itemsOf(task), 3), showItem, 6);
    for (const Value& group : info()["groupLimitInfo"]) {
      if (group["taskGroup"] != task["taskGroup"]) continue;
      const int64_t finishedCount = group["alreadyFinishCount"].toInt(),
                    limit = group["limitCount"].toInt();
      row.setText("Text_finshTimes", allDigits(finishedCount) + "/" + allDigits(limit));
      row.setShown("Image_finish", task["alreadyGetAward"].toBool() && finishedCount == limit);
    }
    row.click([this, task] { handleTap(task, false); });
    row.click("Panel_fishery", [this, task] { handleTap(task, true); });
  }

  void handleTap(const Value& task, bool isRoomTapped) {
    if (!info()["alreadyActive"].toBool()) return newTip("活动未激活!");
    if (task["isComplete"].toBool())
      return claimReward("active_novice_task_award", {{"taskId", task["taskId"]}});
    if (!isRoomTapped) return;
    newDialog(*this, "是否进入捕鱼场完成任务?",
              [this, zone = int(task["zoneId"].toInt())] { loadAndEnter(zone); });
  }

  // First loads the data that decides whether the player may enter.
  void loadAndEnter(int zone) {
    const Value request{{"gameId", GamesData::kFishingId}};
    const auto enter = [=, this](const Value&) {
      if (!isDragonZone(zone)) return enterZone(zone);
      ask(*this, "fish_conch_zone_info", request, [zone](const Value&) { enterZone(zone); });
    };
    if (!data().fishRooms.getClassicRoomData().empty()) return enter({});
    ask(*this, "fish_zone_info", request, enter);
  }
};

}  // namespace

REGISTER_ACTIVITY(209, RWTZ, "任务挑战");
