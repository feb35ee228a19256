/*
 * Scrolls an inner node by changing its offset, through fingers, the mouse wheel or an animation.
 * A transparent layer in front receives the input and schedules advance(). In each frame that
 * plays the animation, measures the speed of the finger or lets released content glide and spring
 * back, and then reports the events. A touch is tracked by the innermost view, which looks through
 * itself and the views around it for the one to drag.
 */
#include "engine/ui/ScrollView.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "engine/node/Actions.h"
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
float slowDown(float& offset, float& speed, float maxOffset, float seconds) {
  // Makes the speed exactly 0, which reportScrolling() needs to send Stopped.
  if (std::abs(speed) < kMinSpeed) speed = 0;
  if (speed == 0) return 0;
  const float endOffset = speed > 0 ? maxOffset : 0;
  // Friction lets the content go speed / kFriction further. At 900 points per second that is 300
  // points, so an end 150 points away gives 0.5 and is reached after ln 2 / 3 = 0.23 seconds. From
  // 1 on, the end isn't reached.
  const float fractionUntilEnd =
      (endOffset - offset) * kFriction / speed;  // of the distance that the speed allows
  const float secondsUntilEnd =
      fractionUntilEnd < 1 ? -std::log(1 - fractionUntilEnd) / kFriction : seconds;
  const float movingSeconds = std::min(seconds, secondsUntilEnd),
              decay = std::exp(-kFriction * movingSeconds);
  offset = secondsUntilEnd < seconds ? endOffset : offset + speed * (1 - decay) / kFriction;
  speed *= decay;
  return seconds - movingSeconds;
}

// A critically damped spring, which returns without swinging. Content that passes the end at 900
// points per second gets about 28 points beyond it, after 1/12 second.
void springBack(float& offset, float& speed, float endOffset, float seconds) {
  float excess = offset - endOffset;
  // Limits the speed of the return, as a faster one would overshoot the end. At 10 points beyond
  // it, 120 points per second are left at most.
  if (excess * speed < 0)
    speed = std::copysign(std::min(std::abs(speed), kSpring * std::abs(excess)), speed);
  const float undampedSpeed = speed + kSpring * excess, decay = std::exp(-kSpring * seconds);
  excess = (excess + undampedSpeed * seconds) * decay;
  speed = (speed - kSpring * undampedSpeed * seconds) * decay;
  // The decay alone would only approach the end and never arrive.
  if (std::abs(excess) < 0.5f && std::abs(speed) < kMinSpeed) excess = speed = 0;
  offset = endOffset + excess;
}

// Glides while the content is between the ends and gives the rest of the time to the spring, so
// one frame can contain both.
void continueMovement(float& offset, float& speed, float maxOffset, bool canBounce, float seconds) {
  if (offset >= 0 && offset <= maxOffset) seconds = slowDown(offset, speed, maxOffset, seconds);
  if (seconds <= 0) return;
  const float endOffset = offset < 0 || (offset <= maxOffset && speed < 0) ? 0 : maxOffset;
  if (canBounce) return springBack(offset, speed, endOffset, seconds);
  offset = endOffset;
  speed = 0;
}

