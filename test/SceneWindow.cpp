// The window and its event loop, on a simulated display of 1024 x 768.
#include <SDL.h>
#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>

#include "engine/Engine.h"
#include "engine/core/Log.h"
#include "engine/core/Pace.h"
#include "engine/scene/Director.h"
#include "engine/scene/Window.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"

namespace {

// SDL copies the event into its queue, so the address of a parameter is enough. The event loop
// picks it up later.
void send(SDL_Event event) { SDL_PushEvent(&event); }
void button(uint32_t type) {
  send({.button = {.type = type, .button = SDL_BUTTON_LEFT, .x = 100, .y = 10}});
}
void key(uint32_t type, SDL_Keycode code, int modifiers = 0) {
  send({.key = {.type = type, .keysym = {.sym = code, .mod = uint16_t(modifiers)}}});
}
void window(uint8_t event) { send({.window = {.type = SDL_WINDOWEVENT, .event = event}}); }

class SceneWindow : public testing::Test {
 protected:
  SceneWindow() {
    // SDL reads these when it starts video and audio, so they must be set before an engine is
    // made.
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    // Starts without the settings of an earlier run. Within a test the folder stays, so a second
    // open() finds what the first one saved.
    std::filesystem::remove_all(home_);
  }
  ~SceneWindow() override { EXPECT_EQ(takeErrors(), ""); }

  // Opens a window, runs one function in each frame, and closes the window.
  void open(Size frame, std::vector<std::function<void()>> steps) {
    Engine engine{{.writableFolder = home_, .frameSize = frame}};
    const auto scene = make<Scene>();
    steps.insert(steps.begin(), [] {});
    steps.push_back([] { send({.type = SDL_QUIT}); });
    // The counter lives in the callback. The steps are held by reference, which works because
    // run() returns before this function does.
    scene->scheduleUpdate([&, next = 0u](double) mutable {
      if (next < steps.size()) steps[next++]();
    });
    director().replaceScene(scene);
    engine.run();
  }

