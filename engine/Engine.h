// The engine. It creates all services, and runs the main loop. Each service has a function that
// returns it: director(), scheduler(), files(), pictures() and so on. Tests create their own
// engine, off screen, and advance its time themselves.
#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/Clock.h"
#include "engine/core/Geometry.h"
#include "engine/core/Pace.h"

class Scheduler;
class Director;
class Files;
class UserDefault;
class Pictures;
class Fonts;
class Audio;
class Http;
class Canvas;
class TextureAtlas;
class Window;

struct EngineOptions {
  std::string title = "Game";
  // For settings, caches and updates; created if missing; ends with "/".
  std::string writableFolder;
  Size frameSize{1280, 720};  // the window, in pixels
  bool isOffScreen = false;   // no window; a frame is drawn only if a picture of it is requested
};

class Engine {
 public:
  explicit Engine(EngineOptions options);
  ~Engine();
  Engine(const Engine&) = delete;

  static Engine& current();

  // Runs frames in real time until the program quits. Needs a window.
  void run();
  void runFrame();  // one frame of run()
  // Creates the sounds, fonts and pictures again, so that the files of an update are used. Only
  // call it while nothing is displayed.
  void reloadResources();

  const EngineOptions options;

 private:
  // Also creates them again, after a phone has deleted all textures.
  void createCanvasAndAtlas(Size frameSize);
  double targetFrameSeconds() const;

  std::optional<std::chrono::steady_clock::time_point> lastFrameAt_;
  double lastInputAt_ = steadySeconds();
  Pace pace_;

  // Makes current() work while any of the services below exists, even in their destructors.
  struct CurrentEngineScope {
    explicit CurrentEngineScope(Engine& engine);
    ~CurrentEngineScope();
  } currentEngineScope_{*this};

 public:
  // A service may use those above it, since it is deleted before them.
  std::unique_ptr<Files> files;
  std::unique_ptr<UserDefault> userDefault;
  std::unique_ptr<Scheduler> scheduler;
  std::unique_ptr<Http> http;
  std::unique_ptr<Audio> audio;
  std::unique_ptr<Window> window;  // null off screen
  std::unique_ptr<Canvas> canvas;
  std::unique_ptr<TextureAtlas> atlas;
  std::unique_ptr<Fonts> fonts;
  std::unique_ptr<Pictures> pictures;
  std::unique_ptr<Director> director;
};
