// The daily sign-in: rewards for seven days in a row, for the days of a month, and for VIP players.
#include "module/game/def/Grow.h"
#include "module/game/sound/SoundManager.h"
#include "module/hall2/script/component/YuanMark.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/WelfareData.h"
#include "module/public/script/mvc/Copies.h"
#include "module/sdk/VQSDK.h"

namespace {

constexpr size_t kStreakDays = 7;

// Where a number of days is on the bar of the month. Later days are closer together.
float monthBarPercent(int64_t days) {
  // The sections are in descending order, so the first match is the right one. The last begins at
  // -1 to include day 0. Negative days would match nothing, so callers must not pass them.
  constexpr struct {
    int64_t afterDay;
    int percent, percentPerDay;
  } kSections[] = {{26, 100, 0}, {15, 76, 2}, {10, 60, 3}, {7, 44, 5},
                   {5, 33, 5},   {3, 21, 5},  {-1, 0, 7}};
  const auto& section = *std::ranges::find_if(
      kSections, [=](const auto& candidate) { return days > candidate.afterDay; });
  // Day 12 is in the section after day 10: 60 + 3 * 2 = 66 percent. Day 2 is in the last one,
  // where max turns -1 into 0: 7 * 2 = 14 percent. From day 27 on, it is 100.
  return float(section.percent +
               section.percentPerDay * (days - std::max<int64_t>(section.afterDay, 0)));
}

// The picture gets no taps: they are for the whole day.
void showSignInReward(const Row& row, const Value& item) {
  showItem(row, item, kFullAmountStyle);
  row.part("Image_icon").setTouchEnabled(false);
  createYuanMark(row.node, item);
}

class DaySignView : public ViewBase {
 public:
  DaySignView() : ViewBase("hall2/res/welfare/DaySignView.csb") {}

  // The first time, a guide through the first room follows instead of the next popup.
  void removeSelf() override {
    // A view that closes without having been visible doesn't count, so firstLogin stays 1 and the
    // guide isn't lost. The flag is read before the view is removed, and the code after the
    // removal uses no members.
    const bool isFirstLogin = isVisible() && data().player.getPlayer()["firstLogin"] == 1;
    if (isFirstLogin) onClose = {};
    ViewBase::removeSelf();
    if (!isFirstLogin) return;
    data().player.setPlayer({{"firstLogin", 2}});
    vqsdk().sendToGame("KVOR_FIRST_ENTER_GAME");
  }

 protected:
  void onCreate() override {
    constexpr double kReplyTimeout = 5, kOutsideTapDelay = 0.5;
    setVisible(false);
    // If no data has arrived by then, the view would stay open unseen, so it removes itself.
    performWithDelay(
        [this] {
          if (!isVisible()) removeSelf();
        },
        kReplyTimeout);
    // Until then, a tap outside neither signs in nor closes the view.
    performWithDelay(
        [this] { click("Panel_mask", SoundCue::None, [this] { handleTapOutside(); }); },
        kOutsideTapDelay);
    const auto setVipPanelShown = setUpSlidingPanel(part("Panel_VipReward"), Edge::Right);
    click("Panel_shade", SoundCue::None, [this, setVipPanelShown] {
      setShown("Panel_shade", false);
      setVipPanelShown(false);
    });
    click("Button_SeeVip", [this, setVipPanelShown] {
      setShown("Panel_shade", true);
      setVipPanelShown(true);
      // Level 1 is at 0 percent and the highest at 100. With 10 levels, level 4 is at 100 * 3 / 9
      // = 33 percent. A single level is left out, as it would divide by zero.
      const size_t levelCount = data().welfare.getdaySign()["signVipReward"].size();
      if (levelCount > 1)
        part<ListView>("ListView_VipReward")
            .scrollToPercent(100 * float(shownVipLevel() - 1) / float(levelCount - 1));
    });
    setUpScrollArrows(part<ListView>("ListView_VipReward"), part("Button_left"),
                      part("Button_right"));
    click("Button_more", [] { hall().addView("VipView"); });
    part("Image_hand")
        .runAction(repeatForever(sequence(moveBy(0.4, {-12, 12}), moveBy(0.4, {12, -12}))));
    observe(data().welfare.changed, [this] { refresh(); });
    observe(data().player.changed, [this](int growId) {
      if (growId == Grow::VIP) refresh();
    });
    loadFromServer(*this, "player_sign_seach");
    // Shows data from an earlier request at once. If there is none, refresh returns and the view
    // stays hidden.
    refresh();
  }

 private:
  // A player without VIP sees the reward of level 1. This also keeps the index into the rewards,
  // which is one less, from becoming negative.
  static int shownVipLevel() { return std::max(1, data().player.getMemberInfo().level); }

  void handleTapOutside() {
    // While checkSign() is true, a tap outside signs in instead of closing the view.
    if (data().welfare.checkSign())
      signIn();
    else
      removeSelf();
  }
  void signIn() { claim(*this, "player_sign_get"); }

