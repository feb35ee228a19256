// A view on content that is larger than it is. Whatever lies in it, buttons too, a finger that
// moves 10 points scrolls; of views inside one another, the one that goes the finger's way.
#pragma once

#include <functional>
#include <optional>

#include "engine/draw/Clip.h"

class ScrollView : public ClipNode {
 public:
  enum class Direction { Vertical, Horizontal, Both };
  // An end is told once, when it is reached; Scrolling is for the way between.
  enum class ScrollEvent { Scrolling, ReachedStart, ReachedEnd, Stopped };
  static constexpr float kTapRange = 10;  // a finger that moved this far does not tap

  explicit ScrollView(Size size = {}, Direction direction = Direction::Vertical);

  Node& inner() const { return *inner_; }  // what scrolls; screens add their nodes to it
  // They count as its own children: by their names, and when all are to go.
  Node* findChild(std::string_view path) const override { return inner_->findChild(path); }
  void removeAllChildren() override { inner_->removeAllChildren(); }
  void setInnerSize(Size size);  // never smaller than the view
  Size getInnerSize() const { return inner_->getContentSize(); }
  void setContentSize(Size size) override;
  void setDirection(Direction direction);
  Direction getDirection() const { return direction_; }
  void setBounce(bool bounce) { bounce_ = bounce; }  // may be dragged past its ends, and comes back
  void setScrollEnabled(bool enabled) { scrollEnabled_ = enabled; }  // by the finger

  // 0 is the start (top, left), 100 the end. A jump right after filling lands where it should.
  void scrollToPercent(float percent, double seconds = 0.3, bool eased = true);
  void jumpToPercent(float percent) { scrollToPercent(percent, 0); }
  float getPercent() const;
  std::function<void(ScrollEvent)> onScroll;

  // The nearest view that a node can be scrolled in, or null.
  static ScrollView* findAround(const Node& node);
  // For what drags by itself inside the view: the finger that is down scrolls nothing.
  void leaveFinger();

 protected:
  // Offsets say how far the content has been scrolled, to the right and down.
  Vec2 getRange() const;  // the largest offset
  void travelTo(Vec2 offset, double seconds, bool eased = true);
  void shift(Vec2 by);  // the content has changed before the part that is seen
  virtual bool isInView(const Node& /*child*/) const { return true; }  // one of inner()
  virtual void arrange() {}  // puts the content in order where it has changed
  virtual void released(Vec2 /*moved*/, Vec2 /*speed*/) {}  // by a finger that has let go
  virtual void arrived() {}                                 // at the end of a travel
  virtual void tapped(const Touch&) {}  // anywhere in the view, whatever lies there

  virtual void wheeled(Vec2 way);  // by so many notches, where the content can go

  void onEnter() override;
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  struct Content;
  struct Glass;
  struct Travel {
    Vec2 from, to;
    double seconds;
    bool eased;
    double spent = 0;
  };
  enum class Place { Start, Between, End };

  void listen();
  void scroll(Vec2 notches);
  TouchClaim fingerDown(const Touch& touch);
  void fingerMoved(const Touch& touch);
  void fingerUp(const Touch& touch, bool tap);
  float along(Vec2 moved) const;
  void drag(Vec2 from, Vec2 to);
  void setOffset(Vec2 offset);
  void advance(double seconds);
  void travel(double seconds);
  void report();

  Ref<Node> inner_;
  Ref<Node> glass_;  // lies over the content and sees every finger first, without holding it
  Direction direction_;
  bool bounce_ = true, scrollEnabled_ = true;
  Size innerSize_;  // as it was asked for

  Vec2 offset_, speed_;
  std::optional<Travel> travel_;
  std::optional<int> finger_;  // the innermost view under a finger leads it
  Weak<ScrollView> dragged_;   // by that finger: this view or one around it
  bool held_ = false;          // there is a finger, here or in a view inside

  Vec2 heldAt_;  // the offset when it came down
  Vec2 seen_;    // the offset at the last report
  Place place_ = Place::Start;
  bool moving_ = false;
};
