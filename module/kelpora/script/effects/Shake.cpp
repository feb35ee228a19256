#include "module/kelpora/script/effects/Shake.h"

#include "engine/action/Actions.h"
#include "engine/scene/Node.h"

// All of it is relative: two at once add up, and leave the view where it was.
void shake(Node& view, double cycle, int times, float by) {
  const double quarter = cycle / 4;
  view.runAction(sequence(moveBy(0, {0, by}),
                          repeat(sequence(moveBy(quarter, {by, -by}), moveBy(quarter, {-by, -by}),
                                          moveBy(quarter, {-by, by}), moveBy(quarter, {by, by})),
                                 times),
                          moveBy(0, {0, -by})));
}
