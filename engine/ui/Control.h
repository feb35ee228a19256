// What all controls share: three switches and the tap. "Touchable" (setTouchEnabled) decides
// whether touches land on it, "enabled" whether it acts, "bright" only how it looks.
#pragma once

#include <functional>

#include "engine/ui/Press.h"

class Control : public Node {
 public:
  Control();

  std::function<void()> onClick;
  std::function<void()> onPress, onRelease, onCancel;  // finger down, up inside, gone astray

  void setEnabled(bool enabled);
  bool isEnabled() const { return enabled_; }
  void setBright(bool bright) { bright_ = bright; }
  bool isBright() const { return bright_; }
  void setActsWhenPressed(bool on) { actsWhenPressed_ = on; }  // most act when released inside
  void setPressZoom(float zoom) { pressZoom_ = zoom; }         // grows by this part while pressed
  bool isPressed() const { return press_.isDown(); }
  void click();  // as if tapped; nothing while it is not enabled

  TouchClaim touchBegan(const Touch& touch) override;
  void touchMoved(const Touch& touch) override;
  void touchEnded(const Touch& touch) override;
  void touchCancelled(const Touch& touch) override;

 protected:
  virtual void clicked();                           // runs onClick; a check box turns first
  virtual bool isDull() const { return !bright_; }  // drawn in grey, all that is on it
  bool follows(const Touch& touch) const { return press_.follows(touch); }
  void drawTree(Canvas& canvas) override;
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  Press press_;
  bool enabled_ = true, bright_ = true, actsWhenPressed_ = false;
  float pressZoom_ = 0;
};

// Makes any node act on a tap, with the same manners; replaces its touch listener.
void onTap(Node& node, std::function<void()> call);

// Calls a listener if there is one. It runs as a copy, for it may replace itself.
template <class... Args, class... Given>
void callIfSet(std::function<void(Args...)> listener, const Given&... given) {
  if (listener) listener(given...);
}
