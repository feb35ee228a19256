// Arrows beside a list that goes on to the left or right. Each leads to that end of it.
#pragma once

class ListView;
class Node;
class PageView;

void showArrows(ListView& list, Node& left, Node& right);
// The same beside pages, which they turn one by one.
void showPageArrows(PageView& pages, Node& left, Node& right);
