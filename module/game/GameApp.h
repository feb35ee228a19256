// A game in play, and everything that is its own: its views, what it knows, who listens for it. It
// is made when the player enters the game and ends with the last of its screens, so every visit
// begins clean. Its pictures go by their names below res/img, those of its own folder there first.
// A game derives from it and keeps its things as members:
//   inline Kelpora& kelpora() { return GameApp::current<Kelpora>(); }
#pragma once

#include "engine/core/Errors.h"
#include "module/game/data/ProjectConfig.h"
#include "module/public/script/mvc/AppBase.h"
#include "module/sdk/message/Message.h"

class GameApp : public AppBase {
 public:
  explicit GameApp(const ProjectDef& def);
  ~GameApp() override;

  template <class Game = GameApp>
  static Game& current() {
    if (auto* game = dynamic_cast<Game*>(running_)) return *game;
    throw ProgramError("that game is not played now");
  }

  const ProjectDef& def;

  // The way in lies behind the player, the game's own screens follow. From now on the server talks
  // with the game itself: its protocol modules join here, and leave with it.
  //   room_ = make<RoomMsg>();
  virtual void begin() {}

 protected:
  // The one ear of a game. All that the server, the lobby and the device have to tell comes here by
  // its name: "kvor_bullet_create", "push_update_grow", "disconnect". The screen in front hears it
  // next, in handleMsg.
  virtual void hear(const Message& news);

 private:
  static inline GameApp* running_ = nullptr;
};
