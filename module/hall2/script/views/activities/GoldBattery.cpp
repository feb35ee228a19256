// A battery that stores gold. Packs charge it. A player who has bought one draws a multiplier for
// the gold.
#include <cmath>

#include "module/game/def/Grow.h"
#include "module/hall2/script/component/HeldBackPrizes.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"
#include "module/public/script/utils/Random.h"

namespace {

// Multipliers are kept in tenths on this page: 25 becomes "2.5倍".
std::string multiplierText(double tenths) { return textf("%0.1f倍", tenths / 10); }

// Shows the result, and separately the bonus for VIP players. Closes by itself.
class AwardView : public ViewBase {
 public:
  AwardView() : ViewBase("hall2/res/Activity/new/CNXH/getAward/getAward.csb") {}

 protected:
  void onCreate() override {
    // For the first second only the button closes the view, so a stray tap can't dismiss the
    // result unseen. After five seconds it removes itself.
    constexpr double kMinVisibleSeconds = 1, kMaxVisibleSeconds = 5;
    const Value& vipBonusItems = arguments()["extra"];
    closeBy("But_ok");
    performWithDelay([this] { closeOnMaskTap(); }, kMinVisibleSeconds);
    performWithDelay([this] { removeSelf(); }, kMaxVisibleSeconds);
    setText("Text_title", "抽取" + multiplierText(arguments()["rate"].toDouble()));
    setText("txt2",
            vipBonusItems.empty() ? "" : "会员额外加成" + arguments()["percent"].toText() + "%");
    fillPanel("Panel_items", "Panel_item", arguments()["items"], showItem);
    fillPanel("Panel_extra", "Panel_more", vipBonusItems, showItem);
    // Without a bonus, txt2 is empty and the second panel has no items, so the main items move to
    // the height of that text.
    if (vipBonusItems.empty()) part("Panel_items").setPositionY(part("txt2").getPositionY());
    equipNewItems(arguments()["items"]);
    playCue(SoundCue::Reward);
  }
};

class CNXH : public RevealPage {
 public:
  CNXH() : RevealPage({"hall2/res/Activity/new/CNXH/CNXH.csb", "active_battery_info"}) {}

 private:
  void show(const Value& info) override {
    // signIn is true once the daily gift has been taken, hence the negation.
    const bool hasBoughtPack = info["alreadyBuyGift"].toBool(),
               isBatteryCharged = info["batteryGold"].toInt() > 0,
               canSignIn = !info["signIn"].toBool();
    showPeriod("Text_time");
    setEntryRedDot(canSignIn || (hasBoughtPack && isBatteryCharged));
    click("Button_rule", SoundCue::Open, [] { showActivityRules("battery"); });
    fillList("ListView_shop", "Panel_item", packsAndGift(),
             [this](const Row& row, const Value& packOrGift) { fillRow(row, packOrGift); });
    part<ListView>("ListView_shop").jumpToPercent(0);
    // A show() during a draw must leave the battery alone, since showBattery sets the bar to 0 and
    // hides the marker. The reload at the end of the draw brings it up to date.
    if (!isAnimating()) showBattery(hasBoughtPack, isBatteryCharged);
  }

