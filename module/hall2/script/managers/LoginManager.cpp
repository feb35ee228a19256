#include "module/hall2/script/managers/LoginManager.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/file/UserDefault.h"
#include "module/game/controller/KeepAlive.h"
#include "module/game/controller/MainController.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/hall2/script/managers/Identity.h"
#include "module/public/script/event/NetEventDispatch.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/util/VQInterface.h"
#include "module/upgrade/script/AppUpgrade.h"

namespace {

constexpr double kPatience = 15;  // seconds for the connection and the reply together
constexpr int kPhase = 15;        // seconds to reconnect
constexpr double kAttempt = 5;    // seconds for the first attempt, which may get no reply
constexpr int kOnTop = 1001;      // above message boxes too: nothing can be tapped
constexpr const char* kNotLoggedIn = "登录失败";
constexpr const char* kNotBack = "自动连接失败，请重新登录";

}  // namespace

LoginManager::LoginManager() {
  keepAlive().isLogin = [this] { return state_ == State::Succ; };
  keepAlive().reLogin = [this](bool sync) { reLogin(sync); };
  vqsdk().gameMessage.connect(this, [this](const Message& message) {
    if (message.name == "disconnect") attempt_ = nullptr;
  });
}

void LoginManager::init() {
  closeConn();
  keepAlive().disconnect();
  state_ = State::Init;
  reconnectionId_ = 0;
  guestAccount_ = bandAccount_ = bandPw_ = "";
  loginType_ = 1;
}

bool LoginManager::isClosed() {
  if (!serverConfig().flag("closed")) return false;
  const std::string why = serverConfig().text("closedtip");
  newTip(why.empty() ? "服务器正在维护" : why, 8);
  return true;
}

// --- Kinds of login ---

void LoginManager::login(const std::string& account, const std::string& password,
                         const std::string& type) {
  if (account.empty() || password.empty()) return newTip("账号密码不可为空");
  type_ = type;
  name_ = account;
  pwd_ = password;
  ask("login", {{"account", name_}, {"pw", pwd_}}, [this](const Value& reply) { answered(reply); });
}

void LoginManager::loginGuest() {
  const Value last = data().login.getLastRecord();
  if (!last) return registerGuest();
  login(last["name_"].toText(), last["pwd_"].toText(), last["type_"].toText());
  isSavedGuest_ = type_ == "GUEST";
}

void LoginManager::registerGuest() {
  ask("quick_register", {}, [this](const Value& reply) {
    const std::string account = reply["account"].toText(), password = reply["pw"].toText();
    // If the account is already saved, a new password would replace the only copy of the old one.
    const bool isKnown = std::ranges::any_of(
        data().login.getLoginData(), [&](const Value& known) { return known["name_"] == account; });
    if (!reply["result"].toBool()) return newTip(reasonOf(reply), 3);
    if (account.empty() || isKnown) {
      logWarn("QUICK_REGISTER_ACKC has no new account");
      return newTip(kNotLoggedIn, 3);
    }
    if (password.empty()) return needsPassword(account);
    data().login.saveLoginData("GUEST", account, password);
    const auto play = [=, this] { login(account, password, "GUEST"); };
    if (userDefault().flush()) return play();
    newDialog("无法保存账号，请检查磁盘空间。继续游戏的话，游客账号在退出后会丢失", play);
  });
}

void LoginManager::loginAuto() {
  const std::string type = data().login.getLastRecord()["type_"].toText("GUEST");
  if (type == "WX") return loginWx();
  if (type == "GUEST" || type == "VQ") loginGuest();
}

void LoginManager::registerAccount(const std::string& mobile, const std::string& password,
                                   const std::string& code) {
  if (mobile.empty() || password.empty()) return newTip("账号密码不可为空");
  type_ = "VQ";
  name_ = mobile;
  pwd_ = password;
  ask("register", {{"account", name_}, {"pw", pwd_}, {"code", code}},
      [this](const Value& reply) { answered(reply); });
}

