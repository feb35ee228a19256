// Ten prizes around a board, and a light that runs over them.
#include "module/hall2/script/component/PrizeBoard.h"
#include "module/hall2/script/component/RunningLight.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"

namespace {

// The seconds of a step: faster and faster, and slower at the end.
double stepSeconds(size_t stepsBefore, size_t stepsLeft) {
  constexpr double kSlowSeconds[] = {0.3, 0.25, 0.2, 0.17, 0.13, 0.1, 0.08, 0.05},
                   kFastSeconds = 0.024;
  constexpr size_t kSlowestSteps = 3;  // how many steps at the end are the slowest
  const size_t step =
      std::min(stepsBefore, stepsLeft < kSlowestSteps ? 0 : stepsLeft - kSlowestSteps + 1);
  return step < std::size(kSlowSeconds) ? kSlowSeconds[step] : kFastSeconds;
}

Value prizeOf(const Value& reply) {
  return Value::list({{{"growId", reply["propId"]}, {"value", reply["num"]}}});
}

struct Turntable : RevealPage {
  Turntable()
      : RevealPage({"hall2/res/Activity/Turntable.csb", "active_turntablelottery_seach_main"}) {}

  void show(const Value& info) override {
    const int64_t drawsLeft = info["count"].toInt();
    showBanner("Image_banner");
    if (!isPlaying()) showBoard(info["turntableLotteryInfos"]);
    setText("Text_times", "剩余次数：" + std::to_string(drawsLeft));
    setEnabled("Button_start", drawsLeft > 0 && !isPlaying());
    setShown("Skeleton_start", drawsLeft > 0 && !isPlaying());
    click("Button_start", SoundCue::Open, [this] { startDraw(); });
    if (drawsLeft <= 0) setEntryRedDot(false);
  }

  void showBoard(const Value& slots) {
    lights_.clear();
    fillRing(*this, "Panel_ring", slots, [this](const Row& row, const Value& slot) {
      showItemExactly(row, awardItems(slot["award"].toText())[0]);
      lights_.push_back({row.index + 1, &row.part("Image_light")});
    });
  }

  void startDraw() {
    askAndReveal(
        "active_turntablelottery_roll", {{"id", entry()["id"]}},
        {.play = [this](const Value& reply) { return playDraw(reply["orderId"]); },
         .change = [](Value& info, const Value&) { info.set("count", info["count"].toInt() - 1); },
         .ended = [this](const Value&) { show(info()); },
         .prizes = prizeOf});
  }

  // Five rounds and on to the prize, but six rounds for the last prize.
  double playDraw(const Value& prize) {
    const int laps = prize == lights_.size() ? 6 : 5;
    return runLight(part("Panel_ring"),
                    {.lights = lights_, .won = prize, .pace = stepSeconds, .laps = {laps, laps}});
  }

  std::vector<LightRun::Light> lights_;
};

}  // namespace

REGISTER_ACTIVITY(3, Turntable, "幸运转盘");
