// Compares building and drawing the lobby's main screen for the first time with only loading its
// layouts. A frame has 16 ms. Work that would take longer belongs in the steps of the loading
// screen.
#include <cstdio>

#include "bench/Measure.h"
#include "engine/Engine.h"
#include "engine/layout/Layout.h"
#include "engine/scene/Director.h"
#include "host/ScriptedHost.h"
#include "module/App.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/LoadingSteps.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GamesData.h"

namespace {

constexpr int kRoundCount = 51;

const std::vector<std::string> kLayouts = {
    "main/LayerMain.csb",   "main/Sea.csb",        "main/GameItem.csb",  "main/GameItem.csb",
    "public/TopBar.csb",    "public/HeadCell.csb", "public/TopBtns.csb", "public/LeftBtns.csb",
    "public/BottomBar.csb", "talk/LayerBorn.csb"};

}  // namespace

int main() {
  // The window isn't displayed.
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  Engine engine({.writableFolder = "build/bench-hall/"});
  ScriptedHost host;
  const App app("127.0.0.1:1");
  for (const auto& step : loadingSteps()) step();
  data().games.setGames({{"games", Value::list({{{"gameId", 100}}, {{"gameId", 102}}})}});
  director().replaceScene(make<Scene>());
  director().step(0);

  const double firstDisplayMillis = measureMillis([] {
    hall().replaceScene("HallView");
    director().step(0);
  });
  std::vector<double> layoutMillis;
  for (int round = 0; round < kRoundCount; ++round)
    layoutMillis.push_back(measureMillis([] { loadLayouts(kLayouts); }));
  const double ratio = firstDisplayMillis / median(layoutMillis);
  std::printf(
      "the lobby's main screen: %.0f x the time of loading its layouts (limit 50), %.1f ms\n",
      ratio, firstDisplayMillis);
  return ratio > 50;
}
