// The bonus game of the dragon prince: a hammer strikes, and a gauge rises to the multiplier of the
// catch.
#include <cmath>
#include <iterator>

#include "engine/core/Text.h"
#include "engine/node/Actions.h"
#include "engine/ui/Progress.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/bonus/Conches.h"
#include "module/public/script/component/Motions.h"

namespace {

// How full the gauge is, in percent. It is linear between two marks.
float gaugePercent(double multiplier) {
  // The marks must ascend, because the loop takes the first one above the multiplier. For 30 this
  // is the mark at 40, so the result is 27 + 10 / 20 * 23 = 38.5 percent.
  constexpr std::pair<double, double> kMarks[] = {{0, 0},   {20, 27}, {40, 50},
                                                  {60, 68}, {80, 84}, {100, 100}};
  for (size_t i = 1; i < std::size(kMarks); ++i) {
    const auto [lowMultiplier, lowPercent] = kMarks[i - 1];
    const auto [highMultiplier, highPercent] = kMarks[i];
    if (multiplier < highMultiplier)
      return float(lowPercent + (multiplier - lowMultiplier) / (highMultiplier - lowMultiplier) *
                                    (highPercent - lowPercent));
  }
  // Reached from a multiplier of 100 on, so the gauge never rises past its end.
  return 100;
}

class DragonSoaring : public BonusGame {
 public:
  DragonSoaring() : BonusGame("kelpora/res/plays/DragonSoaring.csb") {}

 protected:
  bool setUp() override {
    const int64_t cannonLevel = arguments()["bulletLevel"].toInt();
    // The cannon level is the divisor below, so zero must be turned away here.
    if (cannonLevel <= 0 || arguments()["conchDrop"].empty()) return false;
    // The division is done in double to keep fractions: 123 conches at level 1000 give 12.3.
    multiplier_ = double(conchesWonIn(arguments())) * 100 / double(cannonLevel);
    // The button only ends the wait. The strike then starts from the same callback whether the
    // player taps or the time runs out.
    click("Button_begin", SoundCue::Open, [this] { endWait(); });
    waitForPlayer(5, "Text_time", "{}", [this] { strike(); });
    return true;
  }

 private:
  void strike() {
    constexpr double kRiseSeconds = 1.4;
    setEnabled("Button_begin", false);
    part("Image_hammer").runAction(sequence(rotateBy(0.3, 50), rotateBy(0.15, -80)));
    const float percent = gaugePercent(multiplier_);
    // The hammer needs 0.45 seconds, so the gauge starts to rise just after the blow.
    after(0.5, [this, percent] {
      auto& gauge = part<LoadingBar>("Bar_gauge");
      gauge.runAction(progressTo(kRiseSeconds, percent));
      // The mark climbs the same share of the gauge's height in the same time, so it stays level
      // with the filling: at 50 percent of a height of 400 it moves by 200.
      part("Image_mark")
          .runAction(moveBy(kRiseSeconds, {0, gauge.getContentSize().height * percent / 100}));
    });
    after(0.5 + kRiseSeconds + 0.5, [this] { showResult(); });
  }

  void showResult() {
    // Rounded to two decimals, and %.12g drops trailing zeros: 12.346 is shown as 12.35, and 12.50
    // as 12.5.
    setText("Text_times", textf("%.12g倍", std::round(multiplier_ * 100) / 100));
    setShown("Panel_gauge", false);
    setShown("Panel_dragon", true);
    popIn(part("Panel_dragon"));
    after(2.5, [this] { removeSelf(); });
  }

  double multiplier_ = 0;
};

REGISTER_POPUP("popupDragonSoaring", DragonSoaring);

}  // namespace
