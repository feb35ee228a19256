/*
 * Plays queued lottery results one at a time and shows the pool, payments and tips in between.
 * addResult() puts a result in the queue, and startNextPull() takes the oldest one if isBusy_ is
 * false. Timers then move the lever, flash the lamps and call showResult(), which after a pause
 * calls showPool() to clear isBusy_ and starts the next pull. A result that arrives during a pull
 * just waits in the queue. Tips and payments have their own tagged timers and don't hold up the
 * queue.
 */
#include "module/kelpora/script/unopened/JackpotSlot.h"

#include "engine/core/Text.h"
#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

// Without an extra delay the lever moves at 0.3 s, the lamps flicker from 1.3 s, and the result
// appears at 3 s.
constexpr double kLeverDelay = 0.3, kPullSeconds = 1, kResultDelay = 1.7;
// How long a result is shown.
constexpr double kPrizeSeconds = 3, kFirstPrizeSeconds = 4, kNoPrizeSeconds = 2.25;
constexpr double kPoolPaymentSeconds = 1.5, kTipSeconds = 3;
constexpr float kLineHeight = 50;
constexpr int kTipTag = 1, kPoolPaymentTag = 2, kLampTag = 3;

// One flicker lasts twice fadeSeconds and ends at full opacity. Eight of 0.1 s take 1.6 s, which
// fits into kResultDelay.
Ref<Action> flicker(double fadeSeconds, int flickerCount) {
  return repeat(sequence(fadeTo(fadeSeconds, 60), fadeTo(fadeSeconds, 255)), flickerCount);
}

}  // namespace

std::string withCommas(int64_t number) {
  std::string text = std::to_string(number);
  // Works from the right, so the indexes still to come stay valid after an insertion. For a
  // negative number it stops at index 1: -123456 becomes -123,456 and not -,123,456.
  for (int index = int(text.size()) - 3; index > (number < 0); index -= 3)
    text.insert(size_t(index), ",");
  return text;
}

std::string JackpotResult::poolShareText() const {
  // Uses as few decimals as the share needs: 2500 gives 25%, 2550 gives 25.5% and 2525 gives
  // 25.25%.
  const int decimals = poolShareBasisPoints % 100 == 0 ? 0 : poolShareBasisPoints % 10 == 0 ? 1 : 2;
  return textf("%.*f", decimals, poolShareBasisPoints / 100.) + "%大奖池";
}

JackpotSlot::JackpotSlot(Room& room) : room_(room) {
  addChild(loadLayout("kelpora/res/shows/JackpotSlot.csb"));
  click("Button_slot", SoundCue::Open, [&room] {
    room.part<GunMenu>()->close();
    showPopup("popupJackpot");
  });
  showPool();
}

void JackpotSlot::setPool(int64_t coins) { setText("Text_pool", withCommas(coins)); }

void JackpotSlot::addResult(JackpotResult result) {
  pendingResults_.push_back(std::move(result));
  startNextPull();
}

void JackpotSlot::startNextPull() {
  if (isBusy_ || pendingResults_.empty()) return;
  isBusy_ = true;
  const JackpotResult result = std::move(pendingResults_.front());
  pendingResults_.pop_front();
  // The extra delay counts for one pull and is then reset to 0. Its initial value of 1 makes the
  // first pull start after 1.3 s.
  const double pullDelay = std::exchange(extraPullDelay_, 0) + kLeverDelay,
               pullEndDelay = pullDelay + kPullSeconds;
  part("Image_lever")
      .runAction(
          sequence(wait(pullDelay), rotateTo(kPullSeconds / 2, 60), rotateTo(kPullSeconds / 2, 0)));
  performWithDelay([this] { part("Node_lamps").runAction(flicker(0.1, 8), kLampTag); },
                   pullEndDelay);
  // Captures a copy, because the local result is gone when the timer fires.
  performWithDelay([this, result] { showResult(result); }, pullEndDelay + kResultDelay);
}

void JackpotSlot::showResult(const JackpotResult& result) {
  double resultSeconds = 0;  // for an unknown grade
  if (result.isWon()) {
    resultSeconds = result.grade == JackpotResult::First ? kFirstPrizeSeconds : kPrizeSeconds;
    setText("Text_result",
            "奖励" + (result.grade == JackpotResult::First ? result.poolShareText()
                                                           : withCommas(result.coins)));
    // Moves the lines down by one line height. showPool() puts them back.
    part("Node_lines").runAction(moveBy(0.1, {0, -kLineHeight}));
    showJackpotPrize(room_, result);
  } else if (result.grade == JackpotResult::Nothing) {
    resultSeconds = kNoPrizeSeconds;
  }
  // One flicker takes 0.5 s, so a first prize gets 8, another prize 6 and no prize 4. An unknown
  // grade has 0 seconds and goes on to the next pull without flickering.
  if (resultSeconds)
    part("Node_lamps").runAction(flicker(0.25, int(resultSeconds / 0.5)), kLampTag);
  performWithDelay(
      [this] {
        showPool();
        startNextPull();
      },
      resultSeconds);
}

void JackpotSlot::showPool() {
  isBusy_ = false;
  part("Node_lines").setPosition(0, 0);
  part("Node_lamps").stopActionByTag(kLampTag);
  // The flicker may have been stopped halfway through a fade, so full opacity is restored.
  part("Node_lamps").setOpacity(255);
}

void JackpotSlot::showCoinsPaidIn(int64_t coins, bool isOwn) {
  setText("Text_own", isOwn ? std::to_string(coins) : "");
  setText("Text_other", isOwn ? "" : std::to_string(coins));
  // Stops the timer of an earlier payment, which would otherwise clear the new text too soon.
  stopActionByTag(kPoolPaymentTag);
  runAction(sequence(wait(kPoolPaymentSeconds), call([this] {
                       setText("Text_own", "");
                       setText("Text_other", "");
                     })),
            kPoolPaymentTag);
}

void JackpotSlot::showParticipation(bool takesPart) {
  setText("Text_tip", takesPart ? "您已参与抽奖" : "您未参与抽奖");
  // The tip takes the place of the lines for 3 s. Only their visibility changes, so a pull can go
  // on moving them.
  setShown("Node_lines", false);
  stopActionByTag(kTipTag);
  runAction(sequence(wait(kTipSeconds), call([this] {
                       setText("Text_tip", "");
                       setShown("Node_lines", true);
                     })),
            kTipTag);
}
