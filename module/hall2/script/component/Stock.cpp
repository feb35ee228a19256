#include "module/hall2/script/component/Stock.h"

#include "engine/ui/Button.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/utils/Amounts.h"

Stock::Stock(Value goods) {
  goods.setSchema(nullptr);  // no error if this kind of goods lacks a field
  limit = (goods.has("limitCount") ? goods["limitCount"] : goods["buyCountLimit"]).toInt();
  bought = goods["alreadyBuyCount"].toInt();
  isSoldOut = goods["alreadyBuy"].toBool() || goods["shopAlreadyBuy"].toBool() ||
              (limit > 0 && bought >= limit);
}

void showStock(const Parts& card, const Value& record, const BuyTexts& texts) {
  const Stock stock(record);
  if (!card.all("Text_limit").empty())
    card.setText("Text_limit",
                 stock.limit > 0 ? "限购" + progressText(stock.bought, stock.limit) + "次" : "");
  Value goods = record;
  goods.setSchema(nullptr);
  const int shopId = int(goods["shopId"].toInt());
  const Value& price = goods.has("price") ? goods["price"] : goods["currentPrice"];
  const Value& tablePrice = data().csv.getGameShopByShopId(shopId)["price"];
  setBuyButton(card.part<Button>("Button_buy"), shopId,
               (price.toInt() > 0 ? price : tablePrice).toInt(), stock.isSoldOut, texts);
}
