#include "module/hall2/script/pb/TaskMsgManager.h"

#include "module/hall2/script/data/Data.h"
#include "module/public/script/utils/MessageBox.h"

TaskMsgManager::TaskMsgManager() : BaseMsg(18, "hall2/res/pb/PBTask.pb") {
  on("task_info", [](const Value& reply) { data().task.setTaskInfo(reply); });
  on("task_info_push", [](const Value& push) {
    data().task.updateFishTask(int(push["taskId"].toInt()), push["curProgress"].toInt());
  });

  build("task_receive_award", [this](const Value& given) {
    claimed_ = int(given["taskId"].toInt());
    return given;
  });
  onClaim("task_receive_award",
          [this](const Value& reply) { data().task.setClaimed(Value::list({claimed_}), reply); });
  onClaim("task_akey_receive_award",
          [](const Value& reply) { data().task.setClaimed(reply["awardTaskIds"], reply); });
  onClaim("daily_activity_award", {});

  for (const char* reply :
       {"task_info", "sea_task_info", "sea_task_reward", "sea_task_red_point",
        "sea_task_activity_box_reward", "sea_task_lottery", "fish_novice_task_info",
        "fish_novice_task_award", "fish_novice_task_complete"})
    toScene(reply);
  for (const char* claim : {"sea_task_reward", "sea_task_activity_box_reward", "sea_task_lottery",
                            "fish_novice_task_award"})
    once(claim);
}

void TaskMsgManager::onClaim(const char* claim, Handler granted) {
  once(claim);
  on(claim, [this, claim, granted = std::move(granted)](const Value& reply) {
    if (!reply["result"].toBool()) return newTip(reply["msg"].toText());
    if (granted) granted(reply);
    passToScene(claim, reply);
  });
}
