// Tells whether the app is in the foreground, and sends messages to the open game: from the server,
// the lobby and the device.
#pragma once

#include "engine/core/Signal.h"
#include "module/sdk/Message.h"

class VQSDK : public Object {
 public:
  VQSDK();

  bool isAppActive() const { return isActive_; }
  double secondsInForeground() const;  // since the app came to the front; 0 in the background

  void sendToGame(std::string name, Value data = {}) {
    onGameMessage({.name = std::move(name), .data = data});
  }
  Signal<const Message&> onGameMessage;

  Signal<> onEnterBackground;
  Signal<double> onEnterForground;  // with the seconds that the app was in the background

 private:
  void enterBackground();
  void enterForground();

  bool isActive_ = true;
  double foregroundChangedAt_ = 0;  // steady clock
};

VQSDK& vqsdk();
