// The login screen, with the kinds of login that the channel offers. If the player does nothing, it
// logs in as the last time.
#include "engine/action/Actions.h"
#include "engine/anim/Skeleton.h"
#include "engine/core/Text.h"
#include "engine/draw/Label.h"
#include "engine/file/Files.h"
#include "engine/scene/Director.h"
#include "engine/ui/CheckBox.h"
#include "host/Host.h"
#include "module/config/config.h"
#include "module/game/controller/MainController.h"
#include "module/game/sound/SoundManager.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/Buttons.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/ChatData.h"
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
#include "module/upgrade/script/managers/UpgradeManager.h"
#include "module/upgrade/script/views/Sea.h"
#include "module/upgrade/script/views/XieyiView.h"

namespace {

constexpr int kAutoLogin = 1;  // the tag of its timer

bool isOutdated() {
  if (!upgradeManager().checknewVersion()) return false;
  newDialog("有新版本点击确认更新", [] { appUpgrade().run(); });
  return true;
}

// The buttons of a channel, from left to right.
std::vector<std::string> waysIn() {
  const auto& channel = data().channelData;
  const std::string band = channel.get_product_band();
  const bool isKnown = loginManager().isHaveThirdLogin();
  const auto withOurs = [&](std::vector<std::string> ways) {
    if (!channel.isThirdLogin()) ways.emplace_back("Button_vq");
    return ways;
  };
  if (band == "rome") return withOurs({"Button_wx"});
  if (band == "yyb" || band == "vuveviysdk") return withOurs({"Button_qq", "Button_wx"});
  if (!channel.isThirdLogin()) return withOurs({"Button_guest"});
  const char* const store = band == "yly" ? "Button_wx" : "Button_guest";
  if (isKnown || channel.isHideQuckLogin()) return {store};
  return {store, "Button_quick"};
}

class LoginView : public ViewBase {
 public:
  LoginView() : ViewBase("hall2/res/login/LayerLogin.csb") {}

 protected:
  void onCreate() override {
    loginManager().init();
    showChannel();
    buttons();
    agreement();
    notices();
    observe(loginManager().loggedIn, [this](const Value& reply) {
      if (isRunning()) enter(reply);  // not if a game covers this screen
    });
    observe(loginManager().failed, [this](const std::string& reason) {
      if (!reason.empty() && !data().channelData.isThirdLogin()) getApp().addView("AccountView");
    });
    observe(loginManager().needsPassword, [this](const std::string& account) {
      getApp().addView("AccountView", {{"account", account}});
    });
    setKeyEnable([this] {
      if (!vqInterface().exit()) getApp().addView("ExitLoginView");
    });
    renewConfig();
  }
  void onEnter() override {
    data().chat.resetData();  // notices that the lobby hasn't shown
    soundManager().playBg("audio/music_login.mp3");
  }
  void onExit() override { soundManager().stopBg(); }

 private:
  void showChannel() {
    showBackground();
    setText("Text_title", host().facts.appTitle);
    part("Text_title")
        .runAction(repeatForever(sequence(ease(Ease::SineInOut, moveBy(2, {0, 12})),
                                          ease(Ease::SineInOut, moveBy(2, {0, -12})))));
    const Value& edition = data().channelData.row()["edition"];
    setShown("Image_edition", bool(edition));
    if (edition) setPicture("Image_edition", "login/edition" + edition.toText() + ".png");
    const Version package = upgradeManager().packageVersion(), scripts = hallVersion();
    setText("Panel_di/Text_Version",
            textf("V%d.%d.%d.%d", package.major, package.minor, scripts.major, scripts.minor));
    const bool hasService = data().channelData.get_product_band() == "vuvevi";
    setShown("Button_service", hasService);
    setShown("Panel_di", !hasService);
    if (IPhoneXMore()) part("Panel_di").setPositionY(part("Panel_di").getPositionY() + 20);
  }
  // The channel's picture, or the animation of its style, or the sea.
  void showBackground() {
    const std::string picture = ChannelData::getChannelLoadingImg(),
                      figure = data().channelData.getHallLoginSpinePath() + "xindenglujiemian";
    setShown("Image_bg", files().exists(picture));
    if (files().exists(picture)) return setPicture("Image_bg", picture);
    if (!files().exists(figure + ".skeleton")) return void(addChild(makeSea(), -1));
    auto& shown = addChild(make<Skeleton>(figure), -1);
    const Size screen = director().getDesignSize();
    shown.setPosition(screen.width / 2, screen.height / 2);
    shown.play("xindenglu", Skeleton::Play::Loop);
  }

