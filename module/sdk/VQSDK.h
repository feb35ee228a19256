// The hub between the app and its parts: whether the app is in front, and the way of a message to
// the scene in front. Coming back after a long absence makes the player log in again unseen.
#pragma once

#include <functional>

#include "engine/core/Signal.h"
#include "module/sdk/message/Message.h"

class VQSDK : public Object {
 public:
  VQSDK();

  bool isAppActive() const { return active_; }

  // To the controller of the top game scene; dropped while the app is in the background.
  void pushMsgToSceneController(const Message& message);
  std::function<void(const Message&)> sceneController;  // set by the scene stack

  Signal<> onEnterBackground;
  Signal<double> onEnterForground;  // with the seconds away

 private:
  void enterBackground();
  void enterForground();

  bool active_ = true;
  double left_ = 0;  // by the steady clock
};

VQSDK& vqsdk();
