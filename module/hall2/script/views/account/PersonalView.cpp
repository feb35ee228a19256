// The personal centre: the player's profile, and in the fishing game his items and what he wears.
// These pages are separate views. Some belong to the game.
#include "host/Host.h"
#include "module/config/config.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Bars.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/hall2/script/kit.h"
#include "module/hall2/script/managers/Identity.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/utils/Validate.h"
#include "module/sdk/util/VQInterface.h"

namespace {

constexpr int kClaimableGuestState = 1;  // a reward for binding the guest account

struct Page {
  const char *name, *view;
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
    click("Button_binding", SoundCue::Open, [this] { bind(); });
    setShown("Button_copy", !config().onlyFishGame);
    setShown("Panel_fishleve", GamesData::isFishing());
    observe(data().player.changed, [this](int id) {
      if (id == 0 || id == Grow::KVOR_PLAYER_LV || id == Grow::KVOR_EXPERIENCE) refresh();
    });
    refresh();
    if (GamesData::isFishing()) openPage(0);
  }

 private:
  void refresh() {
    const Value& player = data().player.getPlayer();
    const auto& channel = data().channelData;
    const bool hidesName = channel.get_product_band() == "vuvevi" || channel.isHideModifyName();
    const std::string id = std::to_string(data().player.getPlayerId());
    constexpr size_t kMaxNameLength = 7;
    setText("Text_nick", hidesName ? id : shortName(player["nick"].toText(), kMaxNameLength));
    setShown("Button_namechange", !hidesName);
    setText("Text_ID", "ID:" + id);
    const std::string account = data().login.getLastRecord()["name_"].toText();
    setText("Text_Account", channel.isThirdLogin() || account.empty() ? "" : "账号：" + account);
    const Value& realNameState = player["realNameState"];
    setShown("Image_certification", player["identiryTag"].toInt() == 0);
    if (realNameState == RealName::Verified || realNameState == RealName::InReview)
      setPicture("Image_certification", realNameState == RealName::Verified
                                            ? "Personal/verified.png"
                                            : "Personal/review.png");
    showLevel();
    showBinding();
  }

  void showLevel() {
    const int level = int(data().player.grow(Grow::KVOR_PLAYER_LV));
    const int64_t reached = data().player.grow(Grow::KVOR_EXPERIENCE);
    const Value goal = data().csv.getExperience(level + 1)["expTotal"];
    setText("Panel_fishleve/Text_level", "Lv." + std::to_string(level));
    setText("Panel_fishleve/Text_progress",
            goal ? std::to_string(reached) + "/" + goal.toText() : "已满级");
    part<LoadingBar>("fish_leve_progress")
        .setPercent(goal.toInt() ? 100 * float(reached) / float(goal.toInt()) : 100);
  }

  // The button first binds a phone, then a store account. Then it claims the reward for that.
  void showBinding() {
    const Value& player = data().player.getPlayer();
    const bool needsPhone = !player["bindMobile"].toBool() && data().channelData.isphoneBind();
    const char* label = needsPhone                                     ? "绑定手机"
                        : loginManager().isneedthird_bind()            ? "绑定账号"
                        : player["guestState"] == kClaimableGuestState ? "领取奖励"
                                                                       : nullptr;
    setShown("Button_binding", label);
    if (label) setText("Button_binding", label);
    setRedDot(part("Button_binding"), needsPhone);
    part("Button_change").setPositionX(label ? 310 : 200);
  }

  void bind() {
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

  void openPage(size_t chosenPage) {
    Value pages = Value::list();
    for (const Page& page : kPages) pages.push(page.name);
    fillList("ListView_tabs", "Panel_tab", pages, [=, this](const Row& row, const Value& name) {
      row.setText("Button_tab", name);
      row.setEnabled("Button_tab", row.index != chosenPage);
      row.click("Button_tab", [this, index = row.index] { openPage(index); });
    });
    Node& pagePanel = part("Panel_page");
    pagePanel.removeAllChildren();
    ViewBase& page = getApp().addView(kPages[chosenPage].view, {}, &pagePanel);
    const float freeHeight =
        pagePanel.getContentSize().height - page.child("root").getContentSize().height;
    page.setPositionY(page.getPositionY() + freeHeight);
  }
};

}  // namespace

REGISTER_VIEW(PersonalView);
