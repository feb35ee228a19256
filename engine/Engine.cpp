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

Engine* running = nullptr;

// Memory blocks below this size are reused, larger ones return to the system when they are freed.
// The pixels of a screen are allocated and freed in each frame, and new memory from the system is
// slow. But keeping even larger blocks would fragment the memory.
constexpr int kLarge = 8 << 20;

// The longest time in seconds that one frame advances. So nothing has to catch up after a pause of
// the whole program.
constexpr double kLongestFrame = 1;
// After kCalmAfter seconds without input, a frame takes at least about kCalmPicture seconds.
constexpr double kCalmAfter = 10, kCalmPicture = 1 / 30.;

}  // namespace

Engine::Presence::Presence(Engine& engine) { running = &engine; }
Engine::Presence::~Presence() { running = nullptr; }

Engine& Engine::current() {
  if (!running) throw ProgramError("there is no Engine: create one first");
  return *running;
}

Engine::Engine(EngineOptions chosen) : options(std::move(chosen)) {
  mallopt(M_MMAP_THRESHOLD, kLarge);
  files = std::make_unique<Files>(options.writablePath);
  userDefault = std::make_unique<UserDefault>();
  scheduler = std::make_unique<Scheduler>();
  http = std::make_unique<Http>();
  if (!options.offScreen) window = std::make_unique<Window>(options.title, options.frame);
  const Size frame = window ? window->size() : options.frame;  // a phone may choose another size
  beginDrawing(frame);
  reloadResources();
  director = std::make_unique<Director>(frame, options.offScreen);
  director->onInput.connect(nullptr, [this] { lastInput_ = steadySeconds(); });
}

Engine::~Engine() = default;

void Engine::beginDrawing(Size frame) {
  atlas = nullptr;
  canvas = nullptr;  // first, since a window can have only one
  canvas = std::make_unique<Canvas>(window ? window->get() : nullptr, frame);
  atlas = std::make_unique<TextureAtlas>();
}

void Engine::reloadResources() {
  audio = std::make_unique<Audio>(options.offScreen);
  fonts = std::make_unique<Fonts>();
  pictures = std::make_unique<Pictures>();
}

void Engine::run() {
  while (!director->isQuitting()) frame();
}

void Engine::frame() {
  using Clock = std::chrono::steady_clock;
  using Seconds = std::chrono::duration<double>;

  const auto now = Clock::now();
  if (director->isInBackground()) director->onBackgroundTick();
  director->step(std::min(kLongestFrame, Seconds(now - lastFrame_.value_or(now)).count()));
  lastFrame_ = now;
  const Seconds end = Clock::now().time_since_epoch();
  std::this_thread::sleep_for(Seconds(pace_.sleepTime(end.count(), pictureTime())));
  window->readEvents(*director, director->isInBackground() ? 1 : 0);
}

// The time for one frame: a multiple of the display's refresh time, so that movements stay smooth.
double Engine::pictureTime() const {
  const double refresh = window->refresh();
  const Scene* scene = director->getRunningScene();
  const bool isCalm = steadySeconds() - lastInput_ >= kCalmAfter && !http->isBusy();
  if (!isCalm || (scene && scene->screenAlwaysOn)) return refresh;
  return refresh * std::max(1., std::round(kCalmPicture / refresh));
}

Files& files() { return *Engine::current().files; }
UserDefault& userDefault() { return *Engine::current().userDefault; }
Scheduler& scheduler() { return *Engine::current().scheduler; }
Http& http() { return *Engine::current().http; }
Audio& audio() { return *Engine::current().audio; }
TextureAtlas& textureAtlas() { return *Engine::current().atlas; }
Fonts& fonts() { return *Engine::current().fonts; }
Pictures& pictures() { return *Engine::current().pictures; }
Director& director() { return *Engine::current().director; }
