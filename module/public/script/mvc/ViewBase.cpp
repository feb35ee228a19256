#include "module/public/script/mvc/ViewBase.h"

#include <algorithm>

#include "engine/layout/Layout.h"
#include "engine/scene/Director.h"
#include "module/public/script/mvc/AppBase.h"

void ViewBase::create(AppBase& app, std::string_view name, Value arguments) {
  app_ = &app;
  setName(name);
  arguments_ = std::move(arguments);
  setContentSize(director().getDesignSize());
  if (!layout_.empty()) {
    Ref<Node> layout = loadLayout(layout_);
    if (!layout) throw ProgramError(getName() + ": the layout " + layout_ + " does not load");
    root_ = &addChild(std::move(layout));
    for (Node* button : all("Button_close"))
      Row(*button, 0).click(Cue::Close, [this] { removeSelf(); });
  }
  onCreate();
}

void ViewBase::removeSelf() {
  const Ref<ViewBase> self(this);
  removeFromParent();
  closed();
}

void ViewBase::closeBy(std::string_view button, std::string_view mask) {
  click(button, Cue::Close, [this] { removeSelf(); });
  if (!mask.empty()) closeByMask(mask);
}

void ViewBase::closeByMask(std::string_view mask) {
  click(mask, Cue::None, [this] { removeSelf(); });
}

void ViewBase::setKeyEnable(std::function<void()> first, std::function<void()> second) {
  director().addKeyListener(*this, [=, this](Key key) {
    if (key != Key::Back) return;
    const auto& act = second_ ? second : first;
    second_ = !second_ && second;
    act();
  });
}

namespace {

constexpr Size kScreen{1280, 720};

// What is as large as the screen covers all of it, too: backgrounds, and the masks of windows.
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
