// The game of the wealth god: a wheel with the multiplier of the win.
#include <algorithm>

#include "engine/action/Actions.h"
#include "module/hall2/script/component/Wheel.h"
#include "module/kelpora/script/bonus/gods/GodPopup.h"

namespace {

class WealthGod : public GodGame {
 public:
  using GodGame::GodGame;

  bool begin() override {
    static constexpr int kTimes[] = {999, 666, 888, 777};  // in the order of the turning wheel
    const auto sector = std::ranges::find(kTimes, god.total()["goldMulti"].toInt());
    if (sector == std::end(kTimes)) return false;
    const float angle = 90 * float(sector - kTimes);
    click("Image_zhiZhen", SoundCue::None, [this] { god.endWait(); });
    god.offer("转动", "{}秒后自动转动", [this, angle] { spin(angle); });
    return true;
  }

 private:
  void spin(float angle) {
    part("Image_zhiZhen").setTouchEnabled(false);
    turnWheel(part("Image_zhuanPan"), angle, [this] {
      god.collect();
      part("Image_guang").runAction(blink(2, 10));
    });
  }
};

const bool plays = addGodGame<WealthGod>(1, "kelpora/res/plays/gods/Wealth.csb");

}  // namespace
