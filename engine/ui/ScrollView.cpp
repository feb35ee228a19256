#include "engine/ui/ScrollView.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "engine/action/Actions.h"
#include "engine/scene/Scrollable.h"
#include "engine/ui/Control.h"

namespace {

constexpr float kFriction = 3;         // 1/s: a speed of 900 points per second moves it 300 points
constexpr float kSpring = 12;          // 1/s: how hard the ends pull back
constexpr float kSlow = 8;             // points per second; slower movement isn't visible
constexpr double kSpeedMemory = 0.05;  // seconds over which the speed of a drag is averaged

// The movement of released content, along one axis. Friction slows it down between the ends, and a
// spring pulls it back from beyond them. Both are exact for any duration, so the result doesn't
// depend on the frame rate.

// Returns the remaining time if the content reaches an end.
float glide(float& at, float& speed, float range, float time) {
  if (std::abs(speed) < kSlow) speed = 0;
  if (speed == 0) return 0;
  const float end = speed > 0 ? range : 0;
  const float part = (end - at) * kFriction / speed;  // of the distance that the speed allows
  const float untilEnd = part < 1 ? -std::log(1 - part) / kFriction : time;
  const float moving = std::min(time, untilEnd), kept = std::exp(-kFriction * moving);
  at = untilEnd < time ? end : at + speed * (1 - kept) / kFriction;
  speed *= kept;
  return time - moving;
}

void springBack(float& at, float& speed, float end, float time) {
  float out = at - end;
  if (out * speed < 0)
    speed = std::copysign(std::min(std::abs(speed), kSpring * std::abs(out)), speed);
  const float push = speed + kSpring * out, kept = std::exp(-kSpring * time);
  out = (out + push * time) * kept;
  speed = (speed - kSpring * push * time) * kept;
  if (std::abs(out) < 0.5f && std::abs(speed) < kSlow) out = speed = 0;
  at = end + out;
}

void coast(float& at, float& speed, float range, bool bounce, float time) {
  if (at >= 0 && at <= range) time = glide(at, speed, range, time);
  if (time <= 0) return;
  const float end = at < 0 || (at <= range && speed < 0) ? 0 : range;
  if (bounce) return springBack(at, speed, end, time);
  at = end;
  speed = 0;
}

// The further the content is pulled beyond its ends, the less it follows.
float pull(float at, float delta, float range, bool bounce, float view) {
  if (range <= 0) return at;
  if (!bounce) return std::clamp(at + delta, 0.f, range);
  const float beyond = at - std::clamp(at, 0.f, range);
  if (beyond * delta > 0) delta *= std::max(0.f, 1 - 2 * std::abs(beyond) / view);
  return at + delta;
}

}  // namespace

// The node that scrolls. It draws only the children that are in view.
struct ScrollView::Content : Node {
  bool showsChild(const Node& child) const override {
    return static_cast<const ScrollView*>(getParent())->isInView(child);
  }
  Ref<Node> copySelf() const override { return make<Content>(*this); }
};

// A transparent node in front of the content. It gets the touches and the mouse wheel.
struct ScrollView::Glass : Node, Scrollable {
  void scroll(Vec2 notches) override { static_cast<ScrollView*>(getParent())->scroll(notches); }
  Ref<Node> copySelf() const override { return make<Glass>(*this); }
};

ScrollView::ScrollView(Size size, Direction direction)
    : inner_(make<Content>()), glass_(make<Glass>()), direction_(direction) {
  addChild(inner_);
  addChild(glass_, INT_MAX);
  listen();
  ScrollView::setContentSize(size);
}

ScrollView* ScrollView::findAround(const Node& node) {
  for (auto* above = node.getParent(); above; above = above->getParent())
    if (auto* view = dynamic_cast<ScrollView*>(above)) return view;
  return nullptr;
}

// --- The content and its place ---

void ScrollView::setContentSize(Size size) {
  Node::setContentSize(size);
  glass_->setContentSize(size);
  setInnerSize(innerSize_);
}

