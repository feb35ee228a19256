// Ten prizes around a board, and a light that runs over them.
#include "module/hall2/script/component/PrizeBoard.h"
#include "module/hall2/script/component/RunningLight.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"

namespace {

// The seconds of a step: faster and faster, and slower at the end.
double stepSeconds(size_t stepsBefore, size_t stepsLeft) {
  constexpr double kSlowStepSeconds[] = {0.3, 0.25, 0.2, 0.17, 0.13, 0.1, 0.08, 0.05},
                   kFastStepSeconds = 0.024;
  constexpr size_t kSlowestStepCount = 3;  // at the end
  // The smaller distance from either end selects the duration, and an index past the table means
  // full speed. With 20 steps done and 5 left the index is min(20, 3) = 3, so 0.17 seconds; with 2
  // or fewer left it is 0, so 0.3. The comparison before the subtraction keeps the unsigned value
  // from wrapping around.
  const size_t slowSecondsIndex =
      std::min(stepsBefore, stepsLeft < kSlowestStepCount ? 0 : stepsLeft - kSlowestStepCount + 1);
  return slowSecondsIndex < std::size(kSlowStepSeconds) ? kSlowStepSeconds[slowSecondsIndex]
                                                        : kFastStepSeconds;
}

// The reply has a single prize in fields of its own. It is put into a list of items, the form in
// which getPrizes hands over prizes.
Value prizesOf(const Value& reply) {
  return Value::list({{{"growId", reply["propId"]}, {"value", reply["num"]}}});
}

struct Turntable : RevealPage {
  Turntable()
      : RevealPage({"hall2/res/Activity/Turntable.csb", "active_turntablelottery_seach_main"}) {}

  void show(const Value& info) override {
    const int64_t drawsLeft = info["count"].toInt();
    showBanner("Image_banner");
    // The board must stay as it is during a draw, because the running light uses the nodes that
    // lights_ points to. The button and its animation are also held back until the draw has ended.
    if (!isAnimating()) showBoard(info["turntableLotteryInfos"]);
    setText("Text_times", "剩余次数：" + std::to_string(drawsLeft));
    setEnabled("Button_start", drawsLeft > 0 && !isAnimating());
    setShown("Skeleton_start", drawsLeft > 0 && !isAnimating());
    click("Button_start", SoundCue::Open, [this] { startDraw(); });
    // This page only switches the dot off; with draws left it doesn't touch it.
    if (drawsLeft <= 0) setEntryRedDot(false);
  }

  void showBoard(const Value& prizes) {
    // Emptied before the ring is filled, as each cell appends its light. Old entries would
    // otherwise remain, with pointers to earlier nodes, and spoil the count that
    // playDrawAnimation() compares with.
    lights_.clear();
    fillRectangularRing(*this, "Panel_ring", prizes, [this](const Row& row, const Value& prize) {
      showItemWithUsualAmount(row, parseAwardItems(prize["award"].toText())[0]);
      // Numbered from 1 to match the orderId of the reply, which names the winning light.
      lights_.push_back({row.index + 1, &row.part("Image_light")});
    });
  }

  void startDraw() {
    requestAndReveal(
        "active_turntablelottery_roll", {{"id", entry()["id"]}},
        {.playAndGetSeconds =
             [this](const Value& reply) { return playDrawAnimation(reply["orderId"]); },
         .applyChange = [](Value& info,
                           const Value&) { info.set("count", info["count"].toInt() - 1); },
         .onEnded = [this](const Value&) { show(currentInfo()); },
         .getPrizes = prizesOf});
  }

  // Five rounds and on to the prize, but six rounds for the last prize.
  double playDrawAnimation(const Value& prizeNumber) {
    // Light numbers run from 1 without gaps, so the number of lights is also the number of the
    // last prize. Equal minimum and maximum laps leave runLight() no choice of its own.
    const int laps = prizeNumber == lights_.size() ? 6 : 5;
    return runLight(part("Panel_ring"), {.lights = lights_,
                                         .wonPrizeIds = prizeNumber,
                                         .calculateStepSeconds = stepSeconds,
                                         .minAndMaxLaps = {laps, laps}});
  }

  std::vector<LightRun::Light> lights_;
};

}  // namespace

REGISTER_ACTIVITY(3, Turntable, "幸运转盘");
