#include "module/public/script/utils/ScreenFit.h"

#include "engine/scene/Director.h"
#include "host/Host.h"

namespace {

Vec2 centre() {
  const Size design = director().getDesignSize();
  return {design.width / 2, design.height / 2};
}

}  // namespace

std::optional<float> windowScale() {
  const Size design = director().getDesignSize();
  if (director().getFrameSize().width <= design.width) return {};
  return design.height / 720;
}

void fitPanel(Node& panel, Vec2 offset) {
  const auto scale = windowScale();
  if (!scale) return;
  panel.setScale(*scale);
  panel.setPosition(centre() + offset);
}

void popupViewFitWindow(Node* background, Node* panel) {
  if (background) background->setContentSize(director().getDesignSize());
  for (Node* node : {background, panel})
    if (node) node->setPosition(centre());
}

bool IPhoneXMore() {
  const Size frame = director().getFrameSize();
  for (const float width : {1792, 2436, 2688})
    if (frame.width == width) return true;
  return host().facts.platform == "android" && frame.width / frame.height >= 2.05f;
}
