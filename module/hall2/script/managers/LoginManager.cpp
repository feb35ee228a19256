#include "module/hall2/script/managers/LoginManager.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/file/UserDefault.h"
#include "module/game/controller/MainController.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/public/script/event/NetEventDispatch.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/pb/KeepAlive.h"
#include "module/sdk/util/VQInterface.h"
#include "module/upgrade/script/AppUpgrade.h"

namespace {

constexpr double kReplyTimeout = 15;  // for the connection and the reply together
constexpr int kReconnectSeconds = 15;
constexpr double kFirstAttemptTimeout = 5;  // it may get no reply
constexpr int kTopZOrder = 1001;            // above message boxes too: nothing can be tapped
constexpr const char* kLoginFailedText = "登录失败";
constexpr const char* kReconnectFailedText = "自动连接失败，请重新登录";

}  // namespace

LoginManager::LoginManager() {
  keepAlive().isLogin = [this] { return state_ == State::Succ; };
  keepAlive().reLogin = [this](bool isSync) { reLogin(isSync); };
  vqsdk().onGameMessage.connect(this, [this](const Message& message) {
    if (message.name == "disconnect") attempt_ = nullptr;
  });
}

void LoginManager::init() {
  closeConn();
  keepAlive().disconnect();
  vqInterface().cancelPayment();  // the next player may be another one
  state_ = State::Init;
  reconnectionId_ = 0;
  guestAccount_ = storeAccountName_ = storePassword_ = "";
  storeLoginType_ = 1;
}

bool LoginManager::warnIfInMaintenance() {
  if (!serverConfig().isFlagOn("closed")) return false;
  const std::string reason = serverConfig().text("closedtip");
  newTip(reason.empty() ? "服务器正在维护" : reason, 8);
  return true;
}

// --- Kinds of login ---

void LoginManager::login(const std::string& account, const std::string& password,
                         const std::string& type) {
  if (account.empty() || password.empty()) return newTip("账号密码不可为空");
  accountType_ = type;
  accountName_ = account;
  password_ = password;
  sendLoginRequest("login", {{"account", accountName_}, {"pw", password_}},
                   [this](const Value& reply) { handleLoginReply(reply); });
}

void LoginManager::loginGuest() {
  const Value lastAccount = data().login.getLastRecord();
  if (!lastAccount) return registerGuest();
  login(lastAccount["name_"].toText(), lastAccount["pwd_"].toText(), lastAccount["type_"].toText());
  usesSavedGuest_ = accountType_ == "GUEST";
}

void LoginManager::registerGuest() {
  sendLoginRequest("quick_register", {}, [this](const Value& reply) {
    const std::string account = reply["account"].toText(), password = reply["pw"].toText();
    // If the account is already saved, a new password would replace the only copy of the old one.
    const bool isSaved = std::ranges::any_of(
        data().login.getLoginData(),
        [&](const Value& savedAccount) { return savedAccount["name_"] == account; });
    if (!reply["result"].toBool()) return newTip(reasonOf(reply), 3);
    if (account.empty() || isSaved) {
      logWarn("QUICK_REGISTER_ACKC has no new account");
      return newTip(kLoginFailedText, 3);
    }
    if (password.empty()) return passwordNeeded(account);
    data().login.saveLoginData("GUEST", account, password);
    const auto enterAsGuest = [=, this] { login(account, password, "GUEST"); };
    if (userDefault().flush()) return enterAsGuest();
    newDialog("无法保存账号，请检查磁盘空间。继续游戏的话，游客账号在退出后会丢失", enterAsGuest);
  });
}

void LoginManager::loginAuto() {
  const std::string type = data().login.getLastRecord()["type_"].toText("GUEST");
  if (type == "WX") return loginWx();
  if (type == "GUEST" || type == "VQ") loginGuest();
}