 private:
  // Each test has its own, since they can run at the same time.
  const std::string home_ = testing::TempDir() + "scene-window-" +
                            testing::UnitTest::GetInstance()->current_test_info()->name() + "/";
};

TEST_F(SceneWindow, ReportsTouchesKeysAndFocus) {
  std::string log;
  const auto listen = [&] {
    Scene& scene = *director().getRunningScene();
    scene.setTouchListener({.began =
                                [&](const Touch& touch) {
                                  log += "down" + std::to_string(touch.id) + " ";
                                  return TouchClaim::Yes;
                                },
                            .ended =
                                [&](const Touch& touch) {
                                  // The mouse is released at pixel (100, 10). The scene is 720
                                  // high and twice as large as the window of 360, so this is x 200
                                  // and y 720 - 20.
                                  EXPECT_EQ(touch.point, Vec2(200, 700));
                                  log += "up" + std::to_string(touch.id) + " ";
                                },
                            .cancelled = [&](auto&) { log += "lost "; }});
    director().addKeyListener(scene, [&](Key key) {
      log += key == Key::Back ? "back " : key == Key::Enter ? "enter " : "other ";
    });
    director().onBackground.connect(nullptr, [&] {
      log += "away ";
      // Scenes get no updates in the background, so no later step could bring the window back.
      window(SDL_WINDOWEVENT_RESTORED);
    });
    director().onForeground.connect(nullptr, [&] { log += "here "; });
  };
  const auto touch = [&] {
    button(SDL_MOUSEBUTTONDOWN);
    button(SDL_MOUSEBUTTONUP);
    send({.tfinger = {.type = SDL_FINGERDOWN, .fingerId = 4, .x = 0.5f, .y = 0.5f}});
    send({.tfinger = {.type = SDL_FINGERUP, .fingerId = 4, .x = 0.15625f, .y = 10 / 360.f}});
    key(SDL_KEYUP, SDLK_ESCAPE);
    key(SDL_KEYDOWN, SDLK_RETURN);
    key(SDL_KEYUP, SDLK_RETURN);
  };
  const auto leave = [&] {
    button(SDL_MOUSEBUTTONDOWN);
    window(SDL_WINDOWEVENT_FOCUS_LOST);
    button(SDL_MOUSEBUTTONDOWN);
    send({.motion = {.type = SDL_MOUSEMOTION, .state = SDL_BUTTON_LMASK}});
    send({.motion = {.type = SDL_MOUSEMOTION}});  // released outside of the window
    window(SDL_WINDOWEVENT_MINIMIZED);
  };
  open({640, 360}, {listen, touch, [&] { log += "| "; }, leave, [] {}});
  // After the bar, the first touch is lost with the focus and the second by the motion that
  // reports no pressed button.
  EXPECT_EQ(log, "down0 up0 down5 up5 back enter | down0 lost down0 lost away here ");
}

TEST_F(SceneWindow, HandlesKeyboardAndWheel) {
  const std::string kComposed = "zhe tiao yu zhen de hen da a";  // by an input method
  Ref<TextField> field;
  Ref<ScrollView> list;
  const auto fill = [&] {
    field = make<TextField>();
    list = make<ScrollView>(Size{400, 300});
    list->setMinInnerSize({400, 3000});
    for (const Ref<Node>& node : {Ref<Node>(field), Ref<Node>(list)})
      director().getRunningScene()->addChild(node);
    field->focus();
  };
  const auto type = [&] {
    // Pasted over "guest", this becomes "player 77". Backspace leaves "player 7" and Delete at the
    // start "layer 7", which is then cut and pasted twice.
    SDL_SetClipboardText(" player\r\n77 \n");
    send({.text = {.type = SDL_TEXTINPUT, .text = "guest"}});
    key(SDL_KEYDOWN, SDLK_a, KMOD_LCTRL);
    key(SDL_KEYDOWN, SDLK_v, KMOD_LCTRL);
    key(SDL_KEYDOWN, SDLK_BACKSPACE);
    key(SDL_KEYDOWN, SDLK_HOME);
    key(SDL_KEYDOWN, SDLK_DELETE);
    for (const SDL_Keycode letter : {SDLK_a, SDLK_c, SDLK_x, SDLK_v, SDLK_v})
      key(SDL_KEYDOWN, letter, KMOD_LCTRL);
    key(SDL_KEYDOWN, SDLK_HOME);
    send({.text = {.type = SDL_TEXTINPUT, .text = "鱼"}});
    // SDL leaves the text of this event to the receiver, who frees it with SDL_free, so it must be
    // a copy on the heap of SDL.
    send({.editExt = {.type = SDL_TEXTEDITING_EXT, .text = SDL_strdup(kComposed.c_str())}});
    // Pixel (100, 300) is the point (200, 120), inside the list of 400 x 300; (600, 10) is (1200,
    // 700), outside of it.
    send({.wheel = {.type = SDL_MOUSEWHEEL, .preciseY = -1, .mouseX = 100, .mouseY = 300}});
    send({.wheel = {.type = SDL_MOUSEWHEEL, .preciseY = -1, .mouseX = 600, .mouseY = 10}});
  };
  std::vector<std::function<void()>> acts(30, [] {});
  acts[0] = fill;
  acts[1] = type;
  acts.push_back([&] {
    EXPECT_EQ(field->getText(), "鱼layer 7layer 7");
    EXPECT_EQ(field->describeSelf(), "鱼" + kComposed + "layer 7layer 7");
    // One notch moves the list by 90, and 3000 - 300 = 2700 is its full way.
    EXPECT_NEAR(list->getPercent(), 100 * 90 / 2700., 0.1)
        << "Only the wheel over the list must scroll it.";
    // The engine ends with open(), but these two belong to the test and would outlive it.
    field = nullptr;
    list = nullptr;
  });
  open({640, 360}, acts);
}

TEST_F(SceneWindow, OpensInLargestMultipleOfItsSize) {
  // Three times the size fits into 1024 x 768; four times would be 1280 wide.
  open({320, 180}, {[] { EXPECT_EQ(Engine::current().window->size(), Size(960, 540)); }});
}

TEST_F(SceneWindow, FitsItsScreenAndRestoresItsSize) {
  Size size;
  const auto storeSize = [&] { size = Engine::current().window->size(); };
  const auto isFull = [] {
    return (SDL_GetWindowFlags(Engine::current().window->sdlWindow()) & SDL_WINDOW_FULLSCREEN) != 0;
  };
  open({4000, 2250},
       {storeSize, [] { SDL_SetWindowSize(Engine::current().window->sdlWindow(), 900, 500); }});
  EXPECT_LT(size.width, 1024);
  EXPECT_NEAR(size.width / size.height, 16 / 9., 0.01);

  // Opens with the size saved by the window before, and leaves full screen as the state for the
  // next one.
  open({640, 360}, {storeSize, [] { key(SDL_KEYDOWN, SDLK_RETURN, KMOD_LALT); }, [] {},
                    [&] { EXPECT_TRUE(isFull()); }});
  EXPECT_EQ(size, Size(900, 500));
  open({640, 360}, {[&] { EXPECT_TRUE(isFull()); }, [] { key(SDL_KEYDOWN, SDLK_F11); }, [] {},
                    [&] { EXPECT_FALSE(isFull()); }});
}

// If the display makes the program wait for each refresh, each refresh must show a new frame. Real
// displays differ a little from the rate that they report.
TEST(Pace, KeepsUpWithEveryDisplay) {
  for (const double rate : {59.94, 60.3, 74.97, 119.88, 143.98, 165.2}) {
    Pace pace;
    int refresh = 0, skipped = 0;
    double time = 0;
    for (int frame = 0; frame < 5000; ++frame) {
      time += 0.002 + 0.002 * std::abs(std::sin(frame));  // the work for a frame
      const int nextRefresh = int(time * rate) + 1;
      // The first frames are left for the pace to settle. After them a frame that arrives more
      // than one refresh later counts as skipped.
      skipped += frame > 10 && nextRefresh > refresh + 1;
      refresh = nextRefresh;
      time = refresh / rate;
      // The pace gets only the rounded rate: at 60.3 it is told 1/60 s, longer than a real
      // refresh, so sleeping that full interval each time would fall behind.
      time += pace.sleepSeconds(time, 1 / std::round(rate));
    }
    EXPECT_EQ(skipped, 0) << rate;
  }
  Pace pace;
  double time = 0;
  for (int frame = 0; frame < 600; ++frame) {
    // Work of 0, 4 and 8 ms in turn; 600 frames at 60 per second must still take 10 s.
    time += frame % 3 * 0.004;
    time += pace.sleepSeconds(time, 1 / 60.);
  }
  EXPECT_NEAR(time, 10, 0.2)
      << "If the display doesn't make the program wait, the rate must still be kept.";
}

}  // namespace
