// The window on a desktop or a phone: brings what the player does there to the Director.
#pragma once

#include <string>

#include "engine/core/Geometry.h"

struct SDL_Window;
union SDL_Event;
class Director;

class Window {
 public:
  Window(const std::string& title, Size size);
  ~Window();

  SDL_Window* get() const { return window_; }
  Size size() const;                                     // in pixels
  void readEvents(Director& director, double wait = 0);  // waits so many seconds for the first one

 private:
  void read(const SDL_Event& event, Director& director);

  SDL_Window* window_ = nullptr;
};
