#include "module/kelpora/script/unopened/JackpotSlot.h"

#include "engine/action/Actions.h"
#include "engine/core/Text.h"
#include "engine/layout/Layout.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/popup/PopupManager.h"

namespace {

constexpr double kLeverDelay = 0.3, kPullSeconds = 1, kLampSeconds = 1.7;
// How long the lamps shine afterwards.
constexpr double kPrizeSeconds = 3, kFirstPrizeSeconds = 4, kNothingSeconds = 2.25;
constexpr double kCountSeconds = 1.5, kTipSeconds = 3;
constexpr float kLineHeight = 50;
constexpr int kTipTag = 1, kCountTag = 2, kLampTag = 3;

Ref<Action> flicker(double fadeSeconds, int times) {
  return repeat(sequence(fadeTo(fadeSeconds, 60), fadeTo(fadeSeconds, 255)), times);
}

}  // namespace

std::string withCommas(int64_t number) {
  std::string text = std::to_string(number);
  for (int index = int(text.size()) - 3; index > (number < 0); index -= 3)
    text.insert(size_t(index), ",");
  return text;
}

std::string JackpotResult::shareText() const {
  const int decimals = share % 100 == 0 ? 0 : share % 10 == 0 ? 1 : 2;
  return textf("%.*f", decimals, share / 100.) + "%大奖池";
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

void JackpotSlot::add(JackpotResult result) {
  pendingResults_.push_back(std::move(result));
  startNext();
}

void JackpotSlot::startNext() {
  if (isBusy_ || pendingResults_.empty()) return;
  isBusy_ = true;
  const JackpotResult result = std::move(pendingResults_.front());
  pendingResults_.pop_front();
  const double pullStart = std::exchange(delay_, 0) + kLeverDelay,
               pullEnd = pullStart + kPullSeconds;
  part("Image_lever")
      .runAction(
          sequence(wait(pullStart), rotateTo(kPullSeconds / 2, 60), rotateTo(kPullSeconds / 2, 0)));
  performWithDelay([this] { part("Node_lamps").runAction(flicker(0.1, 8), kLampTag); }, pullEnd);
  performWithDelay([this, result] { showResult(result); }, pullEnd + kLampSeconds);
}

void JackpotSlot::showResult(const JackpotResult& result) {
  double resultSeconds = 0;  // for an unknown grade
  if (result.isWon()) {
    resultSeconds = result.grade == JackpotResult::First ? kFirstPrizeSeconds : kPrizeSeconds;
    setText("Text_result",
            "奖励" + (result.grade == JackpotResult::First ? result.shareText()
                                                           : withCommas(result.coins)));
    part("Node_lines").runAction(moveBy(0.1, {0, -kLineHeight}));
    celebrate(room_, result);
  } else if (result.grade == JackpotResult::Nothing) {
    resultSeconds = kNothingSeconds;
  }
  if (resultSeconds)
    part("Node_lamps").runAction(flicker(0.25, int(resultSeconds / 0.5)), kLampTag);
  performWithDelay(
      [this] {
        showPool();
        startNext();
      },
      resultSeconds);
}

void JackpotSlot::showPool() {
  isBusy_ = false;
  part("Node_lines").setPosition(0, 0);
  part("Node_lamps").stopActionByTag(kLampTag);
  part("Node_lamps").setOpacity(255);
}

void JackpotSlot::count(int64_t coins, bool isOwn) {
  setText("Text_own", isOwn ? std::to_string(coins) : "");
  setText("Text_other", isOwn ? "" : std::to_string(coins));
  stopActionByTag(kCountTag);
  runAction(sequence(wait(kCountSeconds), call([this] {
                       setText("Text_own", "");
                       setText("Text_other", "");
                     })),
            kCountTag);
}

void JackpotSlot::showParticipation(bool takesPart) {
  setText("Text_tip", takesPart ? "您已参与抽奖" : "您未参与抽奖");
  setShown("Node_lines", false);
  stopActionByTag(kTipTag);
  runAction(sequence(wait(kTipSeconds), call([this] {
                       setText("Text_tip", "");
                       setShown("Node_lines", true);
                     })),
            kTipTag);
}
