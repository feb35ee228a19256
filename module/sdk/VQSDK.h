// The hub between the app and its parts: whether the app is in front, and the one road on which a
// game in play hears of the server, the lobby and the device.
#pragma once

#include "engine/core/Signal.h"
#include "module/sdk/message/Message.h"

class VQSDK : public Object {
 public:
  VQSDK();

  bool isAppActive() const { return active_; }
  double secondsActive() const;  // without a break

  void sendToGame(std::string name, Value data = {}) {
    news({.name = std::move(name), .data = data});
  }
  Signal<const Message&> news;

  Signal<> onEnterBackground;
  Signal<double> onEnterForground;  // with the seconds away

 private:
  void enterBackground();
  void enterForground();

  bool active_ = true;
  double since_ = 0;  // by the steady clock
};

VQSDK& vqsdk();
