// Drawing in a window. Most pixels are only in the renderer's memory there, and have to be created
// again if they are lost.
#include <SDL2/SDL_events.h>
#include <SDL2/SDL_surface.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/Engine.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
#include "engine/core/Text.h"
#include "engine/draw/Canvas.h"
#include "engine/file/Files.h"
#include "engine/node/Label.h"
#include "engine/node/Sprite.h"
#include "engine/scene/Director.h"
#include "engine/scene/Window.h"

namespace {

constexpr Color kRed{255, 0, 0}, kWhite;

// Checks the two halves of the window: the picture at the left, and the white character at the
// right.
void expectSeen(Node& root, Color left, const char* when) {
  auto& canvas = *Engine::current().canvas;
  // Draws once, and reads the pixels before showFrame() gives up the frame. The middle row, 180 of
  // 360, is read at a quarter and three quarters of the width.
  canvas.drawFrame(director().designToFrame(), {0, 0, 0}, [&] { root.visit(canvas); });
  const Pixels shot = canvas.screenshot();
  canvas.showFrame();
  const auto at = [&](int x) {
    const uint32_t pixel = static_cast<uint32_t*>(shot->pixels)[180 * shot->w + x];
    return Color{uint8_t(pixel >> 16), uint8_t(pixel >> 8), uint8_t(pixel)};
  };
  EXPECT_EQ(at(160), left) << when;
  EXPECT_EQ(at(480), kWhite) << when;
}

}  // namespace

TEST(DrawWindow, LostPicturesAreCreatedAgain) {
  // SDL's dummy drivers let the test run without a display or a sound device. They must be chosen
  // before the engine starts SDL.
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  const std::string home = testing::TempDir() + "draw-window/";
  std::filesystem::remove_all(home);
  stopClocks(kTestStartMillis);
  // The second round starts a new engine in the same process, so nothing kept from the first
  // window may be used in it.
  for (const char* window : {"the first window", "another window"}) {
    Engine engine{{.writableFolder = home, .frameSize = {640, 360}}};
    files().addSearchPath(home);
    const auto write = [](const std::string& name, int size, const char* colour) {
      files().write(name, textf("<svg xmlns='http://www.w3.org/2000/svg' width='%d' height='%d'>"
                                "<rect width='%d' height='%d' fill='%s'/></svg>",
                                size, size, size, size, colour));
    };
    write("red.svg", 720, "#f00");
    Node root;
    auto& red = root.addChild(make<Sprite>("red.png"));
    // Nodes use a design space twice as large as the frame: (320, 360) becomes pixel (160, 180),
    // and 960 becomes 480.
    red.setPosition(320, 360);
    root.addChild(make<Label>("█", 300)).setPosition(960, 360);
    expectSeen(root, kRed, window);

    // Only other pictures are visible for a long time.
    Node others;
    // At full size, one such picture takes 4096 * 4096 * 4 bytes = 64 MiB, so eight put pressure
    // on any limit for textures.
    for (int i = 0; i < 8; ++i) {
      write(textf("%d.svg", i), 4096, "#00f");
      others.addChild(make<Sprite>(textf("%d.png", i)));
    }
    // An hour passes, so the first pictures count as unused for long.
    advanceClocks(kSecondsPerHour);
    engine.canvas->drawFrame(director().designToFrame(), {}, [&] { others.visit(*engine.canvas); });
    engine.canvas->showFrame();
    expectSeen(root, kRed, "after many others");

    // SDL sends this event when the device was reset and textures have to be created again. Here
    // it's only simulated, to run the same handling.
    SDL_Event lost{.type = SDL_RENDER_DEVICE_RESET};
    SDL_PushEvent(&lost);
    engine.window->readEvents(director(), 0);
    expectSeen(root, kRed, "after the display has lost its textures");

    red.setGrey(true);
    expectSeen(root, {kRed.luminance(), kRed.luminance(), kRed.luminance()}, "without colour");
  }
  resumeClocks();
  EXPECT_EQ(takeErrors(), "");
}

TEST(DrawWindow, EnlargedPictureGetsSharp) {
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  const std::string home = testing::TempDir() + "draw-larger/";
  stopClocks(kTestStartMillis);  // a slow machine would need too long for each frame
  Engine engine{{.writableFolder = home, .frameSize = {640, 360}}};
  files().addSearchPath(home);
  files().write("half.svg",
                "<svg xmlns='http://www.w3.org/2000/svg' width='40' height='40'>"
                "<rect width='20' height='40' fill='#f00'/></svg>");
  Node root;
  auto& half = root.addChild(make<Sprite>("half.png"));
  half.setPosition(640, 360);
  const auto besideItsEdge = [&] {
    auto& canvas = *engine.canvas;
    canvas.drawFrame(director().designToFrame(), {0, 0, 0}, [&] { root.visit(canvas); });
    const Pixels shot = canvas.screenshot();
    canvas.showFrame();
    // Reads the red channel 3 pixels left of the frame's centre, where the picture changes from
    // red to transparent.
    return rowOf(shot, 180)[317] >> 16 & 0xff;
  };
  // Draws at the original size first, so that the enlarged picture starts from few pixels and is
  // blurred at its edge.
  besideItsEdge();
  half.setScale(16);
  EXPECT_LT(besideItsEdge(), 240u);
  // The condition draws a frame each time, which lets sharper pixels be requested and picked up.
  // The limit of 2000 ends the loop if they don't come.
  for (int frame = 0; besideItsEdge() < 255 && frame < 2000; ++frame) {
    // Clocks and scheduler are separate while the clocks are stopped, so both must advance by the
    // same step.
    advanceClocks(0.05);
    scheduler().tick(0.05);
  }
  EXPECT_EQ(besideItsEdge(), 255u);
  resumeClocks();
}
