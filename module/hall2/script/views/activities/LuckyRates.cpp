// One draw a day multiplies the gold of three packs until midnight. They can't be bought before it.
#include "module/hall2/script/component/PrizeBoard.h"
#include "module/hall2/script/component/RunningLight.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"

namespace {

class LuckyRates : public RevealPage {
 protected:
  LuckyRates(const ActivityPageOptions& options, const char* drawRequest)
      : RevealPage(options), drawRequest_(drawRequest) {}

  virtual void updateActivityTime() = 0;
  virtual void showBoard() = 0;  // not called during the animation
  // Returns the duration of the animation in seconds.
  virtual double playDrawAnimation(int64_t prizeNumber) = 0;
  virtual void showPackContent(const Row& row, const Value& pack) const = 0;

  bool canDraw() const { return currentInfo()["lotteryCount"].toInt() > 0; }

  bool isActivityOver_ = false;

 private:
  void show(const Value& info) override {
    updateActivityTime();
    if (!isAnimating()) showBoard();
    setEnabled("Button_start", canDraw());
    setShown("Panel_reset", !canDraw());
    click("Button_start", SoundCue::Open, [this] {
      if (checkReady()) startDraw();
    });
    auto& resetLabel = part<Label>("Text_resetTime");
    stopCountdown(resetLabel);
    if (!canDraw())
      showCountdown(resetLabel, VQTimeUtil::getCurrentServerTime() + 1000 * secondsToNextDay(),
                    [this] { reload(); });
    fillPanel("Panel_packs", "Panel_pack", info["shopInfo"],
              [this](const Row& row, const Value& pack) { showPack(row, pack); });
  }

  void showPack(const Row& row, const Value& pack) const {
    const int shopId = int(pack["shopId"].toInt());
    const bool isBought = currentInfo()["alreadyBuyShopIds"].contains(shopId);
    Value packWithPurchaseState = pack;
    packWithPurchaseState.set("alreadyBuy", isBought);
    showGoods(row, packWithPurchaseState);
    showPackContent(row, pack);
    row.node.setGrey(isBought);
    if (isBought) return;
    auto& button = row.part<Button>("Button_buy");
    button.onClick = [this, buy = button.onClick] {
      if (!checkReady()) return;
      if (canDraw()) return newTip("请先转动左侧转盘获得幸运加成噢！");
      buy();
    };
  }

  bool checkReady() const {
    if (isAnimating()) newTip("点击太快了！");
    if (!isAnimating() && isActivityOver_) newTip("活动已结束！");
    return !isAnimating() && !isActivityOver_;
  }

  void startDraw() {
    requestAndReveal(
        drawRequest_, Value::record(),
        {.playAndGetSeconds =
             [this](const Value& reply) { return playDrawAnimation(reply["lotteryId"].toInt()); },
         .onEnded =
             [this](const Value&) {
               setEntryRedDot(false);
               setEnabled("Button_start", false);  // until the new record arrives
               reload();
             }});
  }

  const char* drawRequest_;
};

// A wheel with eight multipliers. It stays at the won one.
class RateWheel : public LuckyRates {
 protected:
  RateWheel(const char* layout, const char* infoRequest, const char* drawRequest)
      : LuckyRates(
            {.layout = layout, .request = infoRequest, .fieldsKeptIfMissing = {"curRate", "rates"}},
            drawRequest) {}

 private:
  void updateActivityTime() override {
    const int64_t endsAt = currentInfo()["endTime"].toInt();
    auto& timeLabel = part<Label>("Text_activeTime");
    stopCountdown(timeLabel);
    isActivityOver_ = endsAt > 0 && endsAt <= VQTimeUtil::getCurrentServerTime();
    if (isActivityOver_) return timeLabel.setText("活动已结束!");
    if (endsAt == 0) return showPeriod("Text_activeTime", PeriodFormat::MonthDay);
    showCountdown(
        timeLabel, endsAt, [this] { reload(); },
        [](int64_t secondsLeft) {
          return "活动时间:" + timeText(secondsLeft, TimeStyle::ThreeUnits);
        });
  }

