// The game of the wealth god: a wheel with the multiplier of the win.
#include <algorithm>

#include "engine/node/Actions.h"
#include "module/hall2/script/component/Wheel.h"
#include "module/kelpora/script/bonus/gods/GodPopup.h"

namespace {

class WealthGod : public GodGame {
 public:
  using GodGame::GodGame;

  bool setUp() override {
    // In the order of the turning wheel.
    static constexpr int kMultipliers[] = {999, 666, 888, 777};
    const auto foundMultiplier =
        std::ranges::find(kMultipliers, popup.totalAward()["goldMulti"].toInt());
    if (foundMultiplier == std::end(kMultipliers)) return false;
    const float angle = 90 * float(foundMultiplier - kMultipliers);
    click("Image_zhiZhen", SoundCue::None, [this] { popup.endWait(); });
    popup.waitForTap("转动", "{}秒后自动转动", [this, angle] { spin(angle); });
    return true;
  }

 private:
  void spin(float angle) {
    part("Image_zhiZhen").setTouchEnabled(false);
    const auto showWin = [this] {
      popup.offerPrizes();
      part("Image_guang").runAction(blink(2, 10));
    };
    turnWheel(part("Image_zhuanPan"), angle, showWin, 3);
  }
};

const bool isGameAdded = addGodGame<WealthGod>(1, "kelpora/res/plays/gods/Wealth.csb");

}  // namespace
