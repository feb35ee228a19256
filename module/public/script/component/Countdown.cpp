#include "module/public/script/component/Countdown.h"

#include <cmath>

#include "engine/action/Actions.h"
#include "engine/draw/Label.h"
#include "engine/ui/Control.h"
#include "module/public/script/component/ActionTags.h"
#include "module/public/script/utils/VQTimeUtil.h"

void showCountdown(Label& label, int64_t endsAt, std::function<void()> ended,
                   std::function<std::string(int64_t seconds)> format) {
  const auto updateText = [&label, endsAt, format = std::move(format)] {
    const double secondsLeft = double(endsAt - VQTimeUtil::getCurrentServerTime()) / 1000;
    if (secondsLeft >= 0) label.setText(format(int64_t(secondsLeft)));
    return secondsLeft >= 0;
  };
  stopCountdown(label);
  updateText();
  const auto tick = [&label, updateText, ended = std::move(ended)] {
    if (updateText()) return;
    stopCountdown(label);
    callIfSet(ended);
  };
  label.runAction(repeatForever(sequence(wait(1), call(tick))), kCountdownTag);
}

void showOfferCountdown(Label& label, int64_t endsAt, TimeStyle style,
                        std::function<void()> ended) {
  stopCountdown(label);
  label.setText("");
  if (!endsAt) return;
  showCountdown(
      label, endsAt,
      [&label, ended = std::move(ended)] {
        label.setText("剩余时间：已结束");
        callIfSet(ended);
      },
      [style](int64_t seconds) { return "剩余时间：" + timeText(seconds, style); });
}

void stopCountdown(Label& label) { label.stopActionByTag(kCountdownTag); }
