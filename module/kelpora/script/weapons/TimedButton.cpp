#include "module/kelpora/script/weapons/TimedButton.h"

#include <algorithm>

#include "engine/scene/Node.h"
#include "module/public/script/mvc/Parts.h"

void pressAfter(Node& layout, double seconds, std::function<void()> act) {
  constexpr double kDisabledSeconds = 2;
  const Parts parts(layout);
  const auto press = [&layout, parts, act = std::move(act)] {
    layout.stopAllActions();
    parts.setEnabled("Button", false);
    layout.performWithDelay([parts] { parts.setEnabled("Button", true); }, kDisabledSeconds);
    act();
  };
  parts.click("Button", SoundCue::Open, press);
  layout.performWithDelay(press, std::max(seconds, 0.));
}
