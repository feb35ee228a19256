// A dispatcher of events, for classes that don't know each other. An event itself is an EventData.
// Events have names, which ignore case. A listener is removed when its tag is deleted. The tag is
// usually the view that added it.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "engine/core/Object.h"
#include "engine/core/Value.h"

class Event : public Object {
 public:
  struct EventData {
    std::string name;  // in upper case
    Value param;
    const Object* tag = nullptr;  // of the listener that is called now
    bool isStopped = false;

    void stop() { isStopped = true; }  // the remaining listeners aren't called
  };
  using Listener = std::function<void(EventData& event)>;

  int addEventListener(std::string_view name, Listener listener, const Object* tag = nullptr);
  void removeEventListener(int handle);
  void removeEventListenersByTag(const Object* tag);

  // Listeners can be added and removed during a call. A new one is called from the next event on.
  void dispatch(std::string_view name, const Value& param = {});

 private:
  struct ListenerEntry {
    std::string name;
    Listener listener;
    const Object* tag;
    AliveCheck tagCheck;
  };
  std::map<int, ListenerEntry> listeners_;  // by handle
  int lastHandle_ = 0;
};
