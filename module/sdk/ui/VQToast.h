// Short texts for the player, one after the other in the middle of the screen. Each belongs to the
// scene it was asked for on, or while that was coming; when that has gone, so have all that wait.
#pragma once

#include <deque>
#include <string>

#include "engine/core/Scheduler.h"
#include "engine/scene/Scene.h"

class VQToast : public Object {
 public:
  void show(std::string_view text, Color color = {});

 private:
  struct Request {
    std::string text;
    Color color;
    Weak<Scene> scene;
  };
  void next();

  std::deque<Request> waiting_;
  Weak<Node> shown_;
  TimerId timer_ = 0;
};

VQToast& vqToast();
