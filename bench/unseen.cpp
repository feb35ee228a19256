// Checks that these cost almost nothing to draw: the rows of a long list that are scrolled out of
// view, and a hole in a dark screen.
#include <SDL2/SDL.h>

#include <cstdio>

#include "bench/Measure.h"
#include "engine/Engine.h"
#include "engine/core/Text.h"
#include "engine/node/Clip.h"
#include "engine/scene/Director.h"
#include "engine/scene/Window.h"
#include "engine/ui/Widgets.h"

namespace {

// Times pairs of scenes that differ in what is out of view or cut out, and fails if one takes more
// than three times as long as its partner. A time is the median of 51 drawings, which hides a slow
// first one. The flush makes SDL run its queued commands within the measured time, while showing
// the frame stays outside it.
double millisToDraw(Node& scene) {
  auto& canvas = *Engine::current().canvas;
  std::vector<double> drawMillis;
  for (int round = 0; round < 51; ++round) {
    drawMillis.push_back(measureMillis([&] {
      canvas.drawFrame(director().designToFrame(), {}, [&] { scene.visit(canvas); });
      SDL_RenderFlush(SDL_GetRenderer(Engine::current().window->sdlWindow()));
    }));
    canvas.showFrame();
  }
  return median(drawMillis);
}

// In a height of 640, 640 / 80 = 8 rows fit, so lists of 10 and of 1,000 rows show equally many.
// If hidden rows cost as much as visible ones, the ratio would be near 100.
Ref<Node> makeList(int rowCount) {
  auto list = make<ListView>(Size{400, 640});
  for (int i = 0; i < rowCount; ++i) {
    auto row = make<Panel>(Size{400, 80});
    row->setFill({20, 60, 90});
    row->addChild(make<Label>(textf("%d", i))).setPosition(40, 40);
    row->addChild(make<Button>("btn.png")).setPosition(300, 40);
    list->push(row);
  }
  return list;
}

Ref<Node> makeDarkScreen(bool hasHole) {
  auto darkPanel = make<Panel>(Size{1280, 720});
  darkPanel->setFill({0, 0, 0, 150});
  if (!hasHole) return darkPanel;
  auto hole = make<Panel>(Size{120, 120});
  hole->setFill({});
  hole->setPosition(600, 300);
  auto screenWithHole = make<StencilNode>(hole);
  // Inverted, the stencil keeps the dark panel out of the hole and lets it show everywhere else.
  screenWithHole->setInverted(true);
  screenWithHole->addChild(darkPanel);
  return screenWithHole;
}

bool checkRatio(const char* description, double ratio, double limit) {
  std::printf("%s: %.1f x the time (limit %.0f)\n", description, ratio, limit);
  return ratio <= limit;
}

}  // namespace

int main() {
  // The window isn't displayed.
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  Engine engine({.writableFolder = "build/bench-unseen/"});
  // Both checks run before their results are combined, so the second ratio is printed even if the
  // first is too high.
  const bool isListFast =
      checkRatio("a list of 1,000 rows instead of 10, with 8 in view",
                 millisToDraw(*makeList(1000)) / millisToDraw(*makeList(10)), 3);
  const bool isHoleFast =
      checkRatio("a dark screen with a hole instead of one without",
                 millisToDraw(*makeDarkScreen(true)) / millisToDraw(*makeDarkScreen(false)), 3);
  return !(isListFast && isHoleFast);
}