void LoginManager::registerAccount(const std::string& mobile, const std::string& password,
                                   const std::string& smsCode) {
  if (mobile.empty() || password.empty()) return newTip("账号密码不可为空");
  accountType_ = "VQ";
  accountName_ = mobile;
  password_ = password;
  sendLoginRequest("register", {{"account", accountName_}, {"pw", password_}, {"code", smsCode}},
                   [this](const Value& reply) { handleLoginReply(reply); });
}

void LoginManager::findPassword(const std::string& mobile, const std::string& newPassword,
                                const std::string& smsCode) {
  accountType_ = "VQ";
  sendLoginRequest("change_pw", {{"mobile", mobile}, {"newPw", newPassword}, {"code", smsCode}},
                   [=, this](const Value& reply) {
                     if (!reply["result"].toBool()) return loginFail(reply);
                     newTip("修改密码成功");
                     login(mobile, newPassword);
                   });
}

// --- One request on a new connection ---

void LoginManager::connectAndSend(const char* request, const Value& requestFields, double timeout,
                                  ReplyCallback onAnswered, FailureCallback onConnectionFailed) {
  const auto failAttempt = [this, onConnectionFailed =
                                      std::move(onConnectionFailed)](const char* reason) {
    keepAlive().disconnect();
    attempt_ = nullptr;
    onConnectionFailed(reason);
  };
  const auto finishAttempt = [this, onAnswered = std::move(onAnswered)](const Value& reply) {
    attempt_ = nullptr;
    onAnswered(reply);
  };
  attempt_ = make<Attempt>();
  scheduler().after(attempt_.get(), timeout, [=] { failAttempt("连接服务器超时"); });
  keepAlive().startConnect(
      [=, this] { cmd(request, requestFields, attempt_.get(), finishAttempt); },
      [failAttempt, waitingAttempt = Weak(attempt_)] {
        if (waitingAttempt) failAttempt("连接网络失败");
      });
}

void LoginManager::sendLoginRequest(const char* request, const Value& requestFields,
                                    ReplyCallback onAnswered) {
  state_ = State::Logining;
  usesSavedGuest_ = false;
  // Another player may have logged in before. His last screen may have saved something when it
  // closed, or his login didn't lead to the lobby.
  connectManager().dropReceivedMessages();
  data().resetData();
  hall().addView("ConnView");
  connectAndSend(
      request, requestFields, kReplyTimeout,
      [this, onAnswered = std::move(onAnswered)](const Value& reply) {
        closeConn();
        onAnswered(reply);
      },
      [this](const char* reason) {
        closeConn();
        state_ = State::Fail;
        newTip(reason, 3);
        failed("");
      });
}

// Closes the views, but not the connection.
void LoginManager::closeConn() {
  attempt_ = nullptr;
  scheduler().cancel(std::exchange(reconnectTimer_, 0));
  for (const char* viewName : {"ConnView", "ReconnectView"})
    while (hall().getView(viewName))
      hall().removeView(viewName);  // also on a scene that is covered now
}

// --- After the login reply ---

void LoginManager::handleLoginReply(const Value& reply) {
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
  if (!isReconnected || hall().getView("LoginView")) newLoginSucceeded(reply);
  loggedInOrReconnected(reply);
}

void LoginManager::saveAccount(const Value& reply, bool isReconnected) {
  auto& accounts = data().login;
  // After a reconnection the last account stays: it may be a mobile number that was bound since.
  if (!data().channelData.isThirdLogin()) {
    if (!isReconnected) accounts.saveLoginData(accountType_, accountName_, password_);
    return;
  }
  const bool hasAccount = reply["bandAccount"] && reply["bandPw"];
  if (hasAccount) {
    storeAccountName_ = reply["bandAccount"].toText();
    storePassword_ = reply["bandPw"].toText();
  }
  if (!hasAccount || accountType_ == "GUEST") {
    guestAccount_ = reply["guestAccount"].toText(guestAccount_);
    return;
  }
  accounts.saveLoginData(data().channelData.get_product_band(), storeAccountName_, storePassword_);
  accounts.GuestAccountBindSave(reply["playerInfo"]["playerId"].toInt());
  if (!isReconnected) vqInterface().report("login", reply);
}

