#include "module/kelpora/script/tasks/NewcomerTasks.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layout.h"
#include "engine/ui/Progress.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/TaskBoard.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/def/FishType.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/kelpora/script/views/SelectView.h"
#include "module/public/script/utils/Items.h"
#include "module/sdk/pb/Cmd.h"

REGISTER_ROOM_PART(NewTaskUILayer, RoomLayer::Menu,
                   [](const Zone& zone) { return zone.hudLayer == "NewTaskUILayer"; });

namespace {

constexpr double kSlideSeconds = 0.2;
constexpr float kHiddenY = 140;  // above the edge

}  // namespace

NewTaskUILayer::NewTaskUILayer(Room& room) {
  addChild(loadLayout("kelpora/res/tasks/Newcomer.csb"));
  setPosition(FieldView::kField.width / 2, room.getContentSize().height);
  Node& strip = part("Image_bg");
  strip.setPositionY(kHiddenY);
  strip.setVisible(false);
  click("Image_bg", SoundCue::Open, [] { showPopup("NewTask"); });
  part("Text_taskFinish").runAction(repeatForever(sequence(scaleTo(0.5, 1), scaleTo(0.5, 1.1f))));
  room.caught.connect(this, [this](const Room::Caught& caught) { handleCatch(caught); });
  cmd("fish_novice_task_info");
}

// --- The list ---

void NewTaskUILayer::set(const Value& tasks) {
  Value shownTasks = Value::list();
  for (const Value& task : tasks)
    if (task["isComplete"].toBool() || !task["alreadyGetAward"].toBool()) shownTasks.push(task);
  shownTasks = orderedTasks(shownTasks);
  if (shownTasks == tasks_) return;  // not filled again: a finger may be on the list
  tasks_ = shownTasks;
  refresh();
}

void NewTaskUILayer::update(const Value& tasks) {
  Value updatedTasks = tasks_;
  for (size_t i = 0; i < updatedTasks.size(); ++i)
    for (const Value& task : tasks)
      if (task["taskId"] == updatedTasks[i]["taskId"]) updatedTasks.at(i) = task;
  set(updatedTasks);
}

void NewTaskUILayer::markClaimed(const Value& taskIds) {
  for (const Value& id : taskIds) finishTask(tasks_, id);
  refresh();
}

void NewTaskUILayer::end() {
  tasks_ = Value::list();
  if (ViewBase* list = findPopup("NewTask")) list->removeSelf();
  refresh();
}

const Value& NewTaskUILayer::currentTask() const {
  static const Value kNone;
  const Value& first = tasks_[0];
  return first["taskId"].toInt() && !first["alreadyGetAward"].toBool() ? first : kNone;
}

// --- What the player does ---

bool NewTaskUILayer::isAbout(int type, int subType) const {
  const Value& task = currentTask();
  return task["taskType"] == type && task["subType"].toInt() == subType;
}

bool NewTaskUILayer::wants(const FishKind& kind) const {
  const Value& task = currentTask();
  return KelporaUserDefault::firstUnlock.get(data().player.getPlayerId()) &&
         isAbout(kCatchFish, kind.id) &&
         task["curProgress"].toInt() < task["totalProgress"].toInt();
}

void NewTaskUILayer::handleCatch(const Room::Caught& caught) {
  if (!caught.seat.isSelf || !caught.forTasks) return;
  const bool isGold = caught.kind.type == FishType::EFT_Gold;
  if (isAbout(kCatchFish, 0) || isAbout(kCatchFish, caught.kind.id) ||
      (isGold && isAbout(kGoldFishOrProp, kGoldFish)))
    setProgress(currentTask()["curProgress"].toInt() + 1);
}

void NewTaskUILayer::usedProp(int prop) {
  if (isAbout(kGoldFishOrProp, prop)) setProgress(currentTask()["curProgress"].toInt() + 1);
}

void NewTaskUILayer::unlocked(int level) {
  constexpr int kEndLevel = 100;
  if (level >= kEndLevel) return end();
  if (currentTask()["taskType"] == kUnlock) setProgress(level);
}

void NewTaskUILayer::setProgress(int64_t progress) {
  Value& task = tasks_.at(0);
  task.set("curProgress", std::min(progress, task["totalProgress"].toInt()));
  refresh();
}

// --- The strip ---

