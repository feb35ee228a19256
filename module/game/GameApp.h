// A game in play, and everything that is its own: its views, what it knows, who listens for it. It
// is made when the player enters the game and ends with the last of its screens, so every visit
// begins clean. Its pictures go by their names below res/img, those of its own folder there first.
// A game derives from it and keeps its things as members:
//   inline Kelpora& kelpora() { return GameApp::current<Kelpora>(); }
#pragma once

#include "engine/core/Errors.h"
#include "module/game/data/ProjectConfig.h"
#include "module/public/script/mvc/AppBase.h"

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

 protected:
  // What the lobby tells the game in play: "disconnect", "reconn_succ", "push_update_grow_", …
  virtual void dispatch(const std::string& /*event*/, const Value& /*data*/) {}

 private:
  static inline GameApp* running_ = nullptr;
};
