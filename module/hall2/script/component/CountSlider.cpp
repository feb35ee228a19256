/*
 * Keeps a slider, two buttons and a text in step. Each input ends in `choose`, which updates the
 * display and reports the number.
 */
#include "module/hall2/script/component/CountSlider.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/Slider.h"
#include "module/public/script/mvc/Parts.h"

void setUpCountSlider(Node& panel, int maxCount, int64_t displayedTotal,
                      std::function<void(int count)> onChanged, int initialCount) {
  const Parts parts(panel);
  auto& slider = parts.part<Slider>("Slider_count");
  for (const char* controlName : {"Slider_count", "Button_min", "Button_max"})
    parts.setEnabled(controlName, maxCount > 1);
  const auto choose = [parts, &slider, maxCount, displayedTotal,
                       onChanged = std::move(onChanged)](int count) {
    // Maps 1 to 0% and `maxCount` to 100%, so 3 of 5 is 50%. A maximum of 1 or 0 would make the
    // divisor zero or negative, so it gives a full or an empty slider instead.
    slider.setPercent(maxCount > 1 ? 100 * float(count - 1) / float(maxCount - 1)
                                   : 100 * float(maxCount));
    parts.setText("Text_count", std::to_string(count) + "/" + std::to_string(displayedTotal));
    onChanged(count);
  };
  slider.onChange = [choose, maxCount](float percent) {
    // The inverse of the formula above, rounded to the nearest number: 60% of 5 gives 1 +
    // lround(2.4) = 3.
    choose(1 + int(std::lround(percent * float(maxCount - 1) / 100)));
  };
  parts.click("Button_min", SoundCue::Open, [choose] { choose(1); });
  parts.click("Button_max", SoundCue::Open, [choose, maxCount] { choose(maxCount); });
  // The minimum turns the initial 1 into 0 if `maxCount` is 0.
  choose(std::min(maxCount, initialCount));
}
