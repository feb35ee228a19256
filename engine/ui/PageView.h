// A list that displays one row at a time, called a page. A drag beyond the threshold, a flick or
// the program turns to another page. If pages are added or removed, the displayed one stays in
// view.
#pragma once

#include "engine/ui/ListView.h"

class PageView : public ListView {
 public:
  explicit PageView(Size size = {}, Direction direction = Direction::Horizontal);

  Node& page(size_t index) const { return row(index); }
  size_t currentIndex() const { return currentIndex_; }
  void turnTo(size_t index, double seconds = 0.3);
  // How far a drag must go to turn the page, as a fraction of the page's size. Default 0.5.
  void setMinDragFraction(float fraction) { minDragFraction_ = fraction; }
  std::function<void(size_t pageIndex)> onTurn;  // called when a new page has arrived

 protected:
  Size sizeOfRow(const Node&) const override { return getContentSize(); }
  void arrange() override;
  void handleRelease(Vec2 offsetChange, Vec2 scrollSpeed) override;
  void handleWheel(Vec2 notches) override;
  void handleAnimationEnd() override;
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  float componentAlongPages(Vec2 vector) const;  // its x or y, in the direction of the pages
  Vec2 offsetOfPage(size_t pageIndex) const;

  size_t currentIndex_ = 0;
  Weak<Node> currentPage_;  // the page with the index currentIndex_
  float minDragFraction_ = 0.5f;
  bool isTurning_ = false;
};
