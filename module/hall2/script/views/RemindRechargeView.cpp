// There is not enough gold for what the player wants to do: how much it takes, and the way to more.
#include "module/hall2/script/kit.h"

namespace {

class RemindRechargeView : public ViewBase {
 public:
  RemindRechargeView() : ViewBase("hall2/res/remindrecharge/RemindRechargeView.csb") {}

 protected:
  void onCreate() override {
    constexpr AmountStyle kExact{10'000, 4, "万", "亿"};
    if (arguments().has("gold"))
      setText("Text_Money", amountText(arguments()["gold"].toInt(), kExact) + "金币");
    if (arguments().has("text")) setText("Text_1", arguments()["text"]);
    closeByMask();
    click("Button_Recharge", Cue::Open, [] { hall().open("showShop"); });
  }
};

}  // namespace

REGISTER_VIEW(RemindRechargeView);
