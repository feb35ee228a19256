/*
 * Lets the player browse the prizes of the grades, then open an egg for a draw. While he browses,
 * refresh() and showGrade() keep the tab, the bars and the buttons in step with his fish and
 * points. startDraw() leads to showEggs(), directly or through a panel that asks for confirmation.
 * chooseEgg() sends the request, and the answer comes from outside through revealPrize() or
 * handleFailure(). drawGrade_ must not change once the eggs are shown, because the request, the
 * other eggs and the guide depend on it.
 */
#include "module/kelpora/script/hud/LotteryPopup.h"

#include <algorithm>

#include "engine/node/Actions.h"
#include "engine/ui/Control.h"
#include "engine/ui/Progress.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/guides/Guide.h"
#include "module/kelpora/script/hud/Jackpot.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/utils/DoubleTap.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr int kEggCount = 6, kCountdownTag = 1;

std::string tabName(int grade) { return "Button_" + std::to_string(grade); }
std::string lotteryName(const Value& gradeInfo) { return gradeInfo["name"].toText() + "抽奖"; }

}  // namespace

void LotteryPopup::onCreate() {
  std::vector<std::string> tabNames;
  for (size_t i = 0; i < jackpot::grades().size(); ++i) tabNames.push_back(tabName(int(i)));
  // The id also serves as an index into grades(). Since 0 stands for no grade as well, showGrade()
  // checks the fish and points itself before it offers the draw.
  shownGrade_ = drawGrade_ = jackpot::reachedGradeId();
  setTabs(tabNames, [this](size_t tab) { showGrade(int(tab)); }, size_t(drawGrade_));
  // The player can catch more fish while this is open.
  observe(data().player.changed, [this](int growId) {
    if (growId == Grow::KVOR_LOTTER_FISH || growId == Grow::KVOR_LOTTER_CREDITS) refresh();
  });
  click("Button_check", SoundCue::Open, [] { showPopup("popupbaike"); });
  click("Button_draw", SoundCue::Open, [this] { startDraw(); });
  click("Button_cancel", [this] { setShown("Panel_Confirm", false); });
  click("Button_confirm", [this] { showEggs(); });
  click("Button_exchange", [this] {
    removeSelf();
    hall().open("showPhoneCost");
  });
  if (jackpot::needsGuide())
    performWithDelay([this] { isGuided_ = showGuide(KelporaDef::First_Draw); }, 0.1);
}

// --- Browsing the prizes ---

void LotteryPopup::refresh() {
  // From here on drawGrade_ must not follow new fish, since chooseEgg() sends it.
  if (part("Panel_eggs").isVisible()) return;
  const int previousGrade = std::exchange(drawGrade_, jackpot::reachedGradeId());
  // If the grade rises from 0 to 1 while tab 0 is open, the click on Button_1 switches the tab and
  // so calls showGrade(1). If tab 1 is open already, it just needs the new numbers.
  if (drawGrade_ > previousGrade && drawGrade_ != shownGrade_)
    part<Control>(tabName(drawGrade_)).click();  // shows the better draw
  else
    showGrade(shownGrade_);
}

// The prizes of a grade in the order in which they are displayed, also in the eggs.
Value LotteryPopup::prizes(int grade) const {
  const Value& sheet = tables().lottery[jackpot::grades()[size_t(grade)]["sheet"].toText()];
  std::vector<Value> sortedPrizes(sheet.begin(), sheet.end());
  // Sorts by type, then by amount: (2, 5), (1, 50), (1, 10) become (1, 10), (1, 50), (2, 5).
  // Stable, so that equal prizes keep the order of the sheet.
  std::ranges::stable_sort(sortedPrizes, {}, [](const Value& prize) {
    return std::pair(prize["type"].toInt(), prize["num"].toInt());
  });
  Value prizeList = Value::list();
  for (const Value& prize : sortedPrizes)
    prizeList.push({{"growId", prize["growId"]}, {"value", prize["num"]}, {"id", prize["id"]}});
  return prizeList;
}

