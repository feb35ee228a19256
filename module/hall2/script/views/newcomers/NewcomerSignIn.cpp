// The sign-in for newcomers: three weeks, called stages. Missed days can be signed later.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

// Shows the sign-in days one stage at a time and claims the reward of a chosen day. show() reads
// the info into isActive_, currentDayId_ and shownStage_, which showStage() and fillDay() then
// rely on, so these are set before anything is drawn. A stage button changes only shownStage_ and
// draws again from currentInfo(). A successful claim marks the day in that same info.
constexpr int kSignedState = 2, kMissedState = 3;  // states of a day; 1 can be signed

class XSQD : public ActivityPage {
 public:
  XSQD() : ActivityPage({"hall2/res/NewerAct/XSQD/XSQD.csb", "active_novice_sign_info"}) {}

 private:
  // Days up to 7 give 0, days 8 to 14 give 1, and every later day gives 2, so a day 22 would still
  // belong to the last stage.
  static int stageOf(int64_t dayId) { return dayId <= 7 ? 0 : dayId <= 14 ? 1 : 2; }
  // A stage begins on day 1 + 7 * stage. On day 5, stage 1 gives 8 - 5 = 3 and stage 2 gives 15 -
  // 5 = 10. Zero or less means that it is open; the first stage is open even while the day is
  // still unknown.
  int daysUntilStage(int stage) const { return stage == 0 ? 0 : 1 + 7 * stage - currentDayId_; }

  void show(const Value& info) override {
    isActive_ = info["activeNeedMinCannonLevel"].toInt() <= ownedAmount(Grow::KELPORA_GROW_GUNMAX);
    showTimeLeft("Text_time", isActive_);
    // The shown stage follows the day only when the day number changes. Otherwise new info for the
    // same day would take the player away from the stage they chose.
    if (const int currentDayId = int(info["noviceSignDay"].toInt());
        currentDayId > 0 && currentDayId != currentDayId_) {
      currentDayId_ = currentDayId;
      shownStage_ = stageOf(currentDayId);
    }
    showStage();
    // Looks at the days of all stages, so a day outside the shown stage can light the dot too.
    setEntryRedDot(std::ranges::any_of(info["signInfo"], canSignIn));
  }

  static int64_t ownedAmount(int growId) { return data().player.count(growId); }
  static bool canSignIn(const Value& day) {
    if (day["cannonLevelLimit"].toInt() > ownedAmount(Grow::KELPORA_GROW_GUNMAX) ||
        day["playerLevelLimit"].toInt() > ownedAmount(Grow::KVOR_PLAYER_LV))
      return false;
    // A missed day also needs the member level: with reissueSignVip 2, level 1 can't sign it later
    // and level 2 can.
    return day["state"] == 1 ||
           (day["state"] == kMissedState &&
            day["reissueSignVip"].toInt() <= data().player.getMemberInfo().level);
  }

  void showStage() {
    for (int stage = 0; stage < 3; ++stage) {
      const std::string buttonName = "Button_stage" + std::to_string(stage + 1);
      const int daysLeft = daysUntilStage(stage);
      setEnabled(buttonName, stage != shownStage_);
      setShown(buttonName + "/Panel_closed", daysLeft > 0);
      setText(buttonName + "/Text_open", std::to_string(daysLeft) + "天后开启");
      click(buttonName, [this, stage, daysLeft] {
        if (!isActive_) return newTip("活动尚未激活");
        if (daysLeft > 0) return newTip(std::to_string(daysLeft) + "天后开启");
        shownStage_ = stage;
        showStage();
        part<ListView>("ListView_days").jumpToPercent(0);
      });
    }
    Value days = Value::list();
    for (const Value& day : currentInfo()["signInfo"])
      if (stageOf(day["dayId"].toInt()) == shownStage_) days.push(day);
    fillList("ListView_days", "Panel_day", days,
             [this](const Row& row, const Value& day) { fillDay(row, day); });
  }

  void fillDay(const Row& row, const Value& day) {
    const int64_t neededCannonLevel = day["cannonLevelLimit"].toInt(),
                  neededPlayerLevel = day["playerLevelLimit"].toInt();
    row.setText("Text_day", "第" + day["dayId"].toText() + "天");
    row.setChosen(day["dayId"] == currentDayId_);
    row.setShown("Panel_double", day["awardDoubleVip"].toInt() > 0);
    row.setText("Text_double", "V" + day["awardDoubleVip"].toText() + "\n翻倍");
    row.setText("Text_condition",
                neededCannonLevel > 0   ? "炮倍达到" + fullCountText(neededCannonLevel)
                : neededPlayerLevel > 0 ? "玩家等级达到" + fullCountText(neededPlayerLevel)
                                        : "");
    row.fillPanel("Panel_items", "Panel_item", itemsOf(day), showItemWithUsualAmount, 6);
    // A future day counts as not reached whatever its state is, while a signed day stays claimed
    // even if the activity isn't active.
    const bool isFuture = day["dayId"].toInt() > currentDayId_,
               isSigned = day["state"] == kSignedState;
    // Held in a local because the button texts below are pointers into it.
    const std::string buttonText = buttonTextFor(day);
    setClaimButton(
        row.part<Button>("Button_sign"),
        isSigned && !isFuture    ? AwardState::Claimed
        : isFuture || !isActive_ ? AwardState::NotReached
                                 : AwardState::Claimable,
        [this, id = day["dayId"]] { signIn(id); },
        {.notReached = buttonText.c_str(), .claimable = buttonText.c_str(), .claimed = "已签到"});
  }

  std::string buttonTextFor(const Value& day) const {
    // Counts from the current day. On day 5, day 6 gives the text for tomorrow, and day 8 gives 3,
    // so its text contains 3 and not 8.
    const int64_t daysLeft = day["dayId"].toInt() - currentDayId_,
                  neededVipLevel = day["reissueSignVip"].toInt();
    if (!isActive_) return "未激活";
    if (daysLeft == 1) return "明日签到";
    if (daysLeft > 1) return "第" + fullCountText(daysLeft) + "日签到";
    if (day["state"] != kMissedState) return "签到";
    return neededVipLevel > 0 ? "会员" + fullCountText(neededVipLevel) + "补签" : "补签";
  }

  void signIn(const Value& dayId) {
    claimReward("active_novice_sign_award", {{"dayId", dayId}}, [dayId](Value& info, const Value&) {
      markRewardClaimed(info.at("signInfo"), dayId, "dayId");
    });
  }

  bool isActive_ = false;
  int currentDayId_ = 0, shownStage_ = 0;
};

}  // namespace

REGISTER_ACTIVITY(207, XSQD, "新手签到");
