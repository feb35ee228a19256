/*
 * Writes the remaining time into a label once a second. The countdown is an action on the label,
 * found again by its tag, so stopCountdown() needs nothing but the label. showOfferCountdown() is
 * showCountdown() with fixed wording.
 */
#include "module/public/script/component/Countdown.h"

#include <cmath>

#include "engine/node/Actions.h"
#include "engine/node/Label.h"
#include "engine/ui/Control.h"
#include "module/public/script/component/ActionTags.h"
#include "module/public/script/utils/VQTimeUtil.h"

void showCountdown(Label& label, int64_t endsAt, std::function<void()> onEnd,
                   std::function<std::string(int64_t seconds)> formatTime) {
  const auto updateIfTimeLeft = [&label, endsAt, formatTime = std::move(formatTime)] {
    // The fraction matters: half a second after the end this is -0.5, which as a whole number
    // would be 0 and still pass as time left.
    const double secondsLeft = double(endsAt - VQTimeUtil::getCurrentServerTime()) / 1000;
    if (secondsLeft >= 0) label.setText(formatTime(int64_t(secondsLeft)));
    return secondsLeft >= 0;
  };
  stopCountdown(label);
  updateIfTimeLeft();
  // The end is noticed only by a tick. If endsAt has already passed, onEnd follows after a second,
  // not during the call.
  const auto tick = [&label, updateIfTimeLeft, onEnd = std::move(onEnd)] {
    if (updateIfTimeLeft()) return;
    // Stops before onEnd, so that onEnd may start a new countdown in this label.
    stopCountdown(label);
    callIfSet(onEnd);
  };
  label.runAction(repeatForever(sequence(wait(1), call(tick))), kCountdownTag);
}

void showOfferCountdown(Label& label, int64_t endsAt, TimeStyle style,
                        std::function<void()> onEnd) {
  // Needed here as well, because with endsAt 0 no new countdown replaces the old one.
  stopCountdown(label);
  label.setText("");
  if (!endsAt) return;
  showCountdown(
      label, endsAt,
      [&label, onEnd = std::move(onEnd)] {
        label.setText("剩余时间：已结束");
        callIfSet(onEnd);
      },
      [style](int64_t seconds) { return "剩余时间：" + timeText(seconds, style); });
}

void stopCountdown(Label& label) { label.stopActionByTag(kCountdownTag); }
