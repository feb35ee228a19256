#include "engine/ui/Control.h"

#include <cmath>

#include "engine/draw/Canvas.h"
#include "engine/ui/ScrollView.h"

bool isTap(const Node& node, const Touch& touch) {
  auto moved = touch.moved();
  bool still =
      std::abs(moved.x) < ScrollView::kTapRange && std::abs(moved.y) < ScrollView::kTapRange;
  return node.isTouchInside(touch.point) && (still || !ScrollView::around(node));
}

Control::Control() {
  setAnchorPoint({0.5f, 0.5f});
  setTouchEnabled(true);
}

void Control::setEnabled(bool enabled) {
  enabled_ = enabled;
  if (!enabled) pressed_ = false;
}

void Control::click() {
  if (enabled_) clicked();
}

void Control::clicked() { tell(onClick); }

// A listener set on the control hears every touch too, and may decline it. A control that is not
// enabled keeps the touch from what lies beneath.
Claim Control::touchBegan(const Touch& touch) {
  auto claim = Node::touchBegan(touch);
  if (claim == Claim::No || !enabled_ || finger_ != kNoFinger) return claim;
  finger_ = touch.id;
  pressed_ = true;
  tell(onPress);
  if (actsWhenPressed_) click();
  return claim;
}

void Control::touchMoved(const Touch& touch) {
  Node::touchMoved(touch);
  if (follows(touch)) pressed_ = enabled_ && isTap(*this, touch);
}

void Control::touchEnded(const Touch& touch) {
  Node::touchEnded(touch);
  if (!letGo(touch)) return;
  if (!enabled_ || !isTap(*this, touch)) return tell(onCancel);
  tell(onRelease);
  if (!actsWhenPressed_) click();
}

void Control::touchCancelled(const Touch& touch) {
  Node::touchCancelled(touch);
  if (letGo(touch)) tell(onCancel);
}

bool Control::letGo(const Touch& touch) {
  if (!follows(touch)) return false;
  finger_ = kNoFinger;
  pressed_ = false;
  return true;
}

// The zoom is only drawn, so it gets in nobody's way who scales the control.
void Control::drawTree(Canvas& canvas) {
  if (isDull()) canvas.state.grey = true;
  if (pressed_ && pressZoom_ != 0) {
    auto [width, height] = getContentSize();
    canvas.state.map =
        canvas.state.map *
        Affine{1 + pressZoom_,          0, 0, 1 + pressZoom_, -pressZoom_ * width / 2,
               -pressZoom_ * height / 2};
  }
  Node::drawTree(canvas);
}

void Control::onCloned(const Node& original) {
  onClick = onPress = onRelease = onCancel = nullptr;
  finger_ = kNoFinger;
  pressed_ = false;
  setTouchEnabled(original.isTouchEnabled());
}

void onTap(Node& node, std::function<void()> call) {
  if (auto* control = dynamic_cast<Control*>(&node)) {
    control->onClick = std::move(call);
    control->setTouchEnabled(true);
    return;
  }
  node.setTouchListener({.ended = [&node, call = std::move(call)](const Touch& touch) {
    if (isTap(node, touch)) tell(call);
  }});
}
