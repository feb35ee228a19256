// The window on a desktop or a phone: brings what the player does there to the Director. It opens
// as it was left.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Geometry.h"

struct SDL_Window;
union SDL_Event;
class Director;
class Node;

class Window {
 public:
  Window(const std::string& title, Size size);
  ~Window();

  SDL_Window* get() const { return window_; }
  Size size() const;       // in pixels
  double refresh() const;  // seconds from one picture of its display to the next
  void setIcon(std::string_view picture);
  void readEvents(Director& director, double wait = 0);  // waits so many seconds for the first one

 private:
  void read(const SDL_Event& event, Director& director);
  void keyPressed(const SDL_Event& event, Director& director);
  void type(Director& director);
  void toggleFullScreen();
  void remember() const;

  SDL_Window* window_ = nullptr;
  Size usual_;                   // while it doesn't fill the screen
  const Node* field_ = nullptr;  // that is typed into
  bool isAwake_ = false;         // keeps the screen on as soon as it is seen again
};
