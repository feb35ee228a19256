// A scroll view for a single content node. At first it shows its upper left corner.
#pragma once

#include "engine/ui/ScrollView.h"

class VQScrollView : public ScrollView {
 public:
  using ScrollView::ScrollView;

  void setContentView(Ref<Node> view);  // call it again if the size of the node has changed
};
