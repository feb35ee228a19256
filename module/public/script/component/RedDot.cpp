#include "module/public/script/component/RedDot.h"

#include "engine/draw/Sprite.h"

void setRedDot(Node& node, bool shown, Vec2 offset, std::string_view picture) {
  constexpr std::string_view kDotName = "red_dot";
  constexpr int kDotOrder = 300;
  Node* dot = node.findChild(kDotName);
  if (!dot && shown) {
    const Size size = node.getContentSize();
    dot = &node.addChild(make<Sprite>(picture), kDotOrder, kDotName);
    dot->setPosition(Vec2{size.width, size.height} + offset);
  }
  if (dot) dot->setVisible(shown);
}
