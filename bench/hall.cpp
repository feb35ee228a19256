// The lobby's main screen, built and drawn, against merely loading its layouts. It has to be there
// within a frame, also the first time.
#include <algorithm>
#include <chrono>
#include <cstdio>

#include "engine/Engine.h"
#include "engine/layout/Layout.h"
#include "engine/scene/Director.h"
#include "host/ScriptedHost.h"
#include "module/App.h"
#include "module/hall2/script/MyApp.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/core/LoadingSteps.h"

namespace {

constexpr int kRounds = 51;
constexpr double kFrame = 16, kLimit = 12;

double milliseconds(const auto& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start)
      .count();
}

double median(std::vector<double> times) {
  std::ranges::nth_element(times, times.begin() + times.size() / 2);
  return times[times.size() / 2];
}

void loadLayouts() {
  for (const char* layout :
       {"hall2/res/main/LayerMain.csb", "hall2/res/main/Sea.csb", "hall2/res/main/GameItem.csb",
        "hall2/res/main/GameItem.csb", "public/TopBar.csb", "public/TopBtns.csb",
        "public/LeftBtns.csb", "public/BottomBar.csb", "hall2/res/talk/LayerBorn.csb"})
    loadLayout(layout);
}

void showHall() {
  hall().replaceScene("HallView");
  director().step(1 / 60.);
}

}  // namespace

int main() {
  // A window that nobody sees.
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  Engine engine({.writablePath = "/tmp/bench-hall/"});
  ScriptedHost host{HostFacts{}};
  const App app("127.0.0.1:1");
  hall();
  for (const auto& step : loadingSteps()) step();
  data().games.setGames({{"games", Value::list({{{"gameId", 100}}, {{"gameId", 102}}})}});

  const double first = milliseconds(showHall);
  std::vector<double> whole, layouts;
  for (int round = 0; round < kRounds; ++round) {
    whole.push_back(milliseconds(showHall));
    layouts.push_back(milliseconds(loadLayouts));
  }
  const double ratio = median(whole) / median(layouts);
  std::printf(
      "the lobby's main screen: %.1f x loading its layouts (limit %.0f); first %.1f ms (%.0f)\n",
      ratio, kLimit, first, kFrame);
  return ratio > kLimit || first > kFrame;
}
