/*
 * Loads the background and starts endless actions on the children of its two groups. Nothing has
 * to be updated from outside afterwards, since each node keeps repeating its own sequence.
 */
#include "module/upgrade/script/views/Sea.h"

#include <cmath>

#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"

namespace {

// Swims across the screen, and then again from the other side. Smaller fish are slower, since they
// look farther away.
void swim(Node& fish) {
  // A fish that isn't flipped swims right. At x = 200 and scale 1 it first covers 1290 in 11.7 s,
  // then repeats the full 1700 from x = -210 in 15.5 s.
  constexpr float kSwimDistance = 1700, kRightEdgeX = 1490;
  const float speed = 110 * std::abs(fish.getScaleY());
  const float direction = fish.isFlippedX() ? -1 : 1;
  const float remainingDistance = direction > 0 ? kRightEdgeX - fish.getPositionX()
                                                : fish.getPositionX() + kSwimDistance - kRightEdgeX;
  const Vec2 start{direction > 0 ? kRightEdgeX - kSwimDistance : kRightEdgeX, fish.getPositionY()};
  fish.runAction(
      sequence(moveBy(remainingDistance / speed, {remainingDistance * direction, 0}),
               call([&fish, start, direction, speed] {
                 fish.runAction(repeatForever(sequence(
                     place(start), moveBy(kSwimDistance / speed, {kSwimDistance * direction, 0}))));
               })));
  fish.runAction(repeatForever(
      sequence(ease(Ease::SineInOut, rotateTo(1.6, 4)), ease(Ease::SineInOut, rotateTo(1.6, -4)))));
}

void rise(Node& bubble) {
  // moveBy is relative, so each round has to return to the start first. Otherwise the bubble would
  // climb another 420 every time.
  const Vec2 start = bubble.getPosition();
  bubble.runAction(
      repeatForever(sequence(place(start), fadeIn(0.5), moveBy(6, {20, 420}), fadeOut(0.4))));
}

}  // namespace

Ref<Node> makeSea(const std::string& layout) {
  Ref<Node> sea = loadLayout(layout);
  if (!sea) return make<Node>();  // the screen also works without a background
  for (const auto& fish : sea->child("Node_fish").getChildren()) swim(*fish);
  for (const auto& bubble : sea->child("Node_bubbles").getChildren()) rise(*bubble);
  return sea;
}
