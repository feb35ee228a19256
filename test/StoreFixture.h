// Fixture with the lobby's data stores, but without a server. Tests pass messages to the stores as
// the server would send them.
#pragma once

#include "engine/codec/Protobuf.h"
#include "engine/core/Clock.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "test/ServerFixture.h"

class StoreFixture : public ServerFixture {
 protected:
  StoreFixture() {
    startApp();
    setClocks(0);
  }
  void restartApp() {
    app->restart();
    runFor(0.1);
  }

  // Sets the clocks of the client and of the server to this many milliseconds after kNowMillis.
  static void setClocks(int64_t millisAfterNow) {
    stopClocks(kNowMillis + millisAfterNow);
    VQTimeUtil::setServerTime(kNowMillis + millisAfterNow);
  }
  // Returns a record as the client gets it from the server: with the types of its message, without
  // fields that the message doesn't have, and with zeros for fields that were not sent.
  static Value receivedRecord(const std::string& messageType, const Value& record) {
    const std::string name = "com.vq.proto." + messageType;
    protobuf().loadTypes("hall2/res/pb/PBLogin.pb");
    return protobuf()
        .decode(name, protobuf().encode(name, record).value(), Protobuf::ZeroFields::Omitted)
        .value();
  }
  static void applyLoginReply(const Value& playerInfo, Value reply = Value::record()) {
    reply.set("playerInfo", playerInfo);
    data().applyLogin(receivedRecord("LOGIN_ACKC", reply));
  }
};
