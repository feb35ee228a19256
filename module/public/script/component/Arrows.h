// Scroll arrows next to a horizontal list. An arrow is visible if the list continues on its side. A
// tap scrolls to that end.
#pragma once

class ListView;
class Node;
class PageView;

void setUpScrollArrows(ListView& list, Node& leftArrow, Node& rightArrow);
// The same for a PageView. Here, a tap turns one page.
void setUpPageArrows(PageView& pages, Node& leftArrow, Node& rightArrow);
