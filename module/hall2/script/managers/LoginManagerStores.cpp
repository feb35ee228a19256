// Login through stores: with the store's account, or as a guest who can bind his game account to it
// later. "Third" in a name means the store, as a third party.
#include <algorithm>

#include "engine/core/Text.h"
#include "engine/file/Json.h"
#include "host/Host.h"
#include "module/config/config.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/network/NetworkHelper.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/util/Util.h"
#include "module/sdk/util/VQInterface.h"

namespace {

// Reports the steps of a store login to the configuration server, if it wants that. It expects some
// steps before the version and some after it.
void reportStep(const std::string& stepBeforeVersion, const std::string& stepAfterVersion = {}) {
  // Without this flag nothing is sent at all, so callers can report every step without a check of
  // their own.
  if (!serverConfig().isFlagOn("game_send_config")) return;
  const HostFacts& facts = host().facts;
  networkHelper().post("http://" + config().configServerAddress +
                           "/ConfigServer/ConfigCheck?channel=" + facts.channel +
                           "&markid=" + util().getClientMarkId() + stepBeforeVersion +
                           "&ver=" + facts.packageVersion + stepAfterVersion,
                       "");
}

// Callers come here when the store interface returns false instead of starting a login or a
// binding. The tip always appears, while the report depends on the interface.
void showUnsupported() {
  if (vqInterface().reportsLoginFailure()) reportStep("&SDK=failed");
  newTip("暂不支持该平台");
}

// Guest records are saved and looked up under this name, so every access has to use it rather than
// accountType_, which is "GUEST" during a guest login.
std::string accountProvider() { return data().channelData.get_product_band(); }

}  // namespace

// Each login gets a new Attempt, which replaces the previous one and is handed over as the owner
// of the callback.
void LoginManager::loginThird(const std::string& accountKind) {
  reportStep("&SDK=begin");
  attempt_ = make<Attempt>();
  const auto onStoreLogin = [this](const Value& thirdLogin, int loginType) {
    storeLoginType_ = loginType;
    loginWithStoreAccount(thirdLogin);
  };
  if (!vqInterface().login(accountKind, attempt_.get(), onStoreLogin)) showUnsupported();
}

// Unlike loginThird, this leaves storeLoginType_ as it was, because the WeChat answer brings no
// login type.
void LoginManager::loginWx() {
  attempt_ = make<Attempt>();
  requestWxLogin(attempt_.get(),
                 [this](const Value& thirdLogin) { loginWithStoreAccount(thirdLogin); });
}

// If the guest account isn't bound yet, sends it too.
void LoginManager::loginWithStoreAccount(const Value& thirdLogin) {
  reportStep("&SDK=done");
  accountType_ = accountProvider();
  // A store account has no name or password of its own here, so those of an earlier login must not
  // remain.
  accountName_ = password_ = "";
  Value requestFields{{"thirdLogin", thirdLogin}};
  const Value guest = data().login.getThirdguestRecord(accountType_);
  // Only a record with bind_ 0 adds its guestAccount. With bind_ 1, or without a record, the
  // request has thirdLogin alone.
  if (guest && guest["bind_"] == 0) requestFields.set("guestAccount", guest["guestAccount_"]);
  sendLoginRequest("login", requestFields, [this](const Value& reply) { handleLoginReply(reply); });
}

// A saved guest logs in directly. A new one takes two requests: quick_register creates the
// account, which is saved, and then the same login request follows as for a saved guest.
void LoginManager::loginThirdGuest() {
  const auto enterAsGuest = [this](const Value& guest) {
    accountName_ = guest["name_"].toText();
    password_ = guest["pwd_"].toText();
    guestAccount_ = guest["guestAccount_"].toText();
    sendLoginRequest("login", {{"guestAccount", guestAccount_}}, [this](const Value& reply) {
      if (reply["result"].toBool()) reportStep("", "&guest=done");
      handleLoginReply(reply);
    });
  };
  reportStep("", "&guest=begin");
  // isneedthird_bind tests for this value, so it marks the session as a guest's until another
  // login sets a different type.
  accountType_ = "GUEST";
  if (const Value savedGuest = data().login.getThirdguestRecord(accountProvider()))
    return enterAsGuest(savedGuest);
  // The reply comes after this method has returned, so the lambda copies enterAsGuest instead of
  // referring to it.
  sendLoginRequest("quick_register", {}, [=](const Value& reply) {
    if (!reply["result"].toBool()) return newTip(reasonOf(reply), 3);
    if (!reply["guestAccount"]) return;
    auto& accounts = data().login;
    // Saved as not yet bound. The record is then read back, since enterAsGuest expects the field
    // names of a saved record, not those of the reply.
    accounts.saveGuestAccount(accountProvider(), reply["account"].toText(), reply["pw"].toText(),
                              false, reply["guestAccount"].toText());
    enterAsGuest(accounts.getThirdguestRecord(accountProvider()));
  });
}

