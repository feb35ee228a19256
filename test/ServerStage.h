// The whole program against the stand-in servers, over real sockets, on a clock of its own: minutes
// pass in moments. An error in the log that the test did not take is a failure.
#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <functional>
#include <optional>
#include <thread>

#include "engine/Engine.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/file/UserDefault.h"
#include "engine/scene/Director.h"
#include "host/ScriptedHost.h"
#include "module/App.h"
#include "module/config/Paths.h"
#include "module/upgrade/script/managers/ServerConfigManager.h"
#include "peer/Peer.h"

class ServerStage : public testing::Test {
 protected:
  static constexpr int64_t kNow = 1'700'000'000'000;

  ServerStage() {
    stopClocks(kNow);
    setSearchPaths();
    peer.emplace(PEER_FOLDER);
  }
  ~ServerStage() override {
    app.reset();
    freeClocks();
    EXPECT_EQ(takeErrors(), "");
  }

  void start() { app.emplace(peer->configServer(), peer->signer.publicKey()); }
  // Beyond the agreement, with the start-up configuration at hand and nothing on the screen.
  void startAgreed() {
    userDefault().set("STATE_AGREE", "ok");
    start();
    bool fetched = false;
    serverConfig().update(nullptr, [&](bool arrived) { fetched = arrived; });
    ASSERT_TRUE(until([&] { return fetched; }));
    director().replaceScene(make<Scene>());
  }

  // Lets the program run until the condition holds; false when it does not within that time.
  bool until(const std::function<bool()>& holds, double seconds = 30) {
    for (double end = steadySeconds() + seconds; !holds();) {
      if (steadySeconds() > end) return false;
      frame();
    }
    return true;
  }
  void pass(double seconds) {
    until([] { return false; }, seconds);
  }
  // With a finger, in the middle.
  void tap(const Node& node) {
    const Size size = node.getContentSize();
    const Vec2 world = node.convertToWorldSpace({size.width / 2, size.height / 2});
    const Vec2 pixel = director().designToFrame().apply(world);
    director().touchDown(0, pixel);
    director().touchUp(0, pixel);
  }
  void tap(std::string_view path) {
    const Node* node = director().getRunningScene()->findChild(path);
    ASSERT_TRUE(node) << path;
    tap(*node);
  }
  Node* view(std::string_view name) {
    Scene* scene = director().getRunningScene();
    return scene ? scene->findChild(name) : nullptr;
  }

  Engine engine{{.writablePath = freshFolder(), .offScreen = true}};
  ScriptedHost host{HostFacts{.channel = "99501", .packageVersion = "8.0", .appTitle = "Tessarin"}};
  std::optional<Peer> peer;
  std::optional<App> app;

 private:
  void frame() {
    constexpr double kFrame = 1 / 20.;
    std::this_thread::sleep_for(std::chrono::microseconds(200));
    peer->poll();
    director().step(kFrame);
  }
  static std::string freshFolder() {
    const auto* test = testing::UnitTest::GetInstance()->current_test_info();
    const std::string folder =
        testing::TempDir() + test->test_suite_name() + "." + test->name() + "/";
    std::filesystem::remove_all(folder);
    return folder;
  }
};
