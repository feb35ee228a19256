#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "module/public/script/event/Event.h"

#include <gtest/gtest.h>

namespace {

struct View : Object {};

struct EventListeners : testing::Test {
  auto hear(std::string name) {
    return [this, name](Event::EventData& news) { heard += name + news.param.toText() + " "; };
  }
  std::string told(const Value& param = {}) {
    heard.clear();
    event.dispatch("Gold", param);
    return heard;
  }
  Event event;
  std::string heard;
};

TEST_F(EventListeners, ReachesOnlyCurrentListeners) {
  auto view = make<View>();
  event.addEventListener("gold", hear("a"));
  const int b = event.addEventListener("GOLD", hear("b"), view.get());
  event.addEventListener("gold", hear("c"), view.get());
  event.addEventListener("silver", hear("d"));
  EXPECT_EQ(told(7), "a7 b7 c7 ");
  event.removeEventListener(b);
  EXPECT_EQ(told(), "a c ");
  view = nullptr;
  EXPECT_EQ(told(), "a ");
  event.removeEventListenersByTag(nullptr);
  EXPECT_EQ(told(), "");
  EXPECT_THROW(event.addEventListener("", hear("e")), ProgramError);
}

TEST_F(EventListeners, ListenersMayChangeListenersWhileCalled) {
  auto first = make<View>(), second = make<View>();
  event.addEventListener(
      "gold",
      [&](Event::EventData& news) {
        EXPECT_EQ(news.name, "GOLD");
        EXPECT_EQ(news.tag, first.get());
        first = second = nullptr;
        event.addEventListener("gold", hear("new"));
        throw std::runtime_error("broken");
      },
      first.get());
  event.addEventListener("gold", hear("gone"), second.get());
  event.addEventListener("gold", hear("last"));
  event.addEventListener("gold", [](Event::EventData& news) { news.stop(); });
  event.addEventListener("gold", hear("never"));
  EXPECT_EQ(told(), "last ");
  EXPECT_EQ(takeErrors(), "broken\n");
}

}  // namespace
