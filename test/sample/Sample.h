// A minimal game to test the base of all games. It has a selection of two rooms, and a room that
// shows its number. Everything that all games share, such as entering a room, comes from the base.
#pragma once

#include "module/game/GameApp.h"
#include "module/sdk/pb/BaseMsg.h"

class Sample : public GameApp {
 public:
  static constexpr int kId = 900;
  static inline int alive = 0;  // instances: at most 1, as a player is in one game at a time

  explicit Sample(const ProjectDef& def) : GameApp(def) { ++alive; }
  ~Sample() override { --alive; }

  void begin() override { msg_ = make<Msg>(*this); }

  // The names of messages from the lobby and the server, each with a space after it.
  std::string messageLog;

 protected:
  void onMessage(const Message& message) override {
    messageLog += message.name + " ";
    GameApp::onMessage(message);
  }

 private:
  struct Msg : BaseMsg {
    explicit Msg(Sample& game) : BaseMsg("hall2/res/pb/PBGame_base.pb") {
      on("update_player_gold", [&game](const Value&) { game.messageLog += "gold "; });
    }
  };
  Ref<Msg> msg_;
};

inline Sample& sample() { return GameApp::current<Sample>(); }
