#include "engine/ui/ScrollView.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "engine/action/Actions.h"
#include "engine/scene/Scrollable.h"
#include "engine/ui/Control.h"

namespace {

constexpr float kFriction = 3;  // 1/s: a speed of 900 points per second moves it 300 points
constexpr float kSpring = 12;   // 1/s: how hard the ends pull back
constexpr float kMinSpeed = 8;  // points per second; slower movement isn't visible
constexpr double kSpeedAverageSeconds = 0.05;  // seconds over which the speed of a drag is averaged

// The movement of released content, along one axis. Friction slows it down between the ends, and a
// spring pulls it back from beyond them. Both are exact for any duration, so the result doesn't
// depend on the frame rate.

// Returns the remaining time if the content reaches an end.
float glide(float& offset, float& speed, float range, float time) {
  if (std::abs(speed) < kMinSpeed) speed = 0;
  if (speed == 0) return 0;
  const float end = speed > 0 ? range : 0;
  const float endFraction =
      (end - offset) * kFriction / speed;  // of the distance that the speed allows
  const float secondsUntilEnd = endFraction < 1 ? -std::log(1 - endFraction) / kFriction : time;
  const float movingSeconds = std::min(time, secondsUntilEnd),
              decay = std::exp(-kFriction * movingSeconds);
  offset = secondsUntilEnd < time ? end : offset + speed * (1 - decay) / kFriction;
  speed *= decay;
  return time - movingSeconds;
}

void springBack(float& offset, float& speed, float end, float time) {
  float excess = offset - end;
  if (excess * speed < 0)
    speed = std::copysign(std::min(std::abs(speed), kSpring * std::abs(excess)), speed);
  const float push = speed + kSpring * excess, decay = std::exp(-kSpring * time);
  excess = (excess + push * time) * decay;
  speed = (speed - kSpring * push * time) * decay;
  if (std::abs(excess) < 0.5f && std::abs(speed) < kMinSpeed) excess = speed = 0;
  offset = end + excess;
}

void coast(float& offset, float& speed, float range, bool canBounce, float time) {
  if (offset >= 0 && offset <= range) time = glide(offset, speed, range, time);
  if (time <= 0) return;
  const float end = offset < 0 || (offset <= range && speed < 0) ? 0 : range;
  if (canBounce) return springBack(offset, speed, end, time);
  offset = end;
  speed = 0;
}

// The further the content is pulled beyond its ends, the less it follows.
float pull(float offset, float delta, float range, bool canBounce, float viewLength) {
  if (range <= 0) return offset;
  if (!canBounce) return std::clamp(offset + delta, 0.f, range);
  const float excess = offset - std::clamp(offset, 0.f, range);
  if (excess * delta > 0) delta *= std::max(0.f, 1 - 2 * std::abs(excess) / viewLength);
  return offset + delta;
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
  addTouchListener();
  ScrollView::setContentSize(size);
}

ScrollView* ScrollView::findAround(const Node& node) {
  for (auto* ancestor = node.getParent(); ancestor; ancestor = ancestor->getParent())
    if (auto* view = dynamic_cast<ScrollView*>(ancestor)) return view;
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
  auto viewSize = getContentSize();
  inner_->setContentSize(
      {std::max(size.width, viewSize.width), std::max(size.height, viewSize.height)});
  auto range = getRange();
  setOffset({std::clamp(offset_.x, 0.f, range.x), std::clamp(offset_.y, 0.f, range.y)});
}

void ScrollView::setDirection(Direction direction) {
  direction_ = direction;
  setContentSize(getContentSize());  // a list arranges its rows again
}

Vec2 ScrollView::getRange() const {
  auto viewSize = getContentSize(), innerSize = getInnerSize();
  return {direction_ == Direction::Vertical ? 0 : innerSize.width - viewSize.width,
          direction_ == Direction::Horizontal ? 0 : innerSize.height - viewSize.height};
}

void ScrollView::setOffset(Vec2 offset) {
  offset_ = offset;
  inner_->setPosition(-offset.x, getContentSize().height - getInnerSize().height + offset.y);
}

void ScrollView::shift(Vec2 delta) {
  setOffset(offset_ + delta);
  reportedOffset_ += delta;
  heldOffset_ += delta;
  if (travel_) {
    travel_->from += delta;
    travel_->to += delta;
  }
}

float ScrollView::getPercent() const {
  auto range = getRange();
  if (range.y > 0) return 100 * offset_.y / range.y;
  return range.x > 0 ? 100 * offset_.x / range.x : 0;
}

void ScrollView::scrollToPercent(float percent, double seconds, bool isEased) {
  arrange();
  travelTo(getRange() * (std::clamp(percent, 0.f, 100.f) / 100), seconds, isEased);
}

void ScrollView::travelTo(Vec2 offset, double seconds, bool isEased) {
  speed_ = {};
  if (seconds <= 0) setOffset(offset);
  travel_ = {offset_, offset, seconds, isEased};
}

// --- Fingers ---

void ScrollView::addTouchListener() {
  glass_->setTouchListener({
      .began = [this](const Touch& touch) { return fingerDown(touch); },
      .moved = [this](const Touch& touch) { fingerMoved(touch); },
      .ended = [this](const Touch& touch) { fingerUp(touch, true); },
      .cancelled = [this](const Touch& touch) { fingerUp(touch, false); },
  });
  setTouchEnabled(true);  // touches that nothing in it accepts don't reach the nodes behind it
}

TouchClaim ScrollView::fingerDown(const Touch& touch) {
  if (!isTouchEnabled() || isHeld_) return TouchClaim::No;
  for (auto* view = this; view; view = findAround(*view)) {
    view->finger_.reset();
    view->isHeld_ = true;
    view->heldOffset_ = view->offset_;
    if (!view->isScrollEnabled_) continue;
    view->travel_.reset();
    view->speed_ = {};
  }
  finger_ = touch.id;
  draggedView_ = {};
  return TouchClaim::Shared;
}

void ScrollView::fingerMoved(const Touch& touch) {
  if (finger_ != touch.id) return;
  if (draggedView_) return draggedView_->drag(touch.previous, touch.point);
  float maxDistance = 0;
  for (auto* view = this; view; view = findAround(*view)) {
    const float distance = view->scrollDistance(touch.moved());
    if (distance < kTapRange || distance <= maxDistance) continue;
    maxDistance = distance;
    draggedView_ = view;
  }
  if (draggedView_) draggedView_->drag(touch.start, touch.point);
}

void ScrollView::fingerUp(const Touch& touch, bool canBeTap) {
  if (finger_ != touch.id) return;
  stopDragging();
  auto movement = touch.moved();
  if (canBeTap && !draggedView_ && std::abs(movement.x) < kTapRange &&
      std::abs(movement.y) < kTapRange)
    tapped(touch);
}

void ScrollView::stopDragging() {
  for (auto* view = this; view; view = findAround(*view)) {
    view->finger_.reset();
    if (std::exchange(view->isHeld_, false) && view->isScrollEnabled_)
      view->released(view->offset_ - view->heldOffset_, view->speed_);
  }
}

// How far a finger has moved in a direction in which the content can scroll.
float ScrollView::scrollDistance(Vec2 movement) const {
  if (!isScrollEnabled_) return 0;
  auto range = getRange();
  return std::max(range.x > 0 ? std::abs(movement.x) : 0, range.y > 0 ? std::abs(movement.y) : 0);
}

void ScrollView::drag(Vec2 from, Vec2 to) {
  travel_.reset();
  auto delta = convertToNodeSpace(to) - convertToNodeSpace(from);
  auto range = getRange();
  auto viewSize = getContentSize();
  setOffset({pull(offset_.x, -delta.x, range.x, canBounce_, viewSize.width),
             pull(offset_.y, delta.y, range.y, canBounce_, viewSize.height)});
}

// --- The mouse wheel. If the content scrolls sideways, turning it down moves to the right. ---

void ScrollView::scroll(Vec2 notches) {
  for (auto* view = this; view; view = findAround(*view)) {
    const Vec2 range = view->getRange();
    if (!view->isScrollEnabled_ || (range.x <= 0 && range.y <= 0)) continue;
    if (view->isHeld_) return;
    return view->wheeled(range.y > 0 ? Vec2{notches.x, -notches.y}
                                     : Vec2{notches.x - notches.y, 0});
  }
}

void ScrollView::wheeled(Vec2 notches) {
  constexpr float kPointsPerNotch = 90;
  const Vec2 range = getRange(), to = (travel_ ? travel_->to : offset_) + notches * kPointsPerNotch;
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
  } else if (isHeld_) {
    if (seconds > 0)
      speed_ += ((offset_ - reportedOffset_) / float(seconds) - speed_) *
                float(1 - std::exp(-seconds / kSpeedAverageSeconds));
  } else {
    auto range = getRange();
    auto offset = offset_;
    coast(offset.x, speed_.x, range.x, canBounce_, float(seconds));
    coast(offset.y, speed_.y, range.y, canBounce_, float(seconds));
    if (offset != offset_) setOffset(offset);
  }
  reportScrolling();
}

