// Invitations: a reward for entering a friend's code, and rewards when invited friends pay for
// something.
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/InviteData.h"
#include "module/sdk/util/VQInterface.h"

namespace {

// Four windows work on one invitation record in the invites store. Their shared base requests it,
// shows loading signs while there is none, and calls the window's own refresh() when the store
// reports a change. The main window leads to the other three, which enter a friend's code, claim
// rewards for what friends have paid, and show the player's own code to copy.
void showReward(const Row& row, const Value& item) { showItem(row, item, kFullAmountStyle); }

class InviteScreen : public ViewBase {
 public:
  using ViewBase::ViewBase;

 protected:
  // Subclasses call this first and connect their buttons afterwards. If the record is already
  // stored, their refresh() runs inside this call, so it must not need anything that the rest of
  // their onCreate() sets up.
  void onCreate() override {
    observe(data().invites.changed, [this] { showInfo(); });
    // Sent even if a record is stored: the window then shows the old values at once and draws
    // again when the store changes.
    requestInfo();
    if (info()) return showInfo();
    for (Node* panel : findAll("Panel_all"))
      showLoadingInPlaceOf(*panel, [this] { requestInfo(); });
  }
  static const Value& info() { return data().invites.getInfo(); }
  virtual void refresh(const Value& info) = 0;

 private:
  void requestInfo() {
    // A reply without an inviteCode counts as a failed load. It gives a tip and leaves the window
    // open.
    loadFromServer(*this, "friend_invite_info", {}, [](const Value& reply) {
      if (reply["inviteCode"].toText().empty()) newTip("收不到服务器消息，请重新打开界面！");
    });
  }
  void showInfo() {
    for (Node* panel : findAll("Panel_all")) hideLoading(*panel);
    refresh(info());
  }
};

class FriendsShareView : public InviteScreen {
 public:
  FriendsShareView() : InviteScreen("hall2/res/friendInvitation/friendInvitationLayer.csb") {}

 protected:
  void onCreate() override {
    InviteScreen::onCreate();
    click("Button_input", SoundCue::Open, [] { hall().open("showInputCodeView"); });
    click("Button_share", SoundCue::Open, [] { hall().open("showMyInvitationCodeView"); });
    click("Button_check", SoundCue::Open, [] { hall().open("showMyInvitationAwardView"); });
  }

  void refresh(const Value& info) override {
    fillPanel("awardBase", "awardItem", itemsOf(info), showReward);
    setText("invitationNum", info["inviteCode"], 270);
    setText("friendsNum", atMostText(info["inviteFriendCount"].toInt(), 999));
    // A true state means that the reward for entering a code has been taken, so the button is
    // locked and its label says so.
    setEnabled("Button_input", !info["state"].toBool());
    setText("Button_input", info["state"].toBool() ? "已领取" : "填写邀请码");
    // This is the same check that InvitationAwardView uses, so the dot and that window agree on
    // what can be claimed.
    setRedDot(part("Button_check"), !checkFriendsInvitationAward(info).claimableItems.empty());
    fillList("ListView_1", "friendsA_item", info["friendTotalChargeAwards"],
             [](Row row, const Value& award) {
               // A row has room for one item, so only the first of the award is shown.
               const Value item = itemsOf(award)[0];
               const auto itemId = int(item["growId"].toInt());
               showItemIcon(row.part<Sprite>("Image_icon"), itemId);
               row.setText("word_1", "好友充值累计" + award["charge"].toText() + "元，送您", 256);
               row.setText("word_2", item["value"].toText() + "个" + itemName(itemId), 180);
               row.setShown("Image_getOk", award["state"] == int(AwardState::Claimed));
             });
  }
};

// Uses the shared record only to recognise the player's own code. Nothing on the window shows it,
// hence the empty refresh().
class InputCodeView : public InviteScreen {
 public:
  InputCodeView() : InviteScreen("hall2/res/friendInvitation/inputCodeLayer.csb") {}

 protected:
  void onCreate() override {
    InviteScreen::onCreate();
    click("Button_ok", SoundCue::Open, [this] {
      const std::string& code = part<TextField>("TextField_input").getText();
      if (code.empty()) return newTip("请输入邀请码！");
      if (code == info()["inviteCode"].toText()) return newTip("您不能邀请自己");
      // The window closes in the callback and not on the tap, so the typed code stays in place
      // until then.
      claim(*this, "friend_invite_code_award_get", {{"inviteCode", code}},
            [this](const Value&) { removeSelf(); });
    });
    pressOnEnterKey("Button_ok");
  }
  void refresh(const Value&) override {}
};

class InvitationAwardView : public InviteScreen {
 public:
  InvitationAwardView() : InviteScreen("hall2/res/friendInvitation/myInvitationAwardLayer.csb") {}