std::string LoginManager::reasonOf(const Value& refusal) {
  const std::string reason = refusal["msg"].toText();
  if (!reason.empty()) return reason;
  logWarn("the login was refused without a reason");
  return kLoginFailedText;
}

void LoginManager::loginFail(const Value& reply) {
  state_ = State::Fail;
  const std::string reason = reply["msg"].toText();
  // A guest can't correct his password, since he never saw it. So if the server doesn't accept it,
  // he can have a new account. After any other error he keeps his account.
  const bool isAccountRejected =
      reason.find("密码") != reason.npos || reason.find("不存在") != reason.npos;
  if (usesSavedGuest_ && isAccountRejected)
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
  Value loginFields{
      {"account", accountName_}, {"pw", password_}, {"reconnectionId", reconnectionId_}};
  if (!data().channelData.isThirdLogin()) return loginFields;
  if (isneedthird_bind() || storeAccountName_.empty())
    loginFields.set("guestAccount", guestAccount_);
  else
    loginFields.merge({{"account", storeAccountName_}, {"pw", storePassword_}});
  return loginFields;
}

void LoginManager::sync() {
  constexpr const char* kSyncFailedText = "同步数据失败，请重新登录";
  hall().addView("ConnView", {{"text", "同步数据中..."}}, nullptr, kTopZOrder);
  connectAndSend(
      "login", credentials(), kReplyTimeout,
      [this](const Value& reply) {
        if (!reply["result"].toBool()) return giveUp(kSyncFailedText, reply);
        closeConn();
        loginSucc(reply);
        newTip("同步数据成功");
      },
      [this](const char* reason) {
        newTip(reason, 3);
        giveUp(kSyncFailedText);
      });
}

void LoginManager::doBreakReconnect() {
  keepAlive().isReconnecting = true;
  secondsLeft_ = kReconnectSeconds + 1;
  reconnectTimer_ = scheduler().every(this, 1, [this] { countDown(); });
  countDown();
}

// If a connection is refused, tries again a second later, so that players return after a restart of
// the server.
void LoginManager::countDown() {
  if (--secondsLeft_ == 0) return giveUp(kReconnectFailedText);
  hall().addView("ReconnectView", {}, nullptr, kTopZOrder);
  reconnecting(secondsLeft_);
  if (!attempt_) tryToReconnect();
}

// Later attempts have more time, for a slow server.
void LoginManager::tryToReconnect() {
  connectAndSend(
      "login", credentials(),
      secondsLeft_ > kReconnectSeconds - kFirstAttemptTimeout ? kFirstAttemptTimeout
                                                              : kReplyTimeout,
      [this](const Value& reply) {
        if (!reply["result"].toBool()) return giveUp(kReconnectFailedText, reply);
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
  roomEntry().resumeAfterLogin();
  const Value gameAndZone{{"gameId", reply["gameId"].toInt()}, {"zoneId", reply["zoneId"].toInt()}};
  const bool isChoosingRoom = gameAndZone["gameId"] != 0 && gameAndZone["zoneId"] == 0;
  if (!isChoosingRoom) vqsdk().sendToGame("reconn_succ", gameAndZone);
  if (gameAndZone["gameId"] != 0) return;
  vqsdk().sendToGame(NetEventName::KVOR_UPDATE_CONCH_HALL);
  cmd("games");
}

// During a reconnection it waits: the player couldn't see the message.
void runWhenLoggedIn(std::function<void()> callback, double delay) {
  scheduler().after(&hall(), delay, [callback = std::move(callback)] {
    const auto state = loginManager().state();
    if (state == LoginManager::State::Succ) callback();
    if (state == LoginManager::State::Relogining) runWhenLoggedIn(callback, 1);
  });
}