// The further the content is pulled beyond its ends, the less it follows.
float draggedOffset(float offset, float delta, float maxOffset, bool canBounce, float viewLength) {
  if (maxOffset <= 0) return offset;
  if (!canBounce) return std::clamp(offset + delta, 0.f, maxOffset);
  const float excess = offset - std::clamp(offset, 0.f, maxOffset);
  // In a view 400 points high, content that is 100 points beyond its end follows by half, and at
  // 200 points no longer. Movement back isn't reduced.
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
struct ScrollView::TouchLayer : Node, Scrollable {
  void scroll(Vec2 notches) override { static_cast<ScrollView*>(getParent())->scroll(notches); }
  Ref<Node> copySelf() const override { return make<TouchLayer>(*this); }
};

ScrollView::ScrollView(Size size, Direction direction)
    : innerNode_(make<Content>()), touchLayer_(make<TouchLayer>()), direction_(direction) {
  addChild(innerNode_);
  addChild(touchLayer_, INT_MAX);
  addTouchListener();
  ScrollView::setContentSize(size);
}

ScrollView* ScrollView::findContaining(const Node& node) {
  for (auto* ancestor = node.getParent(); ancestor; ancestor = ancestor->getParent())
    if (auto* view = dynamic_cast<ScrollView*>(ancestor)) return view;
  return nullptr;
}

// --- The content and its place ---

void ScrollView::setContentSize(Size size) {
  Node::setContentSize(size);
  touchLayer_->setContentSize(size);
  // Starts from the requested size, so that the content can shrink again: 300 requested in a view
  // of 500 gives 500, but 300 once the view is only 200 high.
  setMinInnerSize(requestedInnerSize_);
}

void ScrollView::setMinInnerSize(Size size) {
  requestedInnerSize_ = size;
  auto viewSize = getContentSize();
  innerNode_->setContentSize(
      {std::max(size.width, viewSize.width), std::max(size.height, viewSize.height)});
  auto maxOffset = getMaxOffset();
  // Needed even if the offset stays the same, as the position depends on both heights.
  setOffset({std::clamp(offset_.x, 0.f, maxOffset.x), std::clamp(offset_.y, 0.f, maxOffset.y)});
}

void ScrollView::setDirection(Direction direction) {
  direction_ = direction;
  setContentSize(getContentSize());  // a list arranges its rows again
}

Vec2 ScrollView::getMaxOffset() const {
  auto viewSize = getContentSize(), innerSize = getInnerSize();
  return {direction_ == Direction::Vertical ? 0 : innerSize.width - viewSize.width,
          direction_ == Direction::Horizontal ? 0 : innerSize.height - viewSize.height};
}

void ScrollView::setOffset(Vec2 offset) {
  offset_ = offset;
  // Y points up, so content 1000 high in a view of 400 is at y = -600 at the start, and at 0 when
  // it is scrolled by 600.
  innerNode_->setPosition(-offset.x, getContentSize().height - getInnerSize().height + offset.y);
}

// Moves the remembered offsets along, so that the shift counts neither as scrolling nor as speed,
// and a running animation keeps its distance.
void ScrollView::shiftOffsets(Vec2 delta) {
  setOffset(offset_ + delta);
  previousFrameOffset_ += delta;
  offsetAtTouchStart_ += delta;
  if (animation_) {
    animation_->from += delta;
    animation_->to += delta;
  }
}

// The vertical direction takes precedence. Beyond the ends the result leaves the range: an offset
// of -20 out of 400 gives -5.
float ScrollView::getPercent() const {
  auto maxOffset = getMaxOffset();
  if (maxOffset.y > 0) return 100 * offset_.y / maxOffset.y;
  return maxOffset.x > 0 ? 100 * offset_.x / maxOffset.x : 0;
}

void ScrollView::scrollToPercent(float percent, double seconds, bool isEased) {
  arrange();
  scrollToOffset(getMaxOffset() * (std::clamp(percent, 0.f, 100.f) / 100), seconds, isEased);
}

void ScrollView::scrollToOffset(Vec2 offset, double seconds, bool isEased) {
  speed_ = {};
  if (seconds <= 0) setOffset(offset);
  // Set even without a duration: the next advance() finds it finished and calls
  // handleAnimationEnd().
  animation_ = {offset_, offset, seconds, isEased};
}

// --- Fingers ---

void ScrollView::addTouchListener() {
  touchLayer_->setTouchListener({
      .began = [this](const Touch& touch) { return handleFingerDown(touch); },
      .moved = [this](const Touch& touch) { handleFingerMove(touch); },
      .ended = [this](const Touch& touch) { handleFingerUp(touch, true); },
      .cancelled = [this](const Touch& touch) { handleFingerUp(touch, false); },
  });
  setTouchEnabled(true);  // touches that nothing in it accepts don't reach the nodes behind it
}

TouchClaim ScrollView::handleFingerDown(const Touch& touch) {
  if (!isTouchEnabled() || isFingerDown_) return TouchClaim::No;
  // If a view around this one already tracks the touch, it gives it up here. If it is asked later,
  // isFingerDown_ makes it refuse. Either way the innermost view keeps the touch.
  for (auto* view = this; view; view = findContaining(*view)) {
    view->trackedTouchId_.reset();
    view->isFingerDown_ = true;
    view->offsetAtTouchStart_ = view->offset_;
    if (!view->isScrollEnabled_) continue;
    view->animation_.reset();
    view->speed_ = {};
  }
  trackedTouchId_ = touch.id;
  draggedView_ = {};
  return TouchClaim::Shared;
}

void ScrollView::handleFingerMove(const Touch& touch) {
  if (trackedTouchId_ != touch.id) return;
  if (draggedView_) return draggedView_->drag(touch.previousPoint, touch.point);
  float maxDistance = 0;
  for (auto* view = this; view; view = findContaining(*view)) {
    const float distance = view->scrollableDistance(touch.movementSinceStart());
    // If a finger moves 12 points sideways and 4 down, a vertical view leaves it to a horizontal
    // one around it. At equal distances the inner view wins.
    if (distance < kMaxTapDistance || distance <= maxDistance) continue;
    maxDistance = distance;
    draggedView_ = view;
  }
  // Begins at the start point, so the content catches up with the finger.
  if (draggedView_) draggedView_->drag(touch.startPoint, touch.point);
}

void ScrollView::handleFingerUp(const Touch& touch, bool canBeTap) {
  if (trackedTouchId_ != touch.id) return;
  stopDragging();
  auto movement = touch.movementSinceStart();
  // stopDragging() leaves draggedView_ set, so it still tells whether this touch has scrolled. The
  // distance counts too, as sideways movement in a vertical view drags nothing but is no tap.
  if (canBeTap && !draggedView_ && std::abs(movement.x) < kMaxTapDistance &&
      std::abs(movement.y) < kMaxTapDistance)
    handleTap(touch);
}

void ScrollView::stopDragging() {
  for (auto* view = this; view; view = findContaining(*view)) {
    view->trackedTouchId_.reset();
    // A second call finds isFingerDown_ false and doesn't report the release again.
    if (std::exchange(view->isFingerDown_, false) && view->isScrollEnabled_)
      view->handleRelease(view->offset_ - view->offsetAtTouchStart_, view->speed_);
  }
}

// How far a finger has moved in a direction in which the content can scroll.
float ScrollView::scrollableDistance(Vec2 movement) const {
  if (!isScrollEnabled_) return 0;
  auto maxOffset = getMaxOffset();
  return std::max(maxOffset.x > 0 ? std::abs(movement.x) : 0,
                  maxOffset.y > 0 ? std::abs(movement.y) : 0);
}

void ScrollView::drag(Vec2 from, Vec2 to) {
  animation_.reset();
  auto delta = convertToNodeSpace(to) - convertToNodeSpace(from);
  auto maxOffset = getMaxOffset();
  auto viewSize = getContentSize();
  // The offset grows when the finger moves left or up.
  setOffset({draggedOffset(offset_.x, -delta.x, maxOffset.x, canBounce_, viewSize.width),
             draggedOffset(offset_.y, delta.y, maxOffset.y, canBounce_, viewSize.height)});
}

// --- The mouse wheel. If the content scrolls sideways, turning it down moves to the right. ---

void ScrollView::scroll(Vec2 notches) {
  for (auto* view = this; view; view = findContaining(*view)) {
    const Vec2 maxOffset = view->getMaxOffset();
    // A view that has nothing to scroll leaves the wheel to the one around it.
    if (!view->isScrollEnabled_ || (maxOffset.x <= 0 && maxOffset.y <= 0)) continue;
    if (view->isFingerDown_) return;
    return view->handleWheel(maxOffset.y > 0 ? Vec2{notches.x, -notches.y}
                                             : Vec2{notches.x - notches.y, 0});
  }
}

void ScrollView::handleWheel(Vec2 notches) {
  constexpr float kPointsPerNotch = 90;
  // Notches add to the target of a running animation, so three quick ones scroll 270 points in
  // all.
  const Vec2 maxOffset = getMaxOffset(),
             target = (animation_ ? animation_->to : offset_) + notches * kPointsPerNotch;
  scrollToOffset({std::clamp(target.x, 0.f, maxOffset.x), std::clamp(target.y, 0.f, maxOffset.y)},
                 0.15);
}

// --- Each frame ---

void ScrollView::onEnter() {
  touchLayer_->scheduleUpdate([this](double seconds) { advance(seconds); });
}

void ScrollView::advance(double seconds) {
  // Comes first, as the steps below need the ends of the current content.
  arrange();
  if (animation_) {
    advanceAnimation(seconds);
  } else if (isFingerDown_) {
    // A moving average: a frame of 1/60 second takes in 1 - e^(-1/3) = 28% of the difference to
    // the newest speed. If the finger rests before it is lifted, the speed fades and the content
    // hardly glides on.
    if (seconds > 0)
      speed_ += ((offset_ - previousFrameOffset_) / float(seconds) - speed_) *
                float(1 - std::exp(-seconds / kSpeedAverageSeconds));
  } else {
    auto maxOffset = getMaxOffset();
    auto offset = offset_;
    continueMovement(offset.x, speed_.x, maxOffset.x, canBounce_, float(seconds));
    continueMovement(offset.y, speed_.y, maxOffset.y, canBounce_, float(seconds));
    if (offset != offset_) setOffset(offset);
  }
  reportScrolling();
}

void ScrollView::advanceAnimation(double seconds) {
  animation_->elapsed += seconds;
  // Checked before the division below, which a duration of 0 therefore never reaches.
  if (animation_->elapsed >= animation_->seconds) {
    setOffset(animation_->to);
    // Reset before the call, so that the handler can start another scroll.
    animation_.reset();
    return handleAnimationEnd();
  }
  const float progress = float(animation_->elapsed / animation_->seconds);
  setOffset(animation_->from +
            (animation_->to - animation_->from) *
                (animation_->isEased ? eased(Ease::QuadraticOut, progress) : progress));
}

void ScrollView::reportScrolling() {
  const bool hasMoved = offset_ != std::exchange(previousFrameOffset_, offset_);
  const float percent = getPercent();
  const auto region = percent <= 0.01f    ? Region::Start
                      : percent >= 99.99f ? Region::End
                                          : Region::Between;
  // Content that bounces beyond an end stays in the same region, so the end isn't reported again.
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
  // Checked after the calls above: if a listener has just started an animation, Stopped has to
  // wait for its end.
  if (isMoving_ && !isFingerDown_ && !animation_ && speed_ == Vec2{}) {
    isMoving_ = false;
    callIfSet(onScroll, ScrollEvent::Stopped);
  }
}

Ref<Node> ScrollView::copySelf() const { return make<ScrollView>(*this); }

void ScrollView::onCloned(const Node& original) {
  innerNode_ = copyOfChild(innerNode_, original);
  touchLayer_ = copyOfChild(touchLayer_, original);
  // The copied listener would still call the original view.
  addTouchListener();
  // addTouchListener() has just enabled touches, whatever the original's setting is.
  setTouchEnabled(original.isTouchEnabled());
  onScroll = nullptr;
  animation_.reset();
  trackedTouchId_.reset();
  speed_ = {};
  isFingerDown_ = isMoving_ = false;
}
