// Updates a view only once if several parts of data() change in the same frame: in the next frame.
//   Redraw redraw_{*this, [this] { refresh(); }};
//   observe(data().player.changed, [this](int) { redraw_.schedule(); });
#pragma once

#include <functional>
#include <utility>

#include "engine/node/Node.h"

class Redraw {
 public:
  Redraw(Node& node, std::function<void()> draw) : node_(node), draw_(std::move(draw)) {}
  Redraw(const Redraw&) = delete;

  void schedule() {
    if (std::exchange(isScheduled_, true)) return;
    node_.performWithDelay(
        [this] {
          isScheduled_ = false;
          draw_();
        },
        0);
  }

 private:
  Node& node_;
  const std::function<void()> draw_;
  bool isScheduled_ = false;
};
