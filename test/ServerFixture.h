// Base class for tests of the whole program. It talks to the test servers over real sockets.
//
// A test usually starts with startWithAgreement() and logIn(). HallFixture does that already and
// opens the lobby; RoomVisitFixture can also enter a room.
#pragma once

#include <filesystem>
#include <optional>

#include "engine/file/Files.h"
#include "engine/file/UserDefault.h"
#include "engine/scene/TouchDispatcher.h"
#include "engine/walk/Visible.h"
#include "host/ScriptedHost.h"
#include "module/App.h"
#include "module/config/Paths.h"
#include "module/game/controller/MainController.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/hall2/script/views/hall/PopupChain.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/pb/KeepAlive.h"
#include "peer/TestServers.h"
#include "test/ButtonWalker.h"
#include "test/EngineFixture.h"

class ServerFixture : public EngineFixture {
 protected:
  static constexpr int64_t kNowMillis = 1'700'000'000'000;

  ServerFixture() {
    stopClocks(kNowMillis);
    setSearchPaths();
    testServers.emplace();
    // The player isn't new to the game: he has bought, won and claimed things. With these facts,
    // each screen has something to show. peer/server/GameServer.h explains them.
    testServers->game.playerFacts =
        files().readJson(std::filesystem::absolute("test/player.json").string());
    pollServers = [this] { testServers->poll(); };
    frameSeconds = 1 / 20.;
  }

  void startApp() {
    app.emplace(testServers->configServerAddress(), testServers->signer.publicKey());
  }
  // Starts the program as if the player had accepted the user agreement. Then loads the start-up
  // configuration and shows an empty scene.
  void startWithAgreement() {
    userDefault().set("STATE_AGREE", "ok");
    startApp();
    fetchConfig();
    director().replaceScene(make<Scene>());
  }
  void logIn() {
    loginManager().loginGuest();
    ASSERT_TRUE(waitUntil([] { return keepAlive().isLogin(); }));
    popupNameAfter("");  // marks the popups that open after a login as shown
  }

  void fetchConfig() {
    bool isDone = false;
    serverConfig().update(nullptr, [&](bool hasArrived) { isDone = hasArrived; });
    ASSERT_TRUE(waitUntil([&] { return isDone; }));
  }

  // Sends a request and waits for the reply. Null if none came within 5 s.
  Value request(const char* name, Value record = Value::record()) {
    Value reply;
    cmd(name, std::move(record), &loginManager(), [&](const Value& received) { reply = received; });
    waitUntil([&] { return !reply.isNull(); }, 5);
    return reply;
  }
  void pushFromServer(const char* message,
                      const Value& record) {  // sends a message from the server
    testServers->game.push(message, record);
    runFor(0.3);
  }
  // From now on the server always gives this reply to this request.
  void setServerReply(const char* request, const char* replyMessage, const Value& record) {
    testServers->game.handlers[request] = [=](const Value&, const Value&) {
      return Value{{replyMessage, record}};
    };
  }
  // How often the client has sent this request.
  int requestCount(const std::string& request) { return testServers->game.requestCounts[request]; }
  // What the server counts for the player.
  Inventory& serverInventory() {
    return testServers->game.inventories[data().player.getPlayerId()];
  }

  // Touches the middle of a node. A list is scrolled until the node is visible.
  void tap(const Node& node) {
    scrollTo(node);
    const Vec2 pixel = middlePixel(node);
    director().touchDown(0, pixel);
    // A test may press two buttons at the same place within a moment. That would count as a double
    // tap.
    const Node* frontNode = TouchDispatcher::frontNodeAt(
        *director().getRunningScene(), director().designToFrame().inverted().apply(pixel));
    if (director().touchHolders(0).empty() && frontNode &&
        (frontNode == &node || frontNode->isDescendantOf(node))) {
      runFor(0.4);
      director().touchDown(0, pixel);
    }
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

  // Waits until a node with this name and text is visible. The text may contain * for anything.
  bool waitForNode(const std::string& name, const std::string& text = "*", double seconds = 5) {
    return waitUntil(
        [&] {
          const Node* node = findVisible(name);
          return node && showsText(*node, text);
        },
        seconds);
  }
  // Waits until a node with this name is visible, and taps it.
  void press(const std::string& name) {
    ASSERT_TRUE(waitForNode(name)) << name << " is not in\n" << visibleTree();
    tap(*findVisible(name));
  }

  ScriptedHost host{HostFacts{.channel = "99501", .packageVersion = "8.0", .appTitle = "Tessarin"}};
  std::optional<TestServers> testServers;
  std::optional<App> app;
};
