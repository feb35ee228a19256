// The base class of buttons and other controls. It handles taps, and has three switches:
// setTouchEnabled() decides whether it gets touches, setEnabled() whether it reacts to them, and
// setBright() only how it looks.
#pragma once

#include <functional>

#include "engine/ui/Press.h"

class Control : public Node {
 public:
  Control();

  std::function<void()> onClick;
  // Touched; released inside; cancelled or released outside.
  std::function<void()> onPress, onRelease, onCancel;

  void setEnabled(bool enabled);
  bool isEnabled() const { return isEnabled_; }
  void setBright(bool bright) { isBright_ = bright; }
  bool isBright() const { return isBright_; }
  // By default a control acts when it is released inside.
  void setActsWhenPressed(bool isOn) { actsWhenPressed_ = isOn; }
  void setPressZoom(float zoom) { pressZoom_ = zoom; }  // grows by this fraction while pressed
  bool isPressed() const { return press_.isDown(); }
  void click();  // like a tap; does nothing if disabled

  TouchClaim touchBegan(const Touch& touch) override;
  void touchMoved(const Touch& touch) override;
  void touchEnded(const Touch& touch) override;
  void touchCancelled(const Touch& touch) override;

 protected:
  virtual void handleClick();  // calls onClick; a check box first changes its state
  virtual bool isDrawnGrey() const { return !isBright_; }  // draws it and its children in grey
  bool isTrackedTouch(const Touch& touch) const { return press_.isTrackedTouch(touch); }
  void drawTree(Canvas& canvas) override;
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  Press press_;
  bool isEnabled_ = true, isBright_ = true, actsWhenPressed_ = false;
  float pressZoom_ = 0;
};

// Calls a function when a node is tapped. Works for any node, with the same rules as for controls.
// Replaces its touch listener.
void onTap(Node& node, std::function<void()> callback);

// Calls a listener, unless it is empty. The call uses a copy, since the listener may replace
// itself.
template <class... Args, class... Values>
void callIfSet(std::function<void(Args...)> listener, const Values&... values) {
  if (listener) listener(values...);
}