void NewTaskUILayer::refresh() {
  const Value& task = currentTask();
  Node& strip = part("Image_bg");
  if (isHidden_ != task.isNull()) {
    isHidden_ = task.isNull();
    strip.stopAllActions();
    if (isHidden_)
      strip.runAction(sequence(moveTo(kSlideSeconds, {0, kHiddenY}), hide()));
    else
      strip.runAction(sequence(show(), moveTo(kSlideSeconds, {0, 0})));
  }
  if (task) {
    const bool isDone = task["isComplete"].toBool();
    const int64_t done = task["curProgress"].toInt(), goal = task["totalProgress"].toInt();
    showPicture(task);
    setText("Text_desc", task["name"], 210);
    setText("Text_progress", std::to_string(done) + "/" + std::to_string(goal));
    part<LoadingBar>("LoadingBar_task").setPercent(goal ? 100.f * float(done) / float(goal) : 0);
    setShown("Text_taskFinish", isDone);
    setShown("Image_glow", isDone);
    setShown("Node_reward", !isDone);
    if (const Value reward = itemsOf(task); !reward.empty()) {
      showItemIcon(part<Sprite>("Image_item"), int(reward[0]["growId"].toInt()));
      setText("Text_count", "x" + amountText(reward[0]["value"].toInt()));
    }
    Node& progress = part("Text_progress");
    if (std::exchange(shownProgress_, done) != done && !progress.actionCount())
      progress.runAction(sequence(scaleTo(0.2, 1.5f), scaleTo(0.2, 1)));
  }
  changed();
}

void NewTaskUILayer::showPicture(const Value& task) {
  constexpr int kItemTask = 2;
  constexpr std::string_view kCommonFish = "shenxianyu", kGoldenFish = "huangjinshuimu";
  constexpr Size kFigureSize{80, 62};
  const int subject = int(task["subType"].toInt());
  Node &item = part("Image_taskItem"), &fish = part("Node_taskFish");
  item.setVisible(task["taskType"] == kItemTask);
  fish.setVisible(!item.isVisible());
  if (item.isVisible()) return showItemIcon(part<Sprite>("Image_taskItem"), subject);
  if (std::exchange(picturedTask_, task["taskId"].toInt()) == task["taskId"].toInt()) return;
  const FishKind* kind = tables().fish.getRecordById(subject);
  fish.removeAllChildren();
  showFish(fish,
           task["taskType"] == kGoldFishOrProp ? kGoldenFish
           : kind && kind->taskPicture         ? kind->name
                                               : kCommonFish,
           kFigureSize);
}

namespace {

const bool highlight = FishField::addHighlight([](Room& room, const FishKind& kind) {
  const NewTaskUILayer* tasks = room.part<NewTaskUILayer>();
  return tasks && tasks->wants(kind);
});

// Handlers that are called only in rooms with these tasks.
Room::Handler handler(std::string_view message, void (*act)(NewTaskUILayer&, const Value&)) {
  return {message, Room::Handler::Act([act](Room& room, const Value& record) {
            if (auto* tasks = room.part<NewTaskUILayer>()) act(*tasks, record);
          })};
}
Room::Handler ownHandler(std::string_view message, void (*act)(NewTaskUILayer&, const Value&)) {
  return {message, Room::Handler::SeatAct([act](Room& room, SeatRecord& seat, const Value& record) {
            if (auto* tasks = room.part<NewTaskUILayer>(); tasks && seat.isSelf)
              act(*tasks, record);
          })};
}

const bool handlers = Room::addHandlers({
    handler("fish_novice_task_info",
            [](NewTaskUILayer& tasks, const Value& reply) { tasks.set(reply["taskInfo"]); }),
    handler("fish_novice_task_complete",
            [](NewTaskUILayer& tasks, const Value& notice) { tasks.update(notice["taskInfo"]); }),
    handler("fish_novice_task_award",
            [](NewTaskUILayer& tasks, const Value& reply) {
              if (reply["resultId"].toInt() == 0) tasks.markClaimed(reply["taskIds"]);
            }),
    ownHandler("kvor_user_prop",
               [](NewTaskUILayer& tasks, const Value& notice) {
                 tasks.usedProp(int(notice["propType"].toInt()));
               }),
    ownHandler("fish_cannon_upgrade",
               [](NewTaskUILayer& tasks, const Value& reply) {
                 tasks.unlocked(int(reply["level"].toInt()));
               }),
});

}  // namespace
