/*
 * Turns the presses, moves and lifts of a walk into touches. Without a window, they go to the
 * Director at once. With one, they become commands for an xdotool process that stays open, and
 * down and up then run frames until the program has noticed the event or the time is over. So a
 * caller can ask for the touch holders right after down, in both cases.
 */
#include "engine/walk/Finger.h"

#include <SDL.h>

#include <algorithm>

#include "engine/Engine.h"
#include "engine/core/Clock.h"
#include "engine/scene/Director.h"
#include "engine/scene/Window.h"

namespace {

constexpr int kFingerId = 0;  // the same number as the mouse of a window

bool hasWindow() { return Engine::current().window != nullptr; }

Vec2 toPixel(Vec2 point) { return director().designToFrame().apply(point); }

// Waits until an event has arrived through the display. If nothing handles it, continues after 2 s.
void waitUntil(const std::function<bool()>& hasArrived) {
  constexpr double kEventTimeout = 2;
  const double timeoutAt = steadySeconds() + kEventTimeout;
  while (!hasArrived() && steadySeconds() < timeoutAt) Engine::current().runFrame();
}

}  // namespace

void Finger::down(Vec2 point) {
  lastPoint_ = point;
  if (!hasWindow()) return director().touchDown(kFingerId, toPixel(point));
  struct ListenerOwner : Object {};
  const auto listenerOwner = make<ListenerOwner>();
  bool hasArrived = false;
  director().onInput.connect(listenerOwner.get(), [&] { hasArrived = true; });
  this->controlMouse(point, "mousedown 1");
  waitUntil([&] { return hasArrived; });
}

void Finger::move(Vec2 point) {
  lastPoint_ = point;
  hasWindow() ? this->controlMouse(point, "") : director().touchMove(kFingerId, toPixel(point));
}

void Finger::up(Vec2 point) {
  if (!hasWindow()) return director().touchUp(kFingerId, toPixel(point));
  this->controlMouse(point, "mouseup 1");
  waitUntil([this] { return touchHolders().empty(); });
}

void Finger::cancel() {
  director().cancelTouches();
  // The real button is still pressed after the touches are cancelled, so it is released too, where
  // the pointer was last.
  if (hasWindow()) up(lastPoint_);
}

std::vector<Node*> Finger::touchHolders() const { return director().touchHolders(kFingerId); }

void Finger::controlMouse(Vec2 point, const char* buttonCommand) {
  if (!xdotool_) xdotool_.reset(popen("xdotool -", "w"));
  const Vec2 pixel = toPixel(point);
  int windowLeft = 0, windowTop = 0;
  SDL_GetWindowPosition(Engine::current().window->sdlWindow(), &windowLeft, &windowTop);
  // A minus would begin an option.
  std::fprintf(xdotool_.get(), "mousemove %d %d %s\n", std::max(0, windowLeft + int(pixel.x)),
               std::max(0, windowTop + int(pixel.y)), buttonCommand);
  // The pipe is buffered: without a flush, the command could stay in this process while waitUntil
  // runs frames for its effect.
  std::fflush(xdotool_.get());
}