void ScrollView::travel(double seconds) {
  travel_->elapsed += seconds;
  if (travel_->elapsed >= travel_->seconds) {
    setOffset(travel_->to);
    travel_.reset();
    return arrived();
  }
  const float progress = float(travel_->elapsed / travel_->seconds);
  setOffset(travel_->from +
            (travel_->to - travel_->from) *
                (travel_->isEased ? eased(Ease::QuadraticOut, progress) : progress));
}

void ScrollView::reportScrolling() {
  const bool hasMoved = offset_ != std::exchange(reportedOffset_, offset_);
  const float percent = getPercent();
  const auto region = percent <= 0.01f    ? Region::Start
                      : percent >= 99.99f ? Region::End
                                          : Region::Between;
  const bool isNewRegion = region != std::exchange(region_, region);
  if (hasMoved) {
    isMoving_ = true;
    if (region == Region::Between) {
      callIfSet(onScroll, ScrollEvent::Scrolling);
    } else if (isNewRegion) {
      callIfSet(onScroll,
                region == Region::Start ? ScrollEvent::ReachedStart : ScrollEvent::ReachedEnd);
    }
  }
  if (isMoving_ && !isHeld_ && !travel_ && speed_ == Vec2{}) {
    isMoving_ = false;
    callIfSet(onScroll, ScrollEvent::Stopped);
  }
}

Ref<Node> ScrollView::copySelf() const { return make<ScrollView>(*this); }

void ScrollView::onCloned(const Node& original) {
  inner_ = copyOfChild(inner_, original);
  glass_ = copyOfChild(glass_, original);
  addTouchListener();
  setTouchEnabled(original.isTouchEnabled());
  onScroll = nullptr;
  travel_.reset();
  finger_.reset();
  speed_ = {};
  isHeld_ = isMoving_ = false;
}
