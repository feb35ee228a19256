#include "module/public/script/component/Countdown.h"

#include <cmath>

#include "engine/action/Actions.h"
#include "engine/draw/Label.h"
#include "engine/ui/Control.h"
#include "module/public/script/component/ActionTags.h"
#include "module/public/script/utils/VQTimeUtil.h"

void countdown(Label& label, int64_t end, std::function<void()> over,
               std::function<std::string(int64_t seconds)> format) {
  const auto write = [&label, end, format = std::move(format)] {
    const double left = double(end - VQTimeUtil::getCurrentServerTime()) / 1000;
    if (left >= 0) label.setText(format(int64_t(left)));
    return left >= 0;
  };
  stopCountdown(label);
  write();
  const auto tick = [&label, write, over = std::move(over)] {
    if (write()) return;
    stopCountdown(label);
    callIfSet(over);
  };
  label.runAction(repeatForever(sequence(wait(1), call(tick))), kCountdownTag);
}

void countdownOffer(Label& label, int64_t end, TimeStyle style, std::function<void()> over) {
  stopCountdown(label);
  label.setText("");
  if (!end) return;
  countdown(
      label, end,
      [&label, over = std::move(over)] {
        label.setText("剩余时间：已结束");
        callIfSet(over);
      },
      [style](int64_t left) { return "剩余时间：" + timeText(left, style); });
}

void stopCountdown(Label& label) { label.stopActionByTag(kCountdownTag); }
