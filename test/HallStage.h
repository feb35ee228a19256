// A player in the lobby, against the stand-in servers.
#pragma once

#include "engine/walk/Visible.h"
#include "module/hall2/script/MyApp.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/core/MainController.h"
#include "test/ServerStage.h"

class HallStage : public ServerStage {
 protected:
  void SetUp() override {
    startAgreed();
    loginManager().loginGuest();
    ASSERT_TRUE(until([] { return mainController().isLogin(); }));
    hall().replaceScene("HallView");
    ASSERT_TRUE(sees("kelpora")) << "a game of the lobby";
  }

  bool sees(const std::string& name, const std::string& text = "*", double seconds = 5) {
    return until(
        [&] {
          const Node* node = findVisible(name);
          return node && showsText(*node, text);
        },
        seconds);
  }
  void press(const std::string& name) {
    ASSERT_TRUE(sees(name)) << name << " is not in\n" << visibleTree();
    tap(*findVisible(name));
  }
  // What the program says in passing.
  bool says(const std::string& text) { return sees("Text_text", text, 30); }
  void push(const char* message, const Value& record) {
    peer->game.push(message, record);
    pass(0.3);
  }
};
