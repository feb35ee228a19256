// A battery of gold, which packs fill. A player who has bought one draws a multiplier for the gold.
#include <cmath>

#include "module/game/def/Grow.h"
#include "module/hall2/script/component/HeldPrizes.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"
#include "module/public/script/utils/Random.h"

namespace {

std::string multiplierText(double tenths) { return textf("%0.1f倍", tenths / 10); }

// Shows the result, and separately the extra for VIP players. Closes by itself.
class AwardView : public ViewBase {
 public:
  AwardView() : ViewBase("hall2/res/Activity/new/CNXH/getAward/getAward.csb") {}

 protected:
  void onCreate() override {
    constexpr double kMinVisibleSeconds = 1, kMaxVisibleSeconds = 5;
    const Value& extra = arguments()["extra"];
    closeBy("But_ok");
    performWithDelay([this] { closeByMask(); }, kMinVisibleSeconds);
    performWithDelay([this] { removeSelf(); }, kMaxVisibleSeconds);
    setText("Text_title", "抽取" + multiplierText(arguments()["rate"].toDouble()));
    setText("txt2", extra.empty() ? "" : "会员额外加成" + arguments()["percent"].toText() + "%");
    fillPanel("Panel_items", "Panel_item", arguments()["items"], showItem);
    fillPanel("Panel_extra", "Panel_more", extra, showItem);
    if (extra.empty()) part("Panel_items").setPositionY(part("txt2").getPositionY());
    equipNewItems(arguments()["items"]);
    playCue(SoundCue::Reward);
  }
};

class CNXH : public RevealPage {
 public:
  CNXH() : RevealPage({"hall2/res/Activity/new/CNXH/CNXH.csb", "active_battery_info"}) {}

 private:
  void show(const Value& info) override {
    const bool isActive = info["alreadyBuyGift"].toBool(),
               hasGold = info["batteryGold"].toInt() > 0, canSign = !info["signIn"].toBool();
    showPeriod("Text_time");
    setEntryRedDot(canSign || (isActive && hasGold));
    click("Button_rule", SoundCue::Open, [] { showActivityRules("battery"); });
    fillList("ListView_shop", "Panel_item", listedGoods(),
             [this](const Row& row, const Value& goods) { fillRow(row, goods); });
    part<ListView>("ListView_shop").jumpToPercent(0);
    if (!isPlaying()) showBattery(isActive, hasGold);
  }

  // --- Packs, and the daily gift. What is still available comes first ---
  static bool isSoldOut(const Value& pack) {
    return pack["alreadyBuyCount"].toInt() >= pack["limitCount"].toInt();
  }
  Value listedGoods() const {
    const Value& packs = info()["shopInfo"];
    std::vector<Value> goods(packs.begin(), packs.end());
    std::ranges::sort(goods, {}, [](const Value& pack) {
      return std::pair(isSoldOut(pack), pack["shopId"].toInt());
    });
    if (!itemsOf(info()).empty())
      goods.insert(info()["signIn"].toBool() ? goods.end() : goods.begin(),
                   {{"growId", info()["growId"]}, {"growValue", info()["growValue"]}});
    return goods;
  }
  void fillRow(const Row& row, const Value& goods) {
    const int shopId = int(goods["shopId"].toInt());
    const Value extra = itemsOf(goods["extraGrowId"], goods["extraGrowValue"]);
    auto& button = row.part<Button>("Button_sign");
    row.fillPanel("Panel_items", "Panel_good", itemsOf(goods), showItem, 2);
    row.setShown("Panel_extra", !extra.empty());
    if (!extra.empty()) showItem(Row(row.part("Image_extraAwardbg"), 0), extra[0]);
    row.setShown("Image_mask", goods["alreadyBuyCount"].toInt() == 0);
    if (shopId == 0)
      return setClaimButton(button,
                            info()["signIn"].toBool() ? AwardState::Claimed : AwardState::Claimable,
                            [this] { claimReward("active_battery_sign_in", {}); },
                            {.claimable = "签到", .claimed = "签到"});
    const std::string price = yuanText(goods["price"].toInt(), "元购买");
    row.setText("text_limit", "限购" + goods["alreadyBuyCount"].toText("0") + "/" +
                                  goods["limitCount"].toText("0"));
    setBuyButton(button, shopId, goods["price"].toInt(), isSoldOut(goods),
                 {"元购买", price.c_str()});
  }

