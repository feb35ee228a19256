// Rewards for the coupons that a VIP player gets in a day.
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/component/kit.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

// Sets the red dot of the button that opens this window.
void setButtonRedDot(bool isShown) {
  // Does nothing outside a room, where there is no such button.
  if (Room* room = Room::current())
    for (Node* button : Parts(*room).findAll("Button_meiritiaozhan")) setRedDot(*button, isShown);
}

// Keeps the server's reply in challengeInfo_ and builds the whole window from it. Loading and
// claiming both change that value first and then call refresh().
class PopupDailyChallenges : public ViewBase {
 public:
  PopupDailyChallenges() : ViewBase("kelpora/res/tasks/DailyChallenges.csb") {}

 private:
  void onCreate() override {
    loadFromServer(*this, "fish_coupon_daily_award_info", {}, [this](const Value& reply) {
      challengeInfo_ = reply;
      refresh();
    });
  }
  void refresh() {
    const Value& awards = challengeInfo_["awardInfo"];
    setText("Text_coupon", "今日获得奖券：" + amountText(challengeInfo_["coupon"].toInt()));
    setShown("Text_none", awards.empty());
    fillList("ListView_awards", "Panel_award", sortedByState(awards),
             [this](const Row& row, const Value& award) {
               const int64_t neededCoupons = award["needCoupon"].toInt();
               // The click handler copies the id, because it runs long after this fill, when the
               // reference to the award may no longer be valid.
               fillClaimRow(row, "获得" + amountText(neededCoupons) + "奖券", award,
                            [this, id = award["id"]] { claimAward(id); });
             });
    // Follows the list after each load and each claim, so the dot disappears with the last reward
    // that can be claimed.
    setButtonRedDot(hasClaimableReward(awards));
  }
  void claimAward(const Value& id) {
    claim(*this, "fish_coupon_daily_award_get", {{"id", id}}, [this, id](const Value&) {
      // Changes a copy and puts it back, so the window is up to date without another request to
      // the server.
      Value awards = challengeInfo_["awardInfo"];
      markRewardClaimed(awards, id);
      challengeInfo_.set("awardInfo", awards);
      refresh();
    });
  }

  Value challengeInfo_;
};
REGISTER_POPUP("DailyChallenges", PopupDailyChallenges);

const bool areHandlersAdded =
    Room::addHandlers({{"fish_coupon_daily_new_award", [](Room&, const Value& notice) {
                          // With this flag the window opens by itself and sets the dot once its
                          // list has loaded. Any other value only turns the dot on.
                          constexpr int kOpenPopupFlag = 1;
                          if (notice["flag"] == kOpenPopupFlag)
                            showPopup("DailyChallenges");
                          else
                            setButtonRedDot(true);
                        }}});

}  // namespace
