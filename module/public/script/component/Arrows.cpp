#include "module/public/script/component/Arrows.h"

#include "engine/action/Actions.h"
#include "engine/ui/Control.h"
#include "engine/ui/PageView.h"
#include "module/public/script/utils/SoundCue.h"

void showArrows(ListView& list, Node& left, Node& right) {
  const auto show = [&](auto) {
    constexpr float kEnd = 1;  // percent
    const bool goesOn = list.getInnerSize().width > list.getContentSize().width;
    left.setVisible(goesOn && list.getPercent() > kEnd);
    right.setVisible(goesOn && list.getPercent() < 100 - kEnd);
  };
  const auto lead = [&list](Node& arrow, float percent) {
    onTap(arrow, [&list, percent] {
      playCue(SoundCue::Click);
      list.scrollToPercent(percent);
    });
  };
  list.onScroll = show;
  lead(left, 0);
  lead(right, 100);
  list.performWithDelay([show] { show(0); }, 0);
}

void showPageArrows(PageView& pages, Node& left, Node& right) {
  const auto show = [&] {
    left.setVisible(pages.current() > 0);
    right.setVisible(pages.current() + 1 < pages.count());
  };
  const auto lead = [&pages](Node& arrow, int by) {
    onTap(arrow, [&pages, by] {
      playCue(SoundCue::Click);
      pages.turnTo(size_t(int64_t(pages.current()) + by));
    });
  };
  pages.onTurn = [show](size_t) { show(); };
  lead(left, -1);
  lead(right, 1);
  show();
}
