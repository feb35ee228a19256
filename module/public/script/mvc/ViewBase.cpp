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
  std::vector<Weak<Node>> closers;
  std::function<void()> back;
  Weak<Node> main;  // the button that the Enter key presses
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
    for (Node* button : all("Button_close")) closes(*button, SoundCue::Close);
  }
  onCreate();
}

void ViewBase::removeSelf() {
  const Ref<ViewBase> self(this);
  removeFromParent();
  closed();
}

void ViewBase::closeBy(std::string_view button, std::string_view mask) {
  guarded([&] { closes(part(button), SoundCue::Close); });
  if (!mask.empty()) closeByMask(mask);
}

void ViewBase::closeByMask(std::string_view mask) {
  guarded([&] {
    Node& beside = part(mask);
    Row(beside, 0).click(SoundCue::None, ignoreDoubleTap([this] { removeSelf(); }));
    keys().closers.push_back(&beside);
  });
}

void ViewBase::closes(Node& closer, SoundCue cue) {
  Row(closer, 0).click(cue, [this] { removeSelf(); });
  keys().closers.push_back(&closer);
}

// --- The keys ---

// A view listens for keys only when it has a function for one of them. Views without any are parts
// of other views, or cover the whole screen.
ViewBase::Keys& ViewBase::keys() {
  if (keys_) return *keys_;
  keys_ = std::make_unique<Keys>();
  director().addKeyListener(*this, [this](Key key) {
    if (key == Key::Back) goBack();
    if (key == Key::Enter) press(keys_->main.get());
  });
  return *keys_;
}

void ViewBase::setKeyEnable(std::function<void()> back) { keys().back = std::move(back); }

void ViewBase::pressOnEnter(std::string_view button) {
  guarded([&] { keys().main = &part(button); });
}

void ViewBase::goBack() {
  if (const auto back = keys_->back) return back();
  for (const auto& closer : std::vector(keys_->closers)) {
    if (!closer || !closer->isShown()) continue;
    if (!press(closer.get())) removeSelf();  // it is a mask, not a button
    return;
  }
}

namespace {

constexpr Size kScreen{1280, 720};

// Nodes of the full screen size, such as backgrounds and masks, must still cover the whole screen.
void cover(const Node& all, float width, float scale, float middle) {
  for (const auto& child : all.getChildren()) {
    if (child->getContentSize() != kScreen) continue;
    const auto inside = child->getChildren();
    if (std::ranges::any_of(inside, [](auto& one) { return one->getContentSize() == kScreen; })) {
      cover(*child, width, scale, middle);
      continue;
    }
    child->setContentSize({width / scale, kScreen.height});
    child->setPositionX(middle + (child->getPositionX() - middle) / scale);
    for (const auto& one : inside)  // they stay where they are
      one->setPositionX(one->getPositionX() + (width / scale - width) / 2);
  }
}

}  // namespace

void ViewBase::RefreshSize() {
  const Size design = director().getDesignSize();
  if (!root_ || design.height == kScreen.height) return;
  const float scale = design.height / kScreen.height, middle = design.width / 2;
  root_->setAnchorPoint({0.5f, 0});
  root_->setPosition(middle, 0);
  root_->setScale(scale);
  cover(*root_, design.width, scale, middle);
}
