#include "module/game/GameApp.h"

#include "module/game/controller/MainController.h"

GameApp::GameApp(const ProjectDef& def)
    : AppBase({.viewsRoots = {def.dir + ".ui.view"},
               .gamename = def.dir,
               .folders = {"res/img/" + def.dir + "/", "res/img/720/", "res/img/", "res/", ""}}),
      def(def) {
  running_ = this;
  mainController().dispatch.connect(
      this, [this](const std::string& event, const Value& data) { dispatch(event, data); });
}

// Entered again at once, the next visit runs already while this one's last screen goes.
GameApp::~GameApp() {
  if (running_ == this) running_ = nullptr;
}
