// A scene off screen to put nodes into, on a clock of its own, and a record of what happened.
#pragma once

#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/core/Log.h"
#include "engine/scene/Director.h"

class SceneStage : public testing::Test {
 protected:
  SceneStage() {
    director().replaceScene(scene);
    director().step(0);
  }
  ~SceneStage() override { EXPECT_EQ(takeErrors(), ""); }

  void step(int frames = 1, double seconds = 0.1) {
    while (frames-- > 0) director().step(seconds);
  }
  std::string heard() { return std::exchange(log, {}); }

  std::string log;  // outlives the nodes that write to it
  Engine engine{{.writablePath = testing::TempDir() + "scene-stage/", .offScreen = true}};
  Ref<Scene> scene = make<Scene>();
};

// Writes down what happens to it, and may do something in that moment.
template <class Base>
class Witness : public Base {
 public:
  Witness(std::string& log, std::string_view name) : log_(log) { this->setName(name); }

  std::function<void()> entering, finishing, exiting;

 protected:
  void onEnter() override { tell("+", entering); }
  void onEnterTransitionFinish() override { tell("!", finishing); }
  void onExit() override { tell("-", exiting); }
  void onCleanup() override { tell("x", nullptr); }

 private:
  void tell(const char* event, const std::function<void()>& then) {
    log_ += this->getName() + event + " ";
    if (then) then();
  }
  std::string& log_;
};
