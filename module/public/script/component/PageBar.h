// The dots that tell which of several pages is shown.
#pragma once

#include "engine/scene/Node.h"

class PageView;

class PageBar : public Node {
 public:
  explicit PageBar(size_t pages);  // around its own place

  void showIndex(size_t page);  // counted from 0
};

// In the middle of its holder, following the pages.
PageBar& newPageBar(PageView& pages, Node& holder);
// The same for pages that go round: after the last comes the first.
PageBar& newCirclePageBar(PageView& pages, Node& holder);
