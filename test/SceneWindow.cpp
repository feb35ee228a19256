// The window's loop, on a display that nobody sees.
#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/core/Log.h"
#include "engine/scene/Director.h"

namespace {

void send(SDL_Event event) { SDL_PushEvent(&event); }

TEST(SceneWindow, BringsWhatThePlayerDoes) {
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  std::string log;
  Engine engine{{.writablePath = testing::TempDir() + "scene-window/", .frame = {640, 360}}};
  auto scene = make<Scene>();
  scene->setTouchListener({.began =
                               [&](const Touch& touch) {
                                 log += "down" + std::to_string(touch.id) + " ";
                                 return Claim::Yes;
                               },
                           .ended =
                               [&](const Touch& touch) {
                                 EXPECT_EQ(touch.point, Vec2(200, 700));
                                 log += "up" + std::to_string(touch.id) + " ";
                               }});
  director().addKeyListener(*scene, [&](Key key) { log += key == Key::Back ? "back " : "other "; });
  director().takeTextFocus(
      *scene, {.typed = [&](auto text) { log += text; }, .erased = [&] { log += "< "; }});
  director().onBackground.connect(nullptr, [&] {
    log += "away ";
    send({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_RESTORED}});
  });
  director().onForeground.connect(nullptr, [&] { log += "here "; });
  director().replaceScene(scene);

  int frame = 0;
  scene->scheduleUpdate([&](double) {
    if (++frame == 1) {
      send({.text = {.type = SDL_TEXTINPUT, .text = "鱼 "}});
      send({.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_BACKSPACE}}});
      send({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 100, .y = 10}});
      send({.button = {.type = SDL_MOUSEBUTTONUP, .button = SDL_BUTTON_LEFT, .x = 100, .y = 10}});
      send({.tfinger = {.type = SDL_FINGERDOWN, .fingerId = 4, .x = 0.5f, .y = 0.5f}});
      send({.tfinger = {.type = SDL_FINGERUP, .fingerId = 4, .x = 0.15625f, .y = 10 / 360.f}});
      send({.key = {.type = SDL_KEYUP, .keysym = {.sym = SDLK_ESCAPE}}});
      send({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_MINIMIZED}});
    } else if (frame == 5) {
      send({.type = SDL_QUIT});
    }
  });
  engine.run();
  EXPECT_EQ(frame, 5);
  EXPECT_EQ(log, "鱼 < down0 up0 down5 up5 back away here ");
  EXPECT_EQ(takeErrors(), "");
}

}  // namespace
