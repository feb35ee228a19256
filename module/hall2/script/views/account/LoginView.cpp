// The login screen, with the kinds of login that the channel offers. If the player does nothing, it
// logs in as the last time.
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/layout/Skeleton.h"
#include "engine/node/Actions.h"
#include "engine/node/Label.h"
#include "engine/scene/Director.h"
#include "engine/ui/CheckBox.h"
#include "host/Host.h"
#include "module/config/config.h"
#include "module/game/controller/MainController.h"
#include "module/game/sound/SoundManager.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/Buttons.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/event/NetEventDispatch.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/ScreenFit.h"
#include "module/sdk/network/NetworkHelper.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/pb/Ask.h"
#include "module/sdk/util/VQInterface.h"
#include "module/upgrade/script/AppUpgrade.h"
#include "module/upgrade/script/UpgradeManager.h"
#include "module/upgrade/script/views/Sea.h"
#include "module/upgrade/script/views/XieyiView.h"

namespace {

// Sets the screen up for the channel, then waits for a tap or for the timer that logs in by
// itself. Either way the login runs in loginManager, and this view learns the result through its
// observers: success leads to enterLobbyOrGame, a failure or a missing password to the
// AccountView. The login buttons and the timer first pass checkAgreement, which reads the saved
// acceptance and not the check box. The config is refreshed all the while.
constexpr int kAutoLoginTag = 1;  // of its timer

// True means that a dialog was opened, and the caller must then not go on with the login.
bool offerUpdateIfAvailable() {
  if (!upgradeManager().checknewVersion()) return false;
  newDialog("有新版本点击确认更新", [] { appUpgrade().run(); });
  return true;
}

// The buttons of a channel, from left to right.
std::vector<std::string> loginButtonNames() {
  const auto& channel = data().channelData;
  const std::string accountProvider = channel.get_product_band();
  const bool hasUsedStoreAccount = loginManager().isHaveThirdLogin();
  // The button for the game's own account comes last, so it stands on the right. Channels with a
  // store login don't get it.
  const auto withGameAccountButton = [&](std::vector<std::string> buttons) {
    if (!channel.isThirdLogin()) buttons.emplace_back("Button_vq");
    return buttons;
  };
  if (accountProvider == "rome") return withGameAccountButton({"Button_wx"});
  if (accountProvider == "yyb" || accountProvider == "vuveviysdk")
    return withGameAccountButton({"Button_qq", "Button_wx"});
  // Below this line the channel has a store login, so the game account button is no longer needed.
  if (!channel.isThirdLogin()) return withGameAccountButton({"Button_guest"});
  const char* const storeButton = accountProvider == "vuwezi" ? "Button_wx" : "Button_guest";
  // The quick login is only offered to players who have not yet used a store account, and only if
  // the channel doesn't hide it.
  if (hasUsedStoreAccount || channel.isHideQuckLogin()) return {storeButton};
  return {storeButton, "Button_quick"};
}

class LoginView : public ViewBase {
 public:
  LoginView() : ViewBase("hall2/res/login/LayerLogin.csb") {}

 protected:
  void onCreate() override {
    loginManager().init();
    adaptToChannel();
    setUpButtonsAndAutoLogin();
    setUpAgreement();
    loadNotices();
    observe(loginManager().loggedInOrReconnected, [this](const Value& reply) {
      // Not if a game covers this screen, or if its update is being downloaded: see GameUpdateView.
      if (isRunning() && !hall().downloader) enterLobbyOrGame(reply);
    });
    // An empty reason opens nothing. With a store login there is no game account to type in, so
    // the AccountView stays closed there too.
    observe(loginManager().failed, [this](const std::string& reason) {
      if (!reason.empty() && !data().channelData.isThirdLogin()) getApp().addView("AccountView");
    });
    observe(loginManager().passwordNeeded, [this](const std::string& account) {
      getApp().addView("AccountView", {{"account", account}});
    });
    setKeyEnable([this] {
      if (!vqInterface().exitThroughStore()) getApp().addView("ExitLoginView");
    });
    updateConfigRegularly();
  }
  void onEnter() override { soundManager().playBg("audio/music_login.mp3"); }
  void onExit() override { soundManager().stopBg(); }

