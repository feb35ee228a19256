// One draw a day multiplies the gold of three packs until midnight. They can't be bought before it.
#include "module/hall2/script/component/PrizeBoard.h"
#include "module/hall2/script/component/RunningLight.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"

namespace {

class LuckyRates : public RevealPage {
 protected:
  LuckyRates(const ActivityRow& options, const char* drawRequest)
      : RevealPage(options), drawRequest_(drawRequest) {}

  virtual void showTime() = 0;
  virtual void showBoard() = 0;            // not called during the animation
  virtual double play(int64_t prize) = 0;  // starts the animation, returns its seconds
  virtual void fillPack(const Row& row, const Value& pack) const = 0;

  bool canDraw() const { return info()["lotteryCount"].toInt() > 0; }

  bool isOver_ = false;

 private:
  void show(const Value& info) override {
    showTime();
    if (!isPlaying()) showBoard();
    setEnabled("Button_start", canDraw());
    setShown("Panel_reset", !canDraw());
    click("Button_start", SoundCue::Open, [this] {
      if (checkReady()) drawRate();
    });
    auto& resetLabel = part<Label>("Text_resetTime");
    stopCountdown(resetLabel);
    if (!canDraw())
      showCountdown(resetLabel, VQTimeUtil::getCurrentServerTime() + 1000 * secondsToNextDay(),
                    [this] { refresh(); });
    fillPanel("Panel_packs", "Panel_pack", info["shopInfo"],
              [this](const Row& row, const Value& pack) { showPack(row, pack); });
  }

  void showPack(const Row& row, const Value& pack) const {
    const int shopId = int(pack["shopId"].toInt());
    const bool isBought = info()["alreadyBuyShopIds"].contains(shopId);
    Value goods = pack;
    goods.set("alreadyBuy", isBought);
    showGoods(row, goods);
    fillPack(row, pack);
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
    if (isPlaying()) newTip("点击太快了！");
    if (!isPlaying() && isOver_) newTip("活动已结束！");
    return !isPlaying() && !isOver_;
  }

  void drawRate() {
    askAndReveal(drawRequest_, Value::record(),
                 {.play = [this](const Value& reply) { return play(reply["lotteryId"].toInt()); },
                  .ended =
                      [this](const Value&) {
                        setEntryRedDot(false);
                        setEnabled("Button_start", false);  // until the new record arrives
                        refresh();
                      }});
  }

  const char* drawRequest_;
};

// A wheel with eight multipliers. It stays at the won one.
class RateWheel : public LuckyRates {
 protected:
  RateWheel(const char* layout, const char* request, const char* drawRequest)
      : LuckyRates({.layout = layout, .request = request, .keptIfMissing = {"curRate", "rates"}},
                   drawRequest) {}

 private:
  void showTime() override {
    const int64_t endsAt = info()["endTime"].toInt();
    auto& timeLabel = part<Label>("Text_activeTime");
    stopCountdown(timeLabel);
    isOver_ = endsAt > 0 && endsAt <= VQTimeUtil::getCurrentServerTime();
    if (isOver_) return timeLabel.setText("活动已结束!");
    if (endsAt == 0) return showPeriod("Text_activeTime", Period::MonthDay);
    showCountdown(
        timeLabel, endsAt, [this] { refresh(); },
        [](int64_t secondsLeft) { return "活动时间:" + timeText(secondsLeft, TimeStyle::Parts); });
  }

  void showBoard() override {
    const Value& rates = info()["rates"];
    fillWheel(*this, "Panel_wheel", rates, [](const Row& row, const Value& rate) {
      row.setText("Text_rate", rate.toText() + "倍");
    });
    setText("Button_start", canDraw() ? "抽奖" : "已抽奖");
    if (canDraw()) wonPrize_ = 0;
    for (size_t i = 0; i < rates.size() && !canDraw() && wonPrize_ == 0; ++i)
      if (rates[i] == info()["curRate"]) wonPrize_ = int64_t(i) + 1;
    restAtPrize(part("Panel_wheel"), wonPrize_);
  }

  double play(int64_t prize) override {
    wonPrize_ = prize;
    return turnToPrize(part("Panel_wheel"), prize);
  }

  void fillPack(const Row& row, const Value& pack) const override {
    row.setText("Text_gold", amountText(pack["growValue"][0].toInt()) + "*" +
                                 (canDraw() ? "倍数" : info()["curRate"].toText("1")));
  }

  int64_t wonPrize_ = 0;  // another prize may have the same multiplier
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
                    .keptIfMissing = {"curRate", "curLotteryId", "rates"}},
                   "active_gem_maze_lottery") {}

  void showTime() override { showPeriod("Text_activeTime"); }

  void showBoard() override {
    lights_.clear();
    fillRing(*this, "Panel_maze", info()["rates"], [this](const Row& row, const Value& rate) {
      row.setText("Text_rate", rate.toText() + "倍");
      lights_.push_back({row.index + 1, &row.part("Image_light")});
    });
    lightPrize(part("Panel_maze"), canDraw() ? 0 : info()["curLotteryId"].toInt());
    setEntryRedDot(canDraw());
  }

  double play(int64_t prize) override {
    const auto slowAtFirst = [](size_t stepsBefore, size_t) {
      return std::max(0.1, 0.2 - 0.05 * double(stepsBefore));
    };
    return runLight(part("Panel_maze"),
                    {.lights = lights_, .won = prize, .pace = slowAtFirst, .laps = {3, 5}});
  }

  void fillPack(const Row& row, const Value& pack) const override {
    const int64_t rate = info()["curRate"].toInt();
    row.setText("Text_name", data().shop.getShopInfo(int(pack["shopId"].toInt())));
    showItemIcon(row.part<Sprite>("Image_gold"), int(pack["growId"][0].toInt()));
    showItemIcon(row.part<Sprite>("Image_stone"), int(pack["extraGrowId"][0].toInt()));
    row.setText("Text_gold", amountText(pack["growValue"][0].toInt()) +
                                 (rate > 1 ? "x" + std::to_string(rate) + " +" : "   +"));
    row.setText("Text_stone", amountText(pack["extraGrowValue"][0].toInt()));
  }

  std::vector<LightRun::Light> lights_;
};

}  // namespace

REGISTER_ACTIVITY(19, BFJP, "暴富奖盘");
REGISTER_ACTIVITY(58, BSMZ, "宝石迷阵");
REGISTER_ACTIVITY(203, XSJP, "新手奖盘");
