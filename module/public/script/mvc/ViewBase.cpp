/*
 * Builds a view from its layout file, connects the ways to close it, and fits it to the screen.
 * create() comes first, since it sets app_ and root_, on which the other methods rely; it ends
 * with the subclass's onCreate(), which adds the handlers. Taps on close buttons and masks end in
 * removeSelf(). The same nodes are listed in KeyActions, where the back key looks for one to use
 * unless a back action is set.
 */
#include "module/public/script/mvc/ViewBase.h"

#include <algorithm>

#include "engine/layout/Layout.h"
#include "engine/scene/Director.h"
#include "engine/ui/Control.h"
#include "module/public/script/mvc/AppBase.h"
#include "module/public/script/utils/DoubleTap.h"

namespace {

// Returns whether the node is a control, not whether it was pressed: a hidden control gives true,
// a mask or null gives false.
bool pressIfControl(Node* node) {
  auto* control = dynamic_cast<Control*>(node);
  if (control && control->isVisibleWithParents()) control->click();
  return control;
}

}  // namespace

struct ViewBase::KeyActions {
  // Weak, so a node that is deleted while the view is open becomes null and is passed over.
  std::vector<Weak<Node>> closeButtonsAndMasks;  // the buttons and masks that close the view
  std::function<void()> backAction;
  Weak<Node> enterKeyButton;
};

ViewBase::ViewBase(std::string layoutPath) : layoutPath_(std::move(layoutPath)) {}
ViewBase::~ViewBase() = default;

void ViewBase::create(AppBase& app, std::string_view name, Value arguments) {
  app_ = &app;
  setName(name);
  arguments_ = std::move(arguments);
  setContentSize(director().getDesignSize());
  if (!layoutPath_.empty()) {
    Ref<Node> layout = loadLayout(layoutPath_);
    if (!layout) throw ProgramError(getName() + " can't load its layout " + layoutPath_);
    root_ = &addChild(std::move(layout));
    // Done before onCreate(), so these buttons come first in the list that the back key searches.
    for (Node* button : findAll("Button_close")) closeOnTap(*button, SoundCue::Close);
  }
  onCreate();
}

void ViewBase::removeSelf() {
  // Keeps the view alive until onClose is sent, since its parent may hold the last reference.
  const Ref<ViewBase> self(this);
  removeFromParent();
  onClose();
}

void ViewBase::closeBy(std::string_view buttonPath, std::string_view maskPath) {
  runAndReportErrors([&] { closeOnTap(part(buttonPath), SoundCue::Close); });
  if (!maskPath.empty()) closeOnMaskTap(SoundCue::None, maskPath);
}

void ViewBase::closeOnMaskTap(SoundCue cue, std::string_view maskPath) {
  runAndReportErrors([&] {
    Node& maskNode = part(maskPath);
    // The cue is played inside the wrapped handler, so that an ignored second tap makes no sound
    // either.
    Row(maskNode).click(SoundCue::None, ignoreDoubleTap([this, cue] {
                          playCue(cue);
                          removeSelf();
                        }));
    keyActions().closeButtonsAndMasks.push_back(&maskNode);
  });
}

void ViewBase::closeOnTap(Node& tappedNode, SoundCue cue) {
  Row(tappedNode).click(cue, [this] { removeSelf(); });
  keyActions().closeButtonsAndMasks.push_back(&tappedNode);
}

// --- The keys ---

// A view listens for keys only when it has a function for one of them. Views without any are parts
// of other views, or cover the whole screen.
ViewBase::KeyActions& ViewBase::keyActions() {
  if (keyActions_) return *keyActions_;
  keyActions_ = std::make_unique<KeyActions>();
  director().addKeyListener(*this, [this](Key key) {
    if (key == Key::Back) handleBackKey();
    if (key == Key::Enter) pressIfControl(keyActions_->enterKeyButton.get());
  });
  return *keyActions_;
}

// An empty function brings back the default, since handleBackKey() tests for it.
void ViewBase::setKeyEnable(std::function<void()> backAction) {
  keyActions().backAction = std::move(backAction);
}

void ViewBase::pressOnEnterKey(std::string_view buttonPath) {
  runAndReportErrors([&] { keyActions().enterKeyButton = &part(buttonPath); });
}

void ViewBase::handleBackKey() {
  // A copy, since the action may delete the view, and keyActions_ with it, while it runs. The list
  // below is copied for the same reason.
  if (const auto backAction = keyActions_->backAction) return backAction();
  for (const auto& buttonOrMask : std::vector(keyActions_->closeButtonsAndMasks)) {
    // The first visible node in order of registration wins, and the others stay untouched.
    if (!buttonOrMask || !buttonOrMask->isVisibleWithParents()) continue;
    if (!pressIfControl(buttonOrMask.get())) removeSelf();  // it is a mask, not a button
    return;
  }
}

namespace {

constexpr Size kLayoutSize{1280, 720};

// Nodes of the full screen size, such as backgrounds and masks, must still cover the whole screen.
void coverScreen(const Node& parent, float screenWidth, float scale, float middleX) {
  for (const auto& child : parent.getChildren()) {
    if (child->getContentSize() != kLayoutSize) continue;
    const auto innerNodes = child->getChildren();
    // A container of full-size nodes is left as it is, and only the nodes inside it are adjusted.
    if (std::ranges::any_of(innerNodes,
                            [](auto& node) { return node->getContentSize() == kLayoutSize; })) {
      coverScreen(*child, screenWidth, scale, middleX);
      continue;
    }
    // With a design size of 1280 x 576, scale is 0.8: the width becomes 1600, which covers 1280
    // again after scaling. A left edge at 0 moves to 640 - 640 / 0.8 = -160, and the inner nodes
    // move right by (1600 - 1280) / 2 = 160 to make up for it.
    child->setContentSize({screenWidth / scale, kLayoutSize.height});
    child->setPositionX(middleX + (child->getPositionX() - middleX) / scale);
    for (const auto& node : innerNodes)  // keeps them where they are on the screen
      node->setPositionX(node->getPositionX() + (screenWidth / scale - screenWidth) / 2);
  }
}

}  // namespace

void ViewBase::RefreshSize() {
  const Size designSize = director().getDesignSize();
  if (!root_ || designSize.height == kLayoutSize.height) return;
  const float scale = designSize.height / kLayoutSize.height, middleX = designSize.width / 2;
  root_->setAnchorPoint({0.5f, 0});
  root_->setPosition(middleX, 0);
  root_->setScale(scale);
  coverScreen(*root_, designSize.width, scale, middleX);
}
