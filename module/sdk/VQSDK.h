// Tells whether the app is in the foreground, and sends messages to the open game: from the server,
// the lobby and the device.
#pragma once

#include "engine/core/Signal.h"
#include "module/sdk/message/Message.h"

class VQSDK : public Object {
 public:
  VQSDK();

  bool isAppActive() const { return isActive_; }
  double secondsActive() const;  // since the app was last in the background; 0 while it is there

  void sendToGame(std::string name, Value data = {}) {
    gameMessage({.name = std::move(name), .data = data});
  }
  Signal<const Message&> gameMessage;

  Signal<> onEnterBackground;
  Signal<double> onEnterForground;  // with the seconds that the app was in the background

 private:
  void enterBackground();
  void enterForground();

  bool isActive_ = true;
  double changedAt_ = 0;  // steady clock
};

VQSDK& vqsdk();
