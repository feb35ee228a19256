#include "module/sdk/ui/VQScrollView.h"

void VQScrollView::setContentView(Ref<Node> view) {
  const bool isNew = view->getParent() != &inner();
  if (isNew) inner().removeAllChildren();
  setInnerSize(view->getContentSize());
  view->setAnchorPoint({0, 1});
  view->setPosition(0, getInnerSize().height);
  if (isNew) inner().addChild(std::move(view));
  jumpToPercent(0);
}
