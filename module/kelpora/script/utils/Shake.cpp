#include "module/kelpora/script/utils/Shake.h"

#include "engine/node/Actions.h"
#include "engine/node/Node.h"

// Only one shake runs at a time. If an explosion shook the view for each of its fish, the view
// would leave the screen.
void shake(Node& view, double cycleSeconds, int cycleCount, float distance) {
  constexpr int kShakeTag = 1;
  if (view.getActionByTag(kShakeTag)) return;
  const double quarterSeconds = cycleSeconds / 4;
  view.runAction(sequence(moveBy(0, {0, distance}),
                          repeat(sequence(moveBy(quarterSeconds, {distance, -distance}),
                                          moveBy(quarterSeconds, {-distance, -distance}),
                                          moveBy(quarterSeconds, {-distance, distance}),
                                          moveBy(quarterSeconds, {distance, distance})),
                                 cycleCount),
                          moveBy(0, {0, -distance})),
                 kShakeTag);
}