void LotteryPopup::showGrade(int grade) {
  shownGrade_ = grade;
  fillPanel(
      "Panel_prizes", "Panel_prize", prizes(grade),
      [](Row row, const Value& prize) {
        showItem(Row(row.part("Panel_item")), prize);
        const bool showsYuanPrice =
            prize["growId"] == Grow::COUPON && data().switches.isOn("CouponYuan");
        row.setText("Text_price", showsYuanPrice ? RMBFormat(prize["value"].toInt()) : "");
      },
      14);
  const Value& grades = jackpot::grades();
  const Value& gradeInfo = grades[size_t(grade)];
  const int64_t fishCount = jackpot::caughtFishCount(), points = jackpot::lotteryPoints();
  const bool isReached =
      points >= gradeInfo["credits"].toInt() && fishCount >= gradeInfo["fish"].toInt();
  // If the player has reached this grade, the bar shows the points for the next one.
  const Value& nextGradeInfo =
      isReached && size_t(grade) + 1 < grades.size() ? grades[size_t(grade) + 1] : gradeInfo;
  // 3 of 5 fish give 60 percent. 7 of 5 give a full bar, but the label still says "7/5". The
  // divisor is at least 1, so a needed count of 0 causes no division by zero.
  const auto showProgress = [this](const char* barName, const char* labelName, int64_t currentCount,
                                   int64_t neededCount) {
    part<LoadingBar>(barName).setPercent(
        std::min(100.f, 100.f * float(currentCount) / float(std::max<int64_t>(neededCount, 1))));
    setText(labelName, std::to_string(currentCount) + "/" + std::to_string(neededCount));
  };
  showProgress("LoadingBar_count", "Text_fish", fishCount, gradeInfo["fish"].toInt());
  showProgress("LoadingBar_Money", "Text_Money", points, nextGradeInfo["credits"].toInt());
  setText("Text_type", nextGradeInfo["name"].toText() + "彩金");
  setText("Button_draw", lotteryName(gradeInfo));
  setShown("Button_draw", isReached);
  setShown("Button_check", !isReached);
}

// Starts the draw. If there is a better one, first shows how many points are missing for it.
void LotteryPopup::startDraw() {
  drawGrade_ = jackpot::reachedGradeId();
  const Value& grades = jackpot::grades();
  const Value& nextGradeInfo = grades[size_t(drawGrade_) + 1];
  // A negative number means that the points already suffice for the next grade. Then a text about
  // missing points would make no sense, and the eggs come at once.
  const int64_t missingPoints = nextGradeInfo["credits"].toInt() - jackpot::lotteryPoints();
  if (!nextGradeInfo || missingPoints < 0) return showEggs();
  setText("Text_NextMoney",
          "您距离" + lotteryName(nextGradeInfo) + "仅差" + std::to_string(missingPoints) + "彩金");
  setShown("Panel_Confirm", true);
  if (isGuided_) showGuide(KelporaDef::First_Confirm);
}

// --- Drawing ---

void LotteryPopup::showEggs() {
  // A choice at the end of the countdown still leaves 8 seconds for the reply before the popup
  // closes itself.
  constexpr int kChooseSeconds = 9;
  constexpr double kCloseDelay = 17;
  KelporaUserDefault::isLotteryGuideDone.set(data().player.getPlayerId(), true);
  for (const char* name : {"Panel_Confirm", "Panel_browse", "Button_close"}) setShown(name, false);
  setShown("Panel_eggs", true);
  // eggs_ is appended to and never cleared, so this must run just once per popup. The order in
  // eggs_ has to match row.index, because openEgg() looks up the egg by it.
  fillPanel(
      "Panel_row", "Panel_egg", std::vector<Value>(kEggCount),
      [this](Row row, const Value&) {
        eggs_.push_back(row);
        Node& eggPicture = row.part("Image_egg");
        // The turns of 6, -12 and 6 degrees add up to 0, so the egg is upright again before each
        // repeat. The first wait grows from 0 to 1 second over the six eggs, which keeps them out
        // of step.
        eggPicture.runAction(
            repeatForever(sequence(wait(0.2 * double(row.index)), rotateBy(0.15, 6),
                                   rotateBy(0.3, -12), rotateBy(0.15, 6), wait(1))));
        row.click(SoundCue::Open,
                  ignoreDoubleTap([this, eggIndex = int(row.index)] { chooseEgg(eggIndex); }));
      },
      12);
  secondsLeft_ = kChooseSeconds;
  setText("BitmapTime", std::to_string(secondsLeft_) + "秒");
  // After nine ticks without a choice, the first egg is chosen for the player. The tag lets
  // chooseEgg() stop this action alone.
  runAction(repeatForever(sequence(wait(1), call([this] {
                                     setText("BitmapTime", std::to_string(--secondsLeft_) + "秒");
                                     if (secondsLeft_ == 0) chooseEgg(0);
                                   }))),
            kCountdownTag);
  performWithDelay([this] { removeSelf(); }, kCloseDelay);
}