void ScrollView::setInnerSize(Size size) {
  innerSize_ = size;
  auto view = getContentSize();
  inner_->setContentSize({std::max(size.width, view.width), std::max(size.height, view.height)});
  auto range = getRange();
  setOffset({std::clamp(offset_.x, 0.f, range.x), std::clamp(offset_.y, 0.f, range.y)});
}

void ScrollView::setDirection(Direction direction) {
  direction_ = direction;
  setContentSize(getContentSize());  // a list arranges its rows again
}

Vec2 ScrollView::getRange() const {
  auto view = getContentSize(), inner = getInnerSize();
  return {direction_ == Direction::Vertical ? 0 : inner.width - view.width,
          direction_ == Direction::Horizontal ? 0 : inner.height - view.height};
}

void ScrollView::setOffset(Vec2 offset) {
  offset_ = offset;
  inner_->setPosition(-offset.x, getContentSize().height - getInnerSize().height + offset.y);
}

void ScrollView::shift(Vec2 by) {
  setOffset(offset_ + by);
  seen_ += by;
  heldAt_ += by;
  if (travel_) {
    travel_->from += by;
    travel_->to += by;
  }
}

float ScrollView::getPercent() const {
  auto range = getRange();
  if (range.y > 0) return 100 * offset_.y / range.y;
  return range.x > 0 ? 100 * offset_.x / range.x : 0;
}

void ScrollView::scrollToPercent(float percent, double seconds, bool eased) {
  arrange();
  travelTo(getRange() * (std::clamp(percent, 0.f, 100.f) / 100), seconds, eased);
}

void ScrollView::travelTo(Vec2 offset, double seconds, bool eased) {
  speed_ = {};
  if (seconds <= 0) setOffset(offset);
  travel_ = {offset_, offset, seconds, eased};
}

// --- Fingers ---

void ScrollView::listen() {
  glass_->setTouchListener({
      .began = [this](const Touch& touch) { return fingerDown(touch); },
      .moved = [this](const Touch& touch) { fingerMoved(touch); },
      .ended = [this](const Touch& touch) { fingerUp(touch, true); },
      .cancelled = [this](const Touch& touch) { fingerUp(touch, false); },
  });
  setTouchEnabled(true);  // touches that nothing in it accepts don't reach the nodes behind it
}

TouchClaim ScrollView::fingerDown(const Touch& touch) {
  if (!isTouchEnabled() || held_) return TouchClaim::No;
  for (auto* view = this; view; view = findAround(*view)) {
    view->finger_.reset();
    view->held_ = true;
    view->heldAt_ = view->offset_;
    if (!view->scrollEnabled_) continue;
    view->travel_.reset();
    view->speed_ = {};
  }
  finger_ = touch.id;
  dragged_ = {};
  return TouchClaim::Shared;
}

void ScrollView::fingerMoved(const Touch& touch) {
  if (finger_ != touch.id) return;
  if (dragged_) return dragged_->drag(touch.previous, touch.point);
  float most = 0;
  for (auto* view = this; view; view = findAround(*view)) {
    const float way = view->along(touch.moved());
    if (way < kTapRange || way <= most) continue;
    most = way;
    dragged_ = view;
  }
  if (dragged_) dragged_->drag(touch.start, touch.point);
}

void ScrollView::fingerUp(const Touch& touch, bool tap) {
  if (finger_ != touch.id) return;
  stopDragging();
  auto moved = touch.moved();
  if (tap && !dragged_ && std::abs(moved.x) < kTapRange && std::abs(moved.y) < kTapRange)
    tapped(touch);
}

void ScrollView::stopDragging() {
  for (auto* view = this; view; view = findAround(*view)) {
    view->finger_.reset();
    if (std::exchange(view->held_, false) && view->scrollEnabled_)
      view->released(view->offset_ - view->heldAt_, view->speed_);
  }
}

