/*
 * Keeps the listeners in a map by rising handle, so dispatch() calls them in the order in which
 * they were added.
 */
#include "module/public/script/event/Event.h"

#include "engine/core/Errors.h"
#include "engine/core/Text.h"

int Event::addEventListener(std::string_view name, Listener listener, const Object* tag) {
  if (name.empty()) throw ProgramError("addEventListener() needs the name of an event");
  std::erase_if(listeners_, [](const auto& entry) { return !entry.second.tagCheck.isAlive(); });
  listeners_[++lastHandle_] = {upper(name), std::move(listener), tag, AliveCheck(tag)};
  return lastHandle_;
}

void Event::removeEventListener(int handle) { listeners_.erase(handle); }

void Event::removeEventListenersByTag(const Object* tag) {
  std::erase_if(listeners_, [tag](const auto& entry) { return entry.second.tag == tag; });
}

void Event::dispatch(std::string_view name, const Value& param) {
  EventData event{upper(name), param};
  std::vector<int> handles;
  for (const auto& [handle, entry] : listeners_)
    if (entry.name == event.name) handles.push_back(handle);

  // The handles were collected before the first call, so a listener may add or remove others. Each
  // handle is looked up again, because an earlier listener may have removed it or deleted its tag.
  for (const int handle : handles) {
    const auto found = listeners_.find(handle);
    if (found == listeners_.end() || !found->second.tagCheck.isAlive()) continue;
    event.tag = found->second.tag;
    // The listener is copied, since it may remove itself and so destroy its entry while it runs.
    runAndReportErrors([&, listener = found->second.listener] { listener(event); });
    if (event.isStopped) return;
  }
}
