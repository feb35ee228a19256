// The window with the daily packs.
#include "module/hall2/script/component/kit.h"

namespace {

class DayGiftView : public ViewBase {
 public:
  DayGiftView() : ViewBase("hall2/res/dailygift/DailyGiftLayer.csb") {}

 protected:
  void onCreate() override { getApp().addView("DayGifts", {}, &part("Panel_gifts")); }
};

}  // namespace

REGISTER_VIEW(DayGiftView);