void LoginManager::findPassword(const std::string& mobile, const std::string& newPassword,
                                const std::string& code) {
  type_ = "VQ";
  ask("change_pw", {{"mobile", mobile}, {"newPw", newPassword}, {"code", code}},
      [=, this](const Value& reply) {
        if (!reply["result"].toBool()) return loginFail(reply);
        newTip("修改密码成功");
        login(mobile, newPassword);
      });
}

// --- One request on a new connection ---

void LoginManager::connect(const char* request, const Value& record, double patience,
                           Reply answered, Failed failed) {
  const auto end = [this, failed = std::move(failed)](const char* reason) {
    keepAlive().disconnect();
    attempt_ = nullptr;
    failed(reason);
  };
  const auto onReply = [this, answered = std::move(answered)](const Value& reply) {
    attempt_ = nullptr;
    answered(reply);
  };
  attempt_ = make<Attempt>();
  scheduler().after(attempt_.get(), patience, [=] { end("连接服务器超时"); });
  keepAlive().startConnect([=, this] { cmd(request, record, attempt_.get(), onReply); },
                           [end, waiting = Weak(attempt_)] {
                             if (waiting) end("连接网络失败");
                           });
}

void LoginManager::ask(const char* request, const Value& record, Reply answered) {
  state_ = State::Logining;
  isSavedGuest_ = false;
  hall().addView("ConnView");
  connect(
      request, record, kPatience,
      [this, answered = std::move(answered)](const Value& reply) {
        closeConn();
        answered(reply);
      },
      [this](const char* reason) {
        closeConn();
        state_ = State::Fail;
        newTip(reason, 3);
        failed("");
      });
}

void LoginManager::closeConn() {
  attempt_ = nullptr;
  scheduler().cancel(std::exchange(tick_, 0));
  for (const char* cover : {"ConnView", "ReconnectView"})
    while (hall().getView(cover)) hall().removeView(cover);  // also on a scene that is covered now
}

// --- After the login reply ---

void LoginManager::answered(const Value& reply) {
  if (!reply["result"].toBool()) return loginFail(reply);
  loginSucc(reply);
}

void LoginManager::loginSucc(const Value& reply) {
  const bool isBack = state_ == State::Relogining;
  state_ = State::Succ;
  if (const Value& id = reply["playerInfo"]["reconnectionId"]; id.toInt())
    reconnectionId_ = id.toInt();
  hall().removeView("RedBagView");
  vqInterface().report("reply", reply);
  if (const Value& id = reply["playerInfo"]["playerId"]; id.toInt())
    vqInterface().call("setUserId", {{"playerId", id}});
  vqInterface().verfiyReceiptAgain();
  saveAccount(reply, isBack);
  if (isBack) comeBack(reply);
  // On the login screen it counts as a new login.
  if (!isBack || hall().getView("LoginView")) newLogin(reply);
  loggedIn(reply);
}

void LoginManager::saveAccount(const Value& reply, bool isBack) {
  auto& accounts = data().login;
  // After a reconnection the last account stays: it may be a mobile number that was bound since.
  if (!data().channelData.isThirdLogin()) {
    if (!isBack) accounts.saveLoginData(type_, name_, pwd_);
    return;
  }
  const bool hasAccount = reply["bandAccount"] && reply["bandPw"];
  if (hasAccount) {
    bandAccount_ = reply["bandAccount"].toText();
    bandPw_ = reply["bandPw"].toText();
  }
  if (!hasAccount || type_ == "GUEST") {
    guestAccount_ = reply["guestAccount"].toText(guestAccount_);
    return;
  }
  accounts.saveLoginData(data().channelData.get_product_band(), bandAccount_, bandPw_);
  accounts.GuestAccountBindSave(reply["playerInfo"]["playerId"].toInt());
  if (!isBack) vqInterface().report("login", reply);
}

std::string LoginManager::reasonOf(const Value& refusal) {
  const std::string reason = refusal["msg"].toText();
  if (!reason.empty()) return reason;
  logWarn("the login was refused without a reason");
  return kNotLoggedIn;
}

