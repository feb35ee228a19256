#include "engine/scene/Window.h"

#include <SDL.h>

#include <stdexcept>

#include "engine/scene/Director.h"

namespace {

// Without a display the library may draw where nobody looks, for ever. Whoever wants that says so.
bool hasDisplay() {
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  return SDL_getenv("SDL_VIDEODRIVER") || (driver != "dummy" && driver != "offscreen");
}

// What was copied elsewhere; fields have one line.
std::string copiedLine() {
  char* const copied = SDL_GetClipboardText();
  const std::string text = copied ? copied : "";
  SDL_free(copied);
  return text.substr(0, text.find_first_of("\r\n"));
}

}  // namespace

Window::Window(const std::string& title, Size size) {
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");  // the mouse is finger 0, never a touch as well
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  if (SDL_Init(SDL_INIT_VIDEO) == 0 && !hasDisplay())
    throw std::runtime_error("no window: there is no display");
  if (SDL_WasInit(SDL_INIT_VIDEO))
    window_ = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                               int(size.width), int(size.height), SDL_WINDOW_RESIZABLE);
  if (!window_) throw std::runtime_error(std::string("no window: ") + SDL_GetError());
  SDL_StopTextInput();
}

Window::~Window() {
  SDL_DestroyWindow(window_);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Size Window::size() const {
  int width = 0, height = 0;
  SDL_GetWindowSize(window_, &width, &height);
  return {float(width), float(height)};
}

void Window::readEvents(Director& director, double wait) {
  const bool typing = director.textFocus();
  if (typing != bool(SDL_IsTextInputActive())) typing ? SDL_StartTextInput() : SDL_StopTextInput();

  SDL_Event event;
  if (wait > 0 && SDL_WaitEventTimeout(&event, int(wait * 1000))) read(event, director);
  while (SDL_PollEvent(&event)) read(event, director);
}

void Window::read(const SDL_Event& event, Director& director) {
  auto mouse = [](auto& at) { return Vec2{float(at.x), float(at.y)}; };
  auto finger = [](auto& touch) { return int(touch.fingerId) + 1; };
  auto place = [this](auto& touch) {
    return Vec2{touch.x * size().width, touch.y * size().height};
  };

  switch (event.type) {
    case SDL_QUIT:
      return director.quit();
    case SDL_APP_WILLENTERBACKGROUND:
      return director.enterBackground();
    case SDL_APP_DIDENTERFOREGROUND:
      return director.enterForeground();
    case SDL_WINDOWEVENT:
      switch (event.window.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
          return director.setFrameSize(size());
        case SDL_WINDOWEVENT_MINIMIZED:
          return director.enterBackground();
        case SDL_WINDOWEVENT_RESTORED:
          return director.enterForeground();
      }
      return;

    case SDL_MOUSEBUTTONDOWN:
      if (event.button.button == SDL_BUTTON_LEFT) director.touchDown(0, mouse(event.button));
      return;
    case SDL_MOUSEBUTTONUP:
      if (event.button.button == SDL_BUTTON_LEFT) director.touchUp(0, mouse(event.button));
      return;
    case SDL_MOUSEMOTION:
      return director.touchMove(0, mouse(event.motion));
    case SDL_FINGERDOWN:
      return director.touchDown(finger(event.tfinger), place(event.tfinger));
    case SDL_FINGERMOTION:
      return director.touchMove(finger(event.tfinger), place(event.tfinger));
    case SDL_FINGERUP:
      return director.touchUp(finger(event.tfinger), place(event.tfinger));

    case SDL_TEXTINPUT:
      return director.textTyped(event.text.text);
    case SDL_KEYDOWN:  // repeats while it is held
      if (event.key.keysym.sym == SDLK_BACKSPACE) director.textErased();
      if (event.key.keysym.sym == SDLK_v && (event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI)))
        director.textTyped(copiedLine());
      return;
    case SDL_KEYUP:
      switch (event.key.keysym.sym) {
        case SDLK_ESCAPE:
        case SDLK_AC_BACK:
          return director.keyReleased(Key::Back);
        case SDLK_MENU:
          return director.keyReleased(Key::Menu);
        case SDLK_RETURN:
        case SDLK_KP_ENTER:
          return director.keyReleased(Key::Enter);
      }
  }
}
