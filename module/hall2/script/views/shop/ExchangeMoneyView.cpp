// Exchanges the red packet for goods. The player collects either money or points.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Exchange.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ExMallData.h"

namespace {

// Lists the goods for the player's kind of red packet and checks whether an exchange is possible.
// redPacketKind_ is fixed when the view is created; it selects the goods in refresh() and the unit
// and messages elsewhere. The view requests only the history itself and takes the goods from the
// exchange mall data, drawing again when that changes. A tap leads to exchange(), which hands over
// to "showMailShip" once all checks pass.
class ExchangeMoneyView : public ViewBase {
 public:
  ExchangeMoneyView() : ViewBase("hall2/res/exchangemall/ExchangeMoneyView.csb") {}

 protected:
  void onCreate() override {
    const Value& player = data().player.getPlayer();
    showOwnHead(part("Panel_head"));
    setText("Text_Name", player["nick"], 230);
    setText("Text_playerId", "编号:" + player["playerId"].toText());
    // The balance is in hundredths: 1234 becomes 12.34 with the unit.
    bindCount(part<Label>("Text_Callnum"), Grow::RED_PACKET, [this](int64_t balance) {
      return textf("%.2f%s", double(balance) / 100, unitText());
    });
    click("Image_recard", [] { hall().addView("ExchangeRecords", {{"isRed", true}}); });
    observe(data().exchangeMall.changed, [this] { refresh(); });
    loadFromServer(*this, "coupon_exchange_history");
    refresh();
  }

 private:
  const char* unitText() const { return redPacketKind_ == 1 ? "元" : "积分"; }

  void refresh() {
    Value shownGoods = Value::list();
    for (const Value& goods : data().exchangeMall.getshopMsg())
      if (redPacketKind(goods["exchangeId"]) == redPacketKind_) shownGoods.push(goods);
    setShown("Text_none", shownGoods.empty());
    fillList("ListView_Exchange", "Panel_goods", shownGoods, [this](Row row, const Value& goods) {
      const auto itemId = int(goods["exchangeId"].toInt());
      const Value& item = data().csv.getItem(itemId);
      row.setText("Text_goods", item["name"], 270);
      showItemIcon(row.part<Sprite>("Image_icon"), itemId);
      row.setText("Button_Change", yuanText(item["redprice"].toInt(), unitText()));
      // Captures goods and item by value, because the tap comes long after this row was filled.
      row.click("Button_Change", SoundCue::Open, [this, goods, item] { exchange(goods, item); });
    });
  }

  void exchange(const Value& goods, const Value& item) const {
    // An exchange needs enough coupons as well as enough in the red packet. The first check that
    // fails decides the message, so missing coupons are reported before missing stock.
    if (data().player.count(Grow::COUPON) < item["spprice1"].toInt())
      return newTip("奖券数量不足，无法兑换。");
    if (goods["remain"].toInt() <= 0) return newTip("兑换物品不足");
    if (data().player.count(Grow::RED_PACKET) < item["redprice"].toInt())
      return newDialog(redPacketKind_ == 1 ? "您的红包不足，无法兑换"
                                           : "您的红包积分不足，无法兑换");
    // Nothing is deducted here. The next window receives only the id of the goods.
    hall().open("showMailShip", {{"exchangeId", goods["exchangeId"]}});
  }

  // 1: the player collects money, 2: points.
  const int redPacketKind_ =
      data().player.getPlayer()["redPacket"]["redPacketType"].toInt(1) == 1 ? 1 : 2;
};

}  // namespace

REGISTER_VIEW(ExchangeMoneyView);
