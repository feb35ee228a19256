#include "module/public/script/mvc/ViewBase.h"

#include <algorithm>

#include "engine/layout/Layout.h"
#include "engine/scene/Director.h"
#include "engine/ui/Control.h"
#include "module/public/script/mvc/AppBase.h"
#include "module/public/script/utils/DoubleTap.h"

namespace {

bool press(Node* node) {
  auto* button = dynamic_cast<Control*>(node);
  if (button && button->isShown()) button->click();
  return button;
}

}  // namespace

struct ViewBase::Keys {
  std::vector<Weak<Node>> closingNodes;
  std::function<void()> backAction;
  Weak<Node> enterButton;
};

ViewBase::ViewBase(std::string layout) : layout_(std::move(layout)) {}
ViewBase::~ViewBase() = default;

void ViewBase::create(AppBase& app, std::string_view name, Value arguments) {
  app_ = &app;
  setName(name);
  arguments_ = std::move(arguments);
  setContentSize(director().getDesignSize());
  if (!layout_.empty()) {
    Ref<Node> layout = loadLayout(layout_);
    if (!layout) throw ProgramError(getName() + " can't load its layout " + layout_);
    root_ = &addChild(std::move(layout));
    for (Node* button : all("Button_close")) closeOnTap(*button, SoundCue::Close);
  }
  onCreate();
}

void ViewBase::removeSelf() {
  const Ref<ViewBase> self(this);
  removeFromParent();
  closed();
}

void ViewBase::closeBy(std::string_view button, std::string_view mask) {
  guarded([&] { closeOnTap(part(button), SoundCue::Close); });
  if (!mask.empty()) closeByMask(mask);
}

void ViewBase::closeByMask(std::string_view mask) {
  guarded([&] {
    Node& maskNode = part(mask);
    Row(maskNode, 0).click(SoundCue::None, ignoreDoubleTap([this] { removeSelf(); }));
    keys().closingNodes.push_back(&maskNode);
  });
}

void ViewBase::closeOnTap(Node& closingNode, SoundCue cue) {
  Row(closingNode, 0).click(cue, [this] { removeSelf(); });
  keys().closingNodes.push_back(&closingNode);
}

// --- The keys ---

// A view listens for keys only when it has a function for one of them. Views without any are parts
// of other views, or cover the whole screen.
ViewBase::Keys& ViewBase::keys() {
  if (keys_) return *keys_;
  keys_ = std::make_unique<Keys>();
  director().addKeyListener(*this, [this](Key key) {
    if (key == Key::Back) goBack();
    if (key == Key::Enter) press(keys_->enterButton.get());
  });
  return *keys_;
}

void ViewBase::setKeyEnable(std::function<void()> backAction) {
  keys().backAction = std::move(backAction);
}

void ViewBase::pressOnEnter(std::string_view button) {
  guarded([&] { keys().enterButton = &part(button); });
}

void ViewBase::goBack() {
  if (const auto backAction = keys_->backAction) return backAction();
  for (const auto& closingNode : std::vector(keys_->closingNodes)) {
    if (!closingNode || !closingNode->isShown()) continue;
    if (!press(closingNode.get())) removeSelf();  // it is a mask, not a button
    return;
  }
}

namespace {

constexpr Size kLayoutSize{1280, 720};

// Nodes of the full screen size, such as backgrounds and masks, must still cover the whole screen.
void coverScreen(const Node& parent, float width, float scale, float middleX) {
  for (const auto& child : parent.getChildren()) {
    if (child->getContentSize() != kLayoutSize) continue;
    const auto innerNodes = child->getChildren();
    if (std::ranges::any_of(innerNodes,
                            [](auto& node) { return node->getContentSize() == kLayoutSize; })) {
      coverScreen(*child, width, scale, middleX);
      continue;
    }
    child->setContentSize({width / scale, kLayoutSize.height});
    child->setPositionX(middleX + (child->getPositionX() - middleX) / scale);
    for (const auto& node : innerNodes)  // they stay where they are
      node->setPositionX(node->getPositionX() + (width / scale - width) / 2);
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
