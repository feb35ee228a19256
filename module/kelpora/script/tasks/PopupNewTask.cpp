// All tasks for new players, with their rewards.
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/component/kit.h"
#include "module/kelpora/script/tasks/NewcomerTasks.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

// Draws its list from the room's NewTaskUILayer and draws it again whenever that layer signals a
// change, so it keeps no task data of its own. Outside a room, or without that layer, the list
// stays unfilled, though the request for the tasks is still sent.
class PopupNewTask : public ViewBase {
 public:
  PopupNewTask() : ViewBase("kelpora/res/tasks/NewTask.csb") {}

 private:
  void onCreate() override {
    click("Button_unlock", SoundCue::Open, [] { showPopup("popupOneClickUnlockTip", 2); });
    click("Button_receiveAll", [this] { claimReward(kAllTasks); });
    const Room* room = Room::current();
    if (auto* taskStrip = room ? room->part<NewTaskUILayer>() : nullptr) {
      observe(taskStrip->changed, [this, taskStrip] { showTasks(taskStrip->tasks()); });
      showTasks(taskStrip->tasks());
    }
    cmd("fish_novice_task_info");
  }

  void showTasks(const Value& tasks) {
    fillList("ListView_task", "Panel_item", tasks, [this](const Row& row, const Value& task) {
      const int64_t progress = task["curProgress"].toInt(),
                    goal = std::max<int64_t>(1, task["totalProgress"].toInt());
      row.setText("Text_taskDes", task["name"], 290);
      row.setText("Text_progress", progressText(progress, goal));
      // Rounds up, so that the first step is visible: 1 of 300 gives (100 + 299) / 300 = 1, while
      // 0 of 300 stays 0. The goal is at least 1, which also rules out a division by zero.
      row.part<LoadingBar>("LoadingBar_task").setPercent(float((progress * 100 + goal - 1) / goal));
      row.fillPanel("Panel_items", "Panel_reward", itemsOf(task), showItem, 6);
      const AwardState state = taskState(task);
      auto& button = row.part<Button>("Button_get");
      setClaimButton(button, state, [this, id = task["taskId"].toInt()] { claimReward(id); });
      // Only a task that isn't reached gets the button below, which merely closes the window so
      // that the player can go on fishing.
      if (state != AwardState::NotReached) return;
      setButtonColor(button, ButtonColor::Green);
      button.setText("前往");
      button.setEnabled(true);
      row.click("Button_get", SoundCue::Open, [this] { removeSelf(); });
    });
  }

  // Sent in the place of a task id.
  static constexpr int64_t kAllTasks = -1;
  void claimReward(int64_t taskId) { claim(*this, "fish_novice_task_award", {{"taskId", taskId}}); }
};
REGISTER_POPUP("NewTask", PopupNewTask);

}  // namespace
