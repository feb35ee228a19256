/*
 * Shows goods of the exchange mall and leads the player through an exchange. A tap calls
 * startExchange(), which checks the conditions and then asks for a number. After that, ordinary
 * goods are requested from the server, while goods sent by post open an address form. The open
 * window watches the mall's data and closes if the price differs from the one shown.
 */
#include "module/hall2/script/component/Exchange.h"

#include <algorithm>

#include "engine/ui/Button.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/Buttons.h"
#include "module/hall2/script/component/CountBox.h"
#include "module/hall2/script/component/Head.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ExMallData.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Ask.h"

namespace {

// A negative daily limit means unlimited. The result is kept from falling below 0, because -1 has
// that special meaning: a limit of 3 with 4 exchanges made must give 0.
int64_t exchangesLeftToday(const Value& goods) {  // -1 if there is no limit
  const int64_t dailyLimit = goods["dailyExchangeCountLimit"].toInt();
  return dailyLimit < 0
             ? -1
             : std::max<int64_t>(0, dailyLimit - goods["dailyAlreadyExchangeCount"].toInt());
}

// The smallest of 100, the stock, what the player can afford and what the daily limit leaves. With
// a stock of 500, a price of 30, 1000 owned and 5 exchanges left, it is min(100, 33, 5) = 5. A
// price of 0 sets no limit and is kept out of the division.
int64_t maxCountOf(const Value& goods, int64_t ownedCurrency) {
  int64_t maxCount = std::min<int64_t>(100, goods["remain"].toInt());
  if (const int64_t price = goods["consume"].toInt(); price > 0)
    maxCount = std::min(maxCount, ownedCurrency / price);
  if (const int64_t exchangesLeft = exchangesLeftToday(goods); exchangesLeft >= 0)
    maxCount = std::min(maxCount, exchangesLeft);
  return maxCount;
}

void requestExchange(Node& screen, const Value& goods, int64_t count) {
  constexpr int kTreasureMapType = 4, kPhoenixType = 5;  // for these a simple message is enough
  const bool isTipEnough = goods["type"] == kTreasureMapType || goods["type"] == kPhoenixType;
  askServer(screen, "coupon_exchange",
            {{"exchangeId", goods["exchangeId"]}, {"exchangeNum", count}}, {},
            isTipEnough ? Tips{{0, "奖励兑换成功，请在邮件中查收！"}} : Tips{});
}

// Closes the window if the price changes: the player must not pay more than he saw.
void closeIfPriceChanges(Node& window, const Value& shownGoods) {
  // `shownGoods` is captured by value, so the old price remains for comparison after the mall's
  // data has changed.
  data().exchangeMall.changed.connect(&window, [&window, shownGoods] {
    for (const Value& goods : data().exchangeMall.getshopMsg())
      if (goods["exchangeId"] == shownGoods["exchangeId"] &&
          goods["consume"] != shownGoods["consume"]) {
        newTip("价格已变动，请重新兑换");
        // Leaves the handler at once, since the window is no longer on the screen and needs no
        // further comparison.
        return window.removeFromParent();
      }
  });
}

}  // namespace

void startExchange(Node& screen, const Value& goods) {
  const int currencyId = int(goods["consumeType"].toInt());
  const int64_t ownedCurrency = data().player.count(currencyId);
  // The first condition that fails gives the one message the player sees. Once these checks have
  // passed, maxCountOf() is at least 1: the player can afford one, the stock isn't empty and the
  // daily limit isn't used up. askCount() therefore does open its box.
  if (ownedCurrency < goods["consume"].toInt())
    return newDialog(itemName(currencyId) + "数量不足，无法兑换。");
  if (exchangesLeftToday(goods) == 0) return newDialog("兑换次数不足，无法兑换。");
  if (goods["remain"].toInt() <= 0) return newTip("兑换物品不足");
  if (data().player.count(Grow::VIP) < goods["vipLimit"].toInt())
    return newTip("抱歉，您的会员等级不符合无法兑换");
  const std::string title = "兑换“" + goods["name"].toText() + "”的次数";
  const bool isByPost = isPhysicalItem(goods["award"]["growId"].toInt());
  // Goods sent by post are exchanged one at a time, so the box offers just 1, and the confirmed
  // number isn't used for the form.
  askCount(screen, title, isByPost ? 1 : int(maxCountOf(goods, ownedCurrency)),
           [&screen, goods, isByPost](int count) {
             if (!isByPost) return requestExchange(screen, goods, count);
             if (Node* form = hall().open("showMailShip", {{"exchangeId", goods["exchangeId"]}}))
               closeIfPriceChanges(*form, goods);
           });
  // askCount() returns nothing, so its box is found by the name it gives it; the two names must
  // match. The form opened later needs its own watch, because this one belongs to the box.
  if (Node* box = screen.findChild("CountBox")) closeIfPriceChanges(*box, goods);
}

void showExchangeGoods(Node& screen, const Row& row, const Value& goods) {
  const int minVipLevel = int(goods["vipLimit"].toInt());
  const int64_t dailyLimit = goods["dailyExchangeCountLimit"].toInt();
  row.setText("Text_Name", goods["name"], 270);
  showItem(Row(row.part("Panel_item")), goods["award"]);
  row.setText("Text_Stock", "库存" + goods["remain"].toText());
  // Without a daily limit the text is emptied, so a reused row doesn't keep an old one. With 2 of
  // 5 exchanges made it reads "今日限兑2/5次".
  row.setText("Text_Limit",
              dailyLimit < 0 ? ""
                             : "今日限兑" + goods["dailyAlreadyExchangeCount"].toText() + "/" +
                                   std::to_string(dailyLimit) + "次",
              150);
  row.setShown("Image_vipLimit", minVipLevel > 0);
  row.setPicture("Image_vipLimit", get_vip_img(minVipLevel));
  // The record is captured by value as it was shown. The player's currency and VIP level, however,
  // are read again at the tap.
  row.click("Button_Change", SoundCue::Open, [&screen, goods] { startExchange(screen, goods); });
  setPrice(row.part<Button>("Button_Change"), int(goods["consumeType"].toInt()),
           goods["consume"].toInt());
}

int redPacketKind(const Value& exchangeId) {
  const ItemKind kind = data().csv.getKind(int(exchangeId.toInt()));
  return kind == ItemKind::MoneyPacket ? 1 : kind == ItemKind::PointsPacket ? 2 : 0;
}
