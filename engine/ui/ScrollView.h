// A view that scrolls a larger content. A finger that moves 10 points scrolls, even if it began on
// a button. If scroll views are nested, the one that can scroll in the finger's direction is moved.
#pragma once

#include <functional>
#include <optional>

#include "engine/node/Clip.h"

class ScrollView : public ClipNode {
 public:
  enum class Direction { Vertical, Horizontal, Both };
  // ReachedStart and ReachedEnd are sent once, Scrolling for each movement between the ends.
  enum class ScrollEvent { Scrolling, ReachedStart, ReachedEnd, Stopped };
  static constexpr float kMaxTapDistance = 10;  // a finger that has moved this far doesn't tap

  explicit ScrollView(Size size = {}, Direction direction = Direction::Vertical);

  // The node that scrolls; screens add their nodes to it.
  Node& innerNode() const { return *innerNode_; }
  // These work on the content, as if its nodes were direct children of the view.
  Node* findChild(std::string_view path) const override { return innerNode_->findChild(path); }
  void removeAllChildren() override { innerNode_->removeAllChildren(); }
  void setMinInnerSize(Size size);  // never smaller than the view
  Size getInnerSize() const { return innerNode_->getContentSize(); }
  void setContentSize(Size size) override;  // the size of the view itself
  void setDirection(Direction direction);
  Direction getDirection() const { return direction_; }
  void setBounce(bool canBounce) { canBounce_ = canBounce; }  // can be dragged beyond its ends
  void setScrollEnabled(bool enabled) { isScrollEnabled_ = enabled; }  // by the player

  // 0 is the start (top or left), 100 the end. This is also correct directly after the content has
  // changed.
  void scrollToPercent(float percent, double seconds = 0.3, bool isEased = true);
  void jumpToPercent(float percent) { scrollToPercent(percent, 0); }
  float getPercent() const;
  std::function<void(ScrollEvent)> onScroll;

  // The nearest scroll view that contains the node, or null.
  static ScrollView* findContaining(const Node& node);
  // For a control in the view that is dragged itself, such as a slider. The current touch then
  // doesn't scroll.
  void stopDragging();

 protected:
  // An offset is how far the content has been scrolled, to the right and down.
  Vec2 getMaxOffset() const;
  void scrollToOffset(Vec2 offset, double seconds, bool isEased = true);
  void shiftOffsets(Vec2 delta);  // after a change of the content before the visible part
  virtual bool isInView(const Node& /*child*/) const { return true; }  // for a child of innerNode()
  virtual void arrange() {}  // arranges the content again if it has changed
  // Called when the finger is lifted. The offset has changed by this much since the touch began.
  virtual void handleRelease(Vec2 /*offsetChange*/, Vec2 /*scrollSpeed*/) {}
  virtual void handleAnimationEnd() {}     // called at the end of an animated scroll
  virtual void handleTap(const Touch&) {}  // called for a tap anywhere in the view

  virtual void handleWheel(Vec2 notches);  // by so many notches, where the content can scroll

  void onEnter() override;
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  struct Content;
  struct TouchLayer;
  struct ScrollAnimation {
    Vec2 from, to;
    double seconds;
    bool isEased;
    double elapsed = 0;
  };
  enum class Region { Start, Between, End };

  void addTouchListener();
  void scroll(Vec2 notches);
  TouchClaim handleFingerDown(const Touch& touch);
  void handleFingerMove(const Touch& touch);
  void handleFingerUp(const Touch& touch, bool canBeTap);
  float scrollableDistance(Vec2 movement) const;
  void drag(Vec2 from, Vec2 to);
  void setOffset(Vec2 offset);
  void advance(double seconds);
  void advanceAnimation(double seconds);
  void reportScrolling();

  Ref<Node> innerNode_;
  Ref<Node> touchLayer_;  // in front of the content: gets each touch first, but never claims it
  Direction direction_;
  bool canBounce_ = true, isScrollEnabled_ = true;
  Size requestedInnerSize_;  // as it was set; getInnerSize() may be larger

  Vec2 offset_, speed_;
  std::optional<ScrollAnimation> animation_;
  std::optional<int> trackedTouchId_;  // only set in the innermost view under the finger
  Weak<ScrollView> draggedView_;       // the view that it scrolls: this one or one around it
  bool isFingerDown_ = false;          // a finger is down, in this view or in one inside it

  Vec2 offsetAtTouchStart_;   // the offset when the finger came down
  Vec2 previousFrameOffset_;  // the offset at the end of the previous frame
  Region region_ = Region::Start;
  bool isMoving_ = false;
};