 protected:
  void onCreate() override {
    InviteScreen::onCreate();
    click("Button_get", SoundCue::Open,
          [this] { claim(*this, "friend_invite_total_charge_award_get"); });
    click("Button_share", SoundCue::Open,
          [this] { hall().openInstead(*this, "showMyInvitationCodeView"); });
  }

  // Shows the rewards that can be claimed. If there are none, it shows all claimed ones, or what is
  // missing for the next one.
  void refresh(const Value& info) override {
    const auto [claimableItems, allClaimedItems] = checkFriendsInvitationAward(info);
    // At most one of these is true, and neither is if something can be claimed. The claim button,
    // the "all claimed" picture and the share button therefore exclude each other.
    const bool isAllClaimed = claimableItems.empty() && allClaimedItems,
               isNotReached = claimableItems.empty() && !allClaimedItems;
    // If no reward is reached yet, this is the empty claimable list, and the text about the
    // missing amount takes its place.
    const Value& shownRewards = isAllClaimed ? allClaimedItems : claimableItems;
    // A few are centred, more can be scrolled.
    constexpr float kCellWidth = 100, kGap = 16, kMaxWidth = 690;
    // There is one gap fewer than cells: 2 rewards need 216 and 6 need 680, while 7 would need 796
    // and are cut to 690, so the list scrolls. With no rewards the result is -16, which the clamp
    // raises to 0.
    const float width = (kCellWidth + kGap) * float(shownRewards.size()) - kGap;
    part("ListView_1").setContentSize({std::clamp(width, 0.f, kMaxWidth), 150});
    fillList("ListView_1", "award_item", shownRewards, showReward);
    setShown("Button_get", !claimableItems.empty());
    setShown("Image_all", isAllClaimed);
    setShown("Button_share", isNotReached);
    setShown("noAward_txt", isNotReached);
    setText("noAward_txtTip", isNotReached ? missingPaymentText(info) : "");
  }

 private:
  static std::string missingPaymentText(const Value& info) {
    // Takes the first award in list order that costs more than the total so far, so the list must
    // be sorted by rising charge. With 30 paid and awards at 10, 50 and 100, the text says 20.
    for (const Value& award : info["friendTotalChargeAwards"])
      if (const int64_t missingYuan = award["charge"].toInt() - info["friendTotalCharge"].toInt();
          missingYuan > 0)
        return "还差" + std::to_string(missingYuan) + "元可得下一档邀请奖励，快请好友帮忙吧！";
    return "";
  }
};

class ShareInvitationCodeView : public InviteScreen {
 public:
  ShareInvitationCodeView() : InviteScreen("hall2/res/friendInvitation/shareFriendsLayer.csb") {}

 protected:
  void onCreate() override {
    InviteScreen::onCreate();
    click("Button_copy", SoundCue::Open, [] {
      const std::string code = info()["inviteCode"].toText();
      // Without a code the tap does nothing. The tip appears only if copyToClipboard() returns
      // false.
      if (!code.empty() && !vqInterface().copyToClipboard(code)) newTip("不支持该平台");
    });
  }

  void refresh(const Value& info) override {
    std::string rewardsText;
    for (const Value& item : itemsOf(info)) {
      const std::string name = itemName(int(item["growId"].toInt()));
      // Items without a name are skipped before joining, so that no "和" is left without a partner.
      if (name.empty()) continue;
      rewardsText += (rewardsText.empty() ? "" : "和") + item["value"].toText() + "个" + name;
    }
    setText("Text_myNum", info["inviteCode"], 300);
    // With no nameable reward the whole sentence is dropped, as it would have a hole in the
    // middle.
    setText("Text_words", rewardsText.empty()
                              ? ""
                              : "将邀请码分享给好友，好友进入游戏后输入你的邀请码领取 " +
                                    rewardsText + " 奖励，好友解锁一定的会员后您也可以领取奖励。");
  }
};

}  // namespace

REGISTER_VIEW(FriendsShareView);
REGISTER_VIEW(InputCodeView);
REGISTER_VIEW(InvitationAwardView);
REGISTER_VIEW(ShareInvitationCodeView);
