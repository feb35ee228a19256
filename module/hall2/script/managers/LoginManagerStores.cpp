// Login through stores: with the store's account, or as a guest who can bind his game account to it
// later.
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
void report(const std::string& beforeVersion, const std::string& afterVersion = {}) {
  if (!serverConfig().flag("game_send_config")) return;
  const HostFacts& facts = host().facts;
  networkHelper().post("http://" + config().configServer + "/ConfigServer/ConfigCheck?channel=" +
                           facts.channel + "&markid=" + util().getClientMarkId() + beforeVersion +
                           "&ver=" + facts.packageVersion + afterVersion,
                       "");
}

void showUnsupported() {
  if (vqInterface().reportsFailure()) report("&SDK=failed");
  newTip("暂不支持该平台");
}

std::string band() { return data().channelData.get_product_band(); }

}  // namespace

void LoginManager::loginThird(const std::string& kind) {
  report("&SDK=begin");
  attempt_ = make<Attempt>();
  const auto done = [this](const Value& thirdLogin, int loginType) {
    loginType_ = loginType;
    enterThird(thirdLogin);
  };
  if (!vqInterface().login(kind, attempt_.get(), done)) showUnsupported();
}

void LoginManager::loginWx() {
  attempt_ = make<Attempt>();
  askWx(attempt_.get(), [this](const Value& thirdLogin) { enterThird(thirdLogin); });
}

// If the guest account isn't bound yet, sends it too.
void LoginManager::enterThird(const Value& thirdLogin) {
  report("&SDK=done");
  type_ = band();
  name_ = pwd_ = "";
  Value record{{"thirdLogin", thirdLogin}};
  const Value guest = data().login.getThirdguestRecord(type_);
  if (guest && guest["bind_"] == 0) record.set("guestAccount", guest["guestAccount_"]);
  ask("login", record, [this](const Value& reply) { handleReply(reply); });
}

void LoginManager::loginThirdGuest() {
  const auto play = [this](const Value& guest) {
    name_ = guest["name_"].toText();
    pwd_ = guest["pwd_"].toText();
    guestAccount_ = guest["guestAccount_"].toText();
    ask("login", {{"guestAccount", guestAccount_}}, [this](const Value& reply) {
      if (reply["result"].toBool()) report("", "&guest=done");
      handleReply(reply);
    });
  };
  report("", "&guest=begin");
  type_ = "GUEST";
  if (const Value savedGuest = data().login.getThirdguestRecord(band())) return play(savedGuest);
  ask("quick_register", {}, [=](const Value& reply) {
    if (!reply["result"].toBool()) return newTip(reasonOf(reply), 3);
    if (!reply["guestAccount"]) return;
    auto& accounts = data().login;
    accounts.saveGuestAccount(band(), reply["account"].toText(), reply["pw"].toText(), false,
                              reply["guestAccount"].toText());
    play(accounts.getThirdguestRecord(band()));
  });
}

// The host application knows the app's secret and returns the complete query. Its first parameter
// is the app's id.
void LoginManager::askWx(const Object* owner, std::function<void(const Value&)> done) {
  if (host().facts.platform != "android") return newTip("暂不支持该平台");
  const auto authorised = [=](const Value& query) {
    const std::string text = query.toText(), firstParam = split(text, "&")[0];
    const std::string appId = firstParam.substr(firstParam.find('=') + 1);
    const auto exchanged = [=](const std::optional<std::string>& body) {
      const Value reply = body ? parseJson(*body, "The reply of the WeChat login") : Value();
      if (!reply.isRecord()) return;
      Value params = Value::list();
      for (const char* field : {"access_token", "openid"})
        if (reply.has(field)) params.push(reply[field]);
      done({{"band", "WX"}, {"appId", appId}, {"params", params}});
    };
    networkHelper().get(config().services["WX_LOGIN"].toText() + "/sns/oauth2/access_token?" + text,
                        owner, exchanged);
  };
  vqInterface().call("WXLogin", {}, owner, authorised);
}

// --- Binding a guest account ---

bool LoginManager::isneedthird_bind() const {
  return data().channelData.isThirdLogin() && type_ == "GUEST" &&
         !data().login.isGusetBind(band(), guestAccount_);
}

bool LoginManager::isHaveThirdLogin() const {
  if (const Value guest = data().login.getThirdguestRecord(band())) return guest["bind_"] == 1;
  return std::ranges::any_of(data().login.getLoginData(),
                             [](const Value& account) { return account["type_"] == band(); });
}

void LoginManager::third_bind(std::function<void()> bound) {
  const bool byWx = band() == "vuwezi";
  if (byWx ? host().facts.platform != "android" : !vqInterface().canBind())
    return newTip("暂不支持该平台");
  report("&SDK=begin", "&playerid=" + std::to_string(data().player.getPlayerId()));
  if (byWx) return askWx(this, [=, this](const Value& thirdLogin) { bind(thirdLogin, bound); });
  const auto done = [=, this](const Value& thirdLogin, int loginType) {
    loginType_ = loginType;
    bind(thirdLogin, bound);
  };
  if (!vqInterface().bind(this, done)) showUnsupported();
}

void LoginManager::bind(const Value& thirdLogin, const std::function<void()>& bound) {
  report("&SDK=done");
  cmd("bind_guest", {{"thirdLogin", thirdLogin}}, this, [bound](const Value& reply) {
    const std::string message = reply["msg"].toText();
    if (reply["result"].toBool()) {
      data().login.saveGuestAccount(band(), "", "", true, reply["guestAccount"].toText());
      data().player.setPlayer({{"guestState", 1}});
      if (!bound) return newTip(message);
      vqInterface().report("bound", reply);
      bound();
    } else if (reply["switchAccount"].toBool()) {
      newDialog(message + ",是否用该账号重新登陆？", [] { hall().showLogin(); }, [] {});
    } else {
      newTip(message);
    }
  });
}
