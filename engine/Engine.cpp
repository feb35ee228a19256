#include "engine/Engine.h"

#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <thread>

#include "engine/core/Errors.h"
#include "engine/core/Scheduler.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Font.h"
#include "engine/draw/Picture.h"
#include "engine/draw/TextureAtlas.h"
#include "engine/file/Files.h"
#include "engine/file/UserDefault.h"
#include "engine/net/Http.h"
#include "engine/scene/Director.h"
#include "engine/scene/Window.h"
#include "engine/sound/Audio.h"

namespace {

Engine* currentEngine = nullptr;

// Memory blocks below this size are reused, larger ones return to the system when they are freed.
// The pixels of a screen are allocated and freed in each frame, and new memory from the system is
// slow. But keeping even larger blocks would fragment the memory.
constexpr int kMaxReusedBlockBytes = 8 << 20;

// The longest time in seconds that one frame advances. So nothing has to catch up after a pause of
// the whole program.
constexpr double kMaxFrameSeconds = 1;
// After kIdleDelay seconds without input, a frame takes at least about kIdleFrameSeconds seconds.
constexpr double kIdleDelay = 10, kIdleFrameSeconds = 1 / 30.;

}  // namespace

Engine::CurrentEngineScope::CurrentEngineScope(Engine& engine) { currentEngine = &engine; }
Engine::CurrentEngineScope::~CurrentEngineScope() { currentEngine = nullptr; }

Engine& Engine::current() {
  if (!currentEngine) throw ProgramError("there is no Engine: create one first");
  return *currentEngine;
}

Engine::Engine(EngineOptions chosenOptions) : options(std::move(chosenOptions)) {
  mallopt(M_MMAP_THRESHOLD, kMaxReusedBlockBytes);
  files = std::make_unique<Files>(options.writableFolder);
  userDefault = std::make_unique<UserDefault>();
  scheduler = std::make_unique<Scheduler>();
  http = std::make_unique<Http>();
  if (!options.isOffScreen) window = std::make_unique<Window>(options.title, options.frameSize);
  // A phone may choose another size.
  const Size frameSize = window ? window->size() : options.frameSize;
  createCanvasAndAtlas(frameSize);
  reloadResources();
  if (window) window->onTexturesLost = [this] { createCanvasAndAtlas(window->size()); };
  director = std::make_unique<Director>(frameSize, options.isOffScreen);
  director->onInput.connect(nullptr, [this] { lastInputAt_ = steadySeconds(); });
}

Engine::~Engine() = default;

void Engine::createCanvasAndAtlas(Size frameSize) {
  atlas = nullptr;
  canvas = nullptr;  // first, since a window can have only one
  canvas = std::make_unique<Canvas>(window ? window->sdlWindow() : nullptr, frameSize);
  atlas = std::make_unique<TextureAtlas>();
}

void Engine::reloadResources() {
  audio = std::make_unique<Audio>(options.isOffScreen);
  fonts = std::make_unique<Fonts>();
  pictures = std::make_unique<Pictures>();
}

void Engine::run() {
  while (!director->isQuitting()) runFrame();
}

void Engine::runFrame() {
  using Clock = std::chrono::steady_clock;
  using Seconds = std::chrono::duration<double>;

  const auto now = Clock::now();
  if (director->isInBackground()) director->onBackgroundTick();
  director->step(std::min(kMaxFrameSeconds, Seconds(now - lastFrameAt_.value_or(now)).count()));
  lastFrameAt_ = now;
  const Seconds frameEndAt = Clock::now().time_since_epoch();
  std::this_thread::sleep_for(
      Seconds(pace_.sleepSeconds(frameEndAt.count(), targetFrameSeconds())));
  window->readEvents(*director, director->isInBackground() ? 1 : 0);
}

// The time for one frame: a multiple of the display's refresh time, so that movements stay smooth.
double Engine::targetFrameSeconds() const {
  const double refreshSeconds = window->refreshIntervalSeconds();
  const Scene* scene = director->getRunningScene();
  const bool isIdle = steadySeconds() - lastInputAt_ >= kIdleDelay && !http->isBusy();
  if (!isIdle || (scene && scene->isScreenAlwaysOn)) return refreshSeconds;
  return refreshSeconds * std::max(1., std::round(kIdleFrameSeconds / refreshSeconds));
}

Files& files() { return *Engine::current().files; }
UserDefault& userDefault() { return *Engine::current().userDefault; }
Scheduler& scheduler() { return *Engine::current().scheduler; }
Http& http() { return *Engine::current().http; }
Audio& audio() { return *Engine::current().audio; }
Canvas& screenCanvas() { return *Engine::current().canvas; }
TextureAtlas& textureAtlas() { return *Engine::current().atlas; }
Fonts& fonts() { return *Engine::current().fonts; }
Pictures& pictures() { return *Engine::current().pictures; }
Director& director() { return *Engine::current().director; }
