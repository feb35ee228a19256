// Fixture with an empty scene, and a log of what has happened.
#pragma once

#include "test/EngineFixture.h"

class SceneFixture : public EngineFixture {
 protected:
  SceneFixture() {
    director().replaceScene(scene);
    director().step(0);
  }
  ~SceneFixture() override { director().endScenes(); }  // nodes write to the log until they end

  std::string takeEventLog() { return std::exchange(eventLog, {}); }

  std::string eventLog;
  Ref<Scene> scene = make<Scene>();
};

// A node that logs its name and a sign for each event: + it enters the scene, ! the transition to
// the scene has finished, - it leaves the scene, x it is cleaned up. The test can add a function
// for each event except the last.
template <class Base>
class LoggingNode : public Base {
 public:
  LoggingNode(std::string& log, std::string_view name) : log_(log) { this->setName(name); }

  std::function<void()> onEntering, onTransitionEnd, onExiting;

 protected:
  void onEnter() override { logEvent("+", onEntering); }
  void onEnterTransitionFinish() override { logEvent("!", onTransitionEnd); }
  void onExit() override { logEvent("-", onExiting); }
  void onCleanup() override { logEvent("x", nullptr); }

 private:
  void logEvent(const char* event, const std::function<void()>& callback) {
    log_ += this->getName() + event + " ";
    if (callback) callback();
  }
  std::string& log_;
};
