#include "module/public/script/component/RedDot.h"

#include "engine/draw/Sprite.h"

void setRedDot(Node& node, bool on, Vec2 offset, std::string_view picture) {
  constexpr std::string_view kName = "red_dot";
  constexpr int kOverAll = 300;
  Node* dot = node.findChild(kName);
  if (!dot && on) {
    const Size size = node.getContentSize();
    dot = &node.addChild(make<Sprite>(picture), kOverAll, kName);
    dot->setPosition(Vec2{size.width, size.height} + offset);
  }
  if (dot) dot->setVisible(on);
}
