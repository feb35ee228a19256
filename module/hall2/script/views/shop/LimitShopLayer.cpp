// Packs that are sold for a limited time. They include crystals, which pay for draws from a plate
// of prizes. Each draw costs more than the last one, and each prize can be won only once.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/RunningLight.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/kit.h"

namespace {

class LimitShopLayer : public ViewBase {
 public:
  LimitShopLayer() : ViewBase("hall2/res/LimitShopLayer/LimitShopLayer.csb") {}

 protected:
  void onCreate() override {
    observe(data().shop.paid, [this](const Value&, int group) {
      if (group == GoodsGroup::LimitedPacks) begin();
    });
    refresh();
    showLoadingInstead(part("ListView_packs"), [this] { begin(); });
    begin();
  }

 private:
  void begin() {
    load(*this, "limit_time_buy_info", {}, [this](const Value& info) {
      if (shown_) return;  // the animation loads it again at its end
      info_ = info;
      hideLoading(part("ListView_packs"));
      countdown(part<Label>("Text_time"), info["endTime"].toInt(), {},
                [](int64_t left) { return "剩余时间：" + clockText(left); });
      refresh();
    });
  }

  void refresh() {
    fillList("ListView_packs", "Panel_pack", info_["shopDatas"],
             [](const Row& row, const Value& pack) {
               showGoods(row, pack);
               row.setText("Text_name", pack["giftName"]);
             });
    setShown("Panel_treasures", info_["shopDatas"].size() == 1);
    setShown("Text_none", !info_.isNull() && info_["shopDatas"].empty());
    setShown("Image_bottom", info_["awardPlateOnOff"].toBool());
    fillPanel("Panel_plate", "Panel_prize", info_["awardPlateDatas"], fillPrize, 4);
    const int64_t cost = info_["openAwardPlateNeedCost"].toInt();
    setText("Text_cost", crystalsText(info_));
    setShown("Button_cost", cost > 0);
    setShown("Text_finish", cost < 0);
    setText("Button_cost", "抽奖 x" + amountText(cost));
    click("Button_cost", SoundCue::Open, [this] { drawLots(); });
  }

  static void fillPrize(const Row& row, const Value& prize) {
    showItem(row, {{"growId", prize["itemId"]}, {"value", prize["itemNum"]}});
    row.setShown("Panel_won", prize["alreadyLotteryAward"].toBool());
  }

  static std::string crystalsText(const Value& record) {
    const Value owned = itemsOf(record)[0];
    const bool isKnown = owned["growId"] == Grow::Crystals_Watch;
    return "水晶：" + std::to_string(isKnown ? owned["value"].toInt() : 0);
  }

  void drawLots() {
    const Value price{{"growId", Grow::Crystals_Watch}, {"value", info_["openAwardPlateNeedCost"]}};
    askForDraw(*this, {.request = "limit_time_buy_award_plate_open", .price = Value::list({price})},
               [this](const Value& reply, const HeldPrizes& won) { show(reply, won); });
  }

  void show(const Value& reply, const HeldPrizes& won) {
    std::vector<LightRun::Light> lights;
    const auto rows = all("Panel_plate/Panel_prize");
    for (size_t i = 0; i < info_["awardPlateDatas"].size(); ++i) {
      const Value& prize = info_["awardPlateDatas"][i];
      if (!prize["alreadyLotteryAward"].toBool())  // rows[0] is the template
        lights.push_back({prize["lotteryId"], Parts(*rows[i + 1]).all("Image_flash")[0]});
    }
    shown_ = won;
    setEnabled("Button_cost", false);
    if (reply["growId"][0] == Grow::Crystals_Watch) setText("Text_cost", crystalsText(reply));
    runLight(*this, {.lights = std::move(lights), .won = reply["lotteryId"], .then = [this] {
                       shown_ = {};
                       setEnabled("Button_cost", true);
                       begin();
                     }});
  }

  Value info_;
  HeldPrizes shown_;
};

}  // namespace

REGISTER_VIEW(LimitShopLayer);
