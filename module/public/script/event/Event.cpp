#include "module/public/script/event/Event.h"

#include "engine/core/Errors.h"
#include "engine/core/Text.h"

int Event::addEventListener(std::string_view name, Listener listener, const Object* tag) {
  if (name.empty()) throw ProgramError("addEventListener() needs the name of an event");
  std::erase_if(entries_, [](const auto& entry) { return !entry.second.life.alive(); });
  entries_[++lastHandle_] = {upper(name), std::move(listener), tag, AliveCheck(tag)};
  return lastHandle_;
}

void Event::removeEventListener(int handle) { entries_.erase(handle); }

void Event::removeEventListenersByTag(const Object* tag) {
  std::erase_if(entries_, [tag](const auto& entry) { return entry.second.tag == tag; });
}

void Event::dispatch(std::string_view name, const Value& param) {
  EventData event{upper(name), param};
  std::vector<int> handles;
  for (const auto& [handle, entry] : entries_)
    if (entry.name == event.name) handles.push_back(handle);

  for (const int handle : handles) {
    const auto found = entries_.find(handle);
    if (found == entries_.end() || !found->second.life.alive()) continue;
    event.tag = found->second.tag;
    guarded([&, listener = found->second.listener] { listener(event); });
    if (event.stopped) return;
  }
}
