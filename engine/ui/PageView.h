// A list that shows one row at a time, turned by a drag past the threshold, by a flick or by the
// program. Pages may come and go while it is shown: the one in view stays in view.
#pragma once

#include "engine/ui/ListView.h"

class PageView : public ListView {
 public:
  explicit PageView(Size size = {}, Direction direction = Direction::Horizontal);

  Node& page(size_t index) const { return row(index); }
  size_t current() const { return current_; }
  void turnTo(size_t index, double seconds = 0.3);
  void setThreshold(float part) { threshold_ = part; }  // of the page's width; 0.5 unless set
  std::function<void(size_t page)> onTurn;              // when it has arrived

 protected:
  Size roomFor(const Node&) const override { return getContentSize(); }
  void arrange() override;
  void released(Vec2 moved, Vec2 speed) override;
  void wheeled(Vec2 way) override;
  void arrived() override;
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  float lengthwise(Vec2 way) const;  // the part of it in the direction of the pages
  Vec2 placeOf(size_t page) const;

  size_t current_ = 0;
  Weak<Node> shown_;  // the page that current_ counts
  float threshold_ = 0.5f;
  bool turning_ = false;
};
