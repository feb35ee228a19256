#include "engine/core/Work.h"

#include <atomic>

namespace {
std::atomic<int> runningCount = 0;
}

std::jthread startWork(std::function<void(std::stop_token)> work) {
  ++runningCount;
  return std::jthread([work = std::move(work)](std::stop_token stop) {
    work(stop);
    --runningCount;
    runningCount.notify_all();
  });
}

void awaitWork() {
  while (const int count = runningCount) runningCount.wait(count);
}