// Requests the draw of the grade that was reached when the eggs were shown, even if the player has
// caught more fish since then.
void LotteryPopup::chooseEgg(int eggIndex) {
  // The first choice counts. Later taps must not send a second request.
  if (chosenEggIndex_ >= 0) return;
  chosenEggIndex_ = eggIndex;
  stopActionByTag(kCountdownTag);
  setText("BitmapTime", "");
  setShown("Text_pick", false);
  cmd("fish_lotter", {{"lotterType", drawGrade_}});
}

void LotteryPopup::openEgg(int eggIndex, const Value& item, bool isChosen) {
  if (eggIndex >= kEggCount) return;  // more prizes than eggs
  const Row& row = eggs_[size_t(eggIndex)];
  Node& eggPicture = row.part("Image_egg");
  // The wobble repeats forever and would go on turning the picture while it fades.
  eggPicture.stopAllActions();
  eggPicture.runAction(sequence(together(scaleTo(0.3, 1.3f), fadeOut(0.3)), hide()));
  Node& cell = row.part("Panel_item");
  showItem(Row(cell), item, kFullAmountStyle);
  cell.setVisible(true);
  cell.setOpacity(isChosen ? 255 : 150);
  cell.setScale(0.1f);
  cell.runAction(ease(Ease::BackOut, scaleTo(0.4, isChosen ? 1.3f : 1)));
}

// Call this only while awaitsReply() is true, since the index is -1 before an egg is chosen. The
// winnings need at least one item, which goes into that egg. Storing them ends awaitsReply(), so a
// later handleFailure() does nothing.
void LotteryPopup::revealPrize(Winnings winnings, const Value& prizeId) {
  constexpr double kOtherEggsDelay = 1.5, kFinishDelay = 4;
  winnings_.emplace(std::move(winnings));
  stopAllActions();
  openEgg(chosenEggIndex_, winnings_->items[0], true);
  performWithDelay(
      [this, prizeId] {
        int eggIndex = 0;
        // Spreads the prizes that were not won over the other eggs. If egg 2 was chosen, they go
        // to 0, 1, 3, 4 and 5, and openEgg() ignores any further ones.
        for (const Value& otherPrize : prizes(drawGrade_)) {
          if (otherPrize["id"] == prizeId) continue;
          if (eggIndex == chosenEggIndex_) ++eggIndex;
          openEgg(eggIndex++, otherPrize, false);
        }
      },
      kOtherEggsDelay);
  performWithDelay([this] { finishDraw(); }, kFinishDelay);
}

// If a guide has led the player here, it goes on and explains what the first prize is for.
void LotteryPopup::finishDraw() {
  constexpr int kFirstGrade = 0;
  const bool continuesGuide = isGuided_ && drawGrade_ == kFirstGrade;
  for (const char* button : {"Button_exchange", "Button_close"}) setShown(button, continuesGuide);
  // If the guide appears, the popup stays open with both buttons.
  if (!continuesGuide || !showGuide(KelporaDef::First_Reward)) removeSelf();
}

void LotteryPopup::handleFailure() {
  constexpr double kCloseDelay = 2;
  if (awaitsReply()) performWithDelay([this] { removeSelf(); }, kCloseDelay);
}

REGISTER_POPUP("popupphonecharge", LotteryPopup, PopupKind::NoBackKey);