// The host application knows the app's secret and returns the complete query. Its first parameter
// is the app's id.
void LoginManager::requestWxLogin(const Object* owner, std::function<void(const Value&)> done) {
  if (host().facts.platform != "android") return newTip("暂不支持该平台");
  const auto onAuthorised = [=](const Value& query) {
    // For "appid=abc&x=1" the first parameter is "appid=abc" and the id "abc". Without a "=", find
    // gives npos, npos + 1 wraps to 0, and the whole parameter is taken.
    const std::string queryText = query.toText(), firstParam = split(queryText, "&")[0];
    const std::string appId = firstParam.substr(firstParam.find('=') + 1);
    const auto onTokenReceived = [=](const std::optional<std::string>& body) {
      // A failed request gives a null value, which isn't a record either, so in both cases `done`
      // isn't called.
      const Value reply = body ? parseJson(*body, "The reply of the WeChat login") : Value();
      if (!reply.isRecord()) return;
      Value params = Value::list();
      // The list has no field names, so the order matters: the token comes before the openid.
      for (const char* field : {"access_token", "openid"})
        if (reply.has(field)) params.push(reply[field]);
      done({{"band", "WX"}, {"appId", appId}, {"params", params}});
    };
    networkHelper().get(
        config().externalServices["WX_LOGIN"].toText() + "/sns/oauth2/access_token?" + queryText,
        owner, onTokenReceived);
  };
  vqInterface().call("WXLogin", {}, owner, onAuthorised);
}

// --- Binding a guest account ---

bool LoginManager::isneedthird_bind() const {
  return data().channelData.isThirdLogin() && accountType_ == "GUEST" &&
         !data().login.isGusetBind(accountProvider(), guestAccount_);
}

bool LoginManager::isHaveThirdLogin() const {
  // If there is a guest record for this store, it alone decides. The list of saved accounts counts
  // only without one.
  if (const Value guest = data().login.getThirdguestRecord(accountProvider()))
    return guest["bind_"] == 1;
  return std::ranges::any_of(data().login.getLoginData(), [](const Value& account) {
    return account["type_"] == accountProvider();
  });
}

void LoginManager::third_bind(std::function<void()> onBound) {
  const bool usesWx = accountProvider() == "vuwezi";
  // Checked before the first report, so that an impossible binding doesn't count as begun.
  if (usesWx ? host().facts.platform != "android" : !vqInterface().canBind())
    return newTip("暂不支持该平台");
  reportStep("&SDK=begin", "&playerid=" + std::to_string(data().player.getPlayerId()));
  // playerId is captured when the binding starts. If player 7 starts it and 9 is logged in when
  // the store answers, the answer is dropped.
  const auto onStoreLogin = [=, this, playerId = data().player.getPlayerId()](
                                const Value& thirdLogin, int loginType) {
    // The store may answer only after another player has logged in.
    if (playerId != data().player.getPlayerId()) return;
    storeLoginType_ = loginType;
    bindGuest(thirdLogin, onBound);
  };
  // WeChat gives no login type, so the current one is passed and onStoreLogin sets it to the same
  // value.
  if (usesWx)
    return requestWxLogin(
        this, [=, this](const Value& thirdLogin) { onStoreLogin(thirdLogin, storeLoginType_); });
  if (!vqInterface().bind(this, onStoreLogin)) showUnsupported();
}

void LoginManager::bindGuest(const Value& thirdLogin, const std::function<void()>& onBound) {
  reportStep("&SDK=done");
  cmd("bind_guest", {{"thirdLogin", thirdLogin}}, this, [onBound](const Value& reply) {
    const std::string message = reply["msg"].toText();
    if (reply["result"].toBool()) {
      // The record and guestState change before onBound runs, so whatever continues there, such as
      // a payment, already finds the account bound.
      data().login.saveGuestAccount(accountProvider(), "", "", true,
                                    reply["guestAccount"].toText());
      data().player.setPlayer({{"guestState", 1}});
      // With a continuation the message isn't shown, since the next step follows at once.
      if (!onBound) return newTip(message);
      vqInterface().report("bound", reply);
      onBound();
    } else if (reply["switchAccount"].toBool()) {
      // The binding has failed here, so onBound isn't called, whatever the player answers.
      // Agreeing only leads back to the login screen.
      newDialog(message + ",是否用该账号重新登陆？", [] { hall().showLogin(); }, [] {});
    } else {
      newTip(message);
    }
  });
}
