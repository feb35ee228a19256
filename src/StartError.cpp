/*
 * Displays the error in a small engine of its own, with one scene that closes on a key or a tap.
 * If this window fails with an exception, SDL's message box takes its place.
 */
#include "src/StartError.h"

#include <SDL2/SDL_messagebox.h>

#include <filesystem>

#include "engine/Engine.h"
#include "engine/node/Label.h"
#include "engine/scene/Director.h"
#include "engine/ui/Control.h"
#include "engine/ui/Panel.h"
#include "module/config/Paths.h"

namespace {

void showErrorWindow(const std::string& title, const std::string& text,
                     const std::string& temporaryFolder) {
  constexpr Color kTopColor{28, 92, 140}, kBottomColor{4, 34, 60};
  Engine engine({.title = title, .writableFolder = temporaryFolder, .frameSize = {640, 360}});
  setSearchPaths();
  const auto scene = make<Scene>();
  auto& background = scene->addChild(make<Panel>(scene->getContentSize()));
  background.setFill(kTopColor, kBottomColor);
  auto& label = background.addChild(make<Label>(text, 40));
  label.setTextArea({1120, 0});
  label.setAlign(Align::Center);
  label.setPosition(scene->getBoundingBox().center());
  const auto close = [] { director().quit(); };
  director().addKeyListener(*scene, [close](Key) { close(); });
  onTap(background, close);
  director().replaceScene(scene);
  // Blocks until the window quits. The engine is then destroyed on return, before the caller
  // deletes the folder it writes to.
  engine.run();
}

}  // namespace

void showStartError(const std::string& title, const std::string& text,
                    const std::string& temporaryFolder) {
  try {
    showErrorWindow(title, text, temporaryFolder);
  } catch (const std::exception& error) {  // for example if there is no font
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), error.what(), nullptr);
  }
  // With an error code, remove_all reports a failed deletion here instead of throwing, so a
  // leftover folder can't end the program with an exception.
  std::error_code ignoredError;
  std::filesystem::remove_all(temporaryFolder, ignoredError);
}
