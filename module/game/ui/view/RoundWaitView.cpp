/*
 * Loads the layout that the caller chose and writes the loading progress into it.
 */
#include "module/game/ui/view/RoundWaitView.h"

#include "engine/layout/Layout.h"
#include "engine/node/Label.h"
#include "engine/ui/Progress.h"

RoundWaitView::RoundWaitView(PlaySceneController& controller, std::string_view layoutPath)
    : VQMatchView(controller), layout_(addView(loadLayout(layoutPath))) {}

void RoundWaitView::showProgress(int percent) {
  // The cast gives null for a missing part and for one of another type, so both are skipped.
  if (auto* bar = dynamic_cast<LoadingBar*>(layout_.findChild("LoadingBar_progress")))
    bar->setPercent(float(percent));
  if (auto* label = dynamic_cast<Label*>(layout_.findChild("Text_progress")))
    label->setText(std::to_string(percent) + "%");
}
