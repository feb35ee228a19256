/*
 * Tests that an event calls its current listeners in the order in which they were added, whatever
 * the case of its name. The listeners append their letter and the parameter to a shared log, which
 * calledListeners() clears before it dispatches. A listener's tag is an object, and the listener
 * ends with it.
 */
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "module/public/script/event/Event.h"

#include <gtest/gtest.h>

namespace {

struct View : Object {};

struct EventListeners : testing::Test {
  auto listener(std::string name) {
    return [this, name](Event::EventData& data) { log += name + data.param.toText() + " "; };
  }
  std::string calledListeners(const Value& param = {}) {
    log.clear();
    event.dispatch("Gold", param);
    return log;
  }
  Event event;
  std::string log;
};

TEST_F(EventListeners, ReachesOnlyCurrentListeners) {
  auto view = make<View>();
  event.addEventListener("gold", listener("a"));
  const int b = event.addEventListener("GOLD", listener("b"), view.get());
  event.addEventListener("gold", listener("c"), view.get());
  event.addEventListener("silver", listener("d"));
  EXPECT_EQ(calledListeners(7), "a7 b7 c7 ");
  event.removeEventListener(b);
  EXPECT_EQ(calledListeners(), "a c ");
  view = nullptr;
  EXPECT_EQ(calledListeners(), "a ");
  // A null tag matches the listeners that were added without one, such as "a".
  event.removeEventListenersByTag(nullptr);
  EXPECT_EQ(calledListeners(), "");
  EXPECT_THROW(event.addEventListener("", listener("e")), ProgramError);
}

TEST_F(EventListeners, ListenersMayChangeListenersWhileCalled) {
  auto first = make<View>(), second = make<View>();
  event.addEventListener(
      "gold",
      [&](Event::EventData& data) {
        EXPECT_EQ(data.name, "GOLD");
        EXPECT_EQ(data.tag, first.get());
        // Destroys the tags of this listener and of "gone" during the dispatch. "gone" must then
        // be skipped, and "new" isn't called in this round. The exception must end up in the log
        // without keeping "last" from its call.
        first = second = nullptr;
        event.addEventListener("gold", listener("new"));
        throw std::runtime_error("broken");
      },
      first.get());
  event.addEventListener("gold", listener("gone"), second.get());
  event.addEventListener("gold", listener("last"));
  event.addEventListener("gold", [](Event::EventData& data) { data.stop(); });
  event.addEventListener("gold", listener("never"));
  EXPECT_EQ(calledListeners(), "last ");
  EXPECT_EQ(takeErrors(), "broken\n");
}

}  // namespace
