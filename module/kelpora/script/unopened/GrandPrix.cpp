// The grand prix: scores next to the guns, and sometimes a task with a time limit for up to three
// kinds of fish. No zone has one yet. To add it to a zone, set its hudLayer to "GrandPrixUILayer".
#include <algorithm>

#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/tasks/SeatScores.h"
#include "module/kelpora/script/unopened/GrandPrix.h"
#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr double kSlideSeconds = 0.2;
// The task panel slides between this height, where it is hidden, and 0.
constexpr float kHiddenTaskY = 116;

}  // namespace

GrandPrixUILayer::GrandPrixUILayer(Room& room) {
  addChild(loadLayout("kelpora/res/races/GrandPrix.csb"));
  addChild(make<SeatScores>(room));
  part("Node_top").setPositionY(room.getContentSize().height);
  part("Image_Task").setPositionY(kHiddenTaskY);
  click("Button_rank", SoundCue::Open, [] { cmd("fish_match_info", {{"gameId", Kelpora::kId}}); });
  // The node tree owns the bar; the pointer is kept for later updates.
  taskFishBar_ = &part("Node_tasks").addChild(make<TaskFishBar>());
  room.fishCaught.connect(this, [this](const Room::CaughtFish& caught) {
    // Catches of other players, and own ones that don't count for tasks, are ignored.
    if (caught.seat.isSelf && caught.countsForTasks) countCatch(caught.kind.id);
  });
}

void GrandPrixUILayer::beginTask(std::vector<Bounty::CatchTarget> targets, int64_t rewardScore,
                                 double totalSeconds) {
  targets_ = std::move(targets);
  secondsLeft_ = totalSeconds;
  setText("Text_reward_score", "奖励积分 " + amountText(rewardScore));
  taskFishBar_->show(targets_);
  Node& taskPanel = part("Image_Task");
  // Also stops the clock of an earlier task. Otherwise tick() would run twice a second.
  taskPanel.stopAllActions();
  taskPanel.runAction(moveTo(kSlideSeconds, {0, 0}));
  // Runs beside the slide. The first tick comes after one second, so showTime() below must show
  // the full time at once.
  taskPanel.runAction(repeatForever(sequence(wait(1), call([this] { tick(); }))));
  showTime();
}

void GrandPrixUILayer::endTask(bool isDone) {
  // With no targets left, countCatch() ignores later catches. The bar isn't updated, so its fish
  // stay visible while the panel slides away.
  targets_.clear();
  Node& taskPanel = part("Image_Task");
  taskPanel.stopAllActions();
  taskPanel.runAction(moveTo(kSlideSeconds, {0, kHiddenTaskY}));
  newTip(isDone ? "任务完成" : "任务失败");
}

void GrandPrixUILayer::tick() {
  secondsLeft_ -= 1;
  // Zero is still shown for a second: a limit of 10 reaches 0 at the tenth tick and fails at the
  // eleventh.
  secondsLeft_ < 0 ? endTask(false) : showTime();
}

void GrandPrixUILayer::showTime() {
  setText("Text_time", timeText(int64_t(secondsLeft_), TimeStyle::ShortClock));
}

void GrandPrixUILayer::countCatch(int kindId) {
  const auto target = std::ranges::find(targets_, kindId, &Bounty::CatchTarget::kindId);
  // Catches beyond the needed number aren't counted, so a target of 3 stays at 3.
  if (target == targets_.end() || !target->isIncomplete()) return;
  ++target->caughtCount;
  taskFishBar_->show(targets_);
  // The list can't be empty here, as a target was just found in it; none_of would be true for an
  // empty one.
  if (std::ranges::none_of(targets_, &Bounty::CatchTarget::isIncomplete)) endTask(true);
}

REGISTER_ROOM_PART(GrandPrixUILayer, RoomLayer::Menu,
                   [](const Zone& zone) { return zone.hudLayer == "GrandPrixUILayer"; });
