// The whole program for a test: off screen, in a folder of its own, with a host that the test scripts.
// An error in the log that the test did not take is a failure.
#pragma once

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/Engine.h"
#include "engine/core/Log.h"
#include "engine/scene/Director.h"
#include "host/ScriptedHost.h"
#include "module/App.h"

class AppStage : public testing::Test {
 protected:
  AppStage() { step(2); }
  ~AppStage() override { EXPECT_EQ(takeErrors(), ""); }

  void step(int frames = 1, double seconds = 0.1) {
    while (frames-- > 0) director().step(seconds);
  }

 private:
  static std::string freshFolder() {
    const auto* test = testing::UnitTest::GetInstance()->current_test_info();
    const std::string folder = testing::TempDir() + test->test_suite_name() + "." + test->name() + "/";
    std::filesystem::remove_all(folder);
    return folder;
  }

 protected:
  Engine engine{{.writablePath = freshFolder(), .offScreen = true}};
  ScriptedHost host;
  App app{"127.0.0.1:1"};
};
