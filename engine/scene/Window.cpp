/*
 * Turns SDL events into calls to the Director, and keeps the window's size, state and display in
 * the user settings. The constructor restores them; saveState() writes them when the size changes,
 * the focus is lost or the window is destroyed. Each readEvents() first matches SDL's text input
 * to the focused field, then passes the waiting events to handleEvent(), which leaves key presses
 * to handleKeyPress(). Finger ids from SDL are raised by one, since 0 is the mouse.
 */
#include "engine/scene/Window.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <optional>
#include <stdexcept>
#include <utility>

#include "engine/core/Text.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Picture.h"
#include "engine/draw/RasterJobs.h"
#include "engine/file/UserDefault.h"
#include "engine/scene/Director.h"

namespace {

// The desktop full screen flag contains the SDL_WINDOW_FULLSCREEN bit, so testing that bit alone
// also detects this mode.
constexpr uint32_t kScreenFillingFlags = SDL_WINDOW_FULLSCREEN_DESKTOP | SDL_WINDOW_MAXIMIZED;
constexpr const char *kWidthSetting = "window_width", *kHeightSetting = "window_height",
                     *kStateSetting = "window_state", *kDisplaySetting = "window_display";

// Without a display, SDL may choose a driver that displays nothing. That is only accepted if
// SDL_VIDEODRIVER asks for it.
bool hasDisplay() {
  // The driver's name is null until video is initialized, and a string_view can't be made from
  // null. So call this only after SDL_Init() has succeeded.
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  return SDL_getenv("SDL_VIDEODRIVER") || (driver != "dummy" && driver != "offscreen");
}

// The text from the clipboard, as one line without spaces around it.
std::string clipboardLine() {
  char* const clipboardText = SDL_GetClipboardText();
  std::string line(trim(clipboardText ? clipboardText : ""));
  SDL_free(clipboardText);
  // Removed rather than replaced, so that a Windows line break becomes one space: "a\r\nb" turns
  // into "a b".
  std::erase(line, '\r');
  std::ranges::replace(line, '\n', ' ');
  return line;
}

void copyOrCutSelectedText(Director& director, bool isCut) {
  const std::string text = director.selectedText();
  // Without a selection the clipboard keeps its content, and a cut sends no Backspace.
  if (text.empty()) return;
  SDL_SetClipboardText(text.c_str());
  if (isCut) director.editText(TextEdit::Backspace);
}

// The display on which the window was last time, if it still exists.
int savedDisplayIndex() {
  const int64_t displayIndex = userDefault().getInteger(kDisplaySetting);
  // The range is checked before the value is narrowed to int. A negative index, or one of a
  // display that is gone, becomes 0, the first display.
  return displayIndex > 0 && displayIndex < SDL_GetNumVideoDisplays() ? int(displayIndex) : 0;
}

// The largest factor by which a window of this size fits on the screen, with its borders and title
// bar.
float maxScaleFor(Size size) {
  constexpr float kBorderWidth = 16, kTitleBarHeight = 48;
  SDL_Rect bounds;
  // If the bounds are unknown, the factor 1 leaves the size as it is for both uses in the
  // constructor.
  if (SDL_GetDisplayUsableBounds(savedDisplayIndex(), &bounds) != 0) return 1;
  // The tighter direction decides. Example: 960x540 on a usable area of 2560x1400 gives min(2544 /
  // 960, 1352 / 540), about 2.5.
  return std::min((float(bounds.w) - kBorderWidth) / size.width,
                  (float(bounds.h) - kTitleBarHeight) / size.height);
}

std::optional<TextEdit> editFor(const SDL_Keysym& key) {
  switch (key.sym) {
    case SDLK_BACKSPACE:
      return TextEdit::Backspace;
    case SDLK_DELETE:
      return TextEdit::Delete;
    case SDLK_LEFT:
      return TextEdit::Left;
    case SDLK_RIGHT:
      return TextEdit::Right;
    case SDLK_UP:
      return TextEdit::Up;
    case SDLK_DOWN:
      return TextEdit::Down;
    case SDLK_HOME:
      return TextEdit::Home;
    case SDLK_END:
      return TextEdit::End;
    case SDLK_a:
      // A plain "a" is no edit; its character arrives as SDL_TEXTINPUT.
      if (key.mod & (KMOD_CTRL | KMOD_GUI)) return TextEdit::SelectAll;
      break;
    case SDLK_TAB:
      return key.mod & KMOD_SHIFT ? TextEdit::PreviousField : TextEdit::NextField;
  }
  return {};
}

}  // namespace

