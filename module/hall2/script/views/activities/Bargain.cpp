// Packs that become cheaper when the player has caught enough fish. He can also buy them earlier
// for the full price.
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

struct HLKJ : ActivityPage {
  HLKJ() : ActivityPage({"hall2/res/Activity/new/HLKJ/HLKJ.csb", "active_happy_bargain_info"}) {}

  // In shopInfo each group has its pack twice: for the full price, and for the lower one.
  void show(const Value& info) override {
    Value groups = Value::list();
    for (size_t i = 0; i < info["groupInfo"].size(); ++i)
      if (const Value& group = info["groupInfo"][i]; !group["alreadyBuy"].toBool())
        groups.push({{"need", group["needIntegral"]},
                     {"full", info["shopInfo"][2 * i]},
                     {"low", info["shopInfo"][2 * i + 1]}});
    showPeriod("Text_time");
    setEntryRedDot(false);
    setShown("Text_nomore_gift", groups.empty());
    click("Button_help", SoundCue::Open, [] { showActivityRules("bargain"); });
    fillList("ListView_1", "Panel_item", groups,
             [this](const Row& row, const Value& group) { fillGroup(row, group); });
    showArrows(part<ListView>("ListView_1"), part("Button_left"), part("Button_right"));
  }

  void fillGroup(const Row& row, const Value& group) const {
    const Value &fullPack = group["full"], &lowPack = group["low"];
    const int64_t neededPoints = group["need"].toInt(), points = info()["curIntegral"].toInt();
    const bool isReached = points >= neededPoints;
    const std::string saving = yuanText(fullPack["price"].toInt() - lowPack["price"].toInt());
    const Value& pack = isReached ? lowPack : fullPack;
    const int shopId = int(pack["shopId"].toInt());
    row.fillPanel("Panel_items", "Panel_item", itemsOf(fullPack), showItem);
    row.setText("Text_jifen", "积分:" + progressText(points, neededPoints));
    row.setText("Text_price", (isReached ? "积分已集满！减价" : "集满后可减价") + saving);
    row.setText("Text_full", isReached ? "原价" + yuanText(fullPack["price"].toInt()) : "");
    auto& button = row.part<Button>("Button_buy");
    setBuyButton(button, shopId, pack["price"].toInt(), false, {"元购买"});
    if (!isReached)
      button.onClick = [shopId, missingPoints = neededPoints - points] {
        newDialog(
            "还差 " + std::to_string(missingPoints) + "积分即可获得减价优惠，是否继续购买？",
            [shopId] { data().shop.payShopGoods(shopId); }, [] {},
            {.confirm = "继续购买", .cancel = "取消购买"});
      };
  }
};

}  // namespace

REGISTER_ACTIVITY(53, HLKJ, "欢乐砍价");
