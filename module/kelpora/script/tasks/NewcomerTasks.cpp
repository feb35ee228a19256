/*
 * Shows the current newcomer task in a strip at the top edge and counts its progress ahead of the
 * server. The server's list arrives through setTasks(), and its first entry is the current task as
 * long as its reward is unclaimed. Catches, used props and cannon upgrades go through
 * setProgress(), while updateTasks() and markClaimed() bring in what the server reports. They all
 * lead to refresh(), which slides the strip in or out, fills it and emits changed(). The part
 * exists only in some zones, so code that looks it up must expect null.
 */
#include "module/kelpora/script/tasks/NewcomerTasks.h"

#include <algorithm>

#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "engine/ui/Progress.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/TaskBoard.h"
#include "module/kelpora/script/data/FishType.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/fish/FishBody.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/utils/Items.h"
#include "module/sdk/pb/Cmd.h"

// The condition creates the strip only in zones whose hudLayer names it.
REGISTER_ROOM_PART(NewTaskUILayer, RoomLayer::Menu,
                   [](const Zone& zone) { return zone.hudLayer == "NewTaskUILayer"; });

namespace {

constexpr double kSlideSeconds = 0.2;
constexpr float kHiddenY = 140;  // above the edge

}  // namespace

NewTaskUILayer::NewTaskUILayer(Room& room) {
  addChild(loadLayout("kelpora/res/tasks/Newcomer.csb"));
  setPosition(FieldView::kFieldSize.width / 2, room.getContentSize().height);
  Node& strip = part("Image_bg");
  // Starts outside the screen, so that the first task can slide in.
  strip.setPositionY(kHiddenY);
  strip.setVisible(false);
  click("Image_bg", SoundCue::Open, [] { showPopup("NewTask"); });
  // Pulses without end, even while invisible. refresh() only switches the visibility.
  part("Text_taskFinish").runAction(repeatForever(sequence(scaleTo(1, 1), scaleTo(1, 1.1f))));
  room.fishCaught.connect(this, [this](const Room::CaughtFish& caught) { handleCatch(caught); });
  // After a reconnection an open window would still show the tasks of the previous room.
  if (ViewBase* tasksPopup = findPopup("NewTask")) tasksPopup->removeSelf();
  // Sent last, when the strip is ready. The handler at the end passes the reply to setTasks().
  cmd("fish_novice_task_info");
}

// --- The list ---

void NewTaskUILayer::setTasks(const Value& tasks) {
  Value shownTasks = Value::list();
  for (const Value& task : tasks)
    if (task["isComplete"].toBool() || !task["alreadyGetAward"].toBool()) shownTasks.push(task);
  // The order matters beyond the display, because currentTask() looks only at the first entry.
  shownTasks = orderedTasks(shownTasks);
  if (shownTasks == tasks_) return;  // not filled again: a finger may be on the list
  tasks_ = shownTasks;
  refresh();
}

void NewTaskUILayer::updateTasks(const Value& changedTasks) {
  // Works on a copy, because setTasks() compares with tasks_. Changes made in place would look
  // like no change, and the strip wouldn't be redrawn. Tasks that aren't in the list yet are
  // ignored.
  Value updatedTasks = tasks_;
  for (size_t i = 0; i < updatedTasks.size(); ++i)
    for (const Value& task : changedTasks)
      if (task["taskId"] == updatedTasks[i]["taskId"]) updatedTasks.at(i) = task;
  setTasks(updatedTasks);
}

void NewTaskUILayer::markClaimed(const Value& taskIds) {
  for (const Value& id : taskIds) markTaskClaimed(tasks_, id);
  refresh();
}

void NewTaskUILayer::endTasks() {
  // With an empty list there is no current task, so the refresh() below slides the strip out.
  tasks_ = Value::list();
  if (ViewBase* tasksPopup = findPopup("NewTask")) tasksPopup->removeSelf();
  refresh();
}

// Returns a reference into tasks_ or to a static null value, never a temporary. Don't keep it
// across a change of the list. An id of 0 counts as no task.
const Value& NewTaskUILayer::currentTask() const {
  static const Value kNoTask;
  const Value& firstTask = tasks_[0];
  return firstTask["taskId"].toInt() && !firstTask["alreadyGetAward"].toBool() ? firstTask
                                                                               : kNoTask;
}

