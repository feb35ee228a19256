// Packs that are sold for a limited time. They include crystals, which pay for draws from a plate
// of prizes. Each draw costs more than the last one, and each prize can be won only once.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/RunningLight.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/ShopData.h"

namespace {

// Keeps the server's last reply in info_ and redraws the layer from it in refresh. loadPacks
// replaces info_ at the start, after a paid order for LimitedPacks and at the end of a draw. A tap
// on the draw button goes through drawPrize to animateDraw, which runs a light over the prizes not
// yet won. While heldBackPrizes_ is set, loadPacks drops its replies, so the plate stays as it was
// until the light stops.
class LimitShopLayer : public ViewBase {
 public:
  LimitShopLayer() : ViewBase("hall2/res/LimitShopLayer/LimitShopLayer.csb") {}

 protected:
  void onCreate() override {
    observe(data().shop.goodsPaid, [this](const Value&, int group) {
      if (group == GoodsGroup::LimitedPacks) loadPacks();
    });
    refresh();
    showLoadingInPlaceOf(part("ListView_packs"), [this] { loadPacks(); });
    loadPacks();
  }

 private:
  void loadPacks() {
    loadFromServer(*this, "limit_time_buy_info", {}, [this](const Value& info) {
      if (heldBackPrizes_) return;  // the animation loads it again at its end
      info_ = info;
      hideLoading(part("ListView_packs"));
      showCountdown(part<Label>("Text_time"), info["endTime"].toInt(), {},
                    [](int64_t secondsLeft) { return "剩余时间：" + durationText(secondsLeft); });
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
    // A null info_ means that no reply has come yet, so the text for "no packs" waits for a reply
    // with an empty list.
    setShown("Text_none", !info_.isNull() && info_["shopDatas"].empty());
    setShown("Image_bottom", info_["awardPlateOnOff"].toBool());
    fillPanel("Panel_plate", "Panel_prize", info_["awardPlateDatas"], fillPrize, 4);
    // The sign of the cost selects the state of the plate: above 0 the draw button shows, below 0
    // the finish text shows, and at 0 neither does.
    const int64_t drawCost = info_["openAwardPlateNeedCost"].toInt();
    setText("Text_cost", crystalsText(info_));
    setShown("Button_cost", drawCost > 0);
    setShown("Text_finish", drawCost < 0);
    setText("Button_cost", "抽奖 x" + amountText(drawCost));
    click("Button_cost", SoundCue::Open, [this] { drawPrize(); });
  }

  static void fillPrize(const Row& row, const Value& prize) {
    showItem(row, {{"growId", prize["itemId"]}, {"value", prize["itemNum"]}});
    row.setShown("Panel_won", prize["alreadyLotteryAward"].toBool());
  }

  static std::string crystalsText(const Value& reply) {
    // Looks at the first item alone. If that is not crystals, the balance reads 0.
    const Value crystals = itemsOf(reply)[0];
    const bool hasCrystals = crystals["growId"] == Grow::Crystals_Watch;
    return "水晶：" + std::to_string(hasCrystals ? crystals["value"].toInt() : 0);
  }

  void drawPrize() {
    const Value price{{"growId", Grow::Crystals_Watch}, {"value", info_["openAwardPlateNeedCost"]}};
    askForDraw(*this, {.request = "limit_time_buy_award_plate_open", .price = Value::list({price})},
               [this](const Value& reply, const HeldBackPrizes& heldBackPrizes) {
                 animateDraw(reply, heldBackPrizes);
               });
  }

  void animateDraw(const Value& reply, const HeldBackPrizes& heldBackPrizes) {
    std::vector<LightRun::Light> lights;
    const auto prizeRows = findAll("Panel_plate/Panel_prize");
    // Prize i sits in row i + 1. If prize 0 is already won, the first light is prize 1 in
    // prizeRows[2].
    for (size_t i = 0; i < info_["awardPlateDatas"].size(); ++i) {
      const Value& prize = info_["awardPlateDatas"][i];
      if (!prize["alreadyLotteryAward"].toBool())  // prizeRows[0] is the template
        lights.push_back({prize["lotteryId"], Parts(*prizeRows[i + 1]).findAll("Image_flash")[0]});
    }
    heldBackPrizes_ = heldBackPrizes;
    setEnabled("Button_cost", false);
    // Without this test, a reply that starts with another item would make crystalsText show a
    // balance of 0.
    if (reply["growId"][0] == Grow::Crystals_Watch) setText("Text_cost", crystalsText(reply));
    const auto endDraw = [this] {
      // Must come before loadPacks, which ignores its reply as long as the prizes are held back.
      heldBackPrizes_ = {};
      setEnabled("Button_cost", true);
      loadPacks();
    };
    runLight(*this, {.lights = std::move(lights),
                     .wonPrizeIds = reply["lotteryId"],
                     .onEnded = endDraw,
                     .minAndMaxLaps = {8, 10}});
  }

  Value info_;
  HeldBackPrizes heldBackPrizes_;
};

}  // namespace

REGISTER_VIEW(LimitShopLayer);
