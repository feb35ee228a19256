// One prize wheel for each sum that the player has paid. Each can be used once.
#include "module/hall2/script/component/PrizeBoard.h"
#include "module/hall2/script/views/activities/RevealPage.h"
#include "module/hall2/script/views/activities/TierPage.h"
#include "module/public/script/mvc/Copies.h"

namespace {

AwardState wheelState(const Value& wheel) { return AwardState(wheel["state"].toInt()); }

// Shows all digits: x1.2345万.
std::string exactCountText(int64_t count) {
  // 9999 stays "x9999", 12345 becomes "x1.2345万" and 20000 becomes "x2万", because %g drops zeros
  // at the end. Twelve digits keep it from rounding as its usual six would.
  return "x" + (count < 10000 ? std::to_string(count) : textf("%.12g万", double(count) / 10000));
}

// Each wheel is a page, and its index links the page, the entry in "lotteryInfos" and the draw
// button. A draw marks its wheel as claimed in the stored info, and showWheelStates() derives the
// buttons from there.
struct DragonKingGift : RevealPage {
  DragonKingGift()
      : RevealPage({"hall2/res/Activity/DragonKingGift.csb", "active_dragon_king_gift", true}) {}

  void show(const Value& info) override {
    const Value& wheels = info["lotteryInfos"];
    // Refilling or turning the pages would break off a running wheel. The progress and the buttons
    // below are updated in either case.
    if (!isAnimating()) {
      fillList("PageView", "Page_wheel", wheels,
               [this](const Row& row, const Value& wheel) { fillPage(row, wheel); });
      setUpPageArrows(pageView(), part("Button_left"), part("Button_right"));
      pageView().turnTo(initialPageIndex(), 0);
    }
    const auto dateText = [this](const char* field) {
      return VQTimeUtil::formatDateString2(entry()[field].toInt() / 1000);
    };
    // Cuts the first five characters from the end date, so the year is not repeated.
    setText("Text_time", dateText("starttime") + "-" + dateText("endtime").substr(5));
    showProgress(wheels, info["totalCharge"].toInt());
    // Needs the pages that fillList() has made, so it has to come after it.
    showWheelStates();
  }

  PageView& pageView() const { return part<PageView>("PageView"); }

  // The first wheel that can be used, otherwise the next one to pay for.
  size_t initialPageIndex() const {
    const Value& wheels = currentInfo()["lotteryInfos"];
    const bool canDraw = currentInfo()["lotteryCount"].toInt() > 0;
    const int64_t paidTotal = currentInfo()["totalCharge"].toInt();
    // With a draw left, looks for a claimable wheel, otherwise for the first sum not yet paid. For
    // sums of 100, 500 and 1000 and 600 paid, that is index 2.
    const Value* foundWheel = std::ranges::find_if(wheels, [&](const Value& wheel) {
      return canDraw ? wheelState(wheel) == AwardState::Claimable
                     : wheel["charge"].toInt() > paidTotal;
    });
    if (foundWheel != wheels.end()) return size_t(foundWheel - wheels.begin());
    // If nothing was found, a player with draws sees the first wheel and one who has paid for all
    // of them sees the last. The test for an empty list keeps size() - 1 from wrapping around.
    return canDraw || wheels.empty() ? 0 : wheels.size() - 1;
  }

  void fillPage(const Row& row, const Value& wheel) {
    row.setText("Text_charge", "累计充值" + wheel["charge"].toText() + "元");
    // The needle is between the last prize and the first.
    fillWheel(
        row, "Panel_wheel", wheel["awardStrs"],
        [](const Row& cell, const Value& award) {
          const Value item = parseAwardItems(award.toText())[0];
          showItem(cell, item);
          // Comes after showItem(), so that the exact count is the text that remains.
          cell.setText("Text_count", exactCountText(item["value"].toInt()), 120);
        },
        -22.5f);
    auto& button = row.part<Button>("Button_start");
    button.setActsWhenPressed(true);
    // Keeps the index instead of the wheel's data, so drawPrize() looks up the current entry at
    // the click.
    button.onClick = [this, wheelIndex = row.index] { drawPrize(wheelIndex); };
  }

