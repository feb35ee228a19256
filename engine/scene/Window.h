// The window on a desktop or a phone, with SDL. It passes the player's input to the Director. It
// opens with its last size and state.
#pragma once

#include <functional>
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

  SDL_Window* sdlWindow() const { return window_; }
  Size size() const;                      // in pixels
  double refreshIntervalSeconds() const;  // from one refresh of its display to the next
  void setIcon(std::string_view picture);
  // Waits up to so many seconds for the first event.
  void readEvents(Director& director, double maxWaitSeconds = 0);
  std::function<void()> onTexturesLost;  // a phone has deleted all textures

 private:
  void handleEvent(const SDL_Event& event, Director& director);
  void handleKeyPress(const SDL_Event& event, Director& director);
  void updateTextInput(Director& director);
  void toggleFullScreen();
  void saveState() const;

  SDL_Window* window_ = nullptr;
  Size normalSize_;            // when it isn't maximized or full screen
  bool wasMaximized_ = false;  // before it filled the screen
  const Node* focusedField_ = nullptr;
  bool wasScreenKeptOn_ = false;  // before the window was minimized
};