// --- What the player does ---

bool NewTaskUILayer::isCurrentTask(int type, int subType) const {
  const Value& task = currentTask();
  return task["taskType"] == type && task["subType"].toInt() == subType;
}

// Compares the exact kind, whereas handleCatch() also accepts subType 0 for any fish. The
// highlight ends as soon as the count is reached, even before the server confirms it.
bool NewTaskUILayer::isFishNeeded(const FishKind& kind) const {
  const Value& task = currentTask();
  return KelporaUserDefault::isUnlockGuideDone.get(data().player.getPlayerId()) &&
         isCurrentTask(kCatchFishTaskType, kind.id) &&
         task["curProgress"].toInt() < task["totalProgress"].toInt();
}

void NewTaskUILayer::handleCatch(const Room::CaughtFish& caught) {
  if (!caught.seat.isSelf || !caught.countsForTasks) return;
  const bool isGold = caught.kind.type == FishType::EFT_Gold;
  // The conditions are alternatives, so a catch adds one at most, even if several of them hold.
  if (isCurrentTask(kCatchFishTaskType, 0) || isCurrentTask(kCatchFishTaskType, caught.kind.id) ||
      (isGold && isCurrentTask(kGoldFishOrPropTaskType, kGoldFishSubtype)))
    setProgress(currentTask()["curProgress"].toInt() + 1);
}

void NewTaskUILayer::countUsedProp(int propType) {
  // Golden fish and props share this task type, and only the subtype tells them apart.
  if (isCurrentTask(kGoldFishOrPropTaskType, propType))
    setProgress(currentTask()["curProgress"].toInt() + 1);
}

void NewTaskUILayer::handleCannonUnlock(int cannonLevel) {
  constexpr int kNewcomerEndLevel = 100;
  // From level 100 on, the newcomer tasks are over, no matter which are still open. Level 99 still
  // counts as progress.
  if (cannonLevel >= kNewcomerEndLevel) return endTasks();
  // The progress of this task is the level itself, so it is set and not added to.
  if (currentTask()["taskType"] == kUnlockTaskType) setProgress(cannonLevel);
}

void NewTaskUILayer::setProgress(int64_t progress) {
  // Needs a current task, which is always entry 0. The callers make sure of it by checking
  // currentTask() first.
  Value& task = tasks_.at(0);
  // Progress stops at the goal, so a sixth catch for a goal of 5 stays at 5. isComplete isn't
  // touched here, so the strip looks finished only after the server's message.
  task.set("curProgress", std::min(progress, task["totalProgress"].toInt()));
  refresh();
}

// --- The strip ---

void NewTaskUILayer::refresh() {
  const Value& task = currentTask();
  Node& strip = part("Image_bg");
  // Slides only when the strip has to appear or disappear. Otherwise each catch would start the
  // movement again.
  if (isStripHidden_ != task.isNull()) {
    isStripHidden_ = task.isNull();
    // A slide in the other direction may still be running. Since the targets are absolute
    // positions, the new slide can start from anywhere.
    strip.stopAllActions();
    if (isStripHidden_)
      strip.runAction(sequence(moveTo(kSlideSeconds, {0, kHiddenY}), hide()));
    else
      strip.runAction(sequence(show(), moveTo(kSlideSeconds, {0, 0})));
  }
  // Without a task the old content stays, so the strip doesn't go blank while it slides out.
  if (task) {
    const bool isDone = task["isComplete"].toBool();
    const int64_t progress = task["curProgress"].toInt(), goal = task["totalProgress"].toInt();
    showPicture(task);
    setText("Text_desc", task["name"], 210);
    setText("Text_progress", progressText(progress, goal));
    // A goal of 0 gives an empty bar instead of a division by zero, and 3 of 12 gives 25 percent.
    part<LoadingBar>("LoadingBar_task")
        .setPercent(goal ? 100.f * float(progress) / float(goal) : 0);
    setShown("Text_taskFinish", isDone);
    setShown("Image_glow", isDone);
    setShown("Node_reward", !isDone);
    if (const Value reward = itemsOf(task); !reward.empty()) {
      showItemIcon(part<Sprite>("Image_item"), int(reward[0]["growId"].toInt()));
      setText("Text_count", "x" + amountText(reward[0]["value"].toInt()));
    }
    Node& progressLabel = part("Text_progress");
    // Stores the new number in any case, but the label jumps only if the number changed and no
    // jump is running. Quick catches therefore don't pile up animations.
    if (std::exchange(shownProgress_, progress) != progress && !progressLabel.actionCount())
      progressLabel.runAction(sequence(scaleTo(0.2, 1.5f), scaleTo(0.2, 1)));
  }
  changed();
}