  void showProgress(const Value& wheels, int64_t paidTotal) const {
    const float width = part("Panel_goals").getContentSize().width,
                wheelCount = float(wheels.size());
    Value goals = Value::list();
    fillAtPositions(*this, "Panel_goals", "Panel_goal", wheels,
                    [&](const Row& row, const Value& wheel) {
                      // The sums are collected while the marks are placed. The bar below uses
                      // them, so the two steps cannot be swapped.
                      goals.push(wheel["charge"]);
                      row.setText("Text_goal", wheel["charge"]);
                      // The marks divide the width evenly, whatever the sums are. With four wheels
                      // and a width of 400 they stand at 100, 200, 300 and 400.
                      row.node.setPosition(width * float(row.index + 1) / wheelCount, 0);
                    });
    // The bar follows these even columns and not the plain share of the money, so it meets each
    // mark when its sum is paid. Without wheels it is 0, which avoids dividing by zero.
    part<LoadingBar>("LoadingBar")
        .setPercent(wheelCount ? 100 * progressInColumns(goals, paidTotal, 1) / wheelCount : 0);
  }

  void showWheelStates() const {
    const Value& wheels = currentInfo()["lotteryInfos"];
    setText("Text_draws", "抽奖次数：" + currentInfo()["lotteryCount"].toText("0"));
    for (size_t i = 0; i < wheels.size(); ++i) {
      const Row row(pageView().page(i), i);
      row.setEnabled("Button_start", wheelState(wheels[i]) == AwardState::Claimable);
      row.setText("Button_start", wheelState(wheels[i]) == AwardState::Claimed ? "已抽奖" : "抽奖");
    }
  }

  void drawPrize(size_t wheelIndex) {
    const int64_t now = VQTimeUtil::getCurrentServerTime();
    // The dates are checked at the click, since the page can stay open past the end of the
    // activity. Both sides are in milliseconds, unlike the shortened values given to the date
    // formatter.
    if (now < entry()["starttime"].toInt()) return newTip("活动还没有开始");
    if (now > entry()["endtime"].toInt()) return newTip("活动已结束");
    if (currentInfo()["lotteryCount"].toInt() <= 0) return newTip("你的抽奖次数不足哦！");
    requestAndReveal(
        "active_dragon_king_gift_lottery",
        {{"type", currentInfo()["lotteryInfos"][wheelIndex]["type"]}},
        {.playAndGetSeconds =
             [this, wheelIndex](const Value& reply) {
               return playWheel(wheelIndex, reply["lotteryId"]);
             },
         .applyChange =
             [this, wheelIndex](Value& info, const Value& reply) {
               info.set("lotteryCount", reply["lotteryCount"]);
               // The reply brings the new number of draws, but the wheel's state is set here, so
               // that the wheel cannot be offered again.
               info.at("lotteryInfos").at(wheelIndex).set("state", int(AwardState::Claimed));
               setEntryRedDot(reply["lotteryCount"].toInt() > 0);
             }});
  }

  double playWheel(size_t wheelIndex, const Value& prizeId) const {
    const Value& prizeIds = currentInfo()["lotteryInfos"][wheelIndex]["lotteryIds"];
    const Value* foundId = std::ranges::find(prizeIds, prizeId);
    // Turns the id into a position counted from 1: among the ids 11, 12, 13, the id 12 gives 2. An
    // unknown id gives 0, which is no prize's number.
    const int64_t prizeNumber = foundId == prizeIds.end() ? 0 : foundId - prizeIds.begin() + 1;
    return turnToPrize(Row(pageView().page(wheelIndex), wheelIndex).part("Panel_wheel"),
                       prizeNumber);
  }
};

}  // namespace

REGISTER_ACTIVITY(12, DragonKingGift, "龙王送礼");
