// The smallest game there can be, to try the base of games with: a choice of two rooms, and a room
// that tells where one is. What it shares with the others, such as the way in, it does not bring
// itself.
#pragma once

#include "module/game/GameApp.h"
#include "module/sdk/pb/BaseMsg.h"

class Sample : public GameApp {
 public:
  static constexpr int kId = 900;
  static inline int alive = 0;  // how many there are; the player is in one at most

  explicit Sample(const ProjectDef& def) : GameApp(def) { ++alive; }
  ~Sample() override { --alive; }

  void begin() override { msg_ = make<Msg>(*this); }

  std::string heard;  // from the lobby and from the server, each with a blank behind it

 protected:
  void hear(const Message& news) override {
    heard += news.name + " ";
    GameApp::hear(news);
  }

 private:
  struct Msg : BaseMsg {
    explicit Msg(Sample& game) : BaseMsg("hall2/res/pb/PBGame_base.pb") {
      on("update_player_gold", [&game](const Value&) { game.heard += "gold "; });
    }
  };
  Ref<Msg> msg_;
};

inline Sample& sample() { return GameApp::current<Sample>(); }
