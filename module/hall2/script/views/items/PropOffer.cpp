/*
 * Looks up an item among the props of the shop and sells one unit of the goods after the player
 * agrees. Callers pass the result of the search on to the question, so they must check it for null
 * first.
 */
#include "module/hall2/script/views/items/PropOffer.h"

#include "module/game/def/Grow.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"

Value findPropOffer(int itemId) {
  for (const Value& goods : data().csv.getGameShopByGroupType(GoodsGroup::Props))
    if (CsvData::getShopInfoGrowId(goods)["growId"] == itemId) return goods;
  return {};
}

void askToBuyProp(const Node& screen, const Value& goods) {
  const Value item = CsvData::getShopInfoGrowId(goods);
  newDialog(screen,
            "您将花费" + goods["diamond"].toText() + "钻石购买" + item["growValue"].toText() +
                "个" + itemName(int(item["growId"].toInt())),
            [&screen, goods] {
              // The diamonds are counted when the player confirms, not when the question opens.
              // The screen is captured by reference, so it has to outlive the dialog.
              if (data().player.count(Grow::DIAMOND) < goods["diamond"].toInt())
                return void(hall().open("showShop", {{"goodsType", 2}}));
              askServer(screen, "game_shop_buy",
                        {{"id", goods["shopId"]}, {"num", 1}, {"groupType", GoodsGroup::Props}});
            });
}
