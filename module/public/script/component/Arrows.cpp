/*
 * Keeps a left and a right arrow in step with a list or a PageView. Each function takes over the
 * view's onScroll or onTurn, so a handler set there before is replaced. The handlers refer to the
 * view and the arrows without owning them, so these nodes must exist as long as the handlers can
 * run.
 */
#include "module/public/script/component/Arrows.h"

#include "engine/node/Actions.h"
#include "engine/ui/Control.h"
#include "engine/ui/PageView.h"
#include "module/public/script/utils/SoundCue.h"

void setUpScrollArrows(ListView& list, Node& leftArrow, Node& rightArrow) {
  const auto updateArrows = [&](auto) {
    constexpr float kEndPercent = 1;
    const bool isScrollable = list.getInnerSize().width > list.getContentSize().width;
    // Within 1 percent of an end counts as being there: at 0.5 the left arrow is hidden, at 99.5
    // the right one.
    leftArrow.setVisible(isScrollable && list.getPercent() > kEndPercent);
    rightArrow.setVisible(isScrollable && list.getPercent() < 100 - kEndPercent);
  };
  const auto scrollOnTap = [&list](Node& arrow, float percent) {
    onTap(arrow, [&list, percent] {
      playCue(SoundCue::Click);
      list.scrollToPercent(percent);
    });
  };
  list.onScroll = updateArrows;
  scrollOnTap(leftArrow, 0);
  scrollOnTap(rightArrow, 100);
  // The first update waits for the next frame, so that items added right after this call still
  // count.
  list.performWithDelay([updateArrows] { updateArrows(0); }, 0);
}

void setUpPageArrows(PageView& pages, Node& leftArrow, Node& rightArrow) {
  const auto updateArrows = [&] {
    leftArrow.setVisible(pages.currentIndex() > 0);
    // Adding 1 on the left, instead of subtracting it from count(), keeps this right without
    // pages, where an unsigned 0 - 1 would wrap round.
    rightArrow.setVisible(pages.currentIndex() + 1 < pages.count());
  };
  const auto turnPageOnTap = [&pages](Node& arrow, int pageStep) {
    onTap(arrow, [&pages, pageStep] {
      playCue(SoundCue::Click);
      pages.turnTo(size_t(int64_t(pages.currentIndex()) + pageStep));
    });
  };
  pages.onTurn = [updateArrows](size_t) { updateArrows(); };
  turnPageOnTap(leftArrow, -1);
  turnPageOnTap(rightArrow, 1);
  updateArrows();
}
