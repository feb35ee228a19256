#include "module/kelpora/script/effects/Shake.h"

#include "engine/action/Actions.h"
#include "engine/scene/Node.h"

// Only one shake runs at a time. If an explosion shook the view for each of its fish, the view
// would leave the screen.
void shake(Node& view, double cycle, int times, float by) {
  constexpr int kShake = 1;
  if (view.getActionByTag(kShake)) return;
  const double quarter = cycle / 4;
  view.runAction(sequence(moveBy(0, {0, by}),
                          repeat(sequence(moveBy(quarter, {by, -by}), moveBy(quarter, {-by, -by}),
                                          moveBy(quarter, {-by, by}), moveBy(quarter, {by, by})),
                                 times),
                          moveBy(0, {0, -by})),
                 kShake);
}
