// Shows the remaining time in a label, by the server's clock:
//   countdown(part<Label>("Text_time"), offer["endTime"].toInt(), [this] { removeSelf(); });
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "module/public/script/utils/Amounts.h"

class Label;

inline std::string clockText(int64_t seconds) { return timeText(seconds); }  // 01:02:05

// `end` is a time of the server in milliseconds. `over` is called when it is reached. A new
// countdown replaces the previous one of this label. To change the text, pass `format`:
//   [](int64_t left) { return "剩余 " + timeText(left, TimeStyle::Rough); }
void countdown(Label& label, int64_t end, std::function<void()> over = {},
               std::function<std::string(int64_t seconds)> format = clockText);
void stopCountdown(Label& label);
// For offers: shows "剩余时间：01:02:05", and at the end that the offer has ended. If `end` is 0,
// the label stays empty.
void countdownOffer(Label& label, int64_t end, TimeStyle style, std::function<void()> over = {});
