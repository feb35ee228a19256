#include "module/sdk/ui/VQView.h"

#include "engine/sound/Audio.h"
#include "engine/ui/Control.h"
#include "module/public/script/utils/Settings.h"

void VQView::setPosition(Vec2 position) {
  setRealPosition({std::floor(position.x + 0.5f), std::floor(position.y + 0.5f)});
}

void VQView::setContentSize(Size size) {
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
  if (enable != isEnable()) setState(enable ? State::Normal : State::Disable);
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
  const std::string& file = clickSound_.value_or(onClickSound);
  if (!file.empty() && Settings::soundEffect.get()) audio().playEffect(file);
}

Claim VQView::touchBegan(const Touch& touch) {
  const Claim claim = isEnable() ? Panel::touchBegan(touch) : Claim::No;
  if (claim != Claim::No) setState(State::Highlight);
  return claim;
}

void VQView::touchMoved(const Touch& touch) {
  Panel::touchMoved(touch);
  if (!isTap(*this, touch)) letGo();
}

void VQView::touchEnded(const Touch& touch) {
  Panel::touchEnded(touch);
  if (!letGo() || !onClick_ || !isTap(*this, touch) || !isShown()) return;
  playClickSound();
  tell(onClick_);
}

void VQView::touchCancelled(const Touch& touch) {
  Panel::touchCancelled(touch);
  letGo();
}

bool VQView::letGo() {
  if (state_ != State::Highlight) return false;
  setState(State::Normal);
  return true;
}
