// The base class of widgets for games that create their screens in code, without layouts. It is a
// Panel that can be tapped, has another appearance while it is pressed or disabled, and is placed
// on whole points.
//
// A view handles touches if it has a click listener. With only setTouchEnabled(true), it blocks the
// touches of what is below it.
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

  // Rounds to whole points. Actions and setRealPosition() don't round, so movements are smooth.
  void setPosition(Vec2 position);
  void setPosition(float x, float y) { setPosition({x, y}); }
  void setRealPosition(Vec2 position) { Panel::setPosition(position); }
  void setContentSize(Size size) override;

  void setState(State state);
  State getState() const { return state_; }
  void setEnable(bool enable);  // a disabled view ignores touches, but still blocks them
  bool isEnable() const { return state_ != State::Disable; }

  // Called when the player taps the view. If the finger has moved off the view, this isn't a tap,
  // even if the finger comes back.
  void setOnClickListener(std::function<void()> listener);
  void setOnClickSound(std::string_view file) { ownClickSound_ = file; }  // "" for no sound

  // The position of this view in a group with a VQLayout.
  void setLayoutParams(VQLayoutParams params);
  const VQLayoutParams* getLayoutParams() const { return layoutParams_.get(); }
  // Arranges the content. Called after the state or the size has changed.
  virtual void relayout() {}

  TouchClaim touchBegan(const Touch& touch) override;
  void touchMoved(const Touch& touch) override;
  void touchEnded(const Touch& touch) override;
  void touchCancelled(const Touch& touch) override;

 protected:
  void playClickSound() const;

 private:
  void endPress();  // it isn't pressed any more
  void relayoutParent();

  Press press_;
  State state_ = State::Normal;
  std::function<void()> onClick_;
  std::optional<std::string> ownClickSound_;
  std::unique_ptr<VQLayoutParams> layoutParams_;  // most views have none
};
