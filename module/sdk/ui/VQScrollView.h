// A scroll view on one piece of content, which it shows from the top left.
#pragma once

#include "engine/ui/ScrollView.h"

class VQScrollView : public ScrollView {
 public:
  using ScrollView::ScrollView;

  void setContentView(Ref<Node> view);  // in place of the one before; again when it has grown
};
