// Tells the player that he has too little gold, how much he needs, and where to buy it.
#include "module/hall2/script/component/kit.h"

namespace {

// With all digits: 1.21万.
std::string exactGoldText(int64_t gold) {
  constexpr double kWan = 1e4, kYi = 1e8;
  if (gold >= kYi) return textf("%.12g亿", double(gold) / kYi);
  return gold >= kWan ? textf("%.12g万", double(gold) / kWan) : std::to_string(gold);
}

class RemindRechargeView : public ViewBase {
 public:
  RemindRechargeView() : ViewBase("hall2/res/remindrecharge/RemindRechargeView.csb") {}

 protected:
  void onCreate() override {
    if (arguments().has("gold"))
      setText("Text_Money", exactGoldText(arguments()["gold"].toInt()) + "金币");
    if (arguments().has("text")) setText("Text_1", arguments()["text"]);
    closeOnMaskTap();
    click("Button_Recharge", SoundCue::Open, [] { hall().open("showShop"); });
  }
};

}  // namespace

REGISTER_VIEW(RemindRechargeView);