void NewTaskUILayer::showPicture(const Value& task) {
  constexpr int kItemTaskType = 2;
  constexpr std::string_view kCommonFish = "shenxianyu", kGoldenFish = "huangjinshuimu";
  constexpr Size kFigureSize{80, 62};
  const int subject = int(task["subType"].toInt());
  Node &itemNode = part("Image_taskItem"), &fishNode = part("Node_taskFish");
  // Exactly one of the two nodes is visible, since the fish node gets the opposite below.
  itemNode.setVisible(task["taskType"] == kItemTaskType);
  fishNode.setVisible(!itemNode.isVisible());
  if (itemNode.isVisible()) return showItemIcon(part<Sprite>("Image_taskItem"), subject);
  // refresh() runs for each step of progress, so the fish is built again only for another task.
  // Item tasks return earlier and leave the remembered id as it is.
  if (std::exchange(picturedTaskId_, task["taskId"].toInt()) == task["taskId"].toInt()) return;
  const FishKind* kind = tables().fish.getRecordById(subject);
  fishNode.removeAllChildren();
  // Tasks of the golden fish type get the golden figure, and others the fish itself if it has a
  // task picture. The common fish stands in for the rest, including ids that aren't in the table.
  showFish(fishNode,
           task["taskType"] == kGoldFishOrPropTaskType ? kGoldenFish
           : kind && kind->hasTaskPicture              ? kind->name
                                                       : kCommonFish,
           kFigureSize);
}

namespace {

const bool isHighlightAdded = FishField::addHighlightRule([](Room& room, const FishKind& kind) {
  const NewTaskUILayer* taskStrip = room.part<NewTaskUILayer>();
  return taskStrip && taskStrip->isFishNeeded(kind);
});

// Handlers that are called only in rooms with these tasks.
Room::Handler newcomerHandler(std::string_view message,
                              void (*handle)(NewTaskUILayer&, const Value&)) {
  return {message, Room::Handler::HandleMessage([handle](Room& room, const Value& record) {
            if (auto* taskStrip = room.part<NewTaskUILayer>()) handle(*taskStrip, record);
          })};
}
// Like newcomerHandler(), but for messages about a seat. It drops those of other players, so the
// handlers don't have to check.
Room::Handler ownSeatHandler(std::string_view message,
                             void (*handle)(NewTaskUILayer&, const Value&)) {
  return {message, Room::Handler::HandleSeatMessage([handle](Room& room, SeatRecord& seat,
                                                             const Value& record) {
            if (auto* taskStrip = room.part<NewTaskUILayer>(); taskStrip && seat.isSelf)
              handle(*taskStrip, record);
          })};
}

const bool areHandlersAdded = Room::addHandlers({
    newcomerHandler("fish_novice_task_info",
                    [](NewTaskUILayer& taskStrip, const Value& reply) {
                      taskStrip.setTasks(reply["taskInfo"]);
                    }),
    newcomerHandler("fish_novice_task_complete",
                    [](NewTaskUILayer& taskStrip, const Value& notice) {
                      taskStrip.updateTasks(notice["taskInfo"]);
                    }),
    newcomerHandler("fish_novice_task_award",
                    [](NewTaskUILayer& taskStrip, const Value& reply) {
                      // A refused claim leaves the list unchanged, so the reward can still be
                      // claimed.
                      if (reply["resultId"].toInt() == 0) taskStrip.markClaimed(reply["taskIds"]);
                    }),
    ownSeatHandler("kvor_user_prop",
                   [](NewTaskUILayer& taskStrip, const Value& notice) {
                     taskStrip.countUsedProp(int(notice["propType"].toInt()));
                   }),
    ownSeatHandler("fish_cannon_upgrade",
                   [](NewTaskUILayer& taskStrip, const Value& reply) {
                     taskStrip.handleCannonUnlock(int(reply["level"].toInt()));
                   }),
});

}  // namespace
