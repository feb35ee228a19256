// The personal centre: the player's profile, and in the fishing game his items and what he wears.
// These pages are separate views. Some belong to the game.
#include "host/Host.h"
#include "module/config/config.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Bars.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/sdk/util/VQInterface.h"

namespace {

// Builds the fixed parts once and lets refresh write what can change, at the start and again
// whenever the player's record, level or experience changes. In the fishing game openPage also
// puts one of four views into the page panel and replaces it when another tab is tapped. The
// account buttons depend on the channel, the bound phone and the guest state, which showBindButton
// and bindOrClaimReward both read.
constexpr int kClaimableGuestState = 1;  // a reward for binding the guest account

struct Page {
  const char *caption, *viewName;
};
constexpr Page kPages[] = {
    {"背包", "Backpack"}, {"炮台", "SkinsPage"}, {"翅膀", "WingsPage"}, {"称号", "TitlesPage"}};

class PersonalView : public ViewBase {
 public:
  PersonalView()
      : ViewBase(GamesData::isFishing() ? "hall2/res/Personal/PersonalLayer.csb"
                                        : "hall2/res/Personal/PersonalLayer1.csb") {}

 protected:
  void onCreate() override {
    fillTopBar(*this);
    Node& avatar = part("Panel_head").addChild(newHeadCell());
    avatar.setPosition(55, 55);
    showOwnHead(avatar);
    click("Panel_head", SoundCue::Open, [] { hall().addView("ChangeHeadView"); });
    click("Button_namechange", SoundCue::Open, [] { hall().addView("Modify_NameView"); });
    click("Button_copy", SoundCue::Open,
          [] { vqInterface().copyToClipboard(std::to_string(data().player.getPlayerId())); });
    click("Image_certification", SoundCue::Open, [] { hall().open("showCertificationLayer"); });
    click("Button_change", SoundCue::Open, [] { changeAccount(); });
    click("Button_binding", SoundCue::Open, [this] { bindOrClaimReward(); });
    setShown("Button_copy", !config().isFishingOnlyEdition);
    setShown("Panel_fishleve", GamesData::isFishing());
    // Other counts change often and aren't shown by refresh, so they don't cause a redraw.
    observe(data().player.changed, [this](int growId) {
      if (growId == PlayerStore::kPlayerRecord || growId == Grow::KVOR_PLAYER_LV ||
          growId == Grow::KVOR_EXPERIENCE)
        refresh();
    });
    refresh();
    if (GamesData::isFishing()) openPage(0);
  }

 private:
  void refresh() {
    const Value& player = data().player.getPlayer();
    const auto& channel = data().channelData;
    // Where the name is hidden, the player's number takes its place and the button for a change
    // disappears as well.
    const bool hidesName = channel.get_product_band() == "vuvevi" || channel.isHideModifyName();
    const std::string playerId = std::to_string(data().player.getPlayerId());
    constexpr float kMaxNameWidth = 195;
    setText("Text_nick", hidesName ? playerId : player["nick"].toText(), kMaxNameWidth);
    setShown("Button_namechange", !hidesName);
    setText("Text_ID", "ID:" + playerId);
    const std::string account = data().login.getLastRecord()["name_"].toText();
    setText("Text_Account", channel.isThirdLogin() || account.empty() ? "" : "账号：" + account);
    const Value& realNameState = player["realNameState"];
    setShown("Image_certification", player["identiryTag"].toInt() == 0);
    // Every other state, a rejected form included, shows the unverified picture.
    setPicture("Image_certification", realNameState == RealName::Verified ? "Personal/verified.png"
                                      : realNameState == RealName::InReview
                                          ? "Personal/review.png"
                                          : "Personal/unverified.png");
    showLevel();
    showBindButton();
  }

