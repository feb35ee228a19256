/*
 * Builds a row of dots for a PageView and, on request, turns its pages into a circle by moving
 * page nodes from one end to the other. The plain bar can use the page's index directly; in a
 * circle the index changes with each move, so a tag keeps the original number of each page. Both
 * kinds take over pages.onTurn and refer to the bar from there.
 */
#include "module/public/script/component/PageBar.h"

#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "engine/ui/PageView.h"
#include "module/public/script/component/ActionTags.h"

namespace {

constexpr float kDotStep = 16;

PageBar& addBar(const PageView& pages, Node& parent) {
  auto& bar = parent.addChild(make<PageBar>(pages.count()));
  const Size size = parent.getContentSize();
  bar.setPosition(size.width / 2, size.height / 2);
  bar.showIndex(pages.currentIndex());
  return bar;
}

// At the first or last page, moves a page from the other end next to it. So there is always a next
// page. Waits until the page has turned.
void ensureNeighbourPage(PageView& pages) {
  // Needs at least two pages, which newCirclePageBar() checks before it sets the handler.
  const size_t lastIndex = pages.count() - 1, currentIndex = pages.currentIndex();
  const auto movePage = [&pages](size_t from, size_t to) {
    // The Ref keeps the page alive between remove() and insert().
    const Ref<Node> page(&pages.page(from));
    pages.remove(from);
    pages.insert(page, to);
  };
  // A waiting move was planned for the page before this turn, so it is dropped.
  pages.stopActionByTag(kMovePageTag);
  // With the pages 0 1 2 3 and the last one visible, the order becomes 1 2 3 0, so page 0 follows
  // page 3.
  if (currentIndex == lastIndex)
    pages.runAction(sequence(wait(0.04), call([=] { movePage(0, lastIndex); })), kMovePageTag);
  else if (currentIndex == 0)
    pages.runAction(sequence(wait(1), call([=] { movePage(lastIndex, 0); })), kMovePageTag);
}

}  // namespace

PageBar::PageBar(size_t pageCount) {
  // Centres the row round 0: three dots are at -16, 0 and 16, four at -24, -8, 8 and 24.
  for (size_t i = 0; i < pageCount; ++i)
    addChild(make<Sprite>()).setPosition((float(i) - float(pageCount - 1) / 2) * kDotStep, 0);
  showIndex(0);
}

void PageBar::showIndex(size_t index) {
  const auto dots = getChildren();
  // The bar may have no children but the dots: the cast throws for anything that isn't a Sprite,
  // and the child's position is the page's number.
  for (size_t i = 0; i < dots.size(); ++i)
    dynamic_cast<Sprite&>(*dots[i]).setPicture(i == index ? "public/dian_1.png"
                                                          : "public/dian_2.png");
}

PageBar& newPageBar(PageView& pages, Node& parent) {
  auto& bar = addBar(pages, parent);
  pages.onTurn = [&bar](size_t index) { bar.showIndex(index); };
  return bar;
}

PageBar& newCirclePageBar(PageView& pages, Node& parent) {
  auto& bar = addBar(pages, parent);
  if (pages.count() < 2) return bar;
  // Done while the pages are still in their first order. Pages added later would have no number
  // for their dot.
  for (size_t i = 0; i < pages.count(); ++i) pages.page(i).setTag(int(i));
  pages.onTurn = [&bar, &pages](size_t index) {
    bar.showIndex(size_t(pages.page(index).getTag()));
    ensureNeighbourPage(pages);
  };
  return bar;
}
