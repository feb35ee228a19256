/*
 * Turns touches into states and clicks, and has the content or the parent arranged again when the
 * state, the size or the layout parameters change. An enabled view passes a touch to Panel first
 * and then to press_. While the press lasts, the state is Highlight; lifting the finger then plays
 * the sound and calls the listener.
 */
#include "module/sdk/ui/VQView.h"

#include <cmath>

#include "engine/sound/Audio.h"
#include "engine/ui/Control.h"
#include "module/public/script/utils/Settings.h"
#include "module/public/script/utils/SoundCue.h"

// Halves go up on both sides of zero: 10.5 becomes 11, and -10.5 becomes -10.
void VQView::setPosition(Vec2 position) {
  setRealPosition({std::floor(position.x + 0.5f), std::floor(position.y + 0.5f)});
}

void VQView::setContentSize(Size size) {
  // Without this, a relayout() that sets the same size again would call itself endlessly.
  if (size == getContentSize()) return;
  Panel::setContentSize(size);
  relayoutParent();
  relayout();
}

void VQView::setState(State state) {
  if (state == std::exchange(state_, state)) return;
  relayout();
}

void VQView::setEnable(bool enable) {
  if (enable == isEnable()) return;
  // A finger that is down at this moment no longer causes a click when it is lifted, even if the
  // view has been enabled again by then.
  press_.setDown(false);
  setState(enable ? State::Normal : State::Disable);
}

void VQView::setLayoutParams(VQLayoutParams params) {
  layoutParams_ = std::make_unique<VQLayoutParams>(std::move(params));
  relayoutParent();
}

void VQView::relayoutParent() {
  if (!layoutParams_) return;
  if (auto* group = dynamic_cast<VQView*>(getParent())) group->relayout();
}

// --- Touches ---

void VQView::setOnClickListener(std::function<void()> listener) {
  onClick_ = std::move(listener);
  setTouchEnabled(true);
}

void VQView::playClickSound() const {
  const std::string& file = ownClickSound_.value_or(currentClickSound);
  if (!file.empty() && Settings::areSoundEffectsOn.get()) audio().playEffect(file);
}

TouchClaim VQView::touchBegan(const Touch& touch) {
  if (!isEnable()) return TouchClaim::Yes;
  const TouchClaim claim = Panel::touchBegan(touch);
  if (claim != TouchClaim::No && isEnable() && press_.begin(touch)) setState(State::Highlight);
  return claim;
}

void VQView::touchMoved(const Touch& touch) {
  Panel::touchMoved(touch);
  if (press_.isTrackedTouch(touch) && !isTap(*this, touch)) endPress();
}

void VQView::touchEnded(const Touch& touch) {
  Panel::touchEnded(touch);
  // Must be read before endPress() clears it. It is already false if touchMoved() has ended the
  // press.
  const bool wasPressed = press_.isDown();
  if (!press_.end(touch)) return;
  endPress();
  if (!wasPressed || !onClick_ || !isTap(*this, touch)) return;
  playClickSound();
  callIfSet(onClick_);
}

void VQView::touchCancelled(const Touch& touch) {
  Panel::touchCancelled(touch);
  if (press_.end(touch)) endPress();
}

void VQView::endPress() {
  press_.setDown(false);
  // A view that was disabled during the press stays disabled.
  if (state_ == State::Highlight) setState(State::Normal);
}
