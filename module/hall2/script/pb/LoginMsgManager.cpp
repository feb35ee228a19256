#include "module/hall2/script/pb/LoginMsgManager.h"

#include "engine/core/Clock.h"
#include "host/Host.h"
#include "module/config/config.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/core/MainController.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/util/VQTimeUtil.h"

namespace {

// What the device tells of itself, by the field that carries it.
Value deviceRecord(std::initializer_list<std::pair<const char*, const char*>> fields) {
  Value record = Value::record();
  for (const auto& [field, operation] : fields)
    record.set(field, host().call(operation).value_or("").toText());
  return record;
}

}  // namespace

LoginMsgManager::LoginMsgManager() : BaseMsg(11, "hall2/res/pb/PBLogin.pb") {
  build("login", [this](const Value& given) {
    asked_ = "login";
    return loginRecord(given, false);
  });
  build("register", [this](const Value& given) {
    asked_ = "register";
    return Value{{"register", loginRecord(given, true)}, {"code", given["code"]}};
  });
  build("quick_register", [](const Value&) {
    Value record = deviceRecord({{"imei", "getIMEI"},
                                 {"imsi", "getIMSI"},
                                 {"oaid", "getOaid"},
                                 {"androidid", "getAndroidId"},
                                 {"phone", "getPhoneNum"}});
    record.set("channel", host().facts.channel);
    record.set("os", host().facts.platform);
    return record;
  });
  build("heart", [](const Value&) {
    return Value{{"clientTime", wallMillis()}, {"background", !vqsdk().isAppActive()}};
  });

  onThenAnswer("login", [this](const Value& reply) { login(reply); });
  on("heart", [](const Value& reply) {
    if (reply.has("systemTime")) VQTimeUtil::setServerTime(reply["systemTime"].toInt());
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
  record.set("os", host().facts.platform);
  record.set("channel", host().facts.channel);
  record.set("version", hallVersion().text());
  const auto& game = mainController();
  if (!isRegister && game.curGameId > 0 && game.curZoneId > 0) {
    record.set("gameId", game.curGameId);
    record.set("zoneId", game.curZoneId);
  }
  return record;
}

void LoginMsgManager::login(const Value& reply) {
  if (reply.has("systemTime")) VQTimeUtil::setServerTime(reply["systemTime"].toInt());
  if (reply["result"].toBool()) welcome(reply);
  answer(asked_, reply);
}

void LoginMsgManager::welcome(const Value& reply) {
  auto& controller = mainController();
  if (reply.has("gameId") && reply.has("zoneId"))
    controller.recentGame = {int(reply["gameId"].toInt()), int(reply["zoneId"].toInt())};
  controller.startHeartBeatTimer();
  data().game.setPlayer(reply["playerInfo"]);
  host().setCrashUser(reply["playerInfo"]["playerId"].toText());
}
