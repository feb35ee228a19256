/*
 * Hangs the node from the top of the inner area, which is sized first because the position depends
 * on its height.
 */
#include "module/sdk/ui/VQScrollView.h"

void VQScrollView::setContentView(Ref<Node> view) {
  const bool isNew = view->getParent() != &innerNode();
  if (isNew) innerNode().removeAllChildren();
  setMinInnerSize(view->getContentSize());
  view->setAnchorPoint({0, 1});
  view->setPosition(0, getInnerSize().height);
  if (isNew) innerNode().addChild(std::move(view));
  jumpToPercent(0);
}