  void refresh() {
    const Value& signInInfo = data().welfare.getdaySign();
    if (!signInInfo.has("signContinue")) return;
    // Must come before setVisible: being invisible marks the first refresh with data, so later
    // ones play no sound.
    if (!isVisible()) soundManager().playOpeningSound(*this, "public/res/audio/open_sign.mp3", 0.5);
    setVisible(true);
    const bool isSignedInToday = signInInfo["isSign"].toBool();
    showDays(signInInfo, isSignedInToday);
    showMonthRewards(signInInfo);
    showVipRewards(signInInfo["signVipReward"], isSignedInToday);
    setShown("Image_hand", !isSignedInToday && signInInfo["signDay"].toInt() < int(kStreakDays));
    setClaimButton(part<Button>("Button_get"),
                   isSignedInToday ? AwardState::Claimed : AwardState::Claimable,
                   [this] { signIn(); }, {"", "签到", "今日已签到"});
  }

  void showDays(const Value& signInInfo, bool isSignedInToday) {
    const auto signedInDays = size_t(signInInfo["signDay"].toInt());
    fillPanel(
        "Panel_days", "Panel_day", signInInfo["signContinue"],
        [=, this](Row row, const Value& day) {
          // With signDay 3 and no sign-in today, rows 0 to 2 are marked as signed and row 3, the
          // fourth day, is today's. After today's sign-in, no row is chosen or can be tapped.
          const bool isToday = !isSignedInToday && row.index == signedInDays;
          row.setText("Text_day", "第" + std::to_string(row.index + 1) + "天");
          row.setChosen(isToday);
          row.setShown("Panel_signed", row.index < signedInDays);
          row.fillPanel("Panel_items", "Panel_item", firstFew(itemsOf(day), 2), showSignInReward,
                        4);
          if (isToday) row.click(SoundCue::Click, [this] { signIn(); });
        },
        8);
  }

  void showMonthRewards(const Value& signInInfo) {
    constexpr int64_t kRewardDays[] = {3, 5, 7, 10, 15, 26};
    // monthBarPercent needs a number that isn't negative.
    const int64_t signedInDays = std::max<int64_t>(0, signInInfo["monthSignDays"].toInt());
    setText("Text_totalDay", "本月已签到" + std::to_string(signedInDays) + "天");
    part<LoadingBar>("ProgressBar").setPercent(monthBarPercent(signedInDays));
    const float width = part("Panel_totals").getContentSize().width;
    fillAtPositions(*this, "Panel_totals", "Panel_total", signInInfo["signTotal"],
                    [=, this](Row row, const Value& gift) {
                      const auto state = AwardState(gift["state"].toInt());
                      // The days come from the position of the gift, not from its data. If there
                      // are more than six gifts, the others get 26 as well.
                      const int64_t neededDays =
                          kRewardDays[std::min(row.index, std::size(kRewardDays) - 1)];
                      // Uses the same scale as the bar, so the bar reaches a gift exactly on its
                      // day. For 10 days that is 59 percent, or 354 if the panel is 600 wide.
                      row.node.setPositionX(width * monthBarPercent(neededDays) / 100);
                      row.setText("Text_days", std::to_string(neededDays) + "天");
                      row.fillPanel("Panel_items", "Panel_item", firstFew(itemsOf(gift), 2),
                                    showSignInReward, 2);
                      row.setShown("Image_ready", state == AwardState::Claimable);
                      row.setShown("Image_got", state == AwardState::Claimed);
                      // Other gifts get no tap handler. The server gets the position counted from
                      // 1.
                      if (state == AwardState::Claimable)
                        row.click(SoundCue::Click, [this, id = row.index + 1] {
                          claim(*this, "player_sign_total_reward_get", {{"id", id}});
                        });
                    });
  }

  void showVipRewards(const Value& rewards, bool isSignedInToday) {
    const int ownVipLevel = data().player.getMemberInfo().level;
    // Relies on the rewards being in the order of the levels, from level 1 and without gaps.
    const Value& ownReward = rewards[shownVipLevel() - 1];
    setText("Text_rewardDes", ownVipLevel == 0
                                  ? "达到会员1额外奖励"
                                  : "会员" + ownReward["vipLevel"].toText() + "\n额外奖励");
    showItem(Row(part("Panel_extra")), itemsOf(ownReward)[0], kUsualAmountStyle);
    // Without VIP there is no extra reward, so signing in alone doesn't mark it as received.
    setShown("Panel_Vip/Image_got", ownVipLevel > 0 && isSignedInToday);
    fillList("ListView_VipReward", "Image_itemBg", rewards,
             [ownVipLevel](Row row, const Value& reward) {
               row.setPicture("Icon_vip", get_vip_img(int(reward["vipLevel"].toInt())));
               showItem(row, itemsOf(reward)[0], kUsualAmountStyle);
               row.setShown("Image_mask", ownVipLevel < reward["vipLevel"].toInt());
             });
  }
};

}  // namespace

REGISTER_VIEW(DaySignView);
