// Fixture with the lobby's stores, but without a server. Tests pass messages to the stores as the
// server would send them.
#pragma once

#include "engine/codec/Protobuf.h"
#include "engine/core/Clock.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "test/ServerFixture.h"

class StoreFixture : public ServerFixture {
 protected:
  StoreFixture() {
    start();
    setClocks(0);
  }
  void restart() {
    app->restart();
    runFor(0.1);
  }

  // Sets the clocks of the client and of the server to this many milliseconds after kNow.
  static void setClocks(int64_t millis) {
    stopClocks(kNow + millis);
    VQTimeUtil::setServerTime(kNow + millis);
  }
  // Returns a record as the client gets it from the server: with the types of its message, without
  // fields that the message doesn't have, and with zeros for fields that were not sent.
  static Value message(const std::string& type, const Value& record) {
    const std::string name = "com.vq.proto." + type;
    protobuf().load("hall2/res/pb/PBLogin.pb");
    return protobuf()
        .decode(name, protobuf().encode(name, record).value(), Protobuf::Zeros::Omitted)
        .value();
  }
  static void login(const Value& playerInfo, Value reply = Value::record()) {
    reply.set("playerInfo", playerInfo);
    data().applyLogin(message("LOGIN_ACKC", reply));
  }
};
