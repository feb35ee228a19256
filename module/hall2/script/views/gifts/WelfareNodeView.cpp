// Opens the relief fund, the timed gift and the sign-in. A red dot shows what can be claimed.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/WelfareData.h"

namespace {

bool needsRelief() {
  constexpr int64_t kMinGold = 3000;  // for all VIP levels, unlike the relief fund
  return data().player.count(Grow::RELIEF_CNT) > 0 && data().player.count(Grow::GOLD) < kMinGold;
}

class WelfareNodeView : public ViewBase {
 public:
  WelfareNodeView() : ViewBase("hall2/res/welfare/WelfareNodeView.csb") {}

 protected:
  void onCreate() override {
    closeOnMaskTap(SoundCue::None, "Image_Close");
    click("Button_Relief", SoundCue::None, [] { hall().addView("ReliefView"); });
    click("Button_Fixed", SoundCue::None, [] { hall().addView("FixedView"); });
    click("Button_DaySign", SoundCue::None, [] { hall().addView("DaySignView"); });
    observe(data().welfare.changed, [this] { refresh(); });
    refresh();
  }

 private:
  void refresh() {
    setRedDot(part("Button_Relief"), needsRelief());
    setRedDot(part("Button_Fixed"), data().welfare.checkFixed());
    setRedDot(part("Button_DaySign"), data().welfare.checkSign());
  }
};

class WelfareCenterView : public WelfareNodeView {};

}  // namespace

REGISTER_VIEW(WelfareNodeView);
REGISTER_VIEW(WelfareCenterView);