  // --- The battery ---
  // The bar shows the range of multipliers. They are in tenths.
  double rateAt(double percent) const {
    const double minRate = info()["minRate"].toDouble(), maxRate = info()["maxRate"].toDouble();
    return minRate + (maxRate - minRate) * percent / 100;
  }
  float percentAt(double rate) const {
    const double minRate = rateAt(0), maxRate = rateAt(100);
    return maxRate > minRate
               ? float(std::clamp(100 * (rate - minRate) / (maxRate - minRate), 0., 100.))
               : 100;
  }

  void showBattery(bool isActive, bool hasGold) {
    constexpr const char* kMarkLabels[] = {"Text_cn_2", "Text_cn_4", "Text_cn_6", "Text_cn_8"};
    Node& hint = part("Image_tip");
    auto& startButton = part<Button>("Button_start");
    setText("Text_cn_Total", "充能电池" + amountText(info()["batteryGold"].toInt(), kAwardStyle));
    setText("Text_cn_tip", textf("（会员%d额外+%d%%）", int(data().player.grow(Grow::VIP)),
                                 int(info()["lotteryAdd"].toInt())));
    for (int i = 0; i < 4; ++i)
      setText(kMarkLabels[i], std::to_string(int(rateAt(25 * (i + 1)) / 10)) + "倍");
    part<LoadingBar>("LoadingBar_cn").setPercent(0);
    setShown("Image_bar", false);
    setShown("Text_cn_tip", isActive);
    hint.setVisible(!isActive);
    hint.stopAllActions();
    hint.setOpacity(0);
    hint.runAction(repeatForever(sequence(fadeIn(1), fadeOut(1))));
    setButtonColor(startButton, isActive && hasGold ? ButtonColor::Yellow : ButtonColor::Gray);
    startButton.setEnabled(isActive && hasGold);
    click("Button_start", SoundCue::Open, [this] { drawRate(); });
  }

  void drawRate() {
    askAndReveal("active_battery_lottery", Value::record(),
                 {.play =
                      [this](const Value& reply) {
                        const double rate = reply["lotteryRate"].toDouble();
                        return rate > 0 ? sweep(percentAt(rate)) : 0;
                      },
                  .ended = [this](const Value&) { refresh(); },
                  .prizes = [](const Value& reply) { return itemsOf(reply); },
                  .showPrizes = [percent = info()["lotteryAdd"].toInt()](
                                    const Value& reply) { showResult(reply, percent); }});
  }

  // The bar moves up and down a few times, and stops at the drawn multiplier.
  double sweep(float finalPercent) {
    // In percent: the speeds in a second. The bar turns upwards again at a random place below
    // kMaxLow.
    constexpr float kUpSpeed = 144, kDownSpeed = 126, kMaxLow = 25;
    const int sweeps = randomBetween(3, 5);
    auto& bar = part<LoadingBar>("LoadingBar_cn");
    std::vector<Ref<Action>> actions;
    double seconds = 0;
    float from = 0;
    for (int i = 1; i <= sweeps; ++i) {
      const bool isUp = i % 2 == 1;
      const float low = randomBetween(0.f, std::min(kMaxLow, finalPercent));
      const float to = i == sweeps ? finalPercent : isUp ? 100 : low;
      const float sweepSeconds = std::abs(to - from) / (isUp ? kUpSpeed : kDownSpeed);
      actions.push_back(progressTo(sweepSeconds, to));
      seconds += sweepSeconds;
      from = to;
    }
    bar.runAction(sequence(std::move(actions)));
    Node& marker = part("Image_bar");
    marker.setVisible(true);
    marker.scheduleUpdate([this, &bar, &marker](double) {
      marker.setPositionX(bar.getContentSize().width * bar.getPercent() / 100);
      setText("Text_bar", multiplierText(rateAt(bar.getPercent())));
    });
    return seconds;
  }

  // The reply's items include the bonus for VIP players.
  static void showResult(const Value& reply, int64_t percent) {
    constexpr int kBatteryId = 1002120;
    Value items = Value::list(), extra = Value::list();
    for (const Value& item : itemsOf(reply)) {
      if (item["growId"] == kBatteryId) continue;
      const int64_t totalAmount = item["value"].toInt(),
                    baseAmount = std::llround(100 * double(totalAmount) / double(100 + percent));
      items.push({{"growId", item["growId"]}, {"value", baseAmount}});
      if (totalAmount > baseAmount)
        extra.push({{"growId", item["growId"]}, {"value", totalAmount - baseAmount}});
    }
    hall().open("showBatteryAward", {{"rate", reply["lotteryRate"].toInt()},
                                     {"items", items},
                                     {"extra", extra},
                                     {"percent", percent}});
  }
};

}  // namespace

REGISTER_VIEW(AwardView);
REGISTER_ACTIVITY(59, CNXH, "充能献豪礼");
