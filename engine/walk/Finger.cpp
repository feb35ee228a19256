#include "engine/walk/Finger.h"

#include <SDL.h>

#include <algorithm>

#include "engine/Engine.h"
#include "engine/core/Clock.h"
#include "engine/scene/Director.h"
#include "engine/scene/Window.h"

namespace {

constexpr int kFingerId = 0;  // the same number as the mouse of a window

bool isInWindow() { return Engine::current().window != nullptr; }

Vec2 toPixel(Vec2 point) { return director().designToFrame().apply(point); }

// Waits until an event has arrived through the display. If nothing handles it, continues after 2 s.
void waitUntil(const std::function<bool()>& hasArrived) {
  constexpr double kEventTimeout = 2;
  const double end = steadySeconds() + kEventTimeout;
  while (!hasArrived() && steadySeconds() < end) Engine::current().frame();
}

}  // namespace

void Finger::down(Vec2 point) {
  position_ = point;
  if (!isInWindow()) return director().touchDown(kFingerId, toPixel(point));
  struct Listener : Object {};
  const auto listener = make<Listener>();
  bool hasArrived = false;
  director().onInput.connect(listener.get(), [&] { hasArrived = true; });
  this->movePointer(point, "mousedown 1");
  waitUntil([&] { return hasArrived; });
}

void Finger::move(Vec2 point) {
  position_ = point;
  isInWindow() ? this->movePointer(point, "") : director().touchMove(kFingerId, toPixel(point));
}

void Finger::up(Vec2 point) {
  if (!isInWindow()) return director().touchUp(kFingerId, toPixel(point));
  this->movePointer(point, "mouseup 1");
  waitUntil([this] { return holders().empty(); });
}

void Finger::cancel() {
  director().cancelTouches();
  if (isInWindow()) up(position_);
}

std::vector<Node*> Finger::holders() const { return director().touchHolders(kFingerId); }

void Finger::movePointer(Vec2 point, const char* button) {
  if (!pointer_) pointer_.reset(popen("xdotool -", "w"));
  const Vec2 pixel = toPixel(point);
  int left = 0, top = 0;
  SDL_GetWindowPosition(Engine::current().window->get(), &left, &top);
  std::fprintf(pointer_.get(), "mousemove %d %d %s\n", std::max(0, left + int(pixel.x)),
               std::max(0, top + int(pixel.y)), button);  // a minus would begin an option
  std::fflush(pointer_.get());
}
