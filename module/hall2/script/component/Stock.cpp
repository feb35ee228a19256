/*
 * Reads how often goods can still be bought and sets up the limit text and the buy button of a
 * card. Stock brings the different field names together, and showLimitAndBuyButton() uses its
 * result.
 */
#include "module/hall2/script/component/Stock.h"

#include "engine/ui/Button.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/utils/Amounts.h"

Stock::Stock(Value goods) {
  goods.setSchema(nullptr);  // no error if this kind of goods lacks a field
  // If `limitCount` exists, it wins, even if it is 0.
  purchaseLimit = (goods.has("limitCount") ? goods["limitCount"] : goods["buyCountLimit"]).toInt();
  boughtCount = goods["alreadyBuyCount"].toInt();
  // Without the check for a positive limit, unlimited goods would be sold out at 0 of 0.
  isSoldOut = goods["alreadyBuy"].toBool() || goods["shopAlreadyBuy"].toBool() ||
              (purchaseLimit > 0 && boughtCount >= purchaseLimit);
}

void showLimitAndBuyButton(const Parts& card, const Value& goodsRecord, const BuyTexts& texts) {
  const Stock stock(goodsRecord);
  if (!card.findAll("Text_limit").empty())
    card.setText("Text_limit",
                 stock.purchaseLimit > 0
                     ? "限购" + progressText(stock.boughtCount, stock.purchaseLimit) + "次"
                     : "");
  Value goodsWithoutSchema = goodsRecord;
  goodsWithoutSchema.setSchema(nullptr);
  const int shopId = int(goodsWithoutSchema["shopId"].toInt());
  const Value& price = goodsWithoutSchema.has("price") ? goodsWithoutSchema["price"]
                                                       : goodsWithoutSchema["currentPrice"];
  const Value& tablePrice = data().csv.getGameShopByShopId(shopId)["price"];
  // A price that is missing or 0 is replaced by the one in the shop table.
  setBuyButton(card.part<Button>("Button_buy"), shopId,
               (price.toInt() > 0 ? price : tablePrice).toInt(), stock.isSoldOut, texts);
}
