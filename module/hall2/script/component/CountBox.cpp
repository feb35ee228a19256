#include "module/hall2/script/component/CountBox.h"

#include <memory>

#include "engine/layout/Layout.h"
#include "module/hall2/script/component/CountSlider.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/BoxKeys.h"

void askCount(Node& screen, std::string_view title, int most, std::function<void(int count)> then) {
  constexpr int kOrder = 90;
  if (most < 1) return;
  Node& box = screen.addChild(loadLayout("public/res/CountBox.csb"), kOrder, "CountBox");
  const Parts parts(box);
  const auto chosen = std::make_shared<int>();
  parts.setText("Text_title", title, 290);
  chooseCount(parts.part("Panel_count"), most, most, [chosen](int count) { *chosen = count; });
  parts.click("Button_close", SoundCue::Close, [&box] { box.removeFromParent(); });
  parts.click("Button_confirm", SoundCue::Open, [&box, chosen, then = std::move(then)] {
    box.removeFromParent();
    then(*chosen);
  });
  listenForKeys(box, parts.part<Control>("Button_close"), parts.part<Control>("Button_confirm"));
}
