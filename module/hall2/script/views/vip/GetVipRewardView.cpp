// A short animation for a new VIP level.
#include "module/hall2/script/component/kit.h"

namespace {

class GetVipRewardView : public ViewBase {
 public:
  GetVipRewardView() : ViewBase("hall2/res/vip/LayerGetGift.csb") {}

 protected:
  void onCreate() override {
    constexpr double kTapDelay = 1;  // earlier taps were meant for the screen below
    setPicture("Image_vipIcon", get_vip_img(int(arguments()["level"].toInt())));
    for (const char* nodeName : {"Panel_info", "Button_1"})
      part(nodeName).runAction(sequence(wait(0.5), fadeIn(0.4)));
    performWithDelay(
        [this] {
          closeOnMaskTap("Image_mask");
          click("Button_1", [this] { hall().openInstead(*this, "showVip"); });
        },
        kTapDelay);
  }
};

}  // namespace

REGISTER_VIEW(GetVipRewardView);
