// A room full of fish that swim, with all that bullets hit of them, against the same figures merely
// beating their tails. While they swim nothing is allocated.
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <new>

#include "bench/Measure.h"
#include "engine/Engine.h"
#include "engine/overlap/Overlap.h"
#include "engine/scene/Director.h"
#include "host/ScriptedHost.h"
#include "module/App.h"
#include "module/game/data/ProjectConfig.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/controller/KelporaPlaySceneController.h"
#include "module/kelpora/script/fish/FishField.h"

static std::atomic<size_t> allocations = 0;

void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace {

constexpr int kFish = 150, kFrames = 600;
constexpr double kFrame = 1 / 60.;

}  // namespace

int main() {
  // A window that nobody sees.
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  Engine engine({.writablePath = "/tmp/bench-fish/"});
  ScriptedHost host;
  const App app("127.0.0.1:1");
  const auto* package = ProjectConfig::find(Kelpora::kId);
  const Ref<GameApp> game = package->make(package->def);
  game->begin();
  auto controller =
      make<KelporaPlaySceneController>(Value{{"gameId", Kelpora::kId}, {"zoneId", 1}});
  auto room = make<Room>(*controller);
  FishField& field = *room->part<FishField>();
  auto scene = make<Scene>(), still = make<Scene>();
  director().replaceScene(scene);
  director().step(0);
  room->begin(100);
  scene->addChild(room);

  Overlap overlap;
  for (int i = 0; i < kFish; ++i) {
    const FishKind& kind = tables().fish.records()[size_t(i % 25)];
    const FishPath& path = tables().paths.getPath(1 + i % 20);
    field.add({.id = i + 1, .kind = &kind, .path = &path, .starts = 99.5 - 0.02 * i});
    Fish& fish = *field.find(i + 1);
    overlap.add(fish, fish.outline(), {.category = 1, .mask = 2});
  }
  const auto swim = [&] {
    for (int i = 0; i < kFrames; ++i) {
      field.updateTree(kFrame);
      room->clock.pass(kFrame);
      overlap.step();
    }
  };
  field.updateTree(kFrame);
  overlap.step();
  size_t before = allocations;
  const double swimming = milliseconds(swim);
  size_t made = allocations - before;

  for (const auto& [id, fish] : field.all())
    still->addChild(make<Skeleton>(tables().resources.fishFigure(fish->kind.figureName())))
        .play("yourong", Skeleton::Play::Loop);
  const size_t left = still->getChildren().size();
  director().replaceScene(still);
  director().step(0);
  before = allocations;
  const double beating = milliseconds([&] {
    for (int i = 0; i < kFrames; ++i) still->updateTree(kFrame);
  });
  made -= std::min(made, allocations - before);  // the tails cost some, too
  const double ratio = swimming / beating;
  std::printf(
      "%zu fish that swim: %.1f x beating their tails (limit 4), %.3f ms a frame; "
      "%zu allocations in %d frames (limit 60)\n",
      left, ratio, swimming / kFrames, made, kFrames);
  return ratio > 4 || made > 60;
}