Window::Window(const std::string& title, Size size) {
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");  // the mouse is finger 0; it sends no touches
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // or only the end of a long text arrives
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");    // games can disable it through the host
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");  // keeps effects of other windows
  SDL_SetHint(SDL_HINT_APP_NAME, title.c_str());
  // The last argument 0 keeps a value that the environment already has. The variables are set
  // before SDL_Init(), because the video driver may read them when it starts.
  for (const char* variable : {"SDL_VIDEO_X11_WMCLASS", "SDL_VIDEO_WAYLAND_WMCLASS"})
    SDL_setenv(variable, title.c_str(), 0);
  // If SDL_Init() itself fails, nothing is thrown yet: window_ stays null, and the check after the
  // window's creation throws.
  if (SDL_Init(SDL_INIT_VIDEO) == 0 && !hasDisplay())
    throw std::runtime_error("can't open a window: there is no display");
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // 2D drawing needs no depth buffer
  normalSize_ = {float(userDefault().getInteger(kWidthSetting)),
                 float(userDefault().getInteger(kHeightSetting))};
  if (normalSize_.empty())
    normalSize_ = size * std::max(1.f, std::floor(maxScaleFor(size)));  // the first time
  // Shrinks a size that doesn't fit on the display now, but never enlarges one. Both sides get the
  // same factor, so the proportions stay.
  normalSize_ = normalSize_ * std::min(1.f, maxScaleFor(normalSize_));
  const auto savedState = uint32_t(userDefault().getInteger(kStateSetting));
  // The position isn't saved, only the display, so the window opens in the middle of it.
  const int centeredPosition = int(SDL_WINDOWPOS_CENTERED_DISPLAY(savedDisplayIndex()));
  if (SDL_WasInit(SDL_INIT_VIDEO))
    window_ =
        SDL_CreateWindow(title.c_str(), centeredPosition, centeredPosition, int(normalSize_.width),
                         int(normalSize_.height), SDL_WINDOW_RESIZABLE);
  if (!window_) throw std::runtime_error(std::string("can't open a window: ") + SDL_GetError());
  SDL_SetWindowMinimumSize(window_, 640, 360);
  // Maximized only now, so that it knows its normal size. Under Wayland, a window that is created
  // maximized stays black.
  if (savedState & SDL_WINDOW_MAXIMIZED) SDL_MaximizeWindow(window_);
  // Comes after maximizing, since toggleFullScreen() reads the maximized flag to know what to
  // return to.
  if (savedState & SDL_WINDOW_FULLSCREEN) toggleFullScreen();
  // SDL may start with text input switched on. It stays off until updateTextInput() finds a
  // focused field.
  SDL_StopTextInput();
}

