#include "module/public/script/mvc/ViewBase.h"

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
  if (!mask.empty()) click(mask, Cue::None, [this] { removeSelf(); });
}

void ViewBase::setKeyEnable(std::function<void()> first, std::function<void()> second) {
  director().addKeyListener(*this, [=, this](Key key) {
    if (key != Key::Back) return;
    const auto& act = second_ ? second : first;
    second_ = !second_ && second;
    act();
  });
}

void ViewBase::RefreshSize() {
  const Size design = director().getDesignSize();
  if (!root_ || director().getFrameSize().width <= design.width) return;
  const float scale = design.height / 720, middle = design.width / 2;
  root_->setAnchorPoint({0.5f, 0});
  root_->setPosition(middle, 0);
  root_->setScale(scale);
  for (const auto& child : root_->getChildren()) {
    if (child->getContentSize() != Size{1280, 720}) continue;
    child->setContentSize({design.width / scale, 720});
    child->setPositionX(middle + (child->getPositionX() - middle) / scale);
  }
}
