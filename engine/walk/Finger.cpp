#include "engine/walk/Finger.h"

#include <SDL.h>

#include <algorithm>

#include "engine/Engine.h"
#include "engine/core/Clock.h"
#include "engine/scene/Director.h"
#include "engine/scene/Window.h"

namespace {

constexpr int kFinger = 0;  // the same number as the mouse of a window

bool inWindow() { return Engine::current().window != nullptr; }

Vec2 toPixel(Vec2 point) { return director().designToFrame().apply(point); }

// Waits until an event has arrived through the display. If nothing handles it, continues after 2 s.
void await(const std::function<bool()>& arrived) {
  constexpr double kPatience = 2;
  const double end = steadySeconds() + kPatience;
  while (!arrived() && steadySeconds() < end) Engine::current().frame();
}

}  // namespace

void Finger::down(Vec2 point) {
  at_ = point;
  if (!inWindow()) return director().touchDown(kFinger, toPixel(point));
  struct Listener : Object {};
  const auto listener = make<Listener>();
  bool arrived = false;
  director().onInput.connect(listener.get(), [&] { arrived = true; });
  this->point(point, "mousedown 1");
  await([&] { return arrived; });
}

void Finger::move(Vec2 point) {
  at_ = point;
  inWindow() ? this->point(point, "") : director().touchMove(kFinger, toPixel(point));
}

void Finger::up(Vec2 point) {
  if (!inWindow()) return director().touchUp(kFinger, toPixel(point));
  this->point(point, "mouseup 1");
  await([this] { return holders().empty(); });
}

void Finger::cancel() {
  director().cancelTouches();
  if (inWindow()) up(at_);
}

std::vector<Node*> Finger::holders() const { return director().touchHolders(kFinger); }

void Finger::point(Vec2 point, const char* button) {
  if (!pointer_) pointer_.reset(popen("xdotool -", "w"));
  const Vec2 pixel = toPixel(point);
  int left = 0, top = 0;
  SDL_GetWindowPosition(Engine::current().window->get(), &left, &top);
  std::fprintf(pointer_.get(), "mousemove %d %d %s\n", std::max(0, left + int(pixel.x)),
               std::max(0, top + int(pixel.y)), button);  // a minus would begin an option
  std::fflush(pointer_.get());
}