  // --- Packs, and the daily gift. What is still available comes first ---
  static bool isSoldOut(const Value& pack) {
    return pack["alreadyBuyCount"].toInt() >= pack["limitCount"].toInt();
  }
  // Returns a sorted list of its own, so the order in the record stays as it is. The gift goes
  // first until it is claimed, and last afterwards.
  Value packsAndGift() const {
    const Value& packs = currentInfo()["shopInfo"];
    std::vector<Value> sortedPacks(packs.begin(), packs.end());
    // false sorts before true, so packs that are still available precede those sold out, and the
    // shop id decides within each group. If 11 is sold out, then 11, 12, 13 become 12, 13, 11.
    std::ranges::sort(sortedPacks, {}, [](const Value& pack) {
      return std::pair(isSoldOut(pack), pack["shopId"].toInt());
    });
    // The gift's entry is given only items and no shopId, which is how fillRow tells it from a
    // pack.
    if (!itemsOf(currentInfo()).empty())
      sortedPacks.insert(
          currentInfo()["signIn"].toBool() ? sortedPacks.end() : sortedPacks.begin(),
          {{"growId", currentInfo()["growId"]}, {"growValue", currentInfo()["growValue"]}});
    return sortedPacks;
  }
  // Fills a row for a pack or for the daily gift. The items are shown the same way for both, and
  // the button depends on the shop id.
  void fillRow(const Row& row, const Value& packOrGift) {
    const int shopId = int(packOrGift["shopId"].toInt());
    const Value extraItems = itemsOf(packOrGift["extraGrowId"], packOrGift["extraGrowValue"]);
    auto& button = row.part<Button>("Button_sign");
    row.fillPanel("Panel_items", "Panel_good", itemsOf(packOrGift), showItem, 2);
    row.setShown("Panel_extra", !extraItems.empty());
    // There is room for one extra item, so only the first is shown.
    if (!extraItems.empty()) showItem(Row(row.part("Image_extraAwardbg")), extraItems[0]);
    row.setShown("Image_mask", packOrGift["alreadyBuyCount"].toInt() == 0);
    // This is the gift: its button claims instead of buying, and the purchase limit and price
    // below don't apply.
    if (shopId == 0)
      return setClaimButton(
          button, currentInfo()["signIn"].toBool() ? AwardState::Claimed : AwardState::Claimable,
          [this] { claimReward("active_battery_sign_in", {}); },
          {.claimable = "签到", .claimed = "签到"});
    // Kept in a named variable because setBuyButton gets only a pointer to its text, which must
    // stay valid during that call.
    const std::string priceText = yuanText(packOrGift["price"].toInt(), "元购买");
    row.setText("text_limit", "限购" + packOrGift["alreadyBuyCount"].toText("0") + "/" +
                                  packOrGift["limitCount"].toText("0"));
    setBuyButton(button, shopId, packOrGift["price"].toInt(), isSoldOut(packOrGift),
                 {"元购买", priceText.c_str()});
  }

  // --- The battery ---
  // The bar shows the range of multipliers. They are in tenths.
  double multiplierAt(double percent) const {
    // Linear between the two ends. With a minRate of 10 and a maxRate of 50, 25 percent gives 10 +
    // 40 * 25 / 100 = 20, which is shown as 2.0倍.
    const double minMultiplier = currentInfo()["minRate"].toDouble(),
                 maxMultiplier = currentInfo()["maxRate"].toDouble();
    return minMultiplier + (maxMultiplier - minMultiplier) * percent / 100;
  }
  // The inverse of multiplierAt. In the range from 10 to 50, a multiplier of 20 gives 100 * 10 /
  // 40 = 25 percent. Values outside the range are clamped to the bar. If both ends are equal, the
  // result is 100, which avoids a division by zero.
  float percentAt(double multiplier) const {
    const double minMultiplier = multiplierAt(0), maxMultiplier = multiplierAt(100);
    return maxMultiplier > minMultiplier ? float(std::clamp(100 * (multiplier - minMultiplier) /
                                                                (maxMultiplier - minMultiplier),
                                                            0., 100.))
                                         : 100;
  }

  // Puts the battery into its resting state, with an empty bar and no marker. Before a pack is
  // bought a blinking hint is shown, and afterwards the text about the VIP bonus.
  void showBattery(bool hasBoughtPack, bool isBatteryCharged) {
    constexpr const char* kMarkLabelNames[] = {"Text_cn_2", "Text_cn_4", "Text_cn_6", "Text_cn_8"};
    Node& hint = part("Image_tip");
    auto& startButton = part<Button>("Button_start");
    setText("Text_cn_Total",
            "充能电池" + amountText(currentInfo()["batteryGold"].toInt(), kAwardAmountStyle));
    setText("Text_cn_tip", textf("（会员%d额外+%d%%）", int(data().player.count(Grow::VIP)),
                                 int(currentInfo()["lotteryAdd"].toInt())));
    // The labels stand for 25, 50, 75 and 100 percent, whatever the numbers in their node names.
    // From 10 to 50 they read 2, 3, 4 and 5. Fractions are cut off.
    for (int i = 0; i < 4; ++i)
      setText(kMarkLabelNames[i], std::to_string(int(multiplierAt(25 * (i + 1)) / 10)) + "倍");
    part<LoadingBar>("LoadingBar_cn").setPercent(0);
    setShown("Image_bar", false);
    setShown("Text_cn_tip", hasBoughtPack);
    hint.setVisible(!hasBoughtPack);
    // show() can run many times, and without this each run would add another endless blink to the
    // hint. The opacity then starts at 0, to match the fade-in that comes first.
    hint.stopAllActions();
    hint.setOpacity(0);
    hint.runAction(repeatForever(sequence(fadeIn(1), fadeOut(1))));
    setButtonColor(startButton,
                   hasBoughtPack && isBatteryCharged ? ButtonColor::Yellow : ButtonColor::Gray);
    startButton.setEnabled(hasBoughtPack && isBatteryCharged);
    click("Button_start", SoundCue::Open, [this] { drawMultiplier(); });
  }

