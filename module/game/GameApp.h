// The base class of a game. An object exists while the game is open: it is created when the player
// opens the game, and deleted with the last of its screens. So no data is left from an earlier
// visit. The game's pictures are found by name below res/img, first in the game's own folder there.
// A game derives from it, and has its data and services as members:
//   inline Kelpora& kelpora() { return GameApp::current<Kelpora>(); }
#pragma once

#include "engine/core/Errors.h"
#include "module/game/data/ProjectConfig.h"
#include "module/public/script/mvc/AppBase.h"
#include "module/sdk/Message.h"

class GameApp : public AppBase {
 public:
  explicit GameApp(const ProjectDef& def);
  ~GameApp() override;

  template <class Game = GameApp>
  static Game& current() {
    if (auto* game = dynamic_cast<Game*>(currentGame_)) return *game;
    throw ProgramError("this game isn't open");
  }

  const ProjectDef& def;

  // Called after the loading screen, before the game's own screens are shown. A game creates the
  // managers for its messages here. They end with the game:
  //   room_ = make<KvorMsg>();
  virtual void createMessageManagers() {}

 protected:
  // Receives all messages for the game from the server, the lobby and the device, such as
  // "kvor_bullet_create", "push_update_grow" or "disconnect". The base passes them to the screen in
  // front, to SceneController::handleMsg().
  virtual void onMessage(const Message& message);

 private:
  static inline GameApp* currentGame_ = nullptr;
};
