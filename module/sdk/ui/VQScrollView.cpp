#include "module/sdk/ui/VQScrollView.h"

void VQScrollView::setContentView(Ref<Node> view) {
  const bool fresh = view->getParent() != &inner();
  if (fresh) inner().removeAllChildren();
  setInnerSize(view->getContentSize());
  view->setAnchorPoint({0, 1});
  view->setPosition(0, getInnerSize().height);
  if (fresh) inner().addChild(std::move(view));
  jumpToPercent(0);
}
