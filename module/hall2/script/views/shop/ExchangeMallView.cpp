// The exchange mall: goods for coupons and for items that were collected in the fishing game.
#include "module/game/def/Grow.h"
#include "module/game/sound/SoundManager.h"
#include "module/hall2/script/component/Exchange.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ExMallData.h"
#include "module/hall2/script/data/SwitchData.h"

namespace {

// Offers goods by tab, lists earlier exchanges, and shows single goods in a cell of their own. The
// three views read the same exchange mall data and draw again whenever it changes. Only
// ExchangeMallView requests the goods and the history; the other two draw what the data holds when
// they open and wait for changes. A tab's goodsType selects its goods, and showExchangeGoods()
// fills the cells both in the grid and in the single cell.
struct Tab {
  int goodsType;
  const char *name, *note;
  Value paymentItemIds;  // can pay for the goods, besides coupons
};

// Posted goods aren't offered to all players.
std::vector<Tab> visibleTabs() {
  constexpr auto kMailNote = "热门大奖兑换后，请在邮件中查收！",
                 kPostNote = "经典奖励将于3-5个工作日内发货，如有问题请联系客服！";
  std::vector<Tab> tabs{
      {0, "热门兑换", kMailNote, {}},
      {1, "实物兑换", kPostNote, {}},
      {4, "宝图兑换", kPostNote, Value::list({1001650, 1001651})},
      {5, "凤凰兑换", "奖励兑换后，请在邮件中查收！", Value::list({1001660, 1001661})}};
  // Removes the posted goods by position, so they must stay second in the list above.
  if (!data().switches.isOn("btnRealThingShow")) tabs.erase(tabs.begin() + 1);
  return tabs;
}

class ExchangeMallView : public ViewBase {
 public:
  ExchangeMallView() : ViewBase("hall2/res/exchangemall/ExmallView.csb") {}

 protected:
  void onCreate() override {
    closeOnMaskTap(SoundCue::Close);
    bindCount(part<Label>("Text_Callnum"), Grow::COUPON,
              [](int64_t count) { return amountText(count, kTwoDecimalsAmountStyle); });
    click("Button_Doubt", SoundCue::Open, [] {
      showRules({"使用奖券或收集到的道具兑换奖品，库存有限，先到先得。",
                 "道具奖励通过邮件发放，实物奖励按您填写的地址寄送。", "每日兑换次数于零点刷新。"},
                "兑换说明", MaskTap::Closes);
    });
    click("Image_recard", [] { hall().addView("ExchangeRecords"); });
    // Comes before the two requests, so that their answers lead to a refresh.
    observe(data().exchangeMall.changed, [this] { refresh(); });
    soundManager().playOpeningSound(*this, "public/res/audio/open_exchange.mp3");
    loadFromServer(*this, "coupon_shop_info");
    loadFromServer(*this, "coupon_exchange_history");
    // Draws the tabs at once with the goods already in the data. At least three tabs remain in any
    // case, so index 0 is valid.
    chooseTab(0);
  }

 private:
  void chooseTab(size_t tabIndex) {
    // Set before the list is filled, because each row compares its index with it to disable the
    // button of the open tab.
    chosenTabIndex_ = tabIndex;
    Value tabNames = Value::list();
    for (const Tab& tab : tabs_) tabNames.push(tab.name);
    fillList("ListView_Button", "Image_Item", tabNames, [this](Row row, const Value& name) {
      row.setText("Button_tab", name);
      row.setEnabled("Button_tab", row.index != chosenTabIndex_);
      row.click("Button_tab", [this, index = row.index] { chooseTab(index); });
    });
    setText("Text_explain", tabs_[tabIndex].note);
    fillPanel("Panel_pays", "Panel_pay", tabs_[tabIndex].paymentItemIds,
              [](Row row, const Value& itemId) {
                showItemIcon(row.part<Sprite>("Image_icon"), int(itemId.toInt()));
                bindCount(row.part<Label>("Text_owned"), int(itemId.toInt()),
                          [](int64_t count) { return amountText(count, kTwoDecimalsAmountStyle); });
              });
    // Only a change of tab scrolls back to the start. It isn't part of refresh(), which also runs
    // when the data changes while the player is looking through the goods.
    part<ListView>("ListView_Exchange").jumpToPercent(0);
    refresh();
  }

