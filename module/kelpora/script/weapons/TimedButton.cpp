/*
 * Uses one press routine for the player's click and for the timer, so both disable the button for
 * 2 seconds and then call `onPressed`.
 */
#include "module/kelpora/script/weapons/TimedButton.h"

#include <algorithm>

#include "engine/node/Node.h"
#include "module/public/script/mvc/Parts.h"

void setUpTimedButton(Node& layout, double secondsUntilAutoPress, std::function<void()> onPressed) {
  constexpr double kDisabledSeconds = 2;
  const Parts parts(layout);
  const auto press = [&layout, parts, onPressed = std::move(onPressed)] {
    // Cancels the pending automatic press, so a click isn't followed by a second press.
    layout.stopAllActions();
    parts.setEnabled("Button", false);
    layout.performWithDelay([parts] { parts.setEnabled("Button", true); }, kDisabledSeconds);
    onPressed();
  };
  parts.click("Button", SoundCue::Open, press);
  layout.performWithDelay(press, std::max(secondsUntilAutoPress, 0.));
}
