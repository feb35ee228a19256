// The panel of the bounty, a task for all players in the room: the wanted fish, the time that is
// left, and next to each gun the player's rank. A countdown opens it.
#include <algorithm>
#include <cmath>

#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "module/kelpora/script/fish/FishBody.h"
#include "module/kelpora/script/room/Bounty.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/kelpora/script/wins/WinAnimations.h"
#include "module/public/script/component/Motions.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/DoubleTap.h"
#include "module/public/script/utils/Items.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

// Shows one bounty at a time, fed by two server messages and the Bounty record in the room data. A
// new bounty fills that record, then begin() loads a fresh layout, starts a tick per second and
// plays the opening effect, after which the board opens. From then on refresh() redraws time,
// progress and ranks after each tick and each catch. The bounty finishes in end(), called either
// by the completion message or by tick() when the time has run out. Callbacks may come while no
// board is open, so they check board_ first.
class BountyBoard : public PartsNode {
 public:
  explicit BountyBoard(Room& room) : room_(room), bounty_(*room.roomData.bounty) {
    room.fishCaught.connect(this, [this](const Room::CaughtFish&) { refresh(); });
    room.playerLeft.connect(this, [this](int seatNumber) { showRank(seatNumber, 0); });
    if (bounty_.isRunning()) begin(false);  // after a reconnection
  }

  void begin(bool isNew) {
    // The old tick must stop before the layout is replaced, or two ticks would run side by side
    // after a second begin().
    stopAllActions();
    removeAllChildren();
    // Stores the end as a point in time instead of counting down. With 90 seconds left at server
    // time 1,000,000, the end is 1,090,000.
    endsAt_ = VQTimeUtil::getCurrentServerTime() + std::llround(bounty_.secondsLeft * 1000);
    // Must be set before fillTargets(), because the refresh() at its end returns at once while
    // board_ is null.
    board_ = &addChild(loadLayout("kelpora/res/tasks/Bounty.csb"));
    fillTargets();
    click("Panel_board",
          ignoreDoubleTap([this] { setShown("Panel_rules", !part("Panel_rules").isVisible()); }));
    // Starts before the opening effect, so the time of the bounty also runs during the effect and
    // the countdown.
    runAction(repeatForever(sequence(wait(1), call([this] { tick(); }))), kTickTag);
    showEffect("bountyBegins", *board_, FieldView::kMiddle, [this, isNew] {
      if (board_) isNew ? countDown() : openBoard();  // the bounty may be over already
    });
  }

  // Ends the bounty, with or without a winner. The board stays until the result was shown. If the
  // message about a winner arrives after the board has closed, only the items are shown.
  void end(int winnerSeatNumber, const Value& items) {
    bounty_.end();
    // Stops the tick, which would otherwise go on and call end() again.
    stopAllActions();
    // Clears board_ in the same step that hands the node to the win animation. From here on
    // refresh() and showRank(seat, 0) leave that node alone while the result is shown.
    if (Node* board = std::exchange(board_, nullptr))
      room_.part<WinAnimations>()->endBounty(*board, winnerSeatNumber, items);
    else if (SeatRecord* seat = room_.seat(winnerSeatNumber))
      Winnings(room_, *seat, items).flyToWinner(FieldView::kMiddle);
  }

 private:
  static constexpr int kTickTag = 1;
  // The same value as the fallback for a missing seat in the completion message, so end() treats
  // both cases alike.
  static constexpr int kNoWinner = -1;

  // --- The opening ---
  void countDown() {
    struct CountdownStep {
      const char *text, *voice;
    };
    // Static, because the delayed calls below hold references to these steps and run after
    // countDown() has returned.
    static constexpr CountdownStep kCountdownSteps[] = {
        {"3", "Three"}, {"2", "Two"}, {"1", "One"}, {"GO", "Go"}};
    // The steps start at 0, 1, 2 and 3 seconds, which leaves delay at 4. The board then opens at 4
    // - 0.6 = 3.4 seconds, just when "GO" has finished growing for 0.4 seconds.
    double delay = 0;
    for (const CountdownStep& step : kCountdownSteps)
      performWithDelay(
          [this, &step] {
            setText("Text_count", step.text);
            part("Text_count").setScale(0.4f);
            part("Text_count").runAction(ease(Ease::BackOut, scaleTo(0.4, 1)));
            sounds().playVoice(step.voice);
          },
          delay++);
    performWithDelay(
        [this] {
          openBoard();
          explainRules();
        },
        delay - 0.6);
  }

  void openBoard() {
    setShown("Panel_dark", false);
    setShown("Text_count", false);
    setShown("Panel_board", true);
    popIn(part("Panel_board"));
    refresh();
  }

  // Reached only through the countdown, so not after a reconnection. The panel is visible from
  // second 5 to second 13, and only its closing stores that the player has seen it.
  void explainRules() {
    constexpr int kMaxBeginnerCannonLevel = 250;
    constexpr double kShowDelay = 5, kHideDelay = 13;
    const SeatRecord* ownSeat = room_.ownSeat();
    if (!ownSeat || ownSeat->unlockedCannonLevel > kMaxBeginnerCannonLevel ||
        KelporaUserDefault::hasSeenBountyRules.get())
      return;
    performWithDelay([this] { setShown("Panel_rules", true); }, kShowDelay);
    performWithDelay(
        [this] {
          setShown("Panel_rules", false);
          KelporaUserDefault::hasSeenBountyRules.set(true);
        },
        kHideDelay);
  }

