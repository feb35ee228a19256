// The actions for Node::runAction; progressTo() is in engine/ui/Progress.h. Example:
//   node.runAction(sequence(moveBy(0.2, {0, 30}), wait(1), fadeOut(0.3), removeSelf()));
#pragma once

#include <functional>
#include <vector>

#include "engine/core/Geometry.h"
#include "engine/node/Action.h"

class Animation;  // pictures to show one after the other

// --- Over time ---
Ref<Interval> moveTo(double seconds, Vec2 position);
Ref<Interval> moveBy(double seconds, Vec2 delta);  // two at the same time add up
Ref<Interval> jumpTo(double seconds, Vec2 position, float height, int jumpCount = 1);
Ref<Interval> jumpBy(double seconds, Vec2 delta, float height, int jumpCount = 1);
Ref<Interval> bezierTo(double seconds, Vec2 control1, Vec2 control2, Vec2 end);
Ref<Interval> bezierBy(double seconds, Vec2 controlOffset1, Vec2 controlOffset2, Vec2 endOffset);
Ref<Interval> scaleTo(double seconds, float scale);
Ref<Interval> scaleTo(double seconds, float x, float y);
Ref<Interval> scaleBy(double seconds, float factor);
Ref<Interval> scaleBy(double seconds, float x, float y);
Ref<Interval> rotateTo(double seconds, float degrees);
Ref<Interval> rotateBy(double seconds, float degrees);
Ref<Interval> fadeTo(double seconds, int opacity);
Ref<Interval> fadeIn(double seconds);
Ref<Interval> fadeOut(double seconds);
Ref<Interval> tintTo(double seconds, Color color);
Ref<Interval> blink(double seconds, int times);  // ends visible
// Turns the node about the vertical axis.
Ref<Interval> turnOver(double seconds, float fromDegrees, float byDegrees);
// For a Sprite. At the end it displays its previous picture again, or if restorePicture is false,
// the last frame.
Ref<Interval> animate(Ref<Animation> animation, int loopCount = 1, bool restorePicture = true);
Ref<Interval> wait(double seconds);  // a wait of 0 ends in the next frame
// Without this, wait(0) would be ambiguous, because the system has a wait(int*).
inline Ref<Interval> wait(int seconds) { return wait(double(seconds)); }

// --- Immediate ---
Ref<Action> call(std::function<void()> callback);
Ref<Action> show();
Ref<Action> hide();
Ref<Action> place(Vec2 position);
Ref<Action> flipX(bool isFlipped);
Ref<Action> flipY(bool isFlipped);
Ref<Action> removeSelf(bool withCleanup = true);  // false: the node keeps its actions

// --- Combined ---
Ref<Action> sequence(std::vector<Ref<Action>> steps);    // one after the other
Ref<Action> together(std::vector<Ref<Action>> actions);  // all at the same time
template <class... Rest>
Ref<Action> sequence(Ref<Action> first, Rest... rest) {
  return sequence(std::vector<Ref<Action>>{std::move(first), std::move(rest)...});
}
template <class... Rest>
Ref<Action> together(Ref<Action> first, Rest... rest) {
  return together(std::vector<Ref<Action>>{std::move(first), std::move(rest)...});
}
Ref<Action> repeat(Ref<Action> action, int times);
Ref<Action> repeatForever(Ref<Action> action);
Ref<Action> speed(Ref<Action> action, float factor);

// --- Easing: changes the speed in the course of an action ---
enum class Ease {
  In,
  Out,
  InOut,  // these three have an exponent; default: 2
  ExponentialIn,
  ExponentialOut,
  ExponentialInOut,
  SineIn,
  SineOut,
  SineInOut,
  QuadraticIn,
  QuadraticOut,
  QuadraticInOut,
  ElasticIn,
  ElasticOut,
  ElasticInOut,  // these three have a period; default: 0.3
  BackIn,
  BackOut,
  BackInOut,
  BounceIn,
  BounceOut,
  BounceInOut,
};
Ref<Interval> ease(Ease kind, Ref<Interval> action, float exponentOrPeriod = 0);
float eased(Ease kind, float progress, float exponentOrPeriod = 0);
