#include "module/public/script/component/PageBar.h"

#include "engine/action/Actions.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/PageView.h"
#include "module/public/script/component/ActionTags.h"

namespace {

constexpr float kPitch = 16;

PageBar& addBar(const PageView& pages, Node& holder) {
  auto& bar = holder.addChild(make<PageBar>(pages.count()));
  const Size size = holder.getContentSize();
  bar.setPosition(size.width / 2, size.height / 2);
  bar.showIndex(pages.current());
  return bar;
}

// At the first or last page, moves a page from the other end next to it. So there is always a next
// page. Waits until the page has turned.
void closeCircle(PageView& pages) {
  const size_t last = pages.count() - 1, at = pages.current();
  const auto move = [&pages](size_t from, size_t to) {
    const Ref<Node> page(&pages.page(from));
    pages.remove(from);
    pages.insert(page, to);
  };
  pages.stopActionByTag(kCircleTag);
  if (at == last)
    pages.runAction(sequence(wait(0.04), call([=] { move(0, last); })), kCircleTag);
  else if (at == 0)
    pages.runAction(sequence(wait(1), call([=] { move(last, 0); })), kCircleTag);
}

}  // namespace

PageBar::PageBar(size_t pages) {
  for (size_t i = 0; i < pages; ++i)
    addChild(make<Sprite>()).setPosition((float(i) - float(pages - 1) / 2) * kPitch, 0);
  showIndex(0);
}

void PageBar::showIndex(size_t page) {
  const auto dots = getChildren();
  for (size_t i = 0; i < dots.size(); ++i)
    dynamic_cast<Sprite&>(*dots[i]).setPicture(i == page ? "public/dian_1.png"
                                                         : "public/dian_2.png");
}

PageBar& newPageBar(PageView& pages, Node& holder) {
  auto& bar = addBar(pages, holder);
  pages.onTurn = [&bar](size_t page) { bar.showIndex(page); };
  return bar;
}

PageBar& newCirclePageBar(PageView& pages, Node& holder) {
  auto& bar = addBar(pages, holder);
  if (pages.count() < 2) return bar;
  for (size_t i = 0; i < pages.count(); ++i) pages.page(i).setTag(int(i));
  pages.onTurn = [&bar, &pages](size_t page) {
    bar.showIndex(size_t(pages.page(page).getTag()));
    closeCircle(pages);
  };
  return bar;
}