  void showBoard() override {
    const Value& multipliers = currentInfo()["rates"];
    fillWheel(*this, "Panel_wheel", multipliers, [](const Row& row, const Value& multiplier) {
      row.setText("Text_rate", multiplier.toText() + "倍");
    });
    setText("Button_start", canDraw() ? "抽奖" : "已抽奖");
    if (canDraw()) wonPrizeNumber_ = 0;
    for (size_t i = 0; i < multipliers.size() && !canDraw() && wonPrizeNumber_ == 0; ++i)
      if (multipliers[i] == currentInfo()["curRate"]) wonPrizeNumber_ = int64_t(i) + 1;
    jumpToPrize(part("Panel_wheel"), wonPrizeNumber_);
  }

  double playDrawAnimation(int64_t prizeNumber) override {
    wonPrizeNumber_ = prizeNumber;
    return turnToPrize(part("Panel_wheel"), prizeNumber);
  }

  void showPackContent(const Row& row, const Value& pack) const override {
    row.setText("Text_gold", amountText(pack["growValue"][0].toInt()) + "*" +
                                 (canDraw() ? "倍数" : currentInfo()["curRate"].toText("1")));
  }

  int64_t wonPrizeNumber_ = 0;  // another prize may have the same multiplier
};

struct BFJP : RateWheel {
  BFJP()
      : RateWheel("hall2/res/Activity/new/BFJP/BFJP.csb", "active_parvenu",
                  "active_parvenu_lottery") {}
};
struct XSJP : RateWheel {
  XSJP() : RateWheel("hall2/res/NewerAct/XSJP/XSJP.csb", "active_noob", "active_noob_lottery") {}
};

// A light runs through a maze of multipliers. Each pack has a second item, which isn't multiplied.
struct BSMZ : LuckyRates {
  BSMZ()
      : LuckyRates({.layout = "hall2/res/Activity/new/BSMZ/BSMZ.csb",
                    .request = "active_gem_maze",
                    .fieldsKeptIfMissing = {"curRate", "curLotteryId", "rates"}},
                   "active_gem_maze_lottery") {}

  void updateActivityTime() override { showPeriod("Text_activeTime"); }

  void showBoard() override {
    lights_.clear();
    fillRectangularRing(*this, "Panel_maze", currentInfo()["rates"],
                        [this](const Row& row, const Value& multiplier) {
                          row.setText("Text_rate", multiplier.toText() + "倍");
                          lights_.push_back({row.index + 1, &row.part("Image_light")});
                        });
    lightPrize(part("Panel_maze"), canDraw() ? 0 : currentInfo()["curLotteryId"].toInt());
    setEntryRedDot(canDraw());
  }

  double playDrawAnimation(int64_t prizeNumber) override {
    const auto slowAtFirst = [](size_t stepsBefore, size_t) {
      return std::max(0.1, 0.2 - 0.05 * double(stepsBefore));
    };
    return runLight(part("Panel_maze"), {.lights = lights_,
                                         .wonPrizeIds = prizeNumber,
                                         .calculateStepSeconds = slowAtFirst,
                                         .minAndMaxLaps = {3, 5}});
  }

  void showPackContent(const Row& row, const Value& pack) const override {
    const int64_t multiplier = currentInfo()["curRate"].toInt();
    row.setText("Text_name", data().shop.getShopInfo(int(pack["shopId"].toInt())));
    showItemIcon(row.part<Sprite>("Image_gold"), int(pack["growId"][0].toInt()));
    showItemIcon(row.part<Sprite>("Image_stone"), int(pack["extraGrowId"][0].toInt()));
    row.setText("Text_gold",
                amountText(pack["growValue"][0].toInt()) +
                    (multiplier > 1 ? "x" + std::to_string(multiplier) + " +" : "   +"));
    row.setText("Text_stone", amountText(pack["extraGrowValue"][0].toInt()));
  }

  std::vector<LightRun::Light> lights_;
};

}  // namespace

REGISTER_ACTIVITY(19, BFJP, "暴富奖盘");
REGISTER_ACTIVITY(58, BSMZ, "宝石迷阵");
REGISTER_ACTIVITY(203, XSJP, "新手奖盘");
