/*
 * Opens a box with a count slider and passes on the confirmed number. The slider reports to a
 * shared variable, which the confirm button reads.
 */
#include "module/hall2/script/component/CountBox.h"

#include <memory>

#include "engine/layout/Layout.h"
#include "module/hall2/script/component/CountSlider.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/BoxKeys.h"

void askCount(Node& screen, std::string_view title, int maxCount,
              std::function<void(int count)> onConfirmed) {
  constexpr int kBoxZOrder = 90;
  // With nothing to choose, no box appears and `onConfirmed` is never called. A caller that looks
  // for the box afterwards must expect to find none.
  if (maxCount < 1) return;
  Node& box = screen.addChild(loadLayout("public/res/CountBox.csb"), kBoxZOrder, "CountBox");
  const Parts parts(box);
  // Shared by two handlers that outlive this function. The slider reports its initial number
  // during setup, so the value is set before a tap can confirm it.
  const auto chosenCount = std::make_shared<int>();
  parts.setText("Text_title", title, 290);
  setUpCountSlider(parts.part("Panel_count"), maxCount, maxCount,
                   [chosenCount](int count) { *chosenCount = count; });
  parts.click("Button_close", SoundCue::Close, [&box] { box.removeFromParent(); });
  parts.click("Button_confirm", SoundCue::Open,
              [&box, chosenCount, onConfirmed = std::move(onConfirmed)] {
                box.removeFromParent();
                onConfirmed(*chosenCount);
              });
  listenForKeys(box, parts.part<Control>("Button_close"), parts.part<Control>("Button_confirm"));
}
