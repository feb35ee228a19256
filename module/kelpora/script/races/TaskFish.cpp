/*
 * Shows one cell for each target in a centred row and writes its progress into it. Cells are
 * rebuilt only if the kinds or their order differ from the last call; otherwise just the texts
 * change.
 */
#include "module/kelpora/script/races/TaskFish.h"

#include "engine/layout/Layout.h"
#include "module/kelpora/script/views/SelectView.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/Amounts.h"

void TaskFish::show(const std::vector<Bounty::Target>& targets) {
  std::vector<int> kinds;
  for (const Bounty::Target& target : targets) kinds.push_back(target.kind);
  // exchange() stores the new list and returns the old one for the comparison.
  if (std::exchange(kinds_, kinds) != kinds) {
    removeAllChildren();
    constexpr float kFishStep = 110;
    for (size_t i = 0; i < kinds.size(); ++i) {
      Node& cell = addChild(loadLayout("kelpora/res/races/TaskFish.csb"), 0, "taskBase");
      // Two cells are at -55 and 55, three at -110, 0 and 110.
      cell.setPositionX(kFishStep * (float(i) - float(kinds.size() - 1) / 2));
      showFish(cell.child("Node_icon"), kinds[i], {80, 56});
    }
  }
  // Child i belongs to target i, so this node must have no other children.
  for (size_t i = 0; i < targets.size(); ++i)
    Parts(*getChildren()[i])
        .setText("Text_count", progressText(targets[i].caught, targets[i].needed));
}
