// A list of listeners that dies piece by piece: each belongs to an owner and ends with it.
// Listeners may come and go while the signal is being sent; a new one hears the next sending.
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
    if (slots_.size() == slots_.capacity()) forgetGone();  // a rare signal gathers none, too
    slots_.push_back(std::make_shared<Slot>(Slot{Watch(owner), std::move(listener)}));
  }
  void disconnect(const Object* owner) {
    for (auto& slot : slots_)
      if (slot->owner.on(owner)) slot->listener = nullptr;
  }

  void operator()(Args... args) {
    forgetGone();
    auto now = slots_;
    for (auto& slot : now)
      if (slot->hears()) guarded([&] { Listener(slot->listener)(args...); });
  }

 private:
  struct Slot {
    Watch owner;
    Listener listener;
    bool hears() const { return listener && owner.alive(); }
  };
  void forgetGone() {
    std::erase_if(slots_, [](auto& slot) { return !slot->hears(); });
  }

  std::vector<std::shared_ptr<Slot>> slots_;
};
