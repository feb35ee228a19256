// A short animation for a new VIP level.
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/managers/LoginManager.h"

namespace {

class GetVipRewardView : public ViewBase {
 public:
  GetVipRewardView() : ViewBase("hall2/res/vip/LayerGetGift.csb") {}

 protected:
  void onCreate() override {
    constexpr double kIntroDelay = 0.5;
    setPicture("Image_vipIcon", get_vip_img(int(arguments()["level"].toInt())));
    // The level often comes with a purchase, whose items are listed above this view.
    scheduleUpdate([this, visibleSeconds = 0.0](double frameSeconds) mutable {
      visibleSeconds = hall().getView("CurrentAwardView") ? 0 : visibleSeconds + frameSeconds;
      if (visibleSeconds >= kIntroDelay) startIntro();
    });
  }
  // If the scene changes, the next one shows the level: it may arrive just after the login.
  void onExit() override {
    if (getParent()->isRunning()) return;  // the player has closed the view
    runWhenLoggedIn([notice = arguments()] { hall().open("showGetVipReward", notice); });
    removeFromParent();
  }

 private:
  void startIntro() {
    constexpr double kTapDelay = 0.5;  // earlier taps were meant for the screen below
    unscheduleUpdate();
    for (const char* nodeName : {"Panel_info", "Button_1"}) part(nodeName).runAction(fadeIn(0.4));
    performWithDelay(
        [this] {
          closeOnMaskTap(SoundCue::Click, "Image_mask");
          click("Button_1", [this] { hall().openInstead(*this, "showVip"); });
        },
        kTapDelay);
  }
};

}  // namespace

REGISTER_VIEW(GetVipRewardView);
