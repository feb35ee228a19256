// A row of dots that shows which page of a PageView is visible.
#pragma once

#include "engine/node/Node.h"

class PageView;

class PageBar : public Node {
 public:
  explicit PageBar(size_t pageCount);  // the dots are centred at the node's position

  void showIndex(size_t index);  // highlights the dot of this page
};

// Adds a bar in the middle of `parent`. It follows the pages.
PageBar& newPageBar(PageView& pages, Node& parent);
// The same, but the pages also form a circle: after the last page follows the first.
PageBar& newCirclePageBar(PageView& pages, Node& parent);
