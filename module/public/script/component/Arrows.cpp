#include "module/public/script/component/Arrows.h"

#include "engine/action/Actions.h"
#include "engine/ui/Control.h"
#include "engine/ui/PageView.h"
#include "module/public/script/utils/SoundCue.h"

void showArrows(ListView& list, Node& left, Node& right) {
  const auto updateArrows = [&](auto) {
    constexpr float kEndPercent = 1;
    const bool isScrollable = list.getInnerSize().width > list.getContentSize().width;
    left.setVisible(isScrollable && list.getPercent() > kEndPercent);
    right.setVisible(isScrollable && list.getPercent() < 100 - kEndPercent);
  };
  const auto scrollOnTap = [&list](Node& arrow, float percent) {
    onTap(arrow, [&list, percent] {
      playCue(SoundCue::Click);
      list.scrollToPercent(percent);
    });
  };
  list.onScroll = updateArrows;
  scrollOnTap(left, 0);
  scrollOnTap(right, 100);
  list.performWithDelay([updateArrows] { updateArrows(0); }, 0);
}

void showPageArrows(PageView& pages, Node& left, Node& right) {
  const auto updateArrows = [&] {
    left.setVisible(pages.current() > 0);
    right.setVisible(pages.current() + 1 < pages.count());
  };
  const auto turnOnTap = [&pages](Node& arrow, int pageStep) {
    onTap(arrow, [&pages, pageStep] {
      playCue(SoundCue::Click);
      pages.turnTo(size_t(int64_t(pages.current()) + pageStep));
    });
  };
  pages.onTurn = [updateArrows](size_t) { updateArrows(); };
  turnOnTap(left, -1);
  turnOnTap(right, 1);
  updateArrows();
}
