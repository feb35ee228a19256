// Packs that become cheaper when the player has caught enough fish. He can also buy them earlier
// for the full price.
#include "module/hall2/script/managers/PayWayManager.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

struct HLKJ : ActivityPage {
  HLKJ() : ActivityPage({"hall2/res/Activity/new/HLKJ/HLKJ.csb", "active_happy_bargain_info"}) {}

  // In shopInfo each group has its pack twice: for the full price, and for the lower one.
  void show(const Value& info) override {
    Value unboughtGroups = Value::list();
    // i counts all groups, including bought ones, because shopInfo is ordered the same way: group
    // 1 has its full price at index 2 and the lower one at 3. Filtering first would pair groups
    // with the wrong packs.
    for (size_t i = 0; i < info["groupInfo"].size(); ++i)
      if (const Value& group = info["groupInfo"][i]; !group["alreadyBuy"].toBool())
        unboughtGroups.push({{"need", group["needIntegral"]},
                             {"full", info["shopInfo"][2 * i]},
                             {"low", info["shopInfo"][2 * i + 1]}});
    showPeriod("Text_time");
    // Seeing the page is enough to clear the dot, even if packs are left.
    setEntryRedDot(false);
    setShown("Text_nomore_gift", unboughtGroups.empty());
    click("Button_help", SoundCue::Open, [] { showActivityRules("bargain"); });
    fillList("ListView_1", "Panel_item", unboughtGroups,
             [this](const Row& row, const Value& group) { fillGroup(row, group); });
    setUpScrollArrows(part<ListView>("ListView_1"), part("Button_left"), part("Button_right"));
  }

  void fillGroup(const Row& row, const Value& group) const {
    const Value &fullPricePack = group["full"], &reducedPack = group["low"];
    const int64_t neededPoints = group["need"].toInt(),
                  points = currentInfo()["curIntegral"].toInt();
    // With 320 of 500 points the full-price pack is on sale and 180 are missing. From exactly 500
    // on, it is the cheaper one.
    const bool hasEnoughPoints = points >= neededPoints;
    const std::string savingText =
        yuanText(fullPricePack["price"].toInt() - reducedPack["price"].toInt());
    const Value& pack = hasEnoughPoints ? reducedPack : fullPricePack;
    const int shopId = int(pack["shopId"].toInt());
    // The items are those of the full-price pack in both cases; only the price and the shopId
    // depend on the points.
    row.fillPanel("Panel_items", "Panel_item", itemsOf(fullPricePack), showItem);
    row.setText("Text_jifen", "积分:" + progressText(points, neededPoints));
    row.setText("Text_price", (hasEnoughPoints ? "积分已集满！减价" : "集满后可减价") + savingText);
    row.setText("Text_full",
                hasEnoughPoints ? "原价" + yuanText(fullPricePack["price"].toInt()) : "");
    auto& button = row.part<Button>("Button_buy");
    setBuyButton(button, shopId, pack["price"].toInt(), false, {"元购买"});
    // Must come after setBuyButton(), so that this handler is the one that stays. It asks first,
    // because the player would pay more than necessary. It holds plain numbers, so it doesn't
    // depend on the record, which may have been replaced by the time of the tap.
    if (!hasEnoughPoints)
      button.onClick = [shopId, missingPoints = neededPoints - points] {
        newDialog(
            "还差 " + std::to_string(missingPoints) + "积分即可获得减价优惠，是否继续购买？",
            [shopId] { payShopGoods(shopId); }, [] {},
            {.confirm = "继续购买", .cancel = "取消购买"});
      };
  }
};

}  // namespace

REGISTER_ACTIVITY(53, HLKJ, "欢乐砍价");
