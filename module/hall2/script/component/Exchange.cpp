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

int64_t leftToday(const Value& goods) {  // -1 if there is no limit
  const int64_t limit = goods["dailyExchangeCountLimit"].toInt();
  return limit < 0 ? -1 : std::max<int64_t>(0, limit - goods["dailyAlreadyExchangeCount"].toInt());
}

int64_t mostAtOnce(const Value& goods, int64_t owned) {
  int64_t most = std::min<int64_t>(100, goods["remain"].toInt());
  if (const int64_t price = goods["consume"].toInt(); price > 0)
    most = std::min(most, owned / price);
  if (const int64_t left = leftToday(goods); left >= 0) most = std::min(most, left);
  return most;
}

void order(Node& screen, const Value& goods, int64_t count) {
  constexpr int kTreasureMap = 4, kPhoenix = 5;  // for these a simple message is enough
  const bool isPlain = goods["type"] == kTreasureMap || goods["type"] == kPhoenix;
  ask(screen, "coupon_exchange", {{"exchangeId", goods["exchangeId"]}, {"exchangeNum", count}}, {},
      isPlain ? Tips{{0, "奖励兑换成功，请在邮件中查收！"}} : Tips{});
}

// Closes the window if the price changes: the player must not pay more than he saw.
void closeAtNewPrice(Node& window, const Value& shown) {
  data().change.changed.connect(&window, [&window, shown] {
    for (const Value& goods : data().change.getshopMsg())
      if (goods["exchangeId"] == shown["exchangeId"] && goods["consume"] != shown["consume"]) {
        newTip("价格已变动，请重新兑换");
        return window.removeFromParent();
      }
  });
}

}  // namespace

void exchange(Node& screen, const Value& goods) {
  const int pays = int(goods["consumeType"].toInt());
  const int64_t owned = data().player.grow(pays);
  if (owned < goods["consume"].toInt()) return newDialog(itemName(pays) + "数量不足，无法兑换。");
  if (leftToday(goods) == 0) return newDialog("兑换次数不足，无法兑换。");
  if (goods["remain"].toInt() <= 0) return newTip("兑换物品不足");
  if (data().player.grow(Grow::VIP) < goods["vipLimit"].toInt())
    return newTip("抱歉，您的会员等级不符合无法兑换");
  const std::string title = "兑换“" + goods["name"].toText() + "”的次数";
  const bool isByPost = isRealGoods(goods["award"]["growId"].toInt());
  askCount(screen, title, isByPost ? 1 : int(mostAtOnce(goods, owned)),
           [&screen, goods, isByPost](int count) {
             if (!isByPost) return order(screen, goods, count);
             if (Node* form = hall().open("showMailShip", {{"exchangeId", goods["exchangeId"]}}))
               closeAtNewPrice(*form, goods);
           });
  if (Node* box = screen.findChild("CountBox")) closeAtNewPrice(*box, goods);
}

void showExchangeGoods(Node& screen, const Row& row, const Value& goods) {
  const int vip = int(goods["vipLimit"].toInt());
  const int64_t limit = goods["dailyExchangeCountLimit"].toInt();
  row.setText("Text_Name", goods["name"], 270);
  showItem(Row(row.part("Panel_item"), 0), goods["award"]);
  row.setText("Text_Stock", "库存" + goods["remain"].toText());
  row.setText("Text_Limit",
              limit < 0 ? ""
                        : "今日限兑" + goods["dailyAlreadyExchangeCount"].toText() + "/" +
                              std::to_string(limit) + "次",
              150);
  row.setShown("Image_vipLimit", vip > 0);
  row.setPicture("Image_vipLimit", get_vip_img(vip));
  row.click("Button_Change", SoundCue::Open, [&screen, goods] { exchange(screen, goods); });
  setPrice(row.part<Button>("Button_Change"), int(goods["consumeType"].toInt()),
           goods["consume"].toInt());
}

int redPacketKind(const Value& exchangeId) {
  const ItemKind kind = data().csv.getKind(int(exchangeId.toInt()));
  return kind == ItemKind::MoneyPacket ? 1 : kind == ItemKind::PointsPacket ? 2 : 0;
}
