// Packs that include prize draws. A draw may also win a share of a gold pool, which is common to
// all players.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/RollingDigits.h"
#include "module/hall2/script/component/RunningLight.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"
#include "module/public/script/utils/Markup.h"

namespace {

// The share of the pool, the VIP bonus, and their sum.
constexpr const char* kPoolShareFields[] = {"divideGold", "addPercentGold", "finalDivideGold"};

Value drawnItem(const Value& reply) {
  return {{"growId", reply["lotteryItemId"]}, {"value", reply["lotteryItemNum"]}};
}
// Takes only the last of the pool fields, the sum. Adding the other two would count the same gold
// twice.
Value drawnItemAndGold(const Value& reply) {
  const Value& gold = reply["privilegeBonusPoolDivide"][kPoolShareFields[2]];
  return Value::list({drawnItem(reply), {{"growId", Grow::GOLD}, {"value", gold.toInt()}}});
}

class VIPGoldPoolReward : public ViewBase {
 public:
  VIPGoldPoolReward() : ViewBase("hall2/res/Activity/new/VIPGoldPool/VIPGoldPoolReward.csb") {}

 private:
  // The arguments are the whole reply of the draw, passed on by showPrizes in
  // VIPGoldPool::startDraw().
  void onCreate() override {
    playCue(SoundCue::Reward);
    closeBy("Button_sure");
    fillPanel("Panel_items", "Panel_item", Value::list({drawnItem(arguments())}),
              showItemWithUsualAmount);
    const Value& poolShare = arguments()["privilegeBonusPoolDivide"];
    // Not every draw wins a share of the pool. Without one the panel of shares is hidden, and the
    // drawn item moves to another height.
    setShown("Panel_shares", poolShare.isRecord());
    if (!poolShare) part("Panel_items").setPositionY(230);
    Value goldItems = Value::list();
    // Builds the rows in the order of kPoolShareFields. The names in kNames are picked by row
    // index, so both lists must keep the same order and length.
    for (const char* field : kPoolShareFields)
      goldItems.push({{"growId", Grow::GOLD}, {"value", poolShare[field].toInt()}});
    fillPanel("Panel_shares", "Panel_share", goldItems, [](const Row& row, const Value& gold) {
      constexpr const char* kNames[] = {"瓜分奖池", "会员加成", "共获得"};
      showItemWithUsualAmount(row, gold);
      row.setText("Text_about", kNames[row.index]);
    });
  }
};

class VIPGoldPoolHistory : public ViewBase {
 public:
  VIPGoldPoolHistory() : ViewBase("hall2/res/Activity/new/VIPGoldPool/VIPGoldPoolHistory.csb") {}

 private:
  void onCreate() override {
    // The window opens without data and loads the history itself, so the list and the note about
    // an empty history are set only when the reply arrives.
    loadFromServer(
        *this, "active_privilege_bonus_pool_lottery_history", {}, [this](const Value& reply) {
          setShown("Text_none", reply["lotteryHistory"].empty());
          fillList("ListView_1", "Panel_item", reply["lotteryHistory"],
                   [](const Row& row, const Value& record) {
                     showItemWithUsualAmount(
                         row, {{"growId", record["itemId"]}, {"value", record["itemNum"]}});
                     row.setText("Text_time", VQTimeUtil::formatDateTimesString(
                                                  record["time"].toInt() / 1000,
                                                  VQTimeUtil::YEAR_MONTH_DAY_HOUR_MIN));
                   });
        });
  }
};

// A draw starts in fillPack() with the tap on a pack's button. startDraw() sends the request, runs
// the light over the prizes of that pack, has applyDraw() change the record and opens the reward
// window. Apart from this, a timer keeps the pool's number current.
class VIPGoldPool : public RevealPage {
 public:
  VIPGoldPool()
      : RevealPage({"hall2/res/Activity/new/VIPGoldPool/VIPGoldPool.csb",
                    "active_privilege_bonus_pool_info"}) {
    constexpr double kUpdateSeconds = 60;
    // Updates just the pool between full records, without running show(). The new amount goes to
    // poolGold_ and not into the record, which is why applyDraw() may need that field.
    schedule(
        [this] {
          cmd("active_privilege_bonus_pool_update", Value::record(), this,
              [this](const Value& reply) { showPool(reply["activityAwardPool"].toInt()); });
        },
        kUpdateSeconds);
  }

 private:
  void show(const Value& info) override {
    showPeriod("Text_activeTime", PeriodFormat::MonthDay);
    setText("Text_tips", "当前会员等级为" + std::to_string(data().player.getMemberInfo().level) +
                             ",会员奖池加成" + info["vipAddPercent"].toText("0") + "%,总限购" +
                             info["alreadyBuyCount"].toText("0") + "/" +
                             info["limitCount"].toText("0"));
    showPool(info["activityAwardPool"].toInt());
    // The exchange stores the new winners and returns the old ones, which are null only the first
    // time. So the movement is started once, and later lists are picked up at its next round. An
    // empty list is skipped before the exchange and leaves the earlier winners moving.
    if (!info["noticeInfo"].empty() && std::exchange(winners_, info["noticeInfo"]).isNull())
      showWinners();  // otherwise they move already
    // fillPack() appends to these lists, so they must be empty first. Otherwise each show would
    // add the same prizes again, next to pointers from the previous fill.
    lightsByPack_.clear();
    fillList("ListView_1", "Panel_item", info["shopInfo"],
             [this](const Row& row, const Value& pack) { fillPack(row, pack); });
    setEntryRedDot(std::ranges::any_of(info["shopInfo"], [](const Value& pack) {
      return pack["remainLotteryCount"].toInt() > 0;
    }));
    click("Button_record", SoundCue::Open, [] { hall().addView("VIPGoldPoolHistory"); });
    click("Button_help", SoundCue::Open, [] { showActivityRules("bonusPool"); });
  }

