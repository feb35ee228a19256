// The fishing game for benchmarks, in a window that isn't displayed. showStationaryFish() is the
// baseline for their ratios: fish that don't swim, but only play their animation.
#pragma once

#include "bench/Measure.h"
#include "engine/Engine.h"
#include "engine/layout/Skeleton.h"
#include "engine/scene/Director.h"
#include "host/ScriptedHost.h"
#include "module/App.h"
#include "module/game/data/ProjectConfig.h"
#include "module/hall2/script/Hall.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/FishPathConfig.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/room/KelporaPlaySceneController.h"

struct FishingGame {
  static constexpr int kFishCount = 150, kFrameCount = 600;
  static constexpr double kFrameSeconds = 1 / 60.;

  explicit FishingGame(int zoneId) {
    hall();  // its constructor adds the search paths for the lobby's pictures
    gameApp->createMessageManagers();
    controller =
        make<KelporaPlaySceneController>(Value{{"gameId", Kelpora::kId}, {"zoneId", zoneId}});
  }

  static const FishKind& kindOf(int fishIndex) {
    return tables().fish.records()[size_t(fishIndex % 25)];
  }

  static void addSwimmingFish(FishField& field) {
    for (int i = 0; i < kFishCount; ++i) {
      const FishPath& path = tables().fishPaths.getPath(1 + i % 20);
      field.add({.id = i + 1, .kind = &kindOf(i), .path = &path, .startsAt = 99.5 - 0.02 * i});
    }
  }

  static Ref<Scene> show(Ref<Scene> scene) {
    director().replaceScene(scene);
    director().step(0);
    return scene;
  }
  static Ref<Scene> showStationaryFish() {
    auto scene = show(make<Scene>());
    for (int i = 0; i < kFishCount; ++i)
      scene->addChild(make<Skeleton>(tables().resources.fishFigurePath(kindOf(i).figureName())))
          .play("yourong", Skeleton::Play::Loop);
    return scene;
  }
  // Returns the milliseconds that kFrameCount frames of these animations take.
  static double measureStationaryFish(Scene& scene) {
    return measureMillis([&] {
      for (int i = 0; i < kFrameCount; ++i) scene.updateTree(kFrameSeconds);
    });
  }

 private:
  // Makes the engine run without a display and without sound. Returns the folder for its files.
  static const char* disableDisplayAndGetFolder() {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    return "build/bench-fishing/";
  }

 public:
  Engine engine{{.writableFolder = disableDisplayAndGetFolder()}};
  ScriptedHost host;
  App app{"127.0.0.1:1"};
  Ref<GameApp> gameApp =
      ProjectConfig::find(Kelpora::kId)->createApp(ProjectConfig::find(Kelpora::kId)->def);
  Ref<KelporaPlaySceneController> controller;
};
