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

constexpr double kReplyTimeout = 15;  // for the connection and the reply together
constexpr int kReconnectSeconds = 15;
constexpr double kFirstAttemptTimeout = 5;  // it may get no reply
constexpr int kOnTop = 1001;                // above message boxes too: nothing can be tapped
constexpr const char* kNotLoggedIn = "登录失败";
constexpr const char* kReconnectFailed = "自动连接失败，请重新登录";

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
  const std::string reason = serverConfig().text("closedtip");
  newTip(reason.empty() ? "服务器正在维护" : reason, 8);
  return true;
}

// --- Kinds of login ---

void LoginManager::login(const std::string& account, const std::string& password,
                         const std::string& type) {
  if (account.empty() || password.empty()) return newTip("账号密码不可为空");
  type_ = type;
  name_ = account;
  pwd_ = password;
  ask("login", {{"account", name_}, {"pw", pwd_}},
      [this](const Value& reply) { handleReply(reply); });
}

void LoginManager::loginGuest() {
  const Value lastAccount = data().login.getLastRecord();
  if (!lastAccount) return registerGuest();
  login(lastAccount["name_"].toText(), lastAccount["pwd_"].toText(), lastAccount["type_"].toText());
  isSavedGuest_ = type_ == "GUEST";
}

void LoginManager::registerGuest() {
  ask("quick_register", {}, [this](const Value& reply) {
    const std::string account = reply["account"].toText(), password = reply["pw"].toText();
    // If the account is already saved, a new password would replace the only copy of the old one.
    const bool isSaved = std::ranges::any_of(
        data().login.getLoginData(), [&](const Value& saved) { return saved["name_"] == account; });
    if (!reply["result"].toBool()) return newTip(reasonOf(reply), 3);
    if (account.empty() || isSaved) {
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
      [this](const Value& reply) { handleReply(reply); });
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

void LoginManager::connect(const char* request, const Value& record, double timeout, Reply answered,
                           Failed connectionFailed) {
  const auto endAttempt = [this,
                           connectionFailed = std::move(connectionFailed)](const char* reason) {
    keepAlive().disconnect();
    attempt_ = nullptr;
    connectionFailed(reason);
  };
  const auto onReply = [this, answered = std::move(answered)](const Value& reply) {
    attempt_ = nullptr;
    answered(reply);
  };
  attempt_ = make<Attempt>();
  scheduler().after(attempt_.get(), timeout, [=] { endAttempt("连接服务器超时"); });
  keepAlive().startConnect([=, this] { cmd(request, record, attempt_.get(), onReply); },
                           [endAttempt, waiting = Weak(attempt_)] {
                             if (waiting) endAttempt("连接网络失败");
                           });
}

void LoginManager::ask(const char* request, const Value& record, Reply answered) {
  state_ = State::Logining;
  isSavedGuest_ = false;
  hall().addView("ConnView");
  connect(
      request, record, kReplyTimeout,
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
  scheduler().cancel(std::exchange(reconnectTimer_, 0));
  for (const char* view : {"ConnView", "ReconnectView"})
    while (hall().getView(view)) hall().removeView(view);  // also on a scene that is covered now
}

// --- After the login reply ---

void LoginManager::handleReply(const Value& reply) {
  if (!reply["result"].toBool()) return loginFail(reply);
  loginSucc(reply);
}

void LoginManager::loginSucc(const Value& reply) {
  const bool isReconnected = state_ == State::Relogining;
  state_ = State::Succ;
  if (const Value& id = reply["playerInfo"]["reconnectionId"]; id.toInt())
    reconnectionId_ = id.toInt();
  hall().removeView("RedBagView");
  vqInterface().report("reply", reply);
  if (const Value& id = reply["playerInfo"]["playerId"]; id.toInt())
    vqInterface().call("setUserId", {{"playerId", id}});
  vqInterface().verfiyReceiptAgain();
  saveAccount(reply, isReconnected);
  if (isReconnected) returnToRoom(reply);
  // On the login screen it counts as a new login.
  if (!isReconnected || hall().getView("LoginView")) newLogin(reply);
  loggedIn(reply);
}

void LoginManager::saveAccount(const Value& reply, bool isReconnected) {
  auto& accounts = data().login;
  // After a reconnection the last account stays: it may be a mobile number that was bound since.
  if (!data().channelData.isThirdLogin()) {
    if (!isReconnected) accounts.saveLoginData(type_, name_, pwd_);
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
  if (!isReconnected) vqInterface().report("login", reply);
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
  const bool isAccountRejected =
      reason.find("密码") != reason.npos || reason.find("不存在") != reason.npos;
  if (isSavedGuest_ && isAccountRejected)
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
  constexpr const char* kSyncFailed = "同步数据失败，请重新登录";
  hall().addView("ConnView", {{"text", "同步数据中..."}}, nullptr, kOnTop);
  connect(
      "login", credentials(), kReplyTimeout,
      [this](const Value& reply) {
        if (!reply["result"].toBool()) return giveUp(kSyncFailed, reply);
        closeConn();
        loginSucc(reply);
        newTip("同步数据成功");
      },
      [this](const char* reason) {
        newTip(reason, 3);
        giveUp(kSyncFailed);
      });
}

void LoginManager::doBreakReconnect() {
  keepAlive().isReconnecting = true;
  secondsLeft_ = kReconnectSeconds + 1;
  reconnectTimer_ = scheduler().every(this, 1, [this] { tick(); });
  tick();
}

// If a connection is refused, tries again a second later, so that players return after a restart of
// the server.
void LoginManager::tick() {
  if (--secondsLeft_ == 0) return giveUp(kReconnectFailed);
  hall().addView("ReconnectView", {}, nullptr, kOnTop);
  reconnecting(secondsLeft_);
  if (!attempt_) tryToReconnect();
}

// Later attempts have more time, for a slow server.
void LoginManager::tryToReconnect() {
  connect(
      "login", credentials(),
      secondsLeft_ > kReconnectSeconds - kFirstAttemptTimeout ? kFirstAttemptTimeout
                                                              : kReplyTimeout,
      [this](const Value& reply) {
        if (!reply["result"].toBool()) return giveUp(kReconnectFailed, reply);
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
void LoginManager::returnToRoom(const Value& reply) {
  // In a room the player has already seen the form for his real name. If he may skip it, it doesn't
  // open again.
  if (mainController().curZoneId &&
      data().player.getPlayer()["realNameWindow"] == RealName::Optional)
    data().player.setPlayer({{"realNameWindow", 0}});
  roomEntry().afterLogin();
  const Value place{{"gameId", reply["gameId"].toInt()}, {"zoneId", reply["zoneId"].toInt()}};
  const bool isChoosingRoom = place["gameId"] != 0 && place["zoneId"] == 0;
  if (!isChoosingRoom) vqsdk().sendToGame("reconn_succ", place);
  if (place["gameId"] != 0) return;
  vqsdk().sendToGame(NetEventName::KVOR_UPDATE_CONCH_HALL);
  cmd("games");
}
