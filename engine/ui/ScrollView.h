// A view that scrolls a larger content. A finger that moves 10 points scrolls, even if it began on
// a button. If scroll views are nested, the one that can scroll in the finger's direction is moved.
#pragma once

#include <functional>
#include <optional>

#include "engine/draw/Clip.h"

class ScrollView : public ClipNode {
 public:
  enum class Direction { Vertical, Horizontal, Both };
  // ReachedStart and ReachedEnd are sent once, Scrolling for each movement between the ends.
  enum class ScrollEvent { Scrolling, ReachedStart, ReachedEnd, Stopped };
  static constexpr float kTapRange = 10;  // a finger that has moved this far doesn't tap

  explicit ScrollView(Size size = {}, Direction direction = Direction::Vertical);

  Node& inner() const { return *inner_; }  // the node that scrolls; screens add their nodes to it
  // These work on the content, as if its nodes were direct children of the view.
  Node* findChild(std::string_view path) const override { return inner_->findChild(path); }
  void removeAllChildren() override { inner_->removeAllChildren(); }
  void setInnerSize(Size size);  // never smaller than the view
  Size getInnerSize() const { return inner_->getContentSize(); }
  void setContentSize(Size size) override;
  void setDirection(Direction direction);
  Direction getDirection() const { return direction_; }
  void setBounce(bool canBounce) { canBounce_ = canBounce; }  // can be dragged beyond its ends
  void setScrollEnabled(bool enabled) { isScrollEnabled_ = enabled; }  // by touches

  // 0 is the start (top or left), 100 the end. This is also correct directly after the content has
  // changed.
  void scrollToPercent(float percent, double seconds = 0.3, bool isEased = true);
  void jumpToPercent(float percent) { scrollToPercent(percent, 0); }
  float getPercent() const;
  std::function<void(ScrollEvent)> onScroll;

  // The nearest scroll view that contains the node, or null.
  static ScrollView* findAround(const Node& node);
  // For a control in the view that is dragged itself, such as a slider. The current touch then
  // doesn't scroll.
  void stopDragging();

 protected:
  // An offset is how far the content has been scrolled, to the right and down.
  Vec2 getRange() const;  // the largest offset
  void travelTo(Vec2 offset, double seconds, bool isEased = true);
  void shift(Vec2 delta);  // after a change of the content before the visible part
  virtual bool isInView(const Node& /*child*/) const { return true; }  // for a child of inner()
  virtual void arrange() {}  // arranges the content again if it has changed
  virtual void released(Vec2 /*moved*/, Vec2 /*speed*/) {}  // called when a finger is released
  virtual void arrived() {}             // called at the end of an animated scroll
  virtual void tapped(const Touch&) {}  // called for a tap anywhere in the view

  virtual void wheeled(Vec2 notches);  // by so many notches, where the content can scroll

  void onEnter() override;
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  struct Content;
  struct Glass;
  struct Travel {
    Vec2 from, to;
    double seconds;
    bool isEased;
    double elapsed = 0;
  };
  enum class Region { Start, Between, End };

  void addTouchListener();
  void scroll(Vec2 notches);
  TouchClaim fingerDown(const Touch& touch);
  void fingerMoved(const Touch& touch);
  void fingerUp(const Touch& touch, bool canBeTap);
  float scrollDistance(Vec2 movement) const;
  void drag(Vec2 from, Vec2 to);
  void setOffset(Vec2 offset);
  void advance(double seconds);
  void travel(double seconds);
  void reportScrolling();

  Ref<Node> inner_;
  Ref<Node> glass_;  // in front of the content: gets each touch first, but never claims it
  Direction direction_;
  bool canBounce_ = true, isScrollEnabled_ = true;
  Size innerSize_;  // as it was set

  Vec2 offset_, speed_;
  std::optional<Travel> travel_;
  std::optional<int> finger_;     // only set in the innermost view under the finger
  Weak<ScrollView> draggedView_;  // the view that it scrolls: this one or one around it
  bool isHeld_ = false;           // a finger is down, in this view or in one inside it

  Vec2 heldOffset_;      // the offset when the finger came down
  Vec2 reportedOffset_;  // the offset at the last report
  Region region_ = Region::Start;
  bool isMoving_ = false;
};
