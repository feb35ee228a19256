// The exchange mall: goods for coupons and for items that were collected in the fishing game.
#include "module/game/def/Grow.h"
#include "module/game/sound/SoundManager.h"
#include "module/hall2/script/component/Exchange.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ExMallData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/kit.h"

namespace {

constexpr AmountStyle kCounter{10'000, 2, "万", "亿"};

struct Tab {
  int type;  // of the goods
  const char *name, *note;
  Value pays;  // items that can pay for them, besides coupons
};

// Posted goods aren't offered to all players.
std::vector<Tab> offered() {
  constexpr auto kByMail = "热门大奖兑换后，请在邮件中查收！",
                 kByPost = "经典奖励将于3-5个工作日内发货，如有问题请联系客服！";
  std::vector<Tab> all{
      {0, "热门兑换", kByMail, {}},
      {1, "实物兑换", kByPost, {}},
      {4, "宝图兑换", kByPost, Value::list({1001650, 1001651})},
      {5, "凤凰兑换", "奖励兑换后，请在邮件中查收！", Value::list({1001660, 1001661})}};
  if (!data().switches.isOn("btnRealThingShow")) all.erase(all.begin() + 1);
  return all;
}

class ExchangeMallView : public ViewBase {
 public:
  ExchangeMallView() : ViewBase("hall2/res/exchangemall/ExmallView.csb") {}

 protected:
  void onCreate() override {
    bindCount(part<Label>("Text_Callnum"), Grow::COUPON,
              [](int64_t count) { return amountText(count, kCounter); });
    click("Button_Doubt", SoundCue::Open, [] {
      showRules({"使用奖券或收集到的道具兑换奖品，库存有限，先到先得。",
                 "道具奖励通过邮件发放，实物奖励按您填写的地址寄送。", "每日兑换次数于零点刷新。"},
                "兑换说明");
    });
    click("Image_recard", [] { hall().addView("ExchangeRecords"); });
    observe(data().change.changed, [this] { refresh(); });
    soundManager().playEffect("public/res/audio/open_exchange.mp3");
    load(*this, "coupon_shop_info");
    load(*this, "coupon_exchange_history");
    choose(0);
  }

 private:
  void choose(size_t tab) {
    chosen_ = tab;
    Value names = Value::list();
    for (const Tab& one : tabs_) names.push(one.name);
    fillList("ListView_Button", "Image_Item", names, [this](Row row, const Value& name) {
      row.setText("Button_tab", name);
      row.setEnabled("Button_tab", row.index != chosen_);
      row.click("Button_tab", [this, tab = row.index] { choose(tab); });
    });
    setText("Text_explain", tabs_[tab].note);
    fillPanel("Panel_pays", "Panel_pay", tabs_[tab].pays, [](Row row, const Value& id) {
      showItemIcon(row.part<Sprite>("Image_icon"), int(id.toInt()));
      bindCount(row.part<Label>("Text_owned"), int(id.toInt()),
                [](int64_t count) { return amountText(count, kCounter); });
    });
    part<ListView>("ListView_Exchange").jumpToPercent(0);
    refresh();
  }

  void refresh() {
    Value goods = Value::list();
    for (const Value& one : data().change.getshopMsg())
      if (one["type"] == tabs_[chosen_].type) goods.push(one);
    constexpr size_t kInRow = 3;
    setShown("Text_none", goods.empty() && !data().change.getshopMsg().isNull());
    setShown("Panel_treasures", !goods.empty() && goods.size() <= kInRow);
    fillGrid("ListView_Exchange", "Panel_Item", goods,
             [this](Row row, const Value& one) { showExchangeGoods(*this, row, one); });
  }

  const std::vector<Tab> tabs_ = offered();
  size_t chosen_ = 0;
};

// The player's earlier exchanges, in the mall or for red packets.
class ExchangeRecords : public ViewBase {
 public:
  ExchangeRecords() : ViewBase("hall2/res/exchangemall/Records.csb") {}

 protected:
  void onCreate() override {
    closeByMask();
    observe(data().change.changed, [this] { refresh(); });
    refresh();
  }

 private:
  void refresh() {
    std::vector<Value> records;
    for (const Value& record : data().change.getMaterRecord())
      if (bool(redPacketKind(record["exchangeId"])) == arguments()["isRed"].toBool())
        records.push_back(record);
    std::ranges::stable_sort(records, std::greater{},
                             [](const Value& record) { return record["exchangeTime"].toText(); });
    setShown("Text_notReward", records.empty());
    fillList("ListView_Record", "Item_Record", records, [](Row row, const Value& record) {
      const bool isRed = redPacketKind(record["exchangeId"]);
      const auto id = int(record[isRed ? "exchangeId" : "itemId"].toInt()),
                 pays = int(record["consumeType"].toInt());
      const std::string time = record["exchangeTime"].toText(), phone = record["phone"].toText();
      showItemIcon(row.part<Sprite>("Image_icon"), id);
      row.setText("Text_info", record["exchangeInfo"], 380);
      row.setText("Text_Time", time.size() > 5 ? time.substr(5, 11) : time);
      row.setText("Text_Cost", isRed ? Value("") : data().csv.getItem(pays)["name"]);
      row.setText("Button_state", record["state"] == 1 ? "已发货" : "发货中");
      row.click("Button_state", [phone] {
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
    observe(data().change.changed, [this] { refresh(); });
    refresh();
  }

 private:
  void refresh() {
    for (const Value& goods : data().change.getshopMsg())
      if (goods["exchangeId"] == arguments()["exchangeId"])
        showExchangeGoods(*this, Row(*this, 0), goods);
  }
};

}  // namespace

REGISTER_VIEW(ExchangeMallView);
REGISTER_VIEW(ExNodeView);
REGISTER_VIEW(ExchangeRecords);
