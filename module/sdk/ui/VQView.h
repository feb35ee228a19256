// The base of the screens that games build in code. Beside what every panel does it can be tapped,
// looks different while it is pressed or disabled, and stands on whole points.
//
// Touches come through the hooks of Node. A view takes them once it has a click listener; one that
// only calls setTouchEnabled(true) keeps them from what lies beneath.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/ui/Panel.h"
#include "engine/ui/Press.h"
#include "module/sdk/ui/VQLayout.h"

class VQView : public Panel {
 public:
  enum class State { Normal, Highlight, Disable };  // Highlight: a finger is on it

  explicit VQView(Size viewSize = {}) : Panel(viewSize) {}

  // To the nearest whole point. Actions move it smoothly, and so does setRealPosition.
  void setPosition(Vec2 position);
  void setPosition(float x, float y) { setPosition({x, y}); }
  void setRealPosition(Vec2 position) { Panel::setPosition(position); }
  void setContentSize(Size size) override;

  void setState(State state);
  State getState() const { return state_; }
  void setEnable(bool enable);  // a disabled view keeps its touches, and does nothing
  bool isEnable() const { return state_ != State::Disable; }

  // A finger that leaves the view does not click it, even when it comes back.
  void setOnClickListener(std::function<void()> listener);
  void setOnClickSound(std::string_view file) { clickSound_ = file; }  // "" is silence

  // How a group that places its views places this one.
  void setLayoutParams(VQLayoutParams params);
  const VQLayoutParams* getLayoutParams() const { return layoutParams_.get(); }
  // After a change of state or size: puts what is in the view in its place.
  virtual void relayout() {}

  TouchClaim touchBegan(const Touch& touch) override;
  void touchMoved(const Touch& touch) override;
  void touchEnded(const Touch& touch) override;
  void touchCancelled(const Touch& touch) override;

 protected:
  void playClickSound() const;

 private:
  void rest();  // the finger has left it
  void relayoutParent();

  Press press_;
  State state_ = State::Normal;
  std::function<void()> onClick_;
  std::optional<std::string> clickSound_;
  std::unique_ptr<VQLayoutParams> layoutParams_;  // most views have none
};
