// Frames for the network tests: real sockets on this machine, on a clock of our own, so that a
// limit of seconds passes at once.
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <functional>
#include <thread>

#include "engine/Engine.h"
#include "engine/core/Clock.h"
#include "engine/core/Scheduler.h"
#include "engine/file/Files.h"
#include "engine/scene/Director.h"

class NetFrames : public testing::Test {
 protected:
  ~NetFrames() override { std::filesystem::remove_all(folder); }

  // Runs frames until the condition holds; false when it does not within that time.
  bool until(const std::function<bool()>& holds, double seconds = 20) {
    for (double end = steadySeconds() + seconds; !holds();) {
      if (steadySeconds() > end) return false;
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      if (serve) serve();
      director().step(1 / 60.);
    }
    return true;
  }
  void pass(double seconds) {
    until([] { return false; }, seconds);
  }

  std::string folder = testing::TempDir() + "net-frames-" + std::to_string(getpid()) + "/";
  Engine engine{{.writablePath = folder, .offScreen = true}};
  std::function<void()> serve;  // polls the servers of the test
};
