// Shows the remaining time in a label, by the server's clock:
//   showCountdown(part<Label>("Text_time"), offer["endTime"].toInt(), [this] { removeSelf(); });
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "module/public/script/utils/Amounts.h"

class Label;

inline std::string durationText(int64_t seconds) { return timeText(seconds); }  // 01:02:05

// `endsAt` is a time of the server in milliseconds. `onEnd` is called when it is reached. A new
// countdown replaces the previous one of this label. To change the text, pass `formatTime`:
//   [](int64_t seconds) { return "剩余 " + timeText(seconds, TimeStyle::Rough); }
void showCountdown(Label& label, int64_t endsAt, std::function<void()> onEnd = {},
                   std::function<std::string(int64_t seconds)> formatTime = durationText);
void stopCountdown(Label& label);
// For offers: shows "剩余时间：01:02:05", and at the end that the offer has ended. If `endsAt` is
// 0, the label stays empty.
void showOfferCountdown(Label& label, int64_t endsAt, TimeStyle style,
                        std::function<void()> onEnd = {});