Window::~Window() {
  // Must come first, because it asks the window for its flags and display.
  saveState();
  SDL_DestroyWindow(window_);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::saveState() const {
  if (SDL_GetWindowFlags(window_) & SDL_WINDOW_MINIMIZED) return;  // saved before that
  // The normal size is stored even while the window fills the screen, so that leaving that state
  // after a restart still leads back to it.
  userDefault().set(kWidthSetting, int64_t(normalSize_.width));
  userDefault().set(kHeightSetting, int64_t(normalSize_.height));
  uint32_t state = SDL_GetWindowFlags(window_) & kScreenFillingFlags;
  // In full screen, the window's own flags may not tell that it was maximized before. With both
  // bits stored, the constructor can restore both states.
  if (state & SDL_WINDOW_FULLSCREEN && wasMaximized_) state |= SDL_WINDOW_MAXIMIZED;
  userDefault().set(kStateSetting, int64_t(state));
  userDefault().set(kDisplaySetting, SDL_GetWindowDisplayIndex(window_));
}

Size Window::size() const {
  int width = 0, height = 0;
  SDL_GetWindowSize(window_, &width, &height);
  return {float(width), float(height)};
}

double Window::refreshIntervalSeconds() const {
  SDL_DisplayMode displayMode{};
  // A failed display query gives a negative index, which becomes 0. If the mode is unknown too,
  // its refresh rate stays 0 and 60 Hz is assumed.
  SDL_GetCurrentDisplayMode(std::max(0, SDL_GetWindowDisplayIndex(window_)), &displayMode);
  return 1. / (displayMode.refresh_rate > 0 ? displayMode.refresh_rate : 60);
}

void Window::setIcon(std::string_view picture) {
  const auto texture = pictures().get(picture)->texture;
  RasterJobs jobs;
  jobs.addIfNeeded(texture, 1);
  // Rasterized at once instead of later, because the next line already needs the pixels. SDL makes
  // its own copy of them.
  jobs.rasterizeNow();
  SDL_SetWindowIcon(window_, texture->pixels().get());
}

void Window::toggleFullScreen() {
  const uint32_t flags = SDL_GetWindowFlags(window_);
  const bool isFullScreen = flags & SDL_WINDOW_FULLSCREEN;
  // Recorded only on the way into full screen, so that the way out still knows the state from
  // before.
  if (!isFullScreen) wasMaximized_ = flags & SDL_WINDOW_MAXIMIZED;
  SDL_SetWindowFullscreen(window_, isFullScreen ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
  if (isFullScreen && wasMaximized_) SDL_MaximizeWindow(window_);
}

void Window::readEvents(Director& director, double maxWaitSeconds) {
  updateTextInput(director);
  SDL_Event event;
  // Fractions of a millisecond are cut off: 0.0165 s waits at most 16 ms, and 0.0005 s doesn't
  // wait. After the first event, the loop takes what else is queued without waiting.
  if (maxWaitSeconds > 0 && SDL_WaitEventTimeout(&event, int(maxWaitSeconds * 1000)))
    handleEvent(event, director);
  while (SDL_PollEvent(&event)) handleEvent(event, director);
}

// While a text field has the focus, the system's input methods are active. Their suggestions appear
// next to its cursor. For another field they are restarted.
void Window::updateTextInput(Director& director) {
  const Node* field = director.focusedField();
  // The stored pointer is only compared, never dereferenced, so it doesn't matter if that node is
  // gone. If another field has the focus, input stops here and starts again below.
  if (field != std::exchange(focusedField_, field)) SDL_StopTextInput();
  if (!field) return;
  if (!SDL_IsTextInputActive()) SDL_StartTextInput();
  const Rect caretBox = director.caretBox();
  const SDL_Rect caretPixels{int(caretBox.x), int(caretBox.y), int(caretBox.width),
                             int(caretBox.height)};
  SDL_SetTextInputRect(&caretPixels);
}

void Window::handleEvent(const SDL_Event& event, Director& director) {
  auto mousePosition = [](auto& mouseEvent) {
    return Vec2{float(mouseEvent.x), float(mouseEvent.y)};
  };
  auto fingerId = [](auto& touch) { return int(touch.fingerId) + 1; };
  auto touchPosition = [this](auto& touch) {
    // SDL gives finger positions as fractions of the window: 0.5 in a window 800 wide is 400.
    // Mouse positions need no such conversion.
    return Vec2{touch.x * size().width, touch.y * size().height};
  };

  switch (event.type) {
    case SDL_QUIT:
      return director.quit();
    case SDL_APP_WILLENTERBACKGROUND:
      return director.enterBackground();
    case SDL_APP_DIDENTERFOREGROUND:
      return director.enterForeground();
    case SDL_RENDER_DEVICE_RESET:
      // The callback must be set by then, since calling an empty std::function throws.
      return onTexturesLost();
    case SDL_WINDOWEVENT:
      switch (event.window.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
          // A maximized or full screen size must not replace the normal one, or the window
          // couldn't return to it.
          if (!(SDL_GetWindowFlags(window_) & kScreenFillingFlags)) normalSize_ = size();
          saveState();
          return director.setFrameSize(size());
        case SDL_WINDOWEVENT_FOCUS_LOST:  // another window gets the touches now
          saveState();                    // a desktop may end the game without notice
          return director.cancelTouches();
        case SDL_WINDOWEVENT_MINIMIZED:
          wasScreenKeptOn_ = !SDL_IsScreenSaverEnabled();
          SDL_EnableScreenSaver();  // the game isn't visible
          return director.enterBackground();
        case SDL_WINDOWEVENT_RESTORED:
          // A window that stops being maximized is also "restored". As the flag is reset here,
          // only a restore after minimizing can disable the screen saver again.
          if (std::exchange(wasScreenKeptOn_, false)) SDL_DisableScreenSaver();
          // SDL forgets that a minimized window was maximized.
          if (director.isInBackground() &&
              userDefault().getInteger(kStateSetting) & SDL_WINDOW_MAXIMIZED)
            SDL_MaximizeWindow(window_);
          // Comes after the check above, which needs to know whether the game was in the
          // background. The stored state is still that from before, as saveState() writes nothing
          // while the window is minimized.
          return director.enterForeground();
      }
      return;

    case SDL_MOUSEBUTTONDOWN:
      if (event.button.button == SDL_BUTTON_LEFT)
        director.touchDown(0, mousePosition(event.button));
      return;
    case SDL_MOUSEBUTTONUP:
      if (event.button.button == SDL_BUTTON_LEFT) director.touchUp(0, mousePosition(event.button));
      return;
    case SDL_MOUSEMOTION:
      // Without the left button, this is mere hovering, or the button's release never reached this
      // window. A touch that is still open must not go on then.
      if (!(event.motion.state & SDL_BUTTON_LMASK)) return director.cancelTouch(0);
      return director.touchMove(0, mousePosition(event.motion));
    case SDL_MOUSEWHEEL:
      return director.handleWheel({float(event.wheel.mouseX), float(event.wheel.mouseY)},
                                  {event.wheel.preciseX, event.wheel.preciseY});
    case SDL_FINGERDOWN:
      return director.touchDown(fingerId(event.tfinger), touchPosition(event.tfinger));
    case SDL_FINGERMOTION:
      return director.touchMove(fingerId(event.tfinger), touchPosition(event.tfinger));
    case SDL_FINGERUP:
      return director.touchUp(fingerId(event.tfinger), touchPosition(event.tfinger));

    case SDL_TEXTINPUT:
      return director.typeText(event.text.text);
    case SDL_TEXTEDITING:
      return director.setUnfinishedText(event.edit.text);
    case SDL_TEXTEDITING_EXT:
      director.setUnfinishedText(event.editExt.text);
      // Unlike the other text events, this one points to memory that SDL has allocated and the
      // receiver must free, but only after the text has been used.
      return SDL_free(event.editExt.text);
    case SDL_KEYDOWN:
      return handleKeyPress(event, director);
    case SDL_KEYUP:
      // Handled on release, which doesn't repeat, so holding the key counts once.
      switch (event.key.keysym.sym) {
        case SDLK_ESCAPE:
        case SDLK_AC_BACK:
          return director.handleKey(Key::Back);
        case SDLK_MENU:
          return director.handleKey(Key::Menu);
      }
  }
}

// Editing keys repeat while they are held. Enter is handled when it is pressed: its release may
// belong to a shortcut or to another window.
void Window::handleKeyPress(const SDL_Event& event, Director& director) {
  const auto& key = event.key.keysym;
  // Comes before the check for repeats, so that a held Backspace or arrow key goes on editing.
  if (const auto edit = editFor(key)) return director.editText(*edit);
  if (key.mod & (KMOD_CTRL | KMOD_GUI)) {
    if (key.sym == SDLK_v) return director.typeText(clipboardLine());
    if (key.sym == SDLK_c || key.sym == SDLK_x)
      return copyOrCutSelectedText(director, key.sym == SDLK_x);
  }
  // From here on repeats are dropped; otherwise a held F11 would switch full screen on and off.
  if (event.key.repeat) return;
  const bool isEnter = key.sym == SDLK_RETURN || key.sym == SDLK_KP_ENTER;
  // Returns before Enter is passed on, so Alt+Enter doesn't also reach the game as Key::Enter.
  if (key.sym == SDLK_F11 || (isEnter && (key.mod & KMOD_ALT))) return toggleFullScreen();
  if (isEnter) director.handleKey(Key::Enter);
}
