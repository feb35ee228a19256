/*
 * Gives the selection views their common top bar and the timers for their requests to the server.
 */
#include "module/kelpora/script/selection/SelectView.h"

#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/Bars.h"
#include "module/hall2/script/component/Requests.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/public/script/utils/VQTimeUtil.h"

Parts SelectView::addTopBar() {
  const Parts bar(createTopBar(*this, "patternselect/PatternSelectNode.csb"));
  // Leaving would cancel the download. With the back key the player can still do that.
  bar.click("Button_back", SoundCue::Close, [this] {
    if (!hall().warnIfDownloading()) back();
  });
  // Returned so that a view can set its own handlers on the bar, as matchSelectView does.
  return bar;
}

void SelectView::pollZones() {
  const auto requestZones = [this] {
    loadFromServer(*this, "fish_zone_info", {{"gameId", Kelpora::kId}});
  };
  requestZones();
  schedule(requestZones, 120);
}

void SelectView::requestEveryMinutes(int minutes, int delaySeconds, std::function<void()> request) {
  const auto periodIndex = [periodSeconds = minutes * 60, delaySeconds] {
    // The division changes its result so many seconds after each multiple. With 5 minutes and a
    // delay of 1, second 300 gives 299 / 300 = 0 and second 301 gives 1.
    return (VQTimeUtil::getCurrentSecondInt() - delaySeconds) / periodSeconds;
  };
  request();
  schedule(
      [periodIndex, previousIndex = periodIndex(), request = std::move(request)]() mutable {
        if (std::exchange(previousIndex, periodIndex()) != previousIndex) request();
      },
      1);
}
