// A view that contains other views, and can arrange them with a VQLayout.
#pragma once

#include "module/sdk/ui/VQView.h"

class VQViewGroup : public VQView {
 public:
  using VQView::VQView;

  // Adds a node. Without a z it keeps its current one. The id is its tag.
  template <class T>
  T& addView(Ref<T> view, std::optional<int> z = {}, int id = 0) {
    if (id) view->setTag(id);
    const int zOrder = z.value_or(view->getLocalZOrder());
    T& addedView = addChild(std::move(view), zOrder);
    relayout();
    return addedView;
  }
  template <class T = Node>
  T* getViewById(int id) const {
    return dynamic_cast<T*>(getChildByTag(id));
  }

  void setLayout(VQLayout layout);
  void relayout() override;  // places the views that have layout parameters

 private:
  VQLayout layout_ = VQLayout::None;
};
