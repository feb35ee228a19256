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

namespace {

const std::vector<GalleryPage> kPages{
    {"文字", "texts", fillTexts},       {"控件", "widgets", fillWidgets},
    {"列表与翻页", "views", fillViews}, {"转盘", "wheel", fillWheel},
    {"裁剪与混合", "clips", fillClips}, {"动作", "plain", fillActions},
    {"缓动曲线", "plain", fillEases},   {"动画与粒子", "animations", fillAnimations},
    {"游戏控件", "plain", fillToolkit},
};

// Each change of page shows another transition.
void showPage(size_t number) {
  static const char* const kTransitions[] = {"slideinr", "slideinl", "slideint", "slideinb",
                                             "fade"};

  auto& page = kPages[number % kPages.size()];
  auto scene = make<Scene>();
  auto& frame = scene->addChild(loadLayout("frame.csb"), 0, "Gallery");
  frame.child<Label>("Image_title/Text_title").setText(page.title);
  frame.child<Label>("Text_number")
      .setText(textf("%zu / %zu", number % kPages.size() + 1, kPages.size()));
  page.fill(frame.child("Panel_page").addChild(loadLayout(page.layout + ".csb"), 0, page.layout));
  frame.child<Button>("Button_next").onClick = [number] { showPage(number + 1); };
  frame.child<Button>("Button_previous").onClick = [number] {
    showPage(number + kPages.size() - 1);
  };
  director().replaceScene(scene, Transition::named(kTransitions[number % 5], 0.5));
}

int play(const std::string& file) {
  auto text = files().read(file);
  auto result = Walk(text.value_or("no such file"), file, "pictures").run();
  std::fputs(result.failure.c_str(), stderr);
  return result.passed ? 0 : 1;
}

}  // namespace

void report(const std::string& event) {
  director().getRunningScene()->child<Label>("Gallery/Text_event").setText(event);
}

// gallery FOLDER [WALK]: in a window, or off screen as the walk says; its pictures go into the
// folder. Started from the repository's root.
int main(int count, char** words) {
  if (count < 2) return 2;
  Engine engine({.title = "Gallery", .writablePath = words[1], .offScreen = count > 2});
  files().addSearchPath(std::filesystem::absolute("test/gallery/res/"));
  showPage(0);
  if (count > 2) return play(words[2]);
  engine.run();
}