  // Reached from show() and from the timer, so poolGold_ is the amount last displayed, whichever
  // of them brought it.
  void showPool(int64_t gold) {
    poolGold_ = gold;
    rollDigits(part("Panel_num"), 11, gold);
  }

  // The winners move through the strip, again and again.
  void showWinners() {
    std::string markup;
    for (const Value& winner : winners_) {
      // Only the end of the id is shown: 123456 becomes ****3456. A shorter id such as 42 is shown
      // whole after the stars, as the minimum stops the start position from wrapping below zero.
      const std::string playerId = winner["playerId"].toText();
      markup += "<a color=#e7f6ff>恭喜</a><a color=#ffdc17>****" +
                playerId.substr(playerId.size() - std::min<size_t>(playerId.size(), 4)) +
                "</a><a color=#e7f6ff>瓜分了奖池并获得</a><a color=#ec4cff>" +
                amountText(winner["gold"].toInt()) + "</a><a color=#ffffff>金币     </a>";
    }
    auto& label = part<RichText>("Rich_winners");
    setMarkup(label, markup, {{255, 255, 255}, 20});
    // The text starts at the right edge of the strip and travels the strip's width plus its own,
    // until it has left on the other side. The time grows with the distance, so the speed is the
    // same for any length: 400 + 1200 = 1600 units take 20 seconds at 80 per second.
    const float visibleWidth = part("Panel_notice").getContentSize().width,
                distance = visibleWidth + label.getContentSize().width;
    label.setPositionX(visibleWidth);
    // Each round ends by calling this method again, which builds the text anew from winners_. That
    // is how a list stored in the meantime appears without a jump in the running text.
    label.runAction(
        sequence(moveBy(distance / 80, {-distance, 0}), call([this] { showWinners(); })));
  }

  void fillPack(const Row& row, const Value& pack) {
    const int64_t shopId = pack["shopId"].toInt(), drawsLeft = pack["remainLotteryCount"].toInt();
    row.fillPanel("Panel_goods", "Panel_good",
                  itemsOf(pack["shopBuyGrowId"], pack["shopBuyGrowValue"]), showItemWithUsualAmount,
                  6);
    setBuyButton(row.part<Button>("Button_buy"), int(shopId), pack["price"].toInt(), false,
                 {"元购买"});
    const Value prizes = itemsOf(pack["lotteryItemIds"], pack["lotteryItemNums"]);
    row.fillPanel(
        "Panel_prizes", "Panel_prize", prizes,
        [&, this](const Row& cell, const Value& prize) {
          showItemWithUsualAmount(cell, prize);
          // lotteryIds runs parallel to the prize lists, so the cell's index finds the id of its
          // prize. startDraw() later compares these ids with the reply's lotteryId to stop at the
          // right light.
          lightsByPack_[shopId].push_back(
              {pack["lotteryIds"][cell.index], &cell.part("Image_flash")});
        },
        4);
    row.setText("Text_left", "x" + std::to_string(drawsLeft));
    row.setShown("Text_left", drawsLeft > 0);
    // The shop id is captured by value, because the pack is only a reference to data that may be
    // replaced before the tap.
    row.click("Button_open", SoundCue::Open, [this, shopId] { startDraw(shopId); });
  }

  void startDraw(int64_t shopId) {
    requestAndReveal(
        "active_privilege_bonus_pool_lottery", {{"shopId", shopId}},
        {.playAndGetSeconds =
             [=, this](const Value& reply) {
               // The lights are looked up when the reply arrives, not at the tap, so they are
               // those of the latest fill. Unlike the turntable, each step takes the same time.
               return runLight(*this, {.lights = lightsByPack_[shopId],
                                       .wonPrizeIds = reply["lotteryId"],
                                       .stepSeconds = 0.3});
             },
         .applyChange = [this](Value& info, const Value& reply) { applyDraw(info, reply); },
         .getPrizes = drawnItemAndGold,
         .showPrizes = [](const Value& reply) { hall().addView("VIPGoldPoolReward", reply); }});
  }

  void applyDraw(Value& info, const Value& reply) const {
    const int64_t newPoolGold = reply["activityAwardPool"].toInt();
    // A reply without a positive amount must not set the pool to zero. If the record has 5000, the
    // timer has since shown 5200 and the reply gives 0, the record gets 5200.
    info.set("activityAwardPool", newPoolGold > 0 ? newPoolGold : poolGold_);
    // The remaining draws are taken from the reply and not counted down here. Only the pack with
    // the same shopId is changed.
    setFieldById(info.at("shopInfo"), {"shopId", reply["shopId"]},
                 {"remainLotteryCount", reply["remainLotteryCount"]});
  }

  int64_t poolGold_ = 0;
  // Null until the first list that isn't empty arrives; show() uses this to tell whether the strip
  // is already moving.
  Value winners_;
  // Holds plain pointers to nodes inside the list rows, so the entries are valid only until the
  // list is filled again.
  std::map<int64_t, std::vector<LightRun::Light>> lightsByPack_;  // by the pack's shop id
};

}  // namespace

REGISTER_VIEW(VIPGoldPoolReward);
REGISTER_VIEW(VIPGoldPoolHistory);
REGISTER_ACTIVITY(37, VIPGoldPool, "会员奖池");
