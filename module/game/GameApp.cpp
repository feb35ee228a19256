#include "module/game/GameApp.h"

#include "module/sdk/VQSDK.h"
#include "module/sdk/scenestack/SceneStack.h"

namespace {

// The game's theme: where a picture or a sound is looked for by its name, the first that is there.
std::vector<std::string> foldersOf(const ProjectDef& def) {
  std::vector<std::string> folders{"res/img/" + def.dir + "/"};
  for (const std::string& more : def.pictures) folders.push_back(folders[0] + more + "/");
  folders.insert(folders.end(), {"res/img/720/", "res/img/", "res/", ""});
  return folders;
}

}  // namespace

GameApp::GameApp(const ProjectDef& def)
    : AppBase({.gamename = def.dir, .folders = foldersOf(def)}), def(def) {
  running_ = this;
  vqsdk().news.connect(this, [this](const Message& news) { hear(news); });
}

// Entered again at once, the next visit runs already while this one's last screen goes.
GameApp::~GameApp() {
  if (running_ == this) running_ = nullptr;
}

void GameApp::hear(const Message& news) { sceneStack().dispatch(news); }
