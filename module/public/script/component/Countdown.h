// Time that runs out, in words, by the server's clock.
//   countdown(part<Label>("Text_time"), offer["endTime"].toInt(), [this] { removeSelf(); });
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "module/public/script/utils/Amounts.h"

class Label;

inline std::string clockText(int64_t seconds) { return timeText(seconds); }  // 01:02:05

// The end is in server milliseconds. Another countdown on the label replaces this one; both end
// with it. Other words:
//   [](int64_t left) { return "剩余 " + timeText(left, TimeStyle::Rough); }
void countdown(Label& label, int64_t end, std::function<void()> over = {},
               std::function<std::string(int64_t seconds)> words = clockText);
void stopCountdown(Label& label);
// How long an offer lasts: "剩余时间：01:02:05", then that it is over. Without an end it says
// nothing.
void countdownOffer(Label& label, int64_t end, TimeStyle style, std::function<void()> over = {});
