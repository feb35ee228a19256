// Repeats a request that needs a reply. It is sent again after ten seconds, and after ten more the
// timer calls `giveUp`. While the client reconnects, neither happens: the caller has to start the
// request again after that.
#pragma once

#include <functional>
#include <utility>

#include "engine/core/Scheduler.h"

class RetryTimer : public Object {
 public:
  void start(std::function<void()> sendRequest, std::function<void()> giveUp);
  bool isRunning() const { return timer_ != 0; }
  void stop() { scheduler().cancel(std::exchange(timer_, 0)); }  // e.g. when the reply has arrived

 private:
  TimerId timer_ = 0;
};
