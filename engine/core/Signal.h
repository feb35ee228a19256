// Notifies listeners (the observer pattern): calling a Signal calls each of them. A listener is
// removed when its owner is deleted; one with a null owner stays.
//
// Listeners can be added and removed during a call. A new one is called from the next time on.
#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Errors.h"
#include "engine/core/Object.h"

template <class... Args>
class Signal {
 public:
  using Listener = std::function<void(Args...)>;

  void connect(const Object* owner, Listener listener) {
    if (slots_.size() == slots_.capacity()) removeInactive();  // for signals that are seldom sent
    slots_.push_back(std::make_shared<Slot>(Slot{AliveCheck(owner), std::move(listener)}));
  }
  void disconnect(const Object* owner) {
    for (auto& slot : slots_)
      if (slot->owner.isFor(owner)) slot->listener = nullptr;
  }

  void operator()(Args... args) {
    removeInactive();
    auto currentSlots = slots_;
    for (auto& slot : currentSlots)
      if (slot->isActive()) runAndReportErrors([&] { Listener(slot->listener)(args...); });
  }

 private:
  struct Slot {
    AliveCheck owner;
    Listener listener;
    bool isActive() const { return listener && owner.isAlive(); }
  };
  void removeInactive() {
    std::erase_if(slots_, [](auto& slot) { return !slot->isActive(); });
  }

  std::vector<std::shared_ptr<Slot>> slots_;
};
