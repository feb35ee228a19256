// The tasks of the lobby or of the current game. The button of a complete one claims its reward. In
// the lobby, that of another one opens the place for it.
#include "module/game/controller/MainController.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/TaskData.h"
#include "module/hall2/script/managers/LoginManager.h"

namespace {

// Lists the tasks that the task store holds for the current game, with id 0 standing for the
// lobby, and joins each with its definition from the CSV tables. Progress comes from the store,
// while goal, name, reward and jump target come from the definition. The list is drawn again when
// the store changes, and the store is asked for new data after a login or reconnect.
class TaskView : public ViewBase {
 public:
  TaskView() : ViewBase("hall2/res/task/LayerTask.csb") {}

 protected:
  void onCreate() override {
    closeOnMaskTap(SoundCue::Close);
    observe(data().task.changed, [this] { refresh(); });
    observe(loginManager().loggedInOrReconnected,
            [](const Value&) { data().task.updataTaskData(); });
    refresh();
  }

 private:
  void refresh() {
    const int gameId = mainController().curGameId;
    // Null and an empty list differ: null means that the tasks are not loaded and brings up the
    // loading sign, an empty list that there are none and shows Text_none.
    const Value tasks = data().task.getTaskDatas(gameId);
    setShown("Text_none", tasks.isList() && tasks.empty());
    if (tasks.isNull())
      showLoadingInPlaceOf(part("ListView"), [] { data().task.updataTaskData(); });
    else
      hideLoading(part("ListView"));
    fillList("ListView", "Panel_item", tasks, [=, this](const Row& row, const Value& task) {
      const int taskId = int(task["taskId"].toInt());
      const Value& taskDefinition =
          gameId ? data().csv.getGameTask(taskId) : data().csv.getHallTask(taskId);
      // The goal is at least 1, because the bar divides by it. Progress stops at the goal, so 12
      // of 10 shows as 10/10 and a full bar.
      const int64_t goal = std::max<int64_t>(1, taskDefinition["totalProgress"].toInt()),
                    reachedCount = std::min(goal, task["curProgress"].toInt());
      // Only the first item of the reward is shown.
      showItem(Row(row.part("Panel_reward")),
               parseAwardItems(taskDefinition["reward"].toText())[0]);
      row.setText("Text_title", taskDefinition["name"]);
      row.setText("Text_bili", amountText(reachedCount) + "/" + amountText(goal));
      row.part<LoadingBar>("progress_bar").setPercent(100 * float(reachedCount) / float(goal));
      auto& button = row.part<Button>("Button_state");
      const bool isDone = reachedCount >= goal, hasGoButton = !isDone && !gameId;
      setClaimButton(button,
                     task["alreadyGetAward"].toBool() ? AwardState::Claimed
                     : isDone                         ? AwardState::Claimable
                                                      : AwardState::NotReached,
                     [=, this] {
                       claim(*this, "task_receive_award", {{"gameId", gameId}, {"taskId", taskId}});
                     });
      // The lines below change what setClaimButton() has just set for a task that is not reached,
      // so they must come after it. In a game the button stays as it was set.
      if (!hasGoButton) return;
      setButtonColor(button, ButtonColor::Green);
      button.setText("前往");
      button.setEnabled(true);
      // The jump id is read now and kept by value, so the handler does not depend on
      // taskDefinition later.
      row.click("Button_state", SoundCue::Open,
                [jumpId = int(taskDefinition["jump_id"].toInt())] { hall().showTaskJump(jumpId); });
    });
  }
};

}  // namespace

REGISTER_VIEW(TaskView);
