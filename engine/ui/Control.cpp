#include "engine/ui/Control.h"

#include <cmath>

#include "engine/draw/Canvas.h"
#include "engine/ui/ScrollView.h"

bool isTap(const Node& node, const Touch& touch) {
  auto movement = touch.movementSinceStart();
  bool isStill = std::abs(movement.x) < ScrollView::kMaxTapDistance &&
                 std::abs(movement.y) < ScrollView::kMaxTapDistance;
  return node.isVisibleWithParents() && node.isTouchInside(touch.point) &&
         (isStill || !ScrollView::findContaining(node));
}

Control::Control() {
  setAnchorPoint({0.5f, 0.5f});
  setTouchEnabled(true);
}

void Control::setEnabled(bool enabled) {
  isEnabled_ = enabled;
  if (!enabled) press_.setDown(false);
}

void Control::click() {
  if (isEnabled_) handleClick();
}

void Control::handleClick() { callIfSet(onClick); }

// A touch listener of the control also gets every touch, and may reject it. A disabled control
// still keeps touches from the nodes behind it.
TouchClaim Control::touchBegan(const Touch& touch) {
  auto claim = Node::touchBegan(touch);
  if (claim == TouchClaim::No || !isEnabled_ || !press_.begin(touch)) return claim;
  callIfSet(onPress);
  if (actsWhenPressed_) click();
  return claim;
}

void Control::touchMoved(const Touch& touch) {
  Node::touchMoved(touch);
  if (isTrackedTouch(touch)) press_.setDown(isEnabled_ && isTap(*this, touch));
}

void Control::touchEnded(const Touch& touch) {
  Node::touchEnded(touch);
  if (!press_.end(touch)) return;
  if (!isEnabled_ || !isTap(*this, touch)) return callIfSet(onCancel);
  callIfSet(onRelease);
  if (!actsWhenPressed_) click();
}

void Control::touchCancelled(const Touch& touch) {
  Node::touchCancelled(touch);
  if (press_.end(touch)) callIfSet(onCancel);
}

// The zoom is only drawn. It doesn't change the scale of the control, which the program may use.
void Control::drawTree(Canvas& canvas) {
  if (isDrawnGrey()) canvas.state.isGrey = true;
  if (isPressed() && pressZoom_ != 0) {
    auto [width, height] = getContentSize();
    canvas.state.transform =
        canvas.state.transform *
        Affine{1 + pressZoom_,          0, 0, 1 + pressZoom_, -pressZoom_ * width / 2,
               -pressZoom_ * height / 2};
  }
  Node::drawTree(canvas);
}

Ref<Node> Control::copySelf() const { return make<Control>(*this); }

void Control::onCloned(const Node& original) {
  onClick = onPress = onRelease = onCancel = nullptr;
  press_ = {};
  setTouchEnabled(original.isTouchEnabled());
}

void onTap(Node& node, std::function<void()> callback) {
  if (auto* control = dynamic_cast<Control*>(&node)) {
    control->onClick = std::move(callback);
    control->setTouchEnabled(true);
    return;
  }
  node.setTouchListener({.ended = [&node, callback = std::move(callback)](const Touch& touch) {
    if (isTap(node, touch)) callIfSet(callback);
  }});
}