  void refresh() {
    Value shownGoods = Value::list();
    for (const Value& goods : data().exchangeMall.getshopMsg())
      if (goods["type"] == tabs_[chosenTabIndex_].goodsType) shownGoods.push(goods);
    constexpr size_t kColumns = 3;
    // A null list means that there are no goods data yet, so the text about missing goods stays
    // hidden until a list is there.
    setShown("Text_none", shownGoods.empty() && !data().exchangeMall.getshopMsg().isNull());
    // Shown for one to three goods, and hidden for none or for four and more.
    setShown("Panel_treasures", !shownGoods.empty() && shownGoods.size() <= kColumns);
    fillGrid("ListView_Exchange", "Panel_Item", shownGoods,
             [this](Row row, const Value& goods) { showExchangeGoods(*this, row, goods); });
  }

  // Built once per window, so a switch that changes later can't leave chosenTabIndex_ pointing at
  // the wrong tab or past the end.
  const std::vector<Tab> tabs_ = visibleTabs();
  size_t chosenTabIndex_ = 0;
};

// The player's earlier exchanges, in the mall or for red packets.
class ExchangeRecords : public ViewBase {
 public:
  ExchangeRecords() : ViewBase("hall2/res/exchangemall/Records.csb") {}

 protected:
  void onCreate() override {
    closeOnMaskTap();
    observe(data().exchangeMall.changed, [this] { refresh(); });
    refresh();
  }

 private:
  void refresh() {
    std::vector<Value> records;
    // Without the argument "isRed" the list contains the exchanges of the mall, with it those of
    // red packets. The conversion to bool treats all kinds of red packet alike.
    for (const Value& record : data().exchangeMall.getMaterRecord())
      if (bool(redPacketKind(record["exchangeId"])) == arguments()["isRed"].toBool())
        records.push_back(record);
    // Puts the newest first. The times are compared as text, which works only while they are
    // written from year to second with fixed widths.
    std::ranges::stable_sort(records, std::greater{},
                             [](const Value& record) { return record["exchangeTime"].toText(); });
    setShown("Text_notReward", records.empty());
    fillList("ListView_Record", "Item_Record", records, [](Row row, const Value& record) {
      const bool isRedPacket = redPacketKind(record["exchangeId"]);
      // A red packet record names its item in "exchangeId", the others in "itemId".
      const auto itemId = int(record[isRedPacket ? "exchangeId" : "itemId"].toInt()),
                 paymentItemId = int(record["consumeType"].toInt());
      const std::string exchangeDate = record["exchangeTime"].toText(),
                        phone = record["phone"].toText();
      showItemIcon(row.part<Sprite>("Image_icon"), itemId);
      row.setText("Text_info", record["exchangeInfo"], 380);
      // From a time like YYYY-MM-DD hh:mm:ss, the 11 characters after the first 5 leave MM-DD
      // hh:mm. A shorter text is shown whole, since substr() throws if the start lies past the
      // end.
      row.setText("Text_Time", exchangeDate.size() > 5 ? exchangeDate.substr(5, 11) : exchangeDate);
      row.setText("Text_Cost", isRedPacket ? Value("") : data().csv.getItem(paymentItemId)["name"]);
      row.setText("Button_state", record["state"] == 1 ? "已发货" : "发货中");
      row.click("Button_state", [phone] {
        // A record without a phone number has nothing to show, so a tap does nothing.
        if (!phone.empty()) newTip("手机号码：" + phone);
      });
    });
  }
};

// A cell with only one kind of goods. Argument: {exchangeId}.
class ExNodeView : public ViewBase {
 public:
  ExNodeView() : ViewBase("hall2/res/exchangemall/ExNodeView.csb") {}

 protected:
  void onCreate() override {
    observe(data().exchangeMall.changed, [this] { refresh(); });
    refresh();
  }

 private:
  void refresh() {
    for (const Value& goods : data().exchangeMall.getshopMsg())
      if (goods["exchangeId"] == arguments()["exchangeId"])
        showExchangeGoods(*this, Row(*this), goods);
  }
};

}  // namespace

REGISTER_VIEW(ExchangeMallView);
REGISTER_VIEW(ExNodeView);
REGISTER_VIEW(ExchangeRecords);
