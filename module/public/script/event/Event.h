// News by name, for those who do not know each other. Names count without regard to case. A
// listener belongs to its tag, mostly the view that set it, and ends with it.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "engine/core/Object.h"
#include "engine/core/Value.h"

class Event : public Object {
 public:
  struct News {
    std::string name;  // in upper case
    Value param;
    const Object* tag = nullptr;  // of the listener that is called now
    bool stopped = false;

    void stop() { stopped = true; }  // nobody else is told
  };
  using Listener = std::function<void(News& news)>;

  int addEventListener(std::string_view name, Listener listener, const Object* tag = nullptr);
  void removeEventListener(int handle);
  void removeEventListenersByTag(const Object* tag);

  // Who listens from now on hears the next dispatch, who was removed hears nothing any more.
  void dispatch(std::string_view name, const Value& param = {});

 private:
  struct Entry {
    std::string name;
    Listener listener;
    const Object* tag;
    AliveCheck life;
  };
  std::map<int, Entry> entries_;  // by handle
  int lastHandle_ = 0;
};
