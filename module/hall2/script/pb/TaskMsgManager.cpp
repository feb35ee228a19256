#include "module/hall2/script/pb/TaskMsgManager.h"

#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/hall2/script/data/SeaTaskData.h"
#include "module/hall2/script/data/TaskData.h"

TaskMsgManager::TaskMsgManager() : BaseMsg("hall2/res/pb/PBTask.pb") {
  on("task_info", [](const Value& reply) { data().task.setTaskInfo(reply); });
  on("task_info_push", [](const Value& notice) {
    data().task.updateFishTask(int(notice["taskId"].toInt()), notice["curProgress"].toInt());
  });

  setRequestBuilder("task_receive_award", [this](const Value& arguments) {
    claimedTaskId_ = int(arguments["taskId"].toInt());
    return arguments;
  });
  onSuccess("task_receive_award", [this](const Value& reply) {
    data().task.setClaimed(Value::list({claimedTaskId_}), reply);
  });
  onSuccess("task_akey_receive_award",
            [](const Value& reply) { data().task.setClaimed(reply["awardTaskIds"], reply); });
  onSuccess("daily_activity_award", {});  // so the game gets no refusals

  on("sea_task_info", [](const Value& reply) { data().seaTasks.setMaritimeMissionInfoMsg(reply); });
  on("sea_task_red_point", [](const Value&) { redManager().updateRedState("btnSeaTask", true); });
  for (const char* claimRequest :
       {"sea_task_reward", "sea_task_activity_box_reward", "sea_task_lottery"})
    onSuccess(claimRequest,
              [](const Value& reply) { data().seaTasks.changeMaritimeMissionTaskInfo(reply); });

  for (const char* claimRequest :
       {"task_receive_award", "task_akey_receive_award", "daily_activity_award", "sea_task_reward",
        "sea_task_activity_box_reward", "sea_task_lottery", "fish_novice_task_award"})
    forwardToGame(claimRequest);
  for (const char* name : {"task_info", "sea_task_info", "sea_task_red_point",
                           "fish_novice_task_info", "fish_novice_task_complete"})
    forwardToGame(name);
}
