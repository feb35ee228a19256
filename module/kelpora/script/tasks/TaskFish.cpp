/*
 * Keeps a row of fish cells in step with a list of catch targets. Cells are rebuilt only when the
 * kinds or their order change, while the counts are written on each call. The bar has no children
 * but the cells, so child i belongs to target i.
 */
#include "module/kelpora/script/tasks/TaskFish.h"

#include "engine/layout/Layout.h"
#include "module/kelpora/script/fish/FishBody.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/Amounts.h"

void TaskFishBar::show(const std::vector<Bounty::CatchTarget>& targets) {
  std::vector<int> kindIds;
  for (const Bounty::CatchTarget& target : targets) kindIds.push_back(target.kindId);
  if (std::exchange(kindIds_, kindIds) != kindIds) {
    removeAllChildren();
    constexpr float kFishStep = 110;
    for (size_t i = 0; i < kindIds.size(); ++i) {
      Node& cell = addChild(loadLayout("kelpora/res/races/TaskFish.csb"), 0, "taskBase");
      // Centres the row on x 0: three cells stand at -110, 0 and 110, two at -55 and 55.
      cell.setPositionX(kFishStep * (float(i) - float(kindIds.size() - 1) / 2));
      showFish(cell.child("Node_icon"), kindIds[i], {80, 56});
    }
  }
  for (size_t i = 0; i < targets.size(); ++i)
    Parts(*getChildren()[i])
        .setText("Text_count", progressText(targets[i].caughtCount, targets[i].neededCount));
}
