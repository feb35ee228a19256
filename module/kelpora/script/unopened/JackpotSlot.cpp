#include "module/kelpora/script/unopened/JackpotSlot.h"

#include "engine/action/Actions.h"
#include "engine/core/Text.h"
#include "engine/layout/Layout.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/popup/PopupManager.h"

namespace {

constexpr double kLever = 0.3, kPull = 1, kLamps = 1.7;     // s
constexpr double kWon = 3, kWonFirst = 4, kNothing = 2.25;  // s that the lamps shine afterwards
constexpr double kCounted = 1.5, kTip = 3;
constexpr float kLine = 50;
constexpr int kShowsTip = 1, kCounts = 2, kShines = 3;  // tags

Ref<Action> flicker(double each, int times) {
  return repeat(sequence(fadeTo(each, 60), fadeTo(each, 255)), times);
}

}  // namespace

std::string withCommas(int64_t number) {
  std::string text = std::to_string(number);
  for (int at = int(text.size()) - 3; at > (number < 0); at -= 3) text.insert(size_t(at), ",");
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
  rest();
}

void JackpotSlot::setPool(int64_t coins) { setText("Text_pool", withCommas(coins)); }

void JackpotSlot::add(JackpotResult result) {
  waiting_.push_back(std::move(result));
  next();
}

void JackpotSlot::next() {
  if (isBusy_ || waiting_.empty()) return;
  isBusy_ = true;
  const JackpotResult result = std::move(waiting_.front());
  waiting_.pop_front();
  const double waits = std::exchange(delay_, 0) + kLever, pulled = waits + kPull;
  part("Image_lever")
      .runAction(sequence(wait(waits), rotateTo(kPull / 2, 60), rotateTo(kPull / 2, 0)));
  performWithDelay([this] { part("Node_lamps").runAction(flicker(0.1, 8), kShines); }, pulled);
  performWithDelay([this, result] { show(result); }, pulled + kLamps);
}

void JackpotSlot::show(const JackpotResult& result) {
  double lasts = 0;  // for an unknown grade
  if (result.isWon()) {
    lasts = result.grade == JackpotResult::First ? kWonFirst : kWon;
    setText("Text_result",
            "奖励" + (result.grade == JackpotResult::First ? result.shareText()
                                                           : withCommas(result.coins)));
    part("Node_lines").runAction(moveBy(0.1, {0, -kLine}));
    celebrate(room_, result);
  } else if (result.grade == JackpotResult::Nothing) {
    lasts = kNothing;
  }
  if (lasts) part("Node_lamps").runAction(flicker(0.25, int(lasts / 0.5)), kShines);
  performWithDelay(
      [this] {
        rest();
        next();
      },
      lasts);
}

void JackpotSlot::rest() {
  isBusy_ = false;
  part("Node_lines").setPosition(0, 0);
  part("Node_lamps").stopActionByTag(kShines);
  part("Node_lamps").setOpacity(255);
}

void JackpotSlot::count(int64_t coins, bool isOwn) {
  setText("Text_own", isOwn ? std::to_string(coins) : "");
  setText("Text_other", isOwn ? "" : std::to_string(coins));
  stopActionByTag(kCounts);
  runAction(sequence(wait(kCounted), call([this] {
                       setText("Text_own", "");
                       setText("Text_other", "");
                     })),
            kCounts);
}

void JackpotSlot::showParticipation(bool takesPart) {
  setText("Text_tip", takesPart ? "您已参与抽奖" : "您未参与抽奖");
  setShown("Node_lines", false);
  stopActionByTag(kShowsTip);
  runAction(sequence(wait(kTip), call([this] {
                       setText("Text_tip", "");
                       setShown("Node_lines", true);
                     })),
            kShowsTip);
}
