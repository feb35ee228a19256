// The whole program against the stand-in servers, over real sockets.
#pragma once

#include <optional>

#include "engine/file/UserDefault.h"
#include "host/ScriptedHost.h"
#include "module/App.h"
#include "module/config/Paths.h"
#include "module/upgrade/script/managers/ServerConfigManager.h"
#include "peer/Peer.h"
#include "test/EngineStage.h"

// Runs an App against a local Peer inside the test process. The constructor stops the clocks at
// kNow and creates the peer, and serve is set to poll it. Tests then call start(), or
// startAgreed() to get past the agreement with the configuration fetched and an empty scene. They
// find nodes by path and touch them through the director. The peer must exist before start(),
// which takes the server's address and public key from it.
class ServerStage : public EngineStage {
 protected:
  static constexpr int64_t kNow = 1'700'000'000'000;

  ServerStage() {
    stopClocks(kNow);
    setSearchPaths();
    peer.emplace(PEER_FOLDER);
    serve = [this] { peer->poll(); };
    frame = 1 / 20.;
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

  // With a finger, in the middle.
  void tap(const Node& node) {
    const Vec2 middle = node.convertToWorldSpace(boxOf(node).center());
    const Vec2 pixel = director().designToFrame().apply(middle);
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

  ScriptedHost host{HostFacts{.channel = "99501", .packageVersion = "8.0", .appTitle = "Tessarin"}};
  std::optional<Peer> peer;
  // Declared last and so destroyed first, while the peer and the host still exist.
  std::optional<App> app;
};
