// Shows short texts in the middle of the screen, one after the other. A toast belongs to the
// current scene, or to the next one if that has already been requested. If this scene is replaced,
// the waiting toasts are dropped.
#pragma once

#include <deque>
#include <string>

#include "engine/core/Scheduler.h"
#include "engine/scene/Scene.h"

class VQToast : public Object {
 public:
  void show(std::string_view text, Color color = {});

 private:
  struct WaitingToast {
    std::string text;
    Color color;
    Weak<Scene> scene;
  };
  void showNext();

  std::deque<WaitingToast> waitingToasts_;
  Weak<Node> shownToast_;
  TimerId timer_ = 0;
};

VQToast& vqToast();
