/*
 * Routes the keys of a box to its two buttons.
 */
#include "module/public/script/utils/BoxKeys.h"

#include "engine/scene/Director.h"

// The listener keeps plain references, so both buttons must live as long as it does.
void listenForKeys(Node& box, Control& backKeyButton, Control& enterKeyButton) {
  director().addKeyListener(box, [&backKeyButton, &enterKeyButton](Key key) {
    if (key == Key::Menu) return;
    // Any key other than Back counts as Enter here.
    Control& button = key == Key::Back ? backKeyButton : enterKeyButton;
    if (button.isVisibleWithParents()) button.click();
  });
}
