// The grand prix: scores next to the guns, and sometimes a task with a time limit for up to three
// kinds of fish. No zone has one yet. To add it to a zone, set its hudLayer to "GrandPrixUILayer".
#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/layout/Layout.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/races/GrandPrix.h"
#include "module/kelpora/script/races/SeatScores.h"
#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr double kSlideSeconds = 0.2;
// The task panel's height while it is out of sight; begin() slides it to 0 and end() back to this.
constexpr float kHiddenY = 116;

}  // namespace

GrandPrixUILayer::GrandPrixUILayer(Room& room) {
  addChild(loadLayout("kelpora/res/races/GrandPrix.csb"));
  addChild(make<SeatScores>(room));
  part("Node_top").setPositionY(room.getContentSize().height);
  part("Image_Task").setPositionY(kHiddenY);
  click("Button_rank", SoundCue::Open, [] { cmd("fish_match_info", {{"gameId", Kelpora::kId}}); });
  taskFish_ = &part("Node_tasks").addChild(make<TaskFish>());
  // Catches by other players, and those that don't count for tasks, are ignored.
  room.caught.connect(this, [this](const Room::Caught& caught) {
    if (caught.seat.isSelf && caught.forTasks) catchFish(caught.kind.id);
  });
}

// Starts a task or replaces the one that is running. The targets and the time must be set before
// they are shown below.
void GrandPrixUILayer::begin(std::vector<Bounty::Target> targets, int64_t credits, double seconds) {
  targets_ = std::move(targets);
  secondsLeft_ = seconds;
  setText("Text_reward_score", "奖励积分 " + amountText(credits));
  taskFish_->show(targets_);
  Node& task = part("Image_Task");
  // Stops the timer of an earlier task as well. Otherwise two would run, and the time would fall
  // by 2 each second.
  task.stopAllActions();
  task.runAction(moveTo(kSlideSeconds, {0, 0}));
  task.runAction(repeatForever(sequence(wait(1), call([this] { tick(); }))));
  showTime();
}

// Also drops the targets, so catches after the end no longer count. Stopping the actions ends the
// timer.
void GrandPrixUILayer::end(bool isDone) {
  targets_.clear();
  Node& task = part("Image_Task");
  task.stopAllActions();
  task.runAction(moveTo(kSlideSeconds, {0, kHiddenY}));
  newTip(isDone ? "任务完成" : "任务失败");
}

// Zero is still shown for a second: from 30, the 30th tick shows 0 and the 31st fails the task.
void GrandPrixUILayer::tick() {
  secondsLeft_ -= 1;
  secondsLeft_ < 0 ? end(false) : showTime();
}

void GrandPrixUILayer::showTime() {
  // The cast cuts off fractions: 12.5 is shown as 12 seconds.
  setText("Text_time", timeText(int64_t(secondsLeft_), TimeStyle::ShortClock));
}

// A fish that isn't a target, or whose target is already met, changes nothing. Without a task the
// list is empty, so this returns early and end() isn't called. The task is done when no target is
// open.
void GrandPrixUILayer::catchFish(int kind) {
  const auto target = std::ranges::find(targets_, kind, &Bounty::Target::kind);
  if (target == targets_.end() || !target->isOpen()) return;
  ++target->caught;
  taskFish_->show(targets_);
  if (std::ranges::none_of(targets_, &Bounty::Target::isOpen)) end(true);
}

REGISTER_ROOM_PART(GrandPrixUILayer, RoomLayer::Menu,
                   [](const Zone& zone) { return zone.hudLayer == "GrandPrixUILayer"; });