  void showLevel() {
    const int playerLevel = int(data().player.count(Grow::KVOR_PLAYER_LV));
    const int64_t experience = data().player.count(Grow::KVOR_EXPERIENCE);
    // The total that the next level needs. At level 5 with 300 experience, and 1200 in the row of
    // level 6, the text is "300/1200" and the bar stands at 25. After the last level there is no
    // such value: the text says so and the bar is full, which also avoids a division by zero.
    const Value neededExperience = data().csv.getExperience(playerLevel + 1)["expTotal"];
    setText("Panel_fishleve/Text_level", "Lv." + std::to_string(playerLevel));
    setText(
        "Panel_fishleve/Text_progress",
        neededExperience ? std::to_string(experience) + "/" + neededExperience.toText() : "已满级");
    part<LoadingBar>("fish_leve_progress")
        .setPercent(neededExperience.toInt()
                        ? 100 * float(experience) / float(neededExperience.toInt())
                        : 100);
  }

  // The button first binds a phone, then a store account. Then it claims the reward for that.
  void showBindButton() {
    const Value& player = data().player.getPlayer();
    const bool needsPhoneBinding =
        !player["bindMobile"].toBool() && data().channelData.isphoneBind();
    // The first case that holds wins, so a reward stays unmentioned while a phone or an account
    // has still to be bound. With none left the text is null, which hides the button.
    const char* buttonText = needsPhoneBinding                              ? "绑定手机"
                             : loginManager().isneedthird_bind()            ? "绑定账号"
                             : player["guestState"] == kClaimableGuestState ? "领取奖励"
                                                                            : nullptr;
    setShown("Button_binding", buttonText);
    if (buttonText) setText("Button_binding", buttonText);
    setRedDot(part("Button_binding"), needsPhoneBinding);
    // The button for changing the account moves aside when the other one is shown.
    part("Button_change").setPositionX(buttonText ? 310 : 200);
  }

  // Without a store login, To_Bind opens whatever the button says. With one, a claimable reward is
  // claimed at once, and otherwise third_bind is handed the claim to go with the binding.
  void bindOrClaimReward() {
    if (!data().channelData.isThirdLogin()) return void(hall().open("To_Bind"));
    const auto claimReward = [] { cmd("bind_guest_award"); };
    data().player.getPlayer()["guestState"] == kClaimableGuestState
        ? claimReward()
        : loginManager().third_bind(claimReward);
  }

  // Some stores don't need the question before the logout, and one asks it itself.
  static void changeAccount() {
    const std::string& channel = host().facts.channel;
    if (channel == "41801" || channel == "42001") return hall().showLogin();
    if (data().channelData.get_product_band() == "huosu")
      return vqInterface().report("switchAccount");
    hall().addView("LeveGameView");
  }

  void openPage(size_t chosenPageIndex) {
    Value captions = Value::list();
    for (const Page& page : kPages) captions.push(page.caption);
    // The tabs are filled anew for each page, since the chosen one is disabled and the others must
    // work again. The handler copies the index, because the row is only a reference.
    fillList("ListView_tabs", "Panel_tab", captions,
             [=, this](const Row& row, const Value& caption) {
               row.setText("Button_tab", caption);
               row.setEnabled("Button_tab", row.index != chosenPageIndex);
               row.click("Button_tab", [this, index = row.index] { openPage(index); });
             });
    Node& pagePanel = part("Panel_page");
    // Takes the old page out first, so the panel holds one page at a time.
    pagePanel.removeAllChildren();
    ViewBase& page = getApp().addView(kPages[chosenPageIndex].viewName, {}, &pagePanel);
    // Aligns the page with the top of the panel. If the panel is 600 high and the page 520, the
    // page moves up by 80. Each page therefore needs a child called "root" with its real height.
    const float freeHeight =
        pagePanel.getContentSize().height - page.child("root").getContentSize().height;
    page.setPositionY(page.getPositionY() + freeHeight);
  }
};

}  // namespace

REGISTER_VIEW(PersonalView);
