/*
 * Fills the design area with a view that takes taps, and closes it by removing it from its parent.
 * Having a parent is what counts as showing.
 */
#include "module/sdk/ui/VQDialogBase.h"

#include "engine/scene/Director.h"
#include "engine/ui/Control.h"

VQDialogBase::VQDialogBase(Params params)
    : VQViewGroup(director().getDesignSize()), params_(std::move(params)) {
  if (params_.mask) setFill({0, 0, 0, 100});
  setOnClickListener([this] {
    if (canceledOnTouchOutside_) dismiss();
  });
}

void VQDialogBase::show(Node& root, int zOrder) {
  if (const Node* field = director().focusedField()) director().dropTextFocus(*field);
  const auto [width, height] = getContentSize();
  setAnchorPoint({0.5f, 0.5f});  // so that an animation can scale it from the middle
  setPosition(width / 2, height / 2);
  root.addChild(Ref<Node>(this), zOrder);
  if (!params_.backKey) return;
  // Registered even if `backKeyClose` is false, so that the key is taken and doesn't reach an
  // older listener.
  director().addKeyListener(*this, [this](Key key) {
    if (key == Key::Back && params_.backKeyClose) dismiss();
  });
}

void VQDialogBase::dismiss(bool silent) {
  if (!isShowing()) return;
  // Removal can drop the last other reference, and `params_` is still needed for the listener
  // afterwards.
  const Ref<Node> self(this);
  removeFromParent();
  if (!silent) callIfSet(params_.onDismissListener);
}