 private:
  void adaptToChannel() {
    showBackground();
    setText("Text_title", host().facts.appTitle);
    // The two moves cancel each other out, so the title doesn't drift however often they repeat.
    part("Text_title")
        .runAction(repeatForever(sequence(ease(Ease::SineInOut, moveBy(2, {0, 12})),
                                          ease(Ease::SineInOut, moveBy(2, {0, -12})))));
    const Value& edition = data().channelData.row()["edition"];
    setShown("Image_edition", bool(edition));
    if (edition) setPicture("Image_edition", "login/edition" + edition.toText() + ".png");
    // The first two numbers are the package's, the last two the lobby's. Package 3.1 with lobby
    // 2.15 gives V3.1.2.15.
    const Version packageVersion = upgradeManager().packageVersion(), lobbyVersion = hallVersion();
    setText("Panel_di/Text_Version",
            textf("V%d.%d.%d.%d", packageVersion.major, packageVersion.minor, lobbyVersion.major,
                  lobbyVersion.minor));
    const bool hasServiceButton = data().channelData.get_product_band() == "vuvevi";
    setShown("Button_service", hasServiceButton);
    setShown("Panel_di", !hasServiceButton);
    if (IPhoneXMore()) part("Panel_di").setPositionY(part("Panel_di").getPositionY() + 20);
  }
  // The channel's picture, or the animation of its style, or the sea.
  void showBackground() {
    const std::string picture = ChannelData::getChannelLoadingImg(),
                      skeletonPath =
                          data().channelData.getHallLoginSpinePath() + "xindenglujiemian";
    setShown("Image_bg", files().exists(picture));
    if (files().exists(picture)) return setPicture("Image_bg", picture);
    // The path has no extension, so the test adds the one of the skeleton file. Both the animation
    // and the sea go to layer -1, behind the layout's parts.
    if (!files().exists(skeletonPath + ".skeleton")) return void(addChild(makeSea(), -1));
    auto& skeleton = addChild(make<Skeleton>(skeletonPath), -1);
    const Size screenSize = director().getDesignSize();
    skeleton.setPosition(screenSize.width / 2, screenSize.height / 2);
    skeleton.play("xindenglu", Skeleton::Play::Loop);
  }

  void setUpButtonsAndAutoLogin() {
    constexpr float kButtonStep = 340;
    const auto shownButtonNames = loginButtonNames();
    Node& panel = part("Panel_select");
    for (const auto& button : panel.getChildren()) button->setVisible(false);
    // Centres the row of buttons. With a panel 1000 wide and two buttons, x starts at (1000 - 340)
    // / 2 = 330 and the second stands at 670. There must be at least one name, since size() - 1 is
    // unsigned and would wrap around for an empty list. Every branch of loginButtonNames returns
    // one or more.
    float x = (panel.getContentSize().width - kButtonStep * float(shownButtonNames.size() - 1)) / 2;
    for (const auto& buttonName : shownButtonNames) {
      panel.child(buttonName).setVisible(true);
      // The button gets the old x, and x moves on by one step for the next button.
      panel.child(buttonName).setPositionX(std::exchange(x, x + kButtonStep));
    }

    if (data().channelData.isThirdLogin()) setText("Panel_select/Button_guest", "登录游戏");
    addTapHandler("Panel_select/Button_guest", [this] {
      disableFor(part<Control>("Panel_select/Button_guest"), 2);
      // The order counts, because each check can open a window of its own. The first one that
      // stops the login also keeps the later ones from running, so the update is offered only
      // after the agreement is accepted.
      if (LoginManager::warnIfInMaintenance() || !checkAgreement() || offerUpdateIfAvailable())
        return;
      data().channelData.isThirdLogin() ? loginManager().loginThird() : loginManager().loginGuest();
    });
    addTapHandler("Panel_select/Button_quick", [this] {
      if (!LoginManager::warnIfInMaintenance() && checkAgreement())
        loginManager().loginThirdGuest();
    });
    addTapHandler("Panel_select/Button_qq", [this] {
      if (!LoginManager::warnIfInMaintenance() && checkAgreement()) loginManager().loginThird("QQ");
    });
    addTapHandler("Panel_select/Button_wx", [this] {
      if (LoginManager::warnIfInMaintenance() || !checkAgreement()) return;
      const std::string accountProvider = data().channelData.get_product_band();
      // These two providers have WeChat as their own login call. The others name it as a kind of
      // store login.
      if (accountProvider == "rome" || accountProvider == "vuwezi") return loginManager().loginWx();
      loginManager().loginThird("WX");
    });
    addTapHandler("Panel_select/Button_vq", [this] {
      if (checkAgreement()) getApp().addView("AccountView");
    });
    addTapHandler("Button_service", [] { hall().open("showService"); });
    if (arguments()["autoLogin"].toBool(true) && !data().channelData.isThirdLogin()) {
      // Runs every three seconds, but makes only one attempt. While the exit question is open it
      // returns with the timer still running, so it looks again three seconds later. Otherwise it
      // stops the timer before the checks, so that a maintenance notice or the agreement isn't
      // opened again and again.
      const auto tryAutoLogin = [this] {
        if (getApp().getView("ExitLoginView")) return;  // he may want to leave
        stopActionByTag(kAutoLoginTag);
        if (!LoginManager::warnIfInMaintenance() && checkAgreement()) loginManager().loginAuto();
      };
      runAction(repeatForever(sequence(wait(3), call(tryAutoLogin))), kAutoLoginTag);
    }
  }
  // After a tap the automatic login is cancelled.
  void addTapHandler(const char* path, std::function<void()> onTap) {
    click(path, [this, onTap = std::move(onTap)] {
      stopActionByTag(kAutoLoginTag);
      onTap();
    });
  }