  // The bonus percentage is captured before the request is sent, so a reload at the end of the
  // draw can't change the value by which showResult splits the reply's items. The record isn't
  // edited here but loaded again.
  void drawMultiplier() {
    requestAndReveal(
        "active_battery_lottery", Value::record(),
        {.playAndGetSeconds =
             [this](const Value& reply) {
               // Without a positive multiplier there is nothing to move to, so no animation plays
               // and its length is 0.
               const double multiplier = reply["lotteryRate"].toDouble();
               return multiplier > 0 ? playDraw(percentAt(multiplier)) : 0;
             },
         .onEnded = [this](const Value&) { reload(); },
         .getPrizes = [](const Value& reply) { return itemsOf(reply); },
         .showPrizes = [vipBonusPercent = currentInfo()["lotteryAdd"].toInt()](
                           const Value& reply) { showResult(reply, vipBonusPercent); }});
  }

  // The bar moves up and down a few times, and stops at the drawn multiplier.
  double playDraw(float finalPercent) {
    // The speeds are in percent of the bar per second. On its way down, the bar stops at a random
    // place below kMaxLowPercent.
    constexpr float kUpSpeed = 144, kDownSpeed = 126, kMaxLowPercent = 25;
    // Odd moves go up and even ones down, and the last one ends at finalPercent. With 3 moves, a
    // final 60 and a low point of 20, the bar goes 0, 100, 20, 60, taking 100/144 + 80/126 +
    // 40/144, or about 1.6 seconds. With 4 moves it comes down to 60 from 100.
    const int moveCount = randomBetween(3, 5);
    auto& bar = part<LoadingBar>("LoadingBar_cn");
    std::vector<Ref<Action>> actions;
    double seconds = 0;
    float from = 0;
    for (int i = 1; i <= moveCount; ++i) {
      const bool movesUp = i % 2 == 1;
      // The low point is never above finalPercent, so that a last move upwards really goes up.
      const float lowPercent = randomBetween(0.f, std::min(kMaxLowPercent, finalPercent));
      const float to = i == moveCount ? finalPercent : movesUp ? 100 : lowPercent;
      const float moveSeconds = std::abs(to - from) / (movesUp ? kUpSpeed : kDownSpeed);
      actions.push_back(progressTo(moveSeconds, to));
      // The moves run one after another, so their sum is the length of the whole animation, which
      // the caller needs.
      seconds += moveSeconds;
      from = to;
    }
    bar.runAction(sequence(std::move(actions)));
    Node& marker = part("Image_bar");
    marker.setVisible(true);
    // Position and text come from the bar's own percentage at each update, so they keep in step
    // with it at either speed. At 25 percent of a bar 400 wide, the marker is at 100.
    marker.scheduleUpdate([this, &bar, &marker](double) {
      marker.setPositionX(bar.getContentSize().width * bar.getPercent() / 100);
      setText("Text_bar", multiplierText(multiplierAt(bar.getPercent())));
    });
    return seconds;
  }

  // The reply's items include the bonus for VIP players.
  static void showResult(const Value& reply, int64_t vipBonusPercent) {
    constexpr int kBatteryId = 1002120;
    Value items = Value::list(), vipBonusItems = Value::list();
    for (const Value& item : itemsOf(reply)) {
      // The battery itself is not shown as a prize.
      if (item["growId"] == kBatteryId) continue;
      // The total is the base plus the bonus, so dividing by 100 + vipBonusPercent recovers the
      // base. A total of 1200 with 20 percent gives 100 * 1200 / 120 = 1000, and a bonus of 200.
      // The base is rounded, and the bonus is the remainder, so the two always add up to the
      // total.
      const int64_t totalAmount = item["value"].toInt(),
                    baseAmount =
                        std::llround(100 * double(totalAmount) / double(100 + vipBonusPercent));
      items.push({{"growId", item["growId"]}, {"value", baseAmount}});
      // Without a bonus, or if rounding leaves none, no entry is added. AwardView uses its layout
      // without a bonus if the list stays empty.
      if (totalAmount > baseAmount)
        vipBonusItems.push({{"growId", item["growId"]}, {"value", totalAmount - baseAmount}});
    }
    // AwardView reads these fields by name from its arguments. The rate stays in tenths.
    hall().open("showBatteryAward", {{"rate", reply["lotteryRate"].toInt()},
                                     {"items", items},
                                     {"extra", vipBonusItems},
                                     {"percent", vipBonusPercent}});
  }
};

}  // namespace

REGISTER_VIEW(AwardView);
REGISTER_ACTIVITY(59, CNXH, "充能献豪礼");
