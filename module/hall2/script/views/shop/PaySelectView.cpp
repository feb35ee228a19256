// Lets the player choose a payment method. The window can't know whether a payment succeeds. So it
// stays open for another try until the server reports the payment.
#include "engine/core/Text.h"
#include "engine/node/Actions.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/managers/PayWayManager.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/public/script/utils/Amounts.h"

namespace {

// Draws a row for each payment method in the window's PayWay argument, with name and icon from
// methodInfoOf and bonus and discount from the method itself. A tap passes the method's number and
// all arguments to payWayManager. The window closes when goodsPaid reports a payment, or half a
// second after the manager calls back.
struct MethodInfo {
  std::string name, icon;
  bool isRecommended;
};

MethodInfo methodInfoOf(const std::string& methodLabel) {
  if (methodLabel == "weixin" || methodLabel == "bfbweixin") return {"微信支付", "weixin", false};
  if (methodLabel == "zhifubao" || methodLabel == "bfbali") return {"支付宝支付", "zhifubao", true};
  if (methodLabel == "huabei") return {"花呗", "hbbei", true};
  if (methodLabel == "apple") return {"苹果支付", "pg", false};
  // An unknown label still gets a row: it has no name, and the label itself is the name of the
  // icon file.
  return {"", methodLabel, false};
}

class PaySelectView : public ViewBase {
 public:
  PaySelectView() : ViewBase("hall2/res/PayWay/PayWay.csb") {}

 protected:
  void onCreate() override {
    const Value& methods = arguments()["PayWay"];
    // Name and price are taken from the first method and stand for the whole purchase. The price
    // is in hundredths of a yuan: 600 shows as 6.00元.
    setText("ShopName", methods[0]["name"].toText() +
                            textf("价格：%.2f元", methods[0]["price"].toDouble() / 100));
    observe(data().shop.goodsPaid, [this](const Value&, int) { removeSelf(); });
    fillPanel("paylist", "Item", methods,
              [this](Row row, const Value& method) { fillMethod(row, method); });
  }

 private:
  void fillMethod(const Row& row, const Value& method) {
    const MethodInfo info = methodInfoOf(method["label"].toText());
    row.setText("PayWay/PayName", info.name);
    row.setPicture("PayWay/Image_icon", "PayWay/" + info.icon + ".png");
    row.setShown("PayWay/PayRecommend", info.isRecommended);
    const int64_t bonusGold = method["buffMailGold"].toInt(),
                  discount = method["discountPrice"].toInt();
    row.setText("PayWay/PayExtraReward", "(额外赠送" + amountText(bonusGold) + "金币)");
    // The text above is set even for a bonus of 0, and this hides it.
    row.setShown("PayWay/PayExtraReward", bonusGold > 0);
    row.setText("PayWay/PayDiscount/Text_discountNum", "-" + yuanText(discount));
    row.setShown("PayWay/PayDiscount", discount > 0);
    // Methods are numbered from 1 for the manager, so row 0 pays with method 1.
    row.click("PayWay", SoundCue::None,
              [this, methodNumber = int(row.index) + 1] { pay(methodNumber); });
  }

  void pay(int methodNumber) {
    payWayManager().pay(methodNumber, arguments(), this,
                        [this] { performWithDelay([this] { removeSelf(); }, 0.5); });
  }
};

}  // namespace

REGISTER_VIEW(PaySelectView);
