/*
 * Finds the dot by its name, creates it only when it must first be shown, and later just switches
 * its visibility. So `offset` and `picture` count only in the call that creates it.
 */
#include "module/public/script/component/RedDot.h"

#include "engine/node/Sprite.h"

void setRedDot(Node& node, bool isShown, Vec2 offset, std::string_view picture) {
  constexpr std::string_view kDotName = "red_dot";
  constexpr int kDotZOrder = 300;
  Node* dot = node.findChild(kDotName);
  if (!dot && isShown) {
    const Size size = node.getContentSize();
    dot = &node.addChild(make<Sprite>(picture), kDotZOrder, kDotName);
    dot->setPosition(Vec2{size.width, size.height} + offset);
  }
  if (dot) dot->setVisible(isShown);
}
