#include "module/game/GameApp.h"

#include "module/sdk/VQSDK.h"
#include "module/sdk/scenestack/SceneStack.h"

namespace {

// The folders in which the game's pictures and sounds are found by name. The first match is used.
std::vector<std::string> resourceFoldersOf(const ProjectDef& def) {
  std::vector<std::string> folders{"res/img/" + def.dir + "/"};
  for (const std::string& subfolder : def.pictureFolders)
    folders.push_back(folders[0] + subfolder + "/");
  folders.insert(folders.end(), {"res/img/720/", "res/img/", "res/", ""});
  return folders;
}

}  // namespace

GameApp::GameApp(const ProjectDef& def)
    : AppBase({.gamename = def.dir, .folders = resourceFoldersOf(def)}), def(def) {
  currentGame_ = this;
  vqsdk().onGameMessage.connect(this, [this](const Message& message) { onMessage(message); });
}

// If the player leaves the game and opens it again, the new object may exist before this one is
// deleted.
GameApp::~GameApp() {
  if (currentGame_ == this) currentGame_ = nullptr;
}

void GameApp::onMessage(const Message& message) { sceneStack().dispatch(message); }