  // --- While it lasts ---
  void fillTargets() {
    // The old rows belong to the layout that begin() has removed. They must go, because refresh()
    // matches rows and targets by index.
    targetRows_.clear();
    // The list holds empty values, since only its length matters. Each row takes its fish from
    // targets() by its index.
    fillPanel(
        "Panel_targets", "Panel_target", Value(std::vector<Value>(targets().size())),
        [this](const Row& row, const Value&) {
          targetRows_.push_back(row);
          showFish(row.part("Node_fish"), targets()[row.index].kindId, {72, 46});
        },
        4);
    refresh();
  }

  std::vector<Bounty::CatchTarget> targets() const {
    return bounty_.targets(room_.roomData.ownSeatNumber);
  }

  // Uses the server's time, because the time also runs while the game is in the background.
  void tick() {
    // Rounds to whole seconds, so 59.6 shows as 60. Up to 0.4 seconds after the end the result
    // still counts as 0, and the bounty ends at the first tick that is at least half a second
    // late.
    bounty_.secondsLeft = std::round(double(endsAt_ - VQTimeUtil::getCurrentServerTime()) / 1000);
    bounty_.secondsLeft >= 0 ? refresh() : end(kNoWinner, {});
  }

  void refresh() {
    if (!board_ || !bounty_.isRunning()) return;
    setText("Text_time", timeText(int64_t(bounty_.secondsLeft), TimeStyle::ShortClock));
    const auto currentTargets = targets();
    // The shorter length is the limit, so a list of targets that differs in size from the rows
    // can't lead to an index out of range.
    for (size_t i = 0; i < std::min(targetRows_.size(), currentTargets.size()); ++i)
      targetRows_[i].setText("Text_progress", progressText(currentTargets[i].caughtCount,
                                                           currentTargets[i].neededCount));
    // Skips empty seats, so that a redraw doesn't bring back a badge that playerLeft has removed.
    for (const Bounty::RankedSeat& rankedSeat : bounty_.ranking())
      if (room_.seat(rankedSeat.seatNumber)) showRank(rankedSeat.seatNumber, rankedSeat.rank);
  }

  // Rank 0 removes the badge.
  void showRank(int seatNumber, int rank) {
    // The badge is found again by this name, so no list of badges is needed. As children of the
    // board, they disappear together with it.
    const std::string badgeName = "Place" + std::to_string(seatNumber);
    Node* badge = board_ ? board_->findChild(badgeName) : nullptr;
    // Also handles a player who leaves while no board is open. For any other rank board_ must be
    // set, which refresh() checks before it calls.
    if (!rank) return badge ? badge->removeFromParent() : void();
    if (!badge) {
      badge = &board_->addChild(loadLayout("kelpora/res/tasks/BountyPlace.csb"), 0, badgeName);
      badge->setPosition(room_.fieldView.inFrontOf(seatNumber, 200));
    }
    Parts(*badge).setText("Text_rank", "第" + std::to_string(rank) + "名");
  }

  Room& room_;
  // Shared with handleNewBounty(), which must fill it before it calls begin(). Each tick writes
  // secondsLeft back to it.
  Bounty& bounty_;
  Node* board_ = nullptr;  // null while it is closed
  std::vector<Row> targetRows_;
  int64_t endsAt_ = 0;  // server time in ms
};
REGISTER_ROOM_PART(BountyBoard, RoomLayer::Drops);

// A new bounty: the wanted fish, and the player's progress so far.
void handleNewBounty(Room& room, const Value& task) {
  // The message has three parallel lists. Entry i of each belongs to the same target.
  std::vector<Bounty::CatchTarget> targets;
  for (size_t i = 0; i < task["fishKindId"].size(); ++i)
    targets.push_back({int(task["fishKindId"][i].toInt()), int(task["targetFishCnt"][i].toInt()),
                       int(task["finishedFishCnt"][i].toInt())});
  Bounty& bounty = *room.roomData.bounty;
  bounty.begin(targets, room.roomData.ownSeatNumber);
  bounty.totalSeconds = task["totalTime"].toDouble();
  bounty.secondsLeft = bounty.totalSeconds - task["elapsedTime"].toDouble();
  // Only a bounty of which no time has elapsed counts as new and gets the countdown. With 120
  // seconds in total and 30 elapsed, 90 are left and the board opens without it.
  if (bounty.isRunning())
    room.part<BountyBoard>()->begin(bounty.secondsLeft >= bounty.totalSeconds);
}

const bool areHandlersAdded = Room::addHandlers({
    {"kvor_create_time_task", handleNewBounty},
    {"kvor_time_task_complete",
     [](Room& room, const Value& notice) {
       sounds().playEffect("TaskAnimFinish");
       room.part<BountyBoard>()->end(int(notice["seat"].toInt(-1)),
                                     itemsOf(notice["awardGrowId"], notice["awardGrowCnt"]));
     }},
});

}  // namespace