  void buttons() {
    constexpr float kRoom = 340;
    const auto ways = waysIn();
    Node& panel = part("Panel_select");
    for (const auto& button : panel.getChildren()) button->setVisible(false);
    float x = (panel.getContentSize().width - kRoom * float(ways.size() - 1)) / 2;
    for (const auto& way : ways) {
      panel.child(way).setVisible(true);
      panel.child(way).setPositionX(std::exchange(x, x + kRoom));
    }

    if (data().channelData.isThirdLogin()) setText("Panel_select/Button_guest", "登录游戏");
    press("Panel_select/Button_guest", [this] {
      disableFor(part<Control>("Panel_select/Button_guest"), 2);
      if (LoginManager::isClosed() || !hasAgreed() || isOutdated()) return;
      data().channelData.isThirdLogin() ? loginManager().loginThird() : loginManager().loginGuest();
    });
    press("Panel_select/Button_quick", [this] {
      if (!LoginManager::isClosed() && hasAgreed()) loginManager().loginThirdGuest();
    });
    press("Panel_select/Button_qq", [this] {
      if (!LoginManager::isClosed() && hasAgreed()) loginManager().loginThird("QQ");
    });
    press("Panel_select/Button_wx", [this] {
      if (LoginManager::isClosed() || !hasAgreed()) return;
      const std::string band = data().channelData.get_product_band();
      if (band == "rome" || band == "yly") return loginManager().loginWx();
      loginManager().loginThird("WX");
    });
    press("Panel_select/Button_vq", [this] {
      if (hasAgreed()) getApp().addView("AccountView");
    });
    press("Button_service", [] { hall().open("showService"); });
    if (arguments()["autoLogin"].toBool(true) && !data().channelData.isThirdLogin()) {
      const auto goOn = [this] {
        if (getApp().getView("ExitLoginView")) return;  // he may want to leave
        stopActionByTag(kAutoLogin);
        if (!LoginManager::isClosed() && hasAgreed()) loginManager().loginAuto();
      };
      runAction(repeatForever(sequence(wait(3), call(goOn))), kAutoLogin);
    }
  }
  // After a tap the automatic login is cancelled.
  void press(const char* path, std::function<void()> act) {
    click(path, [this, act = std::move(act)] {
      stopActionByTag(kAutoLogin);
      act();
    });
  }

  // --- The agreement ---

  void agreement() {
    agree(data().channelData.isxieyi() || XieyiView::isAccepted());
    part<CheckBox>("Panel_di/CheckBox_agree").onChange = [this](bool on) {
      stopActionByTag(kAutoLogin);
      agree(on);
    };
    press("Panel_di/Button_fuwu", [this] { showAgreement(1); });
    press("Panel_di/Button_yinsi", [this] { showAgreement(2); });
    netEventDispatch().addEventListener(
        NetEventName::CONTIUNE_GAME, [this](const Event::EventData&) { agree(true); }, this);
  }
  void agree(bool yes) {
    XieyiView::setAccepted(yes);
    part<CheckBox>("Panel_di/CheckBox_agree").setSelected(yes);
    if (yes) vqInterface().report("agreed");
  }
  bool hasAgreed() {
    if (XieyiView::isAccepted()) return true;
    showAgreement(2);
    return false;
  }
  void showAgreement(int page) { getApp().addView("XieyiView", {{"tab", page}}); }

  // --- Texts from the servers ---

  void notices() {
    const auto fetch = [](const std::string& url, std::string& text) {
      if (url.empty()) return;
      networkHelper().get(url, &loginManager(),
                          [&text](const auto& body) { text = body.value_or(""); });
    };
    fetch(serverConfig().getNoticeUrl(), data().login.notice);
    fetch(serverConfig().text("probability_notice"), data().login.probability);
  }
  // Notices within half a minute if the servers close or open.
  void renewConfig() {
    const auto renew = [this] { serverConfig().update(this, {}); };
    if (!arguments()["autoLogin"].toBool(true)) renew();
    schedule(renew, 30);
  }

  // --- After the login: into the lobby, or directly into a game ---

  void enter(const Value& reply) {
    ask(*this, "games", {}, [reply](const Value&) {
      const auto& offered = data().games;
      const bool comesBack = loginManager().resumesLastGame() && reply["zoneId"].toInt() != 0 &&
                             ProjectConfig::find(int(reply["gameId"].toInt()));
      Value game = comesBack ? offered.getGameInfoyId(int(reply["gameId"].toInt())) : Value();
      if (!comesBack) mainController().recentGame = {};
      if (!game && (offered.isSingle() || (!comesBack && config().onlyFishGame)))
        game = offered.getGames()[0];
      if (!game) return hall().showLobby();
      hall().open("showUpdateView", game);
    });
  }
};

}  // namespace

REGISTER_VIEW(LoginView);
