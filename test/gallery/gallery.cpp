/*
 * Shows the engine's widgets, effects and game parts as a series of pages, and can also test them
 * without a window. The main function sets up the engine, the host and the search folders, then
 * picks a mode from the arguments: a window, a walk that starts on the first page, or a picture of
 * one layout. Both modes without a window end in the same function, which turns the result of a
 * walk into the exit code.
 */
#include "test/gallery/Gallery.h"

#include <cstdio>
#include <filesystem>

#include "engine/Engine.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/layout/Layout.h"
#include "engine/scene/Director.h"
#include "engine/ui/Widgets.h"
#include "engine/walk/Walk.h"
#include "host/DesktopHost.h"
#include "module/App.h"

namespace {

// The order here is the order of the pages. Where the last field is null, the page shows its
// layout as loaded.
const std::vector<GalleryPage> kPages{
    {"文字", "texts", fillTexts},
    {"控件", "widgets", fillWidgets},
    {"列表与翻页", "views", fillViews},
    {"转盘", "wheel", fillWheel},
    {"裁剪与混合", "clips", fillClips},
    {"动作", "plain", fillActions},
    {"缓动曲线", "plain", fillEases},
    {"动画与粒子", "animations", fillAnimations},
    {"鱼", "fish", nullptr},
    {"奇鱼", "odd", nullptr},
    {"首领", "bosses", nullptr},
    {"渔场", "room", fillRoom},
    {"特效", "plain", fillEffects},
    {"游戏控件", "plain", fillSdkControls},
    {"大厅组件", "kit", fillLobbyComponents},
    {"双栏窗口", "window", fillWindow},
};

// Each page opens with another transition.
void showPage(size_t number) {
  static const char* const kTransitions[] = {"slideinr", "slideinl", "slideint", "slideinb",
                                             "fade"};

  // The number may exceed the page count, as the next button just adds 1: with 16 pages, 16 shows
  // page "1 / 16" again.
  auto& page = kPages[number % kPages.size()];
  auto scene = make<Scene>();
  auto& frame = scene->addChild(loadLayout("frame.csb"), 0, "Gallery");
  frame.child<Label>("Image_title/Text_title").setText(page.title);
  frame.child<Label>("Text_number")
      .setText(textf("%zu / %zu", number % kPages.size() + 1, kPages.size()));
  auto& content =
      frame.child("Panel_page").addChild(loadLayout(page.layout + ".csb"), 0, page.layout);
  if (page.fill) page.fill(content);
  frame.child<Button>("Button_next").onClick = [number] { showPage(number + 1); };
  // Adding the count less 1 steps back without going below zero, which an unsigned number can't
  // hold: from 0 it gives 15, the last page.
  frame.child<Button>("Button_previous").onClick = [number] {
    showPage(number + kPages.size() - 1);
  };
  // The 5 must match the number of names in kTransitions.
  director().replaceScene(scene, Transition::named(kTransitions[number % 5], 0.5));
}

int play(const std::string& text, const std::string& name) {
  auto result = Walk(text, name, "pictures").run();
  std::fputs(result.failure.c_str(), stderr);
  return result.passed ? 0 : 1;
}

// Saves a picture of one layout after some seconds, on a dark sea.
int saveLayoutPicture(const std::string& file, const std::string& seconds) {
  auto scene = make<Scene>();
  scene->addChild(parseLayout("Panel sea 1280x720 fill=#1f78b0,#06203c", "sea"));
  if (auto layout = loadLayout(file)) scene->addChild(layout);
  director().replaceScene(scene);
  // The picture is named after the file without folder and extension, so "a/b.layout" gives
  // "b.png".
  const auto name = std::filesystem::path(file).stem().string();
  return play("wait " + seconds + "\npicture " + name + ".png", file);
}

}  // namespace

// Needs a scene from showPage to be running, since that adds the frame under the name "Gallery".
void showEvent(const std::string& event) {
  director().getRunningScene()->child<Label>("Gallery/Text_event").setText(event);
}

// Run it in the repository's root:
//   gallery FOLDER                     opens a window
//   gallery FOLDER x.walk              plays the walk off screen
//   gallery FOLDER x.layout [SECONDS]  saves a picture of any layout after this time
// Pictures are saved in FOLDER/pictures/.
int main(int count, char** arguments) {
  if (count < 2) return 2;
  Engine engine({.title = "Gallery", .writableFolder = arguments[1], .isOffScreen = count > 2});
  DesktopHost host;
  App app("127.0.0.1:1");  // for the pages that show parts of the program
  for (auto folder : {"test/gallery/res", "module/public/res", "module/hall2/res",
                      "module/kelpora/res", "module/kelpora/res/img/kelpora", "module", "."})
    files().addSearchPath(folder);
  const std::string file = count > 2 ? arguments[2] : "";
  // Returns before any page is built, so the layout's scene is the first one.
  if (file.ends_with(".layout")) return saveLayoutPicture(file, count > 3 ? arguments[3] : "0.1");
  showPage(0);
  if (!file.empty()) return play(files().read(file).value_or("no such file"), file);
  engine.run();
}
