// A discounted cannon with additional items, and what it can do.
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/managers/PayWayManager.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

// The two styles differ in colour alone, so they can be mixed within one line.
constexpr RichText::Style kPlainStyle{{214, 238, 255}, 22}, kStrongStyle{{255, 216, 92}, 22};

class APao : public ActivityPage {
 public:
  // These are the fields that show() reads, apart from count, which decides whether the cannon can
  // still be bought.
  APao()
      : ActivityPage({.layout = "hall2/res/NewerAct/APao/APao.csb",
                      .request = "active_gun_gift_bag_info",
                      .fieldsKeptIfMissing = {"shopId", "growId", "currentPrice", "awardGrowId",
                                              "awardGrowValue"}}) {}

 private:
  // The cannon is also shown if there are no additional items.
  bool isEmpty(const Value& info) const override { return !info.has("growId"); }

  void show(const Value& info) override {
    // show() can run again with new info, but the texts are appended and the animations repeat
    // forever. std::exchange returns the old value, so they are added the first time and not
    // doubled later.
    if (!std::exchange(wasShown_, true)) addTextsAndAnimations();
    const int cannonId = int(info["growId"].toInt());
    showItemIcon(part<Sprite>("Image_small"), cannonId);
    setPicture("Image_gun", itemIconPath(cannonId));
    setText("Text_name", data().csv.getItem(cannonId)["name"]);
    setText("Text_price", "特价:" + yuanText(info["currentPrice"].toInt()));
    // The panel of the additional items disappears if there are none, while the cannon and its
    // price stay.
    setShown("Panel_bonus", !info["awardGrowId"].empty());
    // At most four additional items are shown.
    fillPanel("Panel_items", "Panel_item",
              firstFew(itemsOf(info["awardGrowId"], info["awardGrowValue"]), 4),
              showItemWithUsualAmount);
    // The state comes from the number that can still be bought: 1 gives the button for buying, 0
    // the text for a cannon already bought. The shop id is copied into the handler, which runs
    // after show() has returned.
    setClaimButton(part<Button>("Button_buy"),
                   info["count"].toInt() > 0 ? AwardState::Claimable : AwardState::Claimed,
                   [id = int(info["shopId"].toInt())] { payShopGoods(id); },
                   {.claimable = "立即购买", .claimed = "已购买"});
  }

  void addTextsAndAnimations() {
    auto& fishingText = part<RichText>("Rich_fishing");
    fishingText.addText("捕鱼获得", kPlainStyle);
    fishingText.addText("强化石", kStrongStyle);
    fishingText.addText("时会", kPlainStyle);
    fishingText.addText("额外获得1个", kStrongStyle);
    auto& furyText = part<RichText>("Rich_fury");
    furyText.addText("使用狂暴技能时，捕鱼", kPlainStyle);
    furyText.addText("命中率翻倍", kStrongStyle);
    // One full turn takes 12 seconds, so each repetition starts at the angle where the last one
    // ended.
    part("Image_rays").runAction(repeatForever(rotateBy(12, 360)));
    // moveBy is relative and scaleTo is absolute. Both take 3 seconds, so the movement and the
    // change of size end together.
    const auto moveAndScale = [](float offsetY, float scale) {
      return together(ease(Ease::SineInOut, moveBy(3, {0, offsetY})), scaleTo(3, scale));
    };
    // The two offsets cancel out and the scale returns to 1, so the cannon doesn't drift however
    // often the 6 seconds repeat. Other offsets must also add up to 0.
    part("Panel_gun")
        .runAction(repeatForever(sequence(moveAndScale(24, 1.1f), moveAndScale(-24, 1))));
  }

  bool wasShown_ = false;
};

}  // namespace

REGISTER_ACTIVITY(211, APao, "特惠炮台");