void LoginManager::loginFail(const Value& reply) {
  state_ = State::Fail;
  const std::string reason = reply["msg"].toText();
  // A guest can't correct his password, since he never saw it. So if the server doesn't accept it,
  // he can have a new account. After any other error he keeps his account.
  const bool isUnknown = reason.find("密码") != reason.npos || reason.find("不存在") != reason.npos;
  if (isSavedGuest_ && isUnknown)
    newDialog(reason + "\n是否使用新的游客账号？原账号会保留", [this] { registerGuest(); }, [] {});
  else
    newTip(reasonOf(reply), 3);
  if (reason == "游戏版本不匹配") newDialog("游戏版本需要更新", [] { appUpgrade().run(); });
  failed(reason);
}

// --- Reconnecting ---

void LoginManager::reLogin(bool isSync) {
  if (state_ != State::Succ && state_ != State::Fail) return;
  state_ = State::Relogining;
  isSync ? sync() : doBreakReconnect();
}

Value LoginManager::credentials() const {
  Value record{{"account", name_}, {"pw", pwd_}, {"reconnectionId", reconnectionId_}};
  if (!data().channelData.isThirdLogin()) return record;
  if (isneedthird_bind() || bandAccount_.empty())
    record.set("guestAccount", guestAccount_);
  else
    record.merge({{"account", bandAccount_}, {"pw", bandPw_}});
  return record;
}

void LoginManager::sync() {
  constexpr const char* kFailed = "同步数据失败，请重新登录";
  hall().addView("ConnView", {{"text", "同步数据中..."}}, nullptr, kOnTop);
  connect(
      "login", credentials(), kPatience,
      [this](const Value& reply) {
        if (!reply["result"].toBool()) return giveUp(kFailed, reply);
        closeConn();
        loginSucc(reply);
        newTip("同步数据成功");
      },
      [this](const char* reason) {
        newTip(reason, 3);
        giveUp(kFailed);
      });
}

void LoginManager::doBreakReconnect() {
  keepAlive().isReconnecting = true;
  secondsLeft_ = kPhase + 1;
  tick_ = scheduler().every(this, 1, [this] { tick(); });
  tick();
}

// If a connection is refused, tries again a second later, so that players return after a restart of
// the server.
void LoginManager::tick() {
  if (--secondsLeft_ == 0) return giveUp(kNotBack);
  hall().addView("ReconnectView", {}, nullptr, kOnTop);
  reconnecting(secondsLeft_);
  if (!attempt_) attempt();
}

// Later attempts have more time, for a slow server.
void LoginManager::attempt() {
  connect(
      "login", credentials(), secondsLeft_ > kPhase - kAttempt ? kAttempt : kPatience,
      [this](const Value& reply) {
        if (!reply["result"].toBool()) return giveUp(kNotBack, reply);
        keepAlive().isReconnecting = false;
        closeConn();
        loginSucc(reply);
      },
      [](const char*) {});
}

void LoginManager::giveUp(const std::string& text, const Value& refusal) {
  closeConn();
  state_ = State::Fail;
  keepAlive().isReconnecting = false;
  keepAlive().disconnect();
  const std::string reason = refusal["msg"].toText();
  newDialog(reason.empty() ? text : reason + "\n" + text, [] {
    vqsdk().sendToGame("reconn_fail");
    hall().showLogin();
  });
}

// Returns to the room in which the player was, even if the server has removed him from it. In that
// case the lobby's list of games may also have changed.
void LoginManager::comeBack(const Value& reply) {
  // In a room the player has already seen the form for his real name. If he may skip it, it doesn't
  // open again.
  if (mainController().curZoneId &&
      data().player.getPlayer()["realNameWindow"] == RealName::Optional)
    data().player.setPlayer({{"realNameWindow", 0}});
  roomEntry().afterLogin();
  const Value place{{"gameId", reply["gameId"].toInt()}, {"zoneId", reply["zoneId"].toInt()}};
  const bool isChoosing = place["gameId"] != 0 && place["zoneId"] == 0;
  if (!isChoosing) vqsdk().sendToGame("reconn_succ", place);
  if (place["gameId"] != 0) return;
  vqsdk().sendToGame(NetEventName::KVOR_UPDATE_CONCH_HALL);
  cmd("games");
}
