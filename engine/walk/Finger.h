// The finger of a walk. Off screen it passes touches directly to the Director. In a window it moves
// the display's real pointer, with xdotool, so that touches arrive like those of a player.
#pragma once

#include <cstdio>
#include <functional>
#include <memory>
#include <vector>

#include "engine/node/Node.h"

class Finger {
 public:
  // At points of the screen.
  void down(Vec2 point);
  void move(Vec2 point);
  void up(Vec2 point);
  void cancel();  // cancels the touch for its holders

  std::vector<Node*> touchHolders() const;  // front to back

 private:
  void controlMouse(Vec2 point, const char* buttonCommand);

  std::unique_ptr<FILE, int (*)(FILE*)> xdotool_{nullptr, pclose};
  Vec2 lastPoint_;
};
