// The engine as a whole: one object that holds its services while the program runs. Each service is
// reached by the function of its name (director(), scheduler(), files(), pictures(), ...). Tests
// make one for themselves, off screen, and step it as they like.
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
  std::string writablePath;  // settings, caches, updates; made when missing; ends in "/"
  Size frame{1280, 720};     // the window, in pixels
  bool offScreen = false;    // no window; a frame is drawn only when somebody asks for its picture
};

class Engine {
 public:
  explicit Engine(EngineOptions options);
  ~Engine();
  Engine(const Engine&) = delete;

  static Engine& current();

  // The window's loop: real time, until the program quits.
  void run();
  void frame();  // one round of it
  // Pictures, texts and sounds begin anew, so that files which an update has brought are seen. For
  // the moment when nothing is on the screen.
  void renew();
  // A phone may take all that was drawn from: canvas and pages begin anew.
  void beginDrawing(Size frame);

  const EngineOptions options;

 private:
  double pictureTime() const;

  std::optional<std::chrono::steady_clock::time_point> lastFrame_;
  double lastInput_ = steadySeconds();
  Pace pace_;

  // The engine can be reached for as long as any of its services lives.
  struct Presence {
    explicit Presence(Engine& engine);
    ~Presence();
  } presence_{*this};

 public:
  // What others need stands before them, and so goes after them.
  std::unique_ptr<Files> files;
  std::unique_ptr<UserDefault> userDefault;
  std::unique_ptr<Scheduler> scheduler;
  std::unique_ptr<Http> http;
  std::unique_ptr<Audio> audio;
  std::unique_ptr<Window> window;  // none off screen
  std::unique_ptr<Canvas> canvas;
  std::unique_ptr<TextureAtlas> pages;
  std::unique_ptr<Fonts> fonts;
  std::unique_ptr<Pictures> pictures;
  std::unique_ptr<Director> director;
};