// How far a finger has moved in a direction in which the content can scroll.
float ScrollView::along(Vec2 moved) const {
  if (!scrollEnabled_) return 0;
  auto range = getRange();
  return std::max(range.x > 0 ? std::abs(moved.x) : 0, range.y > 0 ? std::abs(moved.y) : 0);
}

void ScrollView::drag(Vec2 from, Vec2 to) {
  travel_.reset();
  auto delta = convertToNodeSpace(to) - convertToNodeSpace(from);
  auto range = getRange();
  auto view = getContentSize();
  setOffset({pull(offset_.x, -delta.x, range.x, bounce_, view.width),
             pull(offset_.y, delta.y, range.y, bounce_, view.height)});
}

// --- The mouse wheel. If the content scrolls sideways, turning it down moves to the right. ---

void ScrollView::scroll(Vec2 notches) {
  for (auto* view = this; view; view = findAround(*view)) {
    const Vec2 range = view->getRange();
    if (!view->scrollEnabled_ || (range.x <= 0 && range.y <= 0)) continue;
    if (view->held_) return;
    return view->wheeled(range.y > 0 ? Vec2{notches.x, -notches.y}
                                     : Vec2{notches.x - notches.y, 0});
  }
}

void ScrollView::wheeled(Vec2 way) {
  constexpr float kNotch = 90;
  const Vec2 range = getRange(), to = (travel_ ? travel_->to : offset_) + way * kNotch;
  travelTo({std::clamp(to.x, 0.f, range.x), std::clamp(to.y, 0.f, range.y)}, 0.15);
}

// --- Each frame ---

void ScrollView::onEnter() {
  glass_->scheduleUpdate([this](double seconds) { advance(seconds); });
}

void ScrollView::advance(double seconds) {
  arrange();
  if (travel_) {
    travel(seconds);
  } else if (held_) {
    if (seconds > 0)
      speed_ += ((offset_ - seen_) / float(seconds) - speed_) *
                float(1 - std::exp(-seconds / kSpeedMemory));
  } else {
    auto range = getRange();
    auto offset = offset_;
    coast(offset.x, speed_.x, range.x, bounce_, float(seconds));
    coast(offset.y, speed_.y, range.y, bounce_, float(seconds));
    if (offset != offset_) setOffset(offset);
  }
  report();
}

void ScrollView::travel(double seconds) {
  travel_->spent += seconds;
  if (travel_->spent >= travel_->seconds) {
    setOffset(travel_->to);
    travel_.reset();
    return arrived();
  }
  const float part = float(travel_->spent / travel_->seconds);
  setOffset(travel_->from + (travel_->to - travel_->from) *
                                (travel_->eased ? eased(Ease::QuadraticOut, part) : part));
}

void ScrollView::report() {
  const bool moved = offset_ != std::exchange(seen_, offset_);
  const float percent = getPercent();
  const auto place = percent <= 0.01f    ? Place::Start
                     : percent >= 99.99f ? Place::End
                                         : Place::Between;
  const bool reached = place != std::exchange(place_, place);
  if (moved) {
    moving_ = true;
    if (place == Place::Between) {
      callIfSet(onScroll, ScrollEvent::Scrolling);
    } else if (reached) {
      callIfSet(onScroll,
                place == Place::Start ? ScrollEvent::ReachedStart : ScrollEvent::ReachedEnd);
    }
  }
  if (moving_ && !held_ && !travel_ && speed_ == Vec2{}) {
    moving_ = false;
    callIfSet(onScroll, ScrollEvent::Stopped);
  }
}

Ref<Node> ScrollView::copySelf() const { return make<ScrollView>(*this); }

void ScrollView::onCloned(const Node& original) {
  inner_ = copyOfChild(inner_, original);
  glass_ = copyOfChild(glass_, original);
  listen();
  setTouchEnabled(original.isTouchEnabled());
  onScroll = nullptr;
  travel_.reset();
  finger_.reset();
  speed_ = {};
  held_ = moving_ = false;
}
