#include "module/public/script/utils/BoxKeys.h"

#include "engine/scene/Director.h"

void listenForKeys(Node& box, Control& back, Control& enter) {
  director().addKeyListener(box, [&back, &enter](Key key) {
    if (key == Key::Menu) return;
    Control& button = key == Key::Back ? back : enter;
    if (button.isShown()) button.click();
  });
}
