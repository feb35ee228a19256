// A discounted cannon with additional items, and what it can do.
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

constexpr RichText::Style kPlainStyle{{214, 238, 255}, 22}, kStrongStyle{{255, 216, 92}, 22};

class APao : public ActivityPage {
 public:
  APao()
      : ActivityPage({.layout = "hall2/res/NewerAct/APao/APao.csb",
                      .request = "active_gun_gift_bag_info",
                      .keptIfMissing = {"shopId", "growId", "currentPrice", "awardGrowId",
                                        "awardGrowValue"}}) {}

 private:
  void show(const Value& info) override {
    if (!std::exchange(isShown_, true)) addTextsAndAnimations();
    const int gunId = int(info["growId"].toInt());
    showItemIcon(part<Sprite>("Image_small"), gunId);
    setPicture("Image_gun", itemIcon(gunId));
    setText("Text_name", data().csv.getItem(gunId)["name"]);
    setText("Text_price", "特价:" + yuanText(info["currentPrice"].toInt()));
    fillPanel("Panel_items", "Panel_item",
              firstFew(itemsOf(info["awardGrowId"], info["awardGrowValue"]), 4), showItemExactly);
    setClaimButton(part<Button>("Button_buy"),
                   info["count"].toInt() > 0 ? AwardState::Claimable : AwardState::Claimed,
                   [id = int(info["shopId"].toInt())] { data().shop.payShopGoods(id); },
                   {.claimable = "立即购买", .claimed = "已购买"});
  }

  void addTextsAndAnimations() {
    auto& fishing = part<RichText>("Rich_fishing");
    fishing.addText("捕鱼获得", kPlainStyle);
    fishing.addText("强化石", kStrongStyle);
    fishing.addText("时会", kPlainStyle);
    fishing.addText("额外获得1个", kStrongStyle);
    auto& fury = part<RichText>("Rich_fury");
    fury.addText("使用狂暴技能时，捕鱼", kPlainStyle);
    fury.addText("命中率翻倍", kStrongStyle);
    part("Image_rays").runAction(repeatForever(rotateBy(12, 360)));
    const auto swim = [](float height, float scale) {
      return spawn(ease(Ease::SineInOut, moveBy(3, {0, height})), scaleTo(3, scale));
    };
    part("Panel_gun").runAction(repeatForever(sequence(swim(24, 1.1f), swim(-24, 1))));
  }

  bool isShown_ = false;
};

}  // namespace

REGISTER_ACTIVITY(211, APao, "特惠炮台");
