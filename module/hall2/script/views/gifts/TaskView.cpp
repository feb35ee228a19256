// The tasks of the lobby or of the current game. The button of a complete one claims its reward. In
// the lobby, that of another one opens the place for it.
#include "module/game/controller/MainController.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/TaskData.h"
#include "module/hall2/script/kit.h"
#include "module/hall2/script/managers/LoginManager.h"

namespace {

class TaskView : public ViewBase {
 public:
  TaskView() : ViewBase("hall2/res/task/LayerTask.csb") {}

 protected:
  void onCreate() override {
    observe(data().task.changed, [this] { refresh(); });
    observe(loginManager().loggedIn, [](const Value&) { data().task.updataTaskData(); });
    refresh();
  }

 private:
  void refresh() {
    const int gameId = mainController().curGameId;
    const Value tasks = data().task.getTaskDatas(gameId);
    setShown("Text_none", tasks.isList() && tasks.empty());
    if (tasks.isNull())
      showLoadingInstead(part("ListView"), [] { data().task.updataTaskData(); });
    else
      hideLoading(part("ListView"));
    fillList("ListView", "Panel_item", tasks, [=, this](const Row& row, const Value& task) {
      const int id = int(task["taskId"].toInt());
      const Value& taskInfo = gameId ? data().csv.getGameTask(id) : data().csv.getHallTask(id);
      const int64_t goal = std::max<int64_t>(1, taskInfo["totalProgress"].toInt()),
                    reached = std::min(goal, task["curProgress"].toInt());
      showItem(Row(row.part("Panel_reward"), 0), awardItems(taskInfo["reward"].toText())[0]);
      row.setText("Text_title", taskInfo["name"]);
      row.setText("Text_bili", amountText(reached) + "/" + amountText(goal));
      row.part<LoadingBar>("progress_bar").setPercent(100 * float(reached) / float(goal));
      auto& button = row.part<Button>("Button_state");
      const bool isDone = reached >= goal, opensPlace = !isDone && !gameId;
      setClaimButton(
          button,
          task["alreadyGetAward"].toBool() ? AwardState::Claimed
          : isDone                         ? AwardState::Claimable
                                           : AwardState::NotReached,
          [=, this] { claim(*this, "task_receive_award", {{"gameId", gameId}, {"taskId", id}}); });
      if (!opensPlace) return;
      setButtonColor(button, ButtonColor::Green);
      button.setText("前往");
      button.setEnabled(true);
      row.click("Button_state", SoundCue::Open,
                [jumpId = int(taskInfo["jump_id"].toInt())] { TaskData::getJumpShowView(jumpId); });
    });
  }
};

}  // namespace

REGISTER_VIEW(TaskView);
