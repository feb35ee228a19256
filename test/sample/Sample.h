// A minimal game to test the base of all games. It has a selection of two rooms, and a room that
// shows its number. Everything that all games share, such as entering a room, comes from the base.
#pragma once

#include "module/game/GameApp.h"
#include "module/sdk/pb/BaseMsg.h"

class Sample : public GameApp {
 public:
  static constexpr int kId = 900;
  // Instances: at most 1, as a player is in one game at a time.
  static inline int instanceCount = 0;

  explicit Sample(const ProjectDef& def) : GameApp(def) { ++instanceCount; }
  ~Sample() override { --instanceCount; }

  void createMessageManagers() override { messageHandlers_ = make<MessageHandlers>(*this); }

  // The names of messages from the lobby and the server, each with a space after it.
  std::string messageLog;

 protected:
  void onMessage(const Message& message) override {
    messageLog += message.name + " ";
    GameApp::onMessage(message);
  }

 private:
  struct MessageHandlers : BaseMsg {
    explicit MessageHandlers(Sample& game) : BaseMsg("hall2/res/pb/PBGame_base.pb") {
      on("update_player_gold", [&game](const Value&) { game.messageLog += "gold "; });
    }
  };
  Ref<MessageHandlers> messageHandlers_;
};

inline Sample& sample() { return GameApp::current<Sample>(); }
