#include "engine/scene/Window.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <optional>
#include <stdexcept>
#include <utility>

#include "engine/Engine.h"
#include "engine/core/Text.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Picture.h"
#include "engine/draw/RasterJobs.h"
#include "engine/file/UserDefault.h"
#include "engine/scene/Director.h"

namespace {

constexpr uint32_t kFillingFlags = SDL_WINDOW_FULLSCREEN_DESKTOP | SDL_WINDOW_MAXIMIZED;
constexpr const char *kWidthKey = "window_width", *kHeightKey = "window_height",
                     *kStateKey = "window_state", *kDisplayKey = "window_display";

// Without a display, SDL may choose a driver that displays nothing. That is only accepted if
// SDL_VIDEODRIVER asks for it.
bool hasDisplay() {
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  return SDL_getenv("SDL_VIDEODRIVER") || (driver != "dummy" && driver != "offscreen");
}

// The text from the clipboard, as one line without spaces around it.
std::string copiedLine() {
  char* const clipboardText = SDL_GetClipboardText();
  std::string line(trim(clipboardText ? clipboardText : ""));
  SDL_free(clipboardText);
  std::erase(line, '\r');
  std::ranges::replace(line, '\n', ' ');
  return line;
}

void copySelected(Director& director, bool isCut) {
  const std::string text = director.textSelected();
  if (text.empty()) return;
  SDL_SetClipboardText(text.c_str());
  if (isCut) director.textEdited(TextEdit::Erase);
}

// The last display of the window, if it still exists.
int lastDisplay() {
  const int64_t display = userDefault().getInteger(kDisplayKey);
  return display > 0 && display < SDL_GetNumVideoDisplays() ? int(display) : 0;
}

// The largest factor by which a window of this size fits on the screen, with its borders and title
// bar.
float maxScaleFor(Size size) {
  constexpr float kBorderWidth = 16, kTitleBarHeight = 48;
  SDL_Rect bounds;
  if (SDL_GetDisplayUsableBounds(lastDisplay(), &bounds) != 0) return 1;
  return std::min((float(bounds.w) - kBorderWidth) / size.width,
                  (float(bounds.h) - kTitleBarHeight) / size.height);
}

std::optional<TextEdit> editFor(const SDL_Keysym& key) {
  switch (key.sym) {
    case SDLK_BACKSPACE:
      return TextEdit::Erase;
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
      if (key.mod & (KMOD_CTRL | KMOD_GUI)) return TextEdit::All;
      break;
    case SDLK_TAB:
      return key.mod & KMOD_SHIFT ? TextEdit::Previous : TextEdit::Next;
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
  for (const char* variable : {"SDL_VIDEO_X11_WMCLASS", "SDL_VIDEO_WAYLAND_WMCLASS"})
    SDL_setenv(variable, title.c_str(), 0);
  if (SDL_Init(SDL_INIT_VIDEO) == 0 && !hasDisplay())
    throw std::runtime_error("can't open a window: there is no display");
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // 2D drawing needs no depth buffer
  normalSize_ = {float(userDefault().getInteger(kWidthKey)),
                 float(userDefault().getInteger(kHeightKey))};
  if (normalSize_.empty())
    normalSize_ = size * std::max(1.f, std::floor(maxScaleFor(size)));  // the first time
  normalSize_ = normalSize_ * std::min(1.f, maxScaleFor(normalSize_));
  const auto state = uint32_t(userDefault().getInteger(kStateKey));
  const int position = int(SDL_WINDOWPOS_CENTERED_DISPLAY(lastDisplay()));
  if (SDL_WasInit(SDL_INIT_VIDEO))
    window_ = SDL_CreateWindow(title.c_str(), position, position, int(normalSize_.width),
                               int(normalSize_.height), SDL_WINDOW_RESIZABLE);
  if (!window_) throw std::runtime_error(std::string("can't open a window: ") + SDL_GetError());
  SDL_SetWindowMinimumSize(window_, 640, 360);
  // Maximized only now, so that it knows its normal size. Under Wayland, a window that is created
  // maximized stays black.
  if (state & SDL_WINDOW_MAXIMIZED) SDL_MaximizeWindow(window_);
  if (state & SDL_WINDOW_FULLSCREEN) toggleFullScreen();
  SDL_StopTextInput();
}

Window::~Window() {
  saveState();
  SDL_DestroyWindow(window_);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::saveState() const {
  if (SDL_GetWindowFlags(window_) & SDL_WINDOW_MINIMIZED) return;  // saved before that
  userDefault().set(kWidthKey, int64_t(normalSize_.width));
  userDefault().set(kHeightKey, int64_t(normalSize_.height));
  uint32_t state = SDL_GetWindowFlags(window_) & kFillingFlags;
  if (state & SDL_WINDOW_FULLSCREEN && wasMaximized_) state |= SDL_WINDOW_MAXIMIZED;
  userDefault().set(kStateKey, int64_t(state));
  userDefault().set(kDisplayKey, SDL_GetWindowDisplayIndex(window_));
}

Size Window::size() const {
  int width = 0, height = 0;
  SDL_GetWindowSize(window_, &width, &height);
  return {float(width), float(height)};
}

double Window::refreshSeconds() const {
  SDL_DisplayMode mode{};
  SDL_GetCurrentDisplayMode(std::max(0, SDL_GetWindowDisplayIndex(window_)), &mode);
  return 1. / (mode.refresh_rate > 0 ? mode.refresh_rate : 60);
}

void Window::setIcon(std::string_view picture) {
  const auto texture = pictures().get(picture)->texture;
  RasterJobs icon;
  icon.addFor(texture, 1);
  icon.rasterizeNow();
  SDL_SetWindowIcon(window_, texture->pixels().get());
}

void Window::toggleFullScreen() {
  const uint32_t flags = SDL_GetWindowFlags(window_);
  const bool isFull = flags & SDL_WINDOW_FULLSCREEN;
  if (!isFull) wasMaximized_ = flags & SDL_WINDOW_MAXIMIZED;
  SDL_SetWindowFullscreen(window_, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
  if (isFull && wasMaximized_) SDL_MaximizeWindow(window_);
}

void Window::readEvents(Director& director, double waitSeconds) {
  updateTextInput(director);
  SDL_Event event;
  if (waitSeconds > 0 && SDL_WaitEventTimeout(&event, int(waitSeconds * 1000)))
    handleEvent(event, director);
  while (SDL_PollEvent(&event)) handleEvent(event, director);
}

// While a text field has the focus, the system's input methods are active. Their suggestions appear
// next to its cursor. For another field they are restarted.
void Window::updateTextInput(Director& director) {
  const Node* field = director.textFocus();
  if (field != std::exchange(focusedField_, field)) SDL_StopTextInput();
  if (!field) return;
  if (!SDL_IsTextInputActive()) SDL_StartTextInput();
  const Rect caretBox = director.suggestionBox();
  const SDL_Rect pixels{int(caretBox.x), int(caretBox.y), int(caretBox.width),
                        int(caretBox.height)};
  SDL_SetTextInputRect(&pixels);
}

void Window::handleEvent(const SDL_Event& event, Director& director) {
  auto mousePosition = [](auto& mouseEvent) {
    return Vec2{float(mouseEvent.x), float(mouseEvent.y)};
  };
  auto fingerId = [](auto& touch) { return int(touch.fingerId) + 1; };
  auto touchPosition = [this](auto& touch) {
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
      return Engine::current().beginDrawing(size());
    case SDL_WINDOWEVENT:
      switch (event.window.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
          if (!(SDL_GetWindowFlags(window_) & kFillingFlags)) normalSize_ = size();
          saveState();
          return director.setFrameSize(size());
        case SDL_WINDOWEVENT_FOCUS_LOST:  // another window gets the touches now
          saveState();                    // a desktop may end the game without notice
          return director.cancelTouches();
        case SDL_WINDOWEVENT_MINIMIZED:
          keepsScreenOn_ = !SDL_IsScreenSaverEnabled();
          SDL_EnableScreenSaver();  // the game isn't visible
          return director.enterBackground();
        case SDL_WINDOWEVENT_RESTORED:
          if (std::exchange(keepsScreenOn_, false)) SDL_DisableScreenSaver();
          // SDL forgets that a minimized window was maximized.
          if (director.isInBackground() &&
              userDefault().getInteger(kStateKey) & SDL_WINDOW_MAXIMIZED)
            SDL_MaximizeWindow(window_);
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
      if (!(event.motion.state & SDL_BUTTON_LMASK)) return director.cancelTouch(0);
      return director.touchMove(0, mousePosition(event.motion));
    case SDL_MOUSEWHEEL:
      return director.wheelTurned({float(event.wheel.mouseX), float(event.wheel.mouseY)},
                                  {event.wheel.preciseX, event.wheel.preciseY});
    case SDL_FINGERDOWN:
      return director.touchDown(fingerId(event.tfinger), touchPosition(event.tfinger));
    case SDL_FINGERMOTION:
      return director.touchMove(fingerId(event.tfinger), touchPosition(event.tfinger));
    case SDL_FINGERUP:
      return director.touchUp(fingerId(event.tfinger), touchPosition(event.tfinger));

    case SDL_TEXTINPUT:
      return director.textTyped(event.text.text);
    case SDL_TEXTEDITING:
      return director.textComposed(event.edit.text);
    case SDL_TEXTEDITING_EXT:
      director.textComposed(event.editExt.text);
      return SDL_free(event.editExt.text);
    case SDL_KEYDOWN:
      return keyPressed(event, director);
    case SDL_KEYUP:
      switch (event.key.keysym.sym) {
        case SDLK_ESCAPE:
        case SDLK_AC_BACK:
          return director.keyReleased(Key::Back);
        case SDLK_MENU:
          return director.keyReleased(Key::Menu);
      }
  }
}

// Editing keys repeat while they are held. Enter is handled when it is pressed: its release may
// belong to a shortcut or to another window.
void Window::keyPressed(const SDL_Event& event, Director& director) {
  const auto& key = event.key.keysym;
  if (const auto edit = editFor(key)) return director.textEdited(*edit);
  if (key.mod & (KMOD_CTRL | KMOD_GUI)) {
    if (key.sym == SDLK_v) return director.textTyped(copiedLine());
    if (key.sym == SDLK_c || key.sym == SDLK_x) return copySelected(director, key.sym == SDLK_x);
  }
  if (event.key.repeat) return;
  const bool isEnter = key.sym == SDLK_RETURN || key.sym == SDLK_KP_ENTER;
  if (key.sym == SDLK_F11 || (isEnter && (key.mod & KMOD_ALT))) return toggleFullScreen();
  if (isEnter) director.keyReleased(Key::Enter);
}