  // --- The agreement ---

  void setUpAgreement() {
    // Goes through setAccepted so that the box and the saved value agree from the start. An
    // acceptance by the channel is therefore saved too, and "agreed" is reported each time the
    // screen opens accepted.
    setAccepted(data().channelData.isxieyi() || XieyiView::isAcceptanceSaved());
    part<CheckBox>("Panel_di/CheckBox_agree").onChange = [this](bool isChecked) {
      stopActionByTag(kAutoLoginTag);
      setAccepted(isChecked);
    };
    addTapHandler("Panel_di/Button_fuwu", [this] { showAgreement(1); });
    addTapHandler("Panel_di/Button_yinsi", [this] { showAgreement(2); });
    // The agreement can also be accepted outside this screen. The event then updates the saved
    // value and the box here.
    netEventDispatch().addEventListener(
        NetEventName::CONTIUNE_GAME, [this](const Event::EventData&) { setAccepted(true); }, this);
  }
  void setAccepted(bool isAccepted) {
    XieyiView::saveAcceptance(isAccepted);
    part<CheckBox>("Panel_di/CheckBox_agree").setSelected(isAccepted);
    if (isAccepted) vqInterface().report("agreed");
  }
  // Has a side effect: if nothing is accepted yet, it opens the privacy policy. It doesn't resume
  // the login afterwards.
  bool checkAgreement() {
    if (XieyiView::isAcceptanceSaved()) return true;
    showAgreement(2);
    return false;
  }
  // The tab 1 is the user agreement, 2 the privacy policy.
  void showAgreement(int tab) { getApp().addView("XieyiView", {{"tab", tab}}); }

  // --- Texts from the servers ---

  void loadNotices() {
    // The reply is written through the reference, perhaps after this view is gone. So the text
    // must live longer than the request, as those in data().login do, and the request is tied to
    // loginManager and not to the view. An empty URL leaves the old text, while a reply without a
    // body clears it.
    const auto loadText = [](const std::string& url, std::string& text) {
      if (url.empty()) return;
      networkHelper().get(url, &loginManager(),
                          [&text](const auto& body) { text = body.value_or(""); });
    };
    loadText(serverConfig().getNoticeUrl(), data().login.newsText);
    loadText(serverConfig().text("probability_notice"), data().login.prizeOddsText);
  }
  // So this screen knows within half a minute that the servers have closed or opened.
  void updateConfigRegularly() {
    const auto updateConfig = [this] { serverConfig().update(this, {}); };
    // Without the automatic login the config is fetched at once. Otherwise the first update comes
    // with the timer, after 30 seconds.
    if (!arguments()["autoLogin"].toBool(true)) updateConfig();
    schedule(updateConfig, 30);
  }

  // --- After the login: into the lobby, or directly into a game ---

  void enterLobbyOrGame(const Value& reply) {
    askServer(*this, "games", {}, [reply](const Value&) {
      const auto& games = data().games;
      // All three must hold: the manager wants to resume, the reply names a room (zone 0 is none),
      // and this program knows the game.
      const bool returnsToGame = loginManager().resumesLastGame() && reply["zoneId"].toInt() != 0 &&
                                 ProjectConfig::find(int(reply["gameId"].toInt()));
      Value game = returnsToGame ? games.getGameInfoyId(int(reply["gameId"].toInt())) : Value();
      if (!returnsToGame) mainController().roomAfterLoading = {};
      // Without a game to return to, a program with a single game or the fishing edition takes the
      // first in the list. If he should return but the list lacks his game, only the single game
      // steps in, and otherwise the lobby opens.
      if (!game && (games.isSingle() || (!returnsToGame && config().isFishingOnlyEdition)))
        game = games.getGames()[0];
      if (!game) return hall().showLobby();
      hall().open("showUpdateView", game);  // enters the game, after an update if it needs one
    });
  }
};

}  // namespace

REGISTER_VIEW(LoginView);
