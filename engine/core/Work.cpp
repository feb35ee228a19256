/*
 * Runs each function on its own thread and counts those not finished, so that awaitWork() can
 * block until the count reaches 0.
 */
#include "engine/core/Work.h"

#include <atomic>

namespace {
std::atomic<int> runningWorkCount = 0;
}

std::jthread startWork(std::function<void(std::stop_token)> work) {
  // Counts before the thread starts, so that an awaitWork() right afterwards can't miss it.
  ++runningWorkCount;
  return std::jthread([work = std::move(work)](std::stop_token stop) {
    work(stop);
    --runningWorkCount;
    runningWorkCount.notify_all();
  });
}

void awaitWork() {
  while (const int count = runningWorkCount) runningWorkCount.wait(count);
}
