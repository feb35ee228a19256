// The lobby's stores without a server: messages are handed to them as the server would send them.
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
    at(0);
  }
  void restart() {
    app->restart();
    runFor(0.1);
  }

  // Milliseconds from kNow, by the server's clock.
  static void at(int64_t millis) {
    stopClocks(kNow + millis);
    VQTimeUtil::setServerTime(kNow + millis);
  }
  // As it comes through the line: with its schema, without what the protocol does not know, and
  // with the zeros that go without saying.
  static Value message(const std::string& type, const Value& record) {
    const std::string name = "com.vq.proto." + type;
    protobuf().load("hall2/res/pb/PBLogin.pb");
    return protobuf()
        .decode(name, protobuf().encode(name, record).value(), Protobuf::Zeros::Unsaid)
        .value();
  }
  static void login(const Value& playerInfo, Value reply = Value::record()) {
    reply.set("playerInfo", playerInfo);
    data().loggedIn(message("LOGIN_ACKC", reply));
  }
};
