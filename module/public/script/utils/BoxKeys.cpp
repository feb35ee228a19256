#include "module/public/script/utils/BoxKeys.h"

#include "engine/scene/Director.h"

void listenForKeys(Node& box, Control& backButton, Control& enterButton) {
  director().addKeyListener(box, [&backButton, &enterButton](Key key) {
    if (key == Key::Menu) return;
    Control& button = key == Key::Back ? backButton : enterButton;
    if (button.isShown()) button.click();
  });
}
