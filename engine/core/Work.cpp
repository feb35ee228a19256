#include "engine/core/Work.h"

#include <atomic>

namespace {
std::atomic<int> underWay = 0;
}

std::jthread startWork(std::function<void(std::stop_token)> work) {
  ++underWay;
  return std::jthread([work = std::move(work)](std::stop_token stop) {
    work(stop);
    --underWay;
    underWay.notify_all();
  });
}

void awaitWork() {
  while (const int count = underWay) underWay.wait(count);
}
