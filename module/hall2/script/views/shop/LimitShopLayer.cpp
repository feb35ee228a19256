// Packs that are sold for a time. They bring crystals, and a plate of prizes takes them: each draw
// costs more than the one before, and what was won is gone from the plate.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/RunningLight.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/kit.h"

namespace {

constexpr int kLimitedPacks = 43;  // the group of these goods

class LimitShopLayer : public ViewBase {
 public:
  LimitShopLayer() : ViewBase("hall2/res/LimitShopLayer/LimitShopLayer.csb") {}

 protected:
  void onCreate() override {
    load(*this, "limit_time_buy_info", {}, [this](const Value& info) {
      info_ = info;
      countdown(part<Label>("Text_time"), info["endTime"].toInt(), {},
                [](int64_t left) { return "剩余时间：" + clockText(left); });
      refresh();
    });
    observe(data().shop.paid, [this](const Value& notice, int group) {
      if (group == kLimitedPacks) countIn(notice);
    });
    refresh();
  }

 private:
  void refresh() {
    fillList("ListView_packs", "Panel_pack", info_["shopDatas"],
             [](const Row& row, const Value& pack) {
               showGoods(row, pack);
               row.setText("Text_name", pack["giftName"]);
             });
    setShown("Image_bottom", info_["awardPlateOnOff"].toBool());
    fillPanel("Panel_plate", "Panel_prize", info_["awardPlateDatas"], fillPrize, 4);
    const int64_t cost = info_["openAwardPlateNeedCost"].toInt();
    showCrystals();
    setShown("Button_cost", cost > 0);
    setShown("Text_finish", cost < 0);
    setText("Button_cost", "抽奖 x" + amountText(cost));
    click("Button_cost", Cue::Open, [this] { draw(); });
  }

  static void fillPrize(const Row& row, const Value& prize) {
    showItem(row, {{"growId", prize["itemId"]}, {"value", prize["itemNum"]}});
    row.setShown("Panel_won", prize["alreadyLotteryAward"].toBool());
  }

  int64_t crystals() const {
    const Value owned = itemsOf(info_)[0];
    return owned["growId"] == Grow::Crystals_Watch ? owned["value"].toInt() : 0;
  }
  void setCrystals(int64_t count) {
    info_.set("growId", Value::list({Grow::Crystals_Watch}));
    info_.set("growValue", Value::list({count}));
    showCrystals();
  }
  void showCrystals() { setText("Text_cost", "水晶: " + std::to_string(crystals())); }

  void countIn(const Value& notice) {
    for (size_t i = 0; i < info_["shopDatas"].size(); ++i) {
      Value& pack = info_.at("shopDatas").at(i);
      if (pack["shopId"] == notice["shopId"])
        pack.set("alreadyBuyCount", pack["alreadyBuyCount"].toInt() + notice["buyCount"].toInt(1));
    }
    for (const Value& item : itemsOf(notice))
      if (item["growId"] == Grow::Crystals_Watch) setCrystals(crystals() + item["value"].toInt());
    refresh();
  }

  void draw() {
    askForDraw(*this, {"limit_time_buy_award_plate_open"},
               [this](const Value& reply, const HeldPrizes& won) { show(reply, won); });
  }

  void show(const Value& reply, const HeldPrizes& won) {
    std::vector<LightRun::Light> lights;
    const auto rows = all("Panel_plate/Panel_prize");
    for (size_t i = 0; i < info_["awardPlateDatas"].size(); ++i) {
      const Value& prize = info_["awardPlateDatas"][i];
      if (!prize["alreadyLotteryAward"].toBool())  // rows come after their template
        lights.push_back({prize["lotteryId"], Parts(*rows[i + 1]).all("Image_flash")[0]});
    }
    setEnabled("Button_cost", false);
    if (reply.has("growId")) setCrystals(reply["growValue"][0].toInt());
    runLight(*this, {.lights = std::move(lights),
                     .won = reply["lotteryId"],
                     .prizes = won,
                     .then = [this, reply] { countOut(reply); }});
  }

  void countOut(const Value& reply) {
    Value& prizes = info_.at("awardPlateDatas");
    for (size_t i = 0; i < prizes.size(); ++i)
      if (prizes[i]["lotteryId"] == reply["lotteryId"])
        prizes.at(i).set("alreadyLotteryAward", true);
    if (const Value& cost = reply["openAwardPlateNeedCost"]; cost.toInt() > 0)
      info_.set("openAwardPlateNeedCost", cost);
    setEnabled("Button_cost", true);
    refresh();
  }

  Value info_;
};

}  // namespace

REGISTER_VIEW(LimitShopLayer);
