#include "module/hall2/script/pb/LoginMsgManager.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "host/Host.h"
#include "module/config/config.h"
#include "module/game/controller/MainController.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/data/IndulgeData.h"
#include "module/hall2/script/managers/ShowAwardData.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/pb/Ask.h"
#include "module/sdk/pb/KeepAlive.h"
#include "module/sdk/pb/Outbox.h"
#include "module/sdk/util/Util.h"
#include "module/sdk/util/VQInterface.h"

namespace {

// Data about the device: each field with the host call that returns its value.
Value deviceRecord(std::initializer_list<std::pair<const char*, const char*>> fields) {
  Value record = Value::record();
  for (const auto& [field, hostCall] : fields)
    record.set(field, vqInterface().call(hostCall).toText());
  record.set("channel", host().facts.channel);
  record.set("os", host().facts.platform);
  return record;
}

// Which advert or partner brought the player here. Only two of the stores report it, and "vivo"
// only whether there is one.
void addAdChannel(Value& record) {
  const std::string accountProvider = data().channelData.get_product_band();
  const auto channelInfo = vqInterface().tryCall("getChannelInfo");
  std::string adSource = channelInfo ? channelInfo->toText() : "";
  const bool isReported = data().channelData.isThirdLogin()
                              ? accountProvider == "oppo" || accountProvider == "vivo"
                              : !adSource.empty();
  if (channelInfo && accountProvider == "vivo") adSource = adSource.empty() ? "1" : "2";
  if (isReported) record.set("adChannel", adSource);
}

// In a build with only the fishing game, a new time can open a reminder to rest.
void handlePlayTime(const Value& notice) {
  data().playTime.setonlineTime(notice);
  const std::string viewName = data().playTime.reminderViewName();
  if (!config().isFishingOnlyEdition || viewName.empty()) return;
  hall().removeView(viewName);  // its text may be out of date
  hall().addView(viewName);
}

void handleIdentityReply(const Value& reply) {
  data().player.setPlayer({{"realNameState", reply["realNameState"]}, {"realNameWindow", 0}});
  if (!wonItems(reply).empty())  // no toast in front of the list
    return itemDelivery().showView(
        {{"growId", reply["growIds"]}, {"growValue", reply["growValues"]}});
  if (reply["realNameState"] == RealName::InReview) newTip("认证中");
  if (reply["realNameState"] == RealName::Verified) newTip("认证成功");
}

}  // namespace

LoginMsgManager::LoginMsgManager() : BaseMsg("hall2/res/pb/PBLogin.pb") {
  setRequestBuilder("login", [this](const Value& arguments) {
    lastLoginRequest_ = "login";
    return loginRequestFields(arguments, false);
  });
  setRequestBuilder("register", [this](const Value& arguments) {
    lastLoginRequest_ = "register";
    return Value{{"register", loginRequestFields(arguments, true)}, {"code", arguments["code"]}};
  });
  setRequestBuilder("quick_register", [](const Value&) {
    Value record = deviceRecord({{"imei", "getIMEI"},
                                 {"imsi", "getIMSI"},
                                 {"oaid", "getOaid"},
                                 {"androidid", "getAndroidId"},
                                 {"phone", "getPhoneNum"}});
    if (const auto& channel = data().channelData; channel.isThirdLogin())
      record.set("band", channel.get_product_band());
    return record;
  });
  setRequestBuilder("bind_guest", [](Value record) {
    addAdChannel(record);
    return record;
  });
  setRequestBuilder("heart", [](const Value&) {
    return Value{{"clientTime", wallMillis()}, {"background", !vqsdk().isAppActive()}};
  });

  resendUntilAnswered("bind_guest", "bind_guest");

  onWithDeferredAnswer("login", [this](const Value& reply) { handleLogin(reply); });
  forwardToGame("login");
  on("games", [](const Value& reply) { data().games.setGames(reply); });
  on("anti_addiction", handlePlayTime);
  on("anti_addiction_gold_upper", [](const Value& notice) {
    hall().removeView("LimitView");  // the new one restarts the countdown
    hall().addView("LimitView", notice);
  });
  onSuccess("real_name", handleIdentityReply);
  on("push_real_name_state", [](const Value& notice) { data().player.setPlayer(notice); });
  on("bind_mobile", [](const Value& reply) {
    data().player.setPlayer({{"bindMobile", reply["result"].toBool()}});
  });
  preventRepeats("bind_guest_award");
  onWithDeferredAnswer("bind_guest_award",
                       [this](const Value& reply) { handleBindingReward(reply); });
  on("heart", [](const Value& reply) {
    if (!reply.has("systemTime")) return;
    const int64_t expectedTime = VQTimeUtil::getCurrentServerTime(),
                  serverTime = reply["systemTime"].toInt();
    VQTimeUtil::setServerTime(serverTime);
    // The device's clock was changed, so countdowns are wrong.
    constexpr int64_t kMinJumpMillis = 5000;
    if (std::abs(serverTime - expectedTime) > kMinJumpMillis)
      data().player.changed(PlayerStore::kPlayerRecord);
  });
}

