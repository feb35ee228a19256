// The window on a desktop or a phone, with SDL. It passes the player's input to the Director. It
// opens with its last size and state.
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
  double refresh() const;  // refresh time of its display, in seconds
  void setIcon(std::string_view picture);
  void readEvents(Director& director, double wait = 0);  // waits up to so many seconds for one

 private:
  void read(const SDL_Event& event, Director& director);
  void keyPressed(const SDL_Event& event, Director& director);
  void type(Director& director);
  void toggleFullScreen();
  void remember() const;

  SDL_Window* window_ = nullptr;
  Size usual_;                   // when it isn't maximized or full screen
  bool wasMaximized_ = false;    // before it filled the screen
  const Node* field_ = nullptr;  // the text field with the focus
  bool isAwake_ = false;         // the screen must stay on after the window is restored
};
