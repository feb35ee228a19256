#include "module/hall2/script/pb/LoginMsgManager.h"

#include "engine/core/Clock.h"
#include "host/Host.h"
#include "module/config/config.h"
#include "module/game/controller/KeepAlive.h"
#include "module/game/controller/MainController.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/data/IndulgeData.h"
#include "module/hall2/script/data/ShowAwardData.h"
#include "module/hall2/script/managers/Identity.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/pb/Ask.h"
#include "module/sdk/pb/Outbox.h"
#include "module/sdk/util/Util.h"
#include "module/sdk/util/VQInterface.h"

namespace {

// Data about the device: each field with the host call that returns its value.
Value deviceRecord(std::initializer_list<std::pair<const char*, const char*>> fields) {
  Value record = Value::record();
  for (const auto& [field, operation] : fields)
    record.set(field, vqInterface().call(operation).toText());
  record.set("channel", host().facts.channel);
  record.set("os", host().facts.platform);
  return record;
}

// Which advert or partner brought the player here. Only two of the stores report it, and "vivo"
// only whether there is one.
void addAdChannel(Value& record) {
  const std::string band = data().channelData.get_product_band();
  const auto info = vqInterface().tryCall("getChannelInfo");
  std::string from = info ? info->toText() : "";
  const bool isReported =
      data().channelData.isThirdLogin() ? band == "oppo" || band == "vivo" : !from.empty();
  if (info && band == "vivo") from = from.empty() ? "1" : "2";
  if (isReported) record.set("adChannel", from);
}

void identified(const Value& reply) {
  data().player.setPlayer({{"realNameState", reply["realNameState"]}, {"realNameWindow", 0}});
  if (!wonItems(reply).empty())  // no toast in front of the list
    return data().showAward.showView(
        {{"growId", reply["growIds"]}, {"growValue", reply["growValues"]}});
  if (reply["realNameState"] == RealName::InReview) newTip("认证中");
  if (reply["realNameState"] == RealName::Verified) newTip("认证成功");
}

}  // namespace

LoginMsgManager::LoginMsgManager() : BaseMsg("hall2/res/pb/PBLogin.pb") {
  setBuilder("login", [this](const Value& given) {
    loginRequest_ = "login";
    return loginRecord(given, false);
  });
  setBuilder("register", [this](const Value& given) {
    loginRequest_ = "register";
    return Value{{"register", loginRecord(given, true)}, {"code", given["code"]}};
  });
  setBuilder("quick_register", [](const Value&) {
    Value record = deviceRecord({{"imei", "getIMEI"},
                                 {"imsi", "getIMSI"},
                                 {"oaid", "getOaid"},
                                 {"androidid", "getAndroidId"},
                                 {"phone", "getPhoneNum"}});
    if (const auto& channel = data().channelData; channel.isThirdLogin())
      record.set("band", channel.get_product_band());
    return record;
  });
  setBuilder("bind_guest", [](Value record) {
    addAdChannel(record);
    return record;
  });
  setBuilder("heart", [](const Value&) {
    return Value{{"clientTime", wallMillis()}, {"background", !vqsdk().isAppActive()}};
  });

  resendUntilAnswered("bind_guest", "bind_guest");

  onDeferred("login", [this](const Value& reply) { login(reply); });
  forwardToGame("login");
  on("games", [](const Value& reply) { data().games.setGames(reply); });
  on("anti_addiction", [](const Value& push) { data().indulge.setonlineTime(push); });
  on("anti_addiction_gold_upper", [](const Value& push) {
    hall().removeView("LimitView");  // the new one restarts the countdown
    hall().addView("LimitView", push);
  });
  onSuccess("real_name", identified);
  on("push_real_name_state", [](const Value& push) { data().player.setPlayer(push); });
  on("bind_mobile", [](const Value& reply) {
    data().player.setPlayer({{"bindMobile", reply["result"].toBool()}});
  });
  preventRepeats("bind_guest_award");
  onDeferred("bind_guest_award", [this](const Value& reply) { awarded(reply); });
  on("heart", [](const Value& reply) {
    if (!reply.has("systemTime")) return;
    const int64_t before = VQTimeUtil::getCurrentServerTime(), now = reply["systemTime"].toInt();
    VQTimeUtil::setServerTime(now);
    constexpr int64_t kJump = 5000;  // ms; the device's clock was changed, so countdowns are wrong
    if (std::abs(now - before) > kJump) data().player.changed(0);
  });
}

Value LoginMsgManager::loginRecord(const Value& given, bool isRegister) const {
  const std::string account = given["account"].toText();
  Value record = deviceRecord({{"imei", "getIMEI"},
                               {"imsi", "getIMSI"},
                               {"oaid", "getOaid"},
                               {"androidid", "getAndroidId"},
                               {"systemVersion", "getSysVersion"},
                               {"phoneBrand", "getDeviceProduct"},
                               {"phoneModel", "getDeviceModel"},
                               {"connectionWay", "getNetworkName"},
                               {"phoneNumber", "getPhoneNum"}});
  record.set("account", account);
  record.set("phone", account);
  record.set("pw", given["pw"].toText());
  record.set("reconnectionId", given["reconnectionId"].toInt());
  if (isRegister || record["phoneNumber"].toText().empty()) record.set("phoneNumber", account);
  if (given.has("guestAccount")) record.set("guestAccount", given["guestAccount"]);
  if (given.has("thirdLogin")) record.set("thirdLogin", given["thirdLogin"]);
  record.set("clientMarkId", util().getClientMarkId());
  record.set("version", hallVersion().text());
  addAdChannel(record);
  const std::string sub = vqInterface().call("getSubChannelInfo").toText();
  if (!sub.empty()) record.set("subChannel", sub);
  if (data().channelData.get_product_band() == "qtt") {
    record.set("otherKey", Value::list({"tuid"}));
    record.set("otherValue", Value::list({vqInterface().call("getTuid").toText()}));
  }
  const auto& game = mainController();
  if (!isRegister && game.curGameId > 0 && game.curZoneId > 0) {
    record.set("gameId", game.curGameId);
    record.set("zoneId", game.curZoneId);
  }
  return record;
}

void LoginMsgManager::login(const Value& reply) {
  if (reply.has("systemTime")) VQTimeUtil::setServerTime(reply["systemTime"].toInt());
  if (reply["result"].toBool())
    welcome(reply);
  else  // it may have the reason, such as a rejected identity
    data().player.setPlayer(reply["playerInfo"]);
  answer(loginRequest_, reply);
}

void LoginMsgManager::welcome(const Value& reply) {
  if (reply["zoneId"].toInt() > 0)
    mainController().recentGame = {int(reply["gameId"].toInt()), int(reply["zoneId"].toInt())};
  keepAlive().startHeartBeatTimer();
  data().loggedIn(reply);
  outbox().loggedIn(data().player.getPlayerId());
  host().setCrashUser(reply["playerInfo"]["playerId"].toText());
}

void LoginMsgManager::awarded(const Value& reply) {
  if (!checkReply("bind_guest_award", reply)) return void(answer("bind_guest_award", reply));
  data().player.addItems(wonItems(reply));
  hall().show_RewardList(wonItems(reply), this, [this, reply] {
    data().player.setPlayer({{"guestState", 2}});
    answer("bind_guest_award", reply);
  });
}
