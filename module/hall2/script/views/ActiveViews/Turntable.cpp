// Ten prizes around a board, and a light that runs over them.
#include "module/hall2/script/component/HeldPrizes.h"
#include "module/hall2/script/component/PrizeBoard.h"
#include "module/hall2/script/views/ActiveViews/ActivityPage.h"

namespace {

// Five times round and on to the prize, six times for the last: faster and faster, then slowly.
std::vector<double> waitsUntil(int64_t prize) {
  constexpr double kWaits[] = {0.3, 0.25, 0.2, 0.17, 0.13, 0.1, 0.08, 0.05};
  std::vector<double> waits(size_t(prize == 10 ? 70 : 50 + prize), 0.024);
  waits[0] = 0;
  std::ranges::copy(kWaits, waits.begin() + 1);
  std::ranges::reverse_copy(kWaits, waits.end() - 10);
  waits.end()[-2] = waits.end()[-1] = 0.3;
  return waits;
}

struct Turntable : ActivityPage {
  Turntable()
      : ActivityPage({"hall2/res/Activity/Turntable.csb", "active_turntablelottery_seach_main"}) {}

  void show(const Value& info) override {
    const int64_t left = info["count"].toInt();
    Value prizes = Value::list();
    for (const Value& slot : info["turntableLotteryInfos"])
      prizes.push(awardItems(slot["award"].toText())[0]);
    showBanner("Image_banner");
    fillRing(*this, "Panel_ring", prizes, showUsual);
    setText("Text_times", "剩余次数：" + std::to_string(left));
    setEnabled("Button_start", left > 0 && !isRunning_);
    click("Button_start", Cue::Open, [this] { start(); });
    if (left <= 0) setNews(false);
  }

  // Refused, the button rests until the next record.
  void start() {
    setEnabled("Button_start", false);
    ask(*this, "active_turntablelottery_roll", {{"id", entry()["id"]}}, [this](const Value& reply) {
      const int64_t prize = reply["orderId"].toInt();
      const HeldPrizes won =
          holdPrizes(Value::list({{{"growId", reply["propId"]}, {"value", reply["num"]}}}));
      const auto stop = [this, won] {
        isRunning_ = false;
        release();
        change([](Value&, const Value&) {});
      };
      isRunning_ = true;
      change([](Value& info, const Value&) { info.set("count", info["count"].toInt() - 1); });
      if (prize < 1 || prize > 10) return stop();
      hold();
      runToPrize(part("Panel_ring"), waitsUntil(prize), stop);
    });
  }

  bool isRunning_ = false;
};

}  // namespace

REGISTER_ACTIVITY(3, Turntable, "幸运转盘");