Value LoginMsgManager::loginRequestFields(const Value& arguments, bool isRegistration) const {
  const std::string account = arguments["account"].toText();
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
  record.set("pw", arguments["pw"].toText());
  record.set("reconnectionId", arguments["reconnectionId"].toInt());
  if (isRegistration || record["phoneNumber"].toText().empty()) record.set("phoneNumber", account);
  if (arguments.has("guestAccount")) record.set("guestAccount", arguments["guestAccount"]);
  if (arguments.has("thirdLogin")) record.set("thirdLogin", arguments["thirdLogin"]);
  record.set("clientMarkId", util().getClientMarkId());
  record.set("version", hallVersion().text());
  addAdChannel(record);
  const std::string subChannel = vqInterface().call("getSubChannelInfo").toText();
  if (!subChannel.empty()) record.set("subChannel", subChannel);
  if (data().channelData.get_product_band() == "qtt") {
    record.set("otherKey", Value::list({"tuid"}));
    record.set("otherValue", Value::list({vqInterface().call("getTuid").toText()}));
  }
  const auto& controller = mainController();
  if (!isRegistration && controller.curGameId > 0 && controller.curZoneId > 0) {
    record.set("gameId", controller.curGameId);
    record.set("zoneId", controller.curZoneId);
  }
  return record;
}

void LoginMsgManager::handleLogin(const Value& reply) {
  if (reply.has("systemTime")) VQTimeUtil::setServerTime(reply["systemTime"].toInt());
  if (reply["result"].toBool())
    startSession(reply);
  else  // it may have the reason, such as a rejected identity
    data().player.setPlayer(reply["playerInfo"]);
  answerCaller(lastLoginRequest_, reply);
}

void LoginMsgManager::startSession(const Value& reply) {
  if (reply["zoneId"].toInt() > 0)
    mainController().roomAfterLoading = {int(reply["gameId"].toInt()),
                                         int(reply["zoneId"].toInt())};
  if (!reply["playerInfo"]) logWarn("LOGIN_ACKC has no playerInfo");
  keepAlive().startHeartBeatTimer();
  data().applyLogin(reply);
  outbox().handleLogin(data().player.getPlayerId());
  host().setCrashUser(reply["playerInfo"]["playerId"].toText());
}

void LoginMsgManager::handleBindingReward(const Value& reply) {
  if (!checkReply("bind_guest_award", reply)) return void(answerCaller("bind_guest_award", reply));
  data().player.addItems(wonItems(reply));
  hall().show_RewardList(wonItems(reply), this, [this, reply] {
    data().player.setPlayer({{"guestState", 2}});
    answerCaller("bind_guest_award", reply);
  });
}
