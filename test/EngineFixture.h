// Fixture with an engine that runs off screen. Its folder is empty at first. It has its own clock,
// so hours of game time pass in moments. A test fails if errors are left in the log: takeErrors()
// returns and removes them.
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <functional>
#include <thread>

#include "engine/Engine.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/file/Files.h"
#include "engine/scene/Director.h"

class EngineFixture : public testing::Test {
 protected:
  EngineFixture() {
    setenv("TZ", "CST-8", 1);  // the players' time zone
    tzset();
    // Nothing listens there: local servers must be reached without a proxy.
    setenv("http_proxy", "http://127.0.0.1:9", 1);
    setWallMillis(kTestStartMillis);
  }
  ~EngineFixture() override { EXPECT_EQ(takeErrors(), ""); }

  void step(int frameCount = 1, double secondsPerFrame = 0.1) {
    while (frameCount-- > 0) director().step(secondsPerFrame);
  }
  // Runs frames until the condition holds. Returns false if it doesn't within this time.
  bool waitUntil(const std::function<bool()>& condition, double timeout = 30) {
    for (const double endsAt = steadySeconds() + timeout + kTimeTolerance; !condition();) {
      if (steadySeconds() > endsAt) return false;
      std::this_thread::sleep_for(std::chrono::microseconds(200));  // gives the sockets time
      if (pollServers) pollServers();
      director().step(frameSeconds);
    }
    return true;
  }
  void runFor(double seconds) {
    waitUntil([] { return false; }, seconds);
  }

 private:
  struct Home {
    const std::string path = testing::TempDir() + "test-" + std::to_string(getpid()) + "/";
    Home() { std::filesystem::remove_all(path); }
    ~Home() { std::filesystem::remove_all(path); }
  } home_;

 protected:
  const std::string& testFolder = home_.path;
  Engine engine{{.writableFolder = testFolder, .isOffScreen = true}};
  std::function<void()> pollServers;  // polls the servers of the test
  double frameSeconds = 1 / 60.;
};
