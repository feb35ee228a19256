// A list that displays one row at a time, called a page. A drag beyond the threshold, a flick or
// the program turns to another page. If pages are added or removed, the displayed one stays in
// view.
#pragma once

#include "engine/ui/ListView.h"

class PageView : public ListView {
 public:
  explicit PageView(Size size = {}, Direction direction = Direction::Horizontal);

  Node& page(size_t index) const { return row(index); }
  size_t current() const { return current_; }
  void turnTo(size_t index, double seconds = 0.3);
  void setThreshold(float fraction) { threshold_ = fraction; }  // of the page's width; default 0.5
  std::function<void(size_t page)> onTurn;  // called when a new page has arrived

 protected:
  Size spaceFor(const Node&) const override { return getContentSize(); }
  void arrange() override;
  void released(Vec2 moved, Vec2 speed) override;
  void wheeled(Vec2 notches) override;
  void arrived() override;
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  float alongPages(Vec2 movement) const;  // the part of it in the direction of the pages
  Vec2 offsetOf(size_t page) const;

  size_t current_ = 0;
  Weak<Node> currentPage_;  // the page with the index current_
  float threshold_ = 0.5f;
  bool isTurning_ = false;
};
