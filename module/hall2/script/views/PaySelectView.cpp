// Several ways to pay for something: the player chooses one. It cannot know how the payment goes,
// so it stays open for another try until the server has been paid.
#include "engine/action/Actions.h"
#include "engine/draw/Label.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/utils/Amounts.h"
#include "module/sdk/util/VQInterface.h"
#include "module/upgrade/script/mvc/ViewBase.h"

namespace {

// How one way of paying looks in the list: its caption, the file name of its icon without folder
// or ending, and whether it has the recommended mark.
struct Face {
  std::string name, icon;
  bool recommended;
};

// Two labels can share a look, as weixin and bfbweixin do. An unknown label gets no caption and
// serves as its own icon name: "abc" leads to PayWay/abc.png.
Face faceOf(const std::string& label) {
  if (label == "weixin" || label == "bfbweixin") return {"微信支付", "weixin", false};
  if (label == "zhifubao" || label == "bfbali") return {"支付宝支付", "zhifubao", true};
  if (label == "huabei") return {"花呗", "hbbei", true};
  return {"", label, false};
}

class PaySelectView : public ViewBase {
 public:
  PaySelectView() : ViewBase("hall2/res/PayWay/PayWay.csb") {}

 protected:
  void onCreate() override {
    RefreshSize();
    const Value& ways = arguments()["PayWay"];
    // The heading takes name and price from the first way, so the list must hold at least one and
    // all are taken to sell the same thing.
    part<Label>("bg/ShopName")
        .setText(ways[0]["name"].toText() + "价格：" + yuanText(ways[0]["price"].toInt()));
    click("bg/Button_26", Cue::None, [this] { removeSelf(); });
    observe(data().shop.paid, [this](const Value&, int) { removeSelf(); });

    auto& list = part<ListView>("bg/paylist");
    list.setTemplate(part("bg/Item"));
    // The ways are numbered from 1 for the payment call: ways[0] is sent as 1.
    for (size_t i = 0; i < ways.size(); ++i) fill(list.pushTemplate(), ways[i], int(i + 1));
  }

 private:
  void fill(Node& item, const Value& way, int index) {
    const std::string label = way["label"].toText();
    const Face face = faceOf(label);
    auto& button = item.child<Button>("PayWay");
    button.child<Label>("PayName").setText(face.name);
    button.child<Sprite>("Image_icon").setPicture("PayWay/" + face.icon + ".png");
    button.child("PayRecommend").setVisible(face.recommended);
    // Without a positive amount the label stays as the template has it. The same goes for the
    // discount below.
    if (const int64_t gold = way["buffMailGold"].toInt(); gold > 0)
      show(button, "PayExtraReward", "(额外赠送" + amountText(gold) + "金币)");
    if (const int64_t fen = way["discountPrice"].toInt(); fen > 0) {
      // The amount is a child of PayDiscount, so showing the label is not enough: its parent has
      // to be made visible too.
      show(button, "PayDiscount/Text_discountNum", "-" + yuanText(fen));
      button.child("PayDiscount").setVisible(true);
    }
    button.onClick = [this, index] { pay(index); };
  }

  static void show(Node& button, const char* name, const std::string& text) {
    auto& label = button.child<Label>(name);
    label.setText(text);
    label.setVisible(true);
  }

  // Hands over the chosen number with the full arguments. The callback closes the window half a
  // second later, while the observer of shop.paid closes it at once.
  void pay(int index) {
    vqInterface().GamePay(index, arguments(), this,
                          [this] { performWithDelay([this] { removeSelf(); }, 0.5); });
  }
};

}  // namespace

REGISTER_VIEW(PaySelectView);
