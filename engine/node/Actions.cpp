/*
 * Builds the actions that move, change, animate or remove a node. Those with a duration are pairs
 * of functions: the first reads the node's values when the action begins, and the second, which it
 * returns, computes the node's state from the progress. So saveStartValues() must run before
 * apply(). Movements go through movementBy(), which tolerates other movements of the node, while
 * the remaining ones overwrite their property in each step. An action holds the state of one run,
 * so it can't drive two nodes at the same time.
 */
#include "engine/node/Actions.h"

#include <cmath>

#include "engine/node/Animation.h"
#include "engine/node/Sprite.h"

namespace {

// --- Over time: the action saves the target's values when it begins ---

using ApplyFunction = std::function<void(float progress)>;

// An action that consists of two functions. The first one is called when the action begins: it
// saves the target's values and returns the second one, which is called in each frame.
class FunctionInterval : public Interval {
 public:
  using StartFunction = std::function<ApplyFunction(Node&)>;
  FunctionInterval(double seconds, StartFunction startFunction)
      : Interval(seconds), startFunction_(std::move(startFunction)) {}

  // Replaces the function of the previous run, so a repeated action starts from the node's current
  // values.
  void saveStartValues(Node& target) override { applyFunction_ = startFunction_(target); }
  void apply(Node&, float progress) override { applyFunction_(progress); }

 private:
  StartFunction startFunction_;
  ApplyFunction applyFunction_;
};

Ref<Interval> functionInterval(double seconds, FunctionInterval::StartFunction startFunction) {
  return make<FunctionInterval>(seconds, std::move(startFunction));
}

// Several of these can move a node at the same time. Their movements add up.
Ref<Interval> movementBy(double seconds, std::function<Vec2(float progress)> offsetAt) {
  return functionInterval(seconds, [offsetAt = std::move(offsetAt)](Node& node) {
    const Vec2 position = node.getPosition();
    return [&node, offsetAt, startPosition = position,
            previousPosition = position](float progress) mutable {
      // Whatever else has moved the node since the last step shifts the start, too. If another
      // action raised it by 10, the start is 10 higher from now on, and this movement continues
      // from there instead of undoing the change.
      startPosition += node.getPosition() - previousPosition;
      previousPosition = startPosition + offsetAt(progress);
      node.setPosition(previousPosition);
    };
  });
}

// Moves a node to a position. `createMovement` creates the movement by a given offset.
template <class CreateMovement>
Ref<Interval> movementTo(double seconds, Vec2 position, CreateMovement createMovement) {
  return functionInterval(seconds, [=](Node& node) -> ApplyFunction {
    // The offset is known only now, so the movement is created anew for each run. It is driven
    // directly through saveStartValues() and apply(); its own clock isn't used. If something else
    // moves the node meanwhile, that movement is added, and the node ends beside the position by
    // as much.
    const Ref<Interval> movement = createMovement(position - node.getPosition());
    movement->saveStartValues(node);
    return [&node, movement](float progress) { movement->apply(node, progress); };
  });
}

class EasedInterval : public Interval {
 public:
  // The base class is initialized before the members, so the duration is read before innerAction
  // is moved away.
  EasedInterval(Ease kind, Ref<Interval> innerAction, float exponentOrPeriod)
      : Interval(innerAction->durationSeconds()),
        kind_(kind),
        exponentOrPeriod_(exponentOrPeriod),
        innerAction_(std::move(innerAction)) {}

  void saveStartValues(Node& target) override { innerAction_->saveStartValues(target); }
  void apply(Node& target, float progress) override {
    // The inner action sees just the changed progress, which may be below 0 or above 1, so its
    // apply() must cope with such values.
    innerAction_->apply(target, eased(kind_, progress, exponentOrPeriod_));
  }

 private:
  Ease kind_;
  float exponentOrPeriod_;
  Ref<Interval> innerAction_;
};

// --- Immediate ---

// Calls a function once and ends immediately.
class ImmediateAction : public Action {
 public:
  explicit ImmediateAction(std::function<void(Node&)> act) : act_(std::move(act)) {}

  // The function isn't called here but in advance(), which also knows the time to pass on.
  void start(Node&) override {}
  double advance(Node& target, double seconds) override {
    runAndReportErrors([&] { act_(target); });  // the next action runs even if this one throws
    // No time is used up: of 0.016 s, the next action in a sequence gets the whole 0.016 s.
    return seconds;
  }

 private:
  std::function<void(Node&)> act_;
};

Ref<Action> immediateAction(std::function<void(Node&)> act) {
  return make<ImmediateAction>(std::move(act));
}

}  // namespace

// --- Position ---

Ref<Interval> moveBy(double seconds, Vec2 delta) {
  return movementBy(seconds, [=](float progress) { return delta * progress; });
}
Ref<Interval> moveTo(double seconds, Vec2 position) {
  return movementTo(seconds, position, [=](Vec2 delta) { return moveBy(seconds, delta); });
}
Ref<Interval> jumpBy(double seconds, Vec2 delta, float height, int jumpCount) {
  return movementBy(seconds, [=](float progress) {
    // The position within the current jump, from 0 to 1. With 2 jumps, a progress of 0.25 gives
    // 0.5, where 4 * 0.5 * 0.5 = 1 reaches the full height. At the end it is 0, so the node lands
    // exactly at delta.
    const float jumpFraction = std::fmod(progress * float(jumpCount), 1.f);
    return delta * progress + Vec2{0, height * 4 * jumpFraction * (1 - jumpFraction)};
  });
}
Ref<Interval> jumpTo(double seconds, Vec2 position, float height, int jumpCount) {
  return movementTo(seconds, position,
                    [=](Vec2 delta) { return jumpBy(seconds, delta, height, jumpCount); });
}
Ref<Interval> bezierBy(double seconds, Vec2 controlOffset1, Vec2 controlOffset2, Vec2 endOffset) {
  return movementBy(seconds, [=](float t) {
    const float u = 1 - t;
    // A cubic Bézier curve relative to the start, whose own term is left out because its offset is
    // 0. Halfway, the weights are 0.375, 0.375 and 0.125; at the end, just endOffset remains.
    return controlOffset1 * (3 * u * u * t) + controlOffset2 * (3 * u * t * t) +
           endOffset * (t * t * t);
  });
}
Ref<Interval> bezierTo(double seconds, Vec2 control1, Vec2 control2, Vec2 end) {
  return movementTo(seconds, end, [=](Vec2 delta) {
    // Recovers the node's position at the start, since the control points are absolute but
    // bezierBy() needs offsets. With the end at 100 and a delta of 70, the start is 30, and a
    // control point at 50 becomes 20.
    const Vec2 start = end - delta;
    return bezierBy(seconds, control1 - start, control2 - start, delta);
  });
}

// --- Appearance ---

Ref<Interval> scaleTo(double seconds, float x, float y) {
  return functionInterval(seconds, [=](Node& node) {
    return [&node, x, y, startX = node.getScaleX(), startY = node.getScaleY()](float progress) {
      node.setScale(std::lerp(startX, x, progress), std::lerp(startY, y, progress));
    };
  });
}
Ref<Interval> scaleTo(double seconds, float scale) { return scaleTo(seconds, scale, scale); }
Ref<Interval> scaleBy(double seconds, float x, float y) {
  return functionInterval(seconds, [=](Node& node) {
    return [&node, x, y, startX = node.getScaleX(), startY = node.getScaleY()](float progress) {
      // The factor grows from 1 and multiplies the start scale: from 2 with a factor of 3, the
      // scale is 4 halfway and 6 at the end.
      node.setScale(startX * std::lerp(1.f, x, progress), startY * std::lerp(1.f, y, progress));
    };
  });
}
Ref<Interval> scaleBy(double seconds, float factor) { return scaleBy(seconds, factor, factor); }

Ref<Interval> rotateTo(double seconds, float degrees) {
  return functionInterval(seconds, [=](Node& node) {
    return [&node, degrees, from = node.getRotation()](float progress) {
      // Follows the plain numbers, not the shorter way round: from 350 to 10 degrees, the node
      // turns back by 340.
      node.setRotation(std::lerp(from, degrees, progress));
    };
  });
}
Ref<Interval> rotateBy(double seconds, float degrees) {
  return functionInterval(seconds, [=](Node& node) {
    return [&node, degrees, from = node.getRotation()](float progress) {
      node.setRotation(from + degrees * progress);
    };
  });
}

Ref<Interval> fadeTo(double seconds, int opacity) {
  return functionInterval(seconds, [=](Node& node) {
    return [&node, opacity, from = node.getOpacity()](float progress) {
      // Rounds to the nearest step: halfway from 255 to 0, 127.5 becomes 128.
      node.setOpacity(int(std::lround(std::lerp(float(from), float(opacity), progress))));
    };
  });
}
Ref<Interval> fadeIn(double seconds) { return fadeTo(seconds, 255); }
Ref<Interval> fadeOut(double seconds) { return fadeTo(seconds, 0); }

Ref<Interval> tintTo(double seconds, Color color) {
  return functionInterval(seconds, [=](Node& node) {
    return [&node, color, from = node.getColor()](float progress) {
      node.setColor(mixed(from, color, progress));
    };
  });
}

Ref<Interval> blink(double seconds, int times) {
  return functionInterval(seconds, [=](Node& node) {
    return [&node, times](float progress) {
      // Each blink is hidden in its first half and visible in its second. With 2 blinks, a
      // progress of 0.1 gives 0.2 (hidden) and 0.3 gives 0.6 (visible). At the end the remainder
      // is 0 again, so without the first condition the node would stay hidden. It ends visible
      // even if it was hidden before.
      node.setVisible(progress >= 1 || std::fmod(progress * float(times), 1.f) >= 0.5f);
    };
  });
}

// Takes the node's size from its vertical scale: seen from the side, its horizontal scale is 0.
Ref<Interval> turnOver(double seconds, float fromDegrees, float byDegrees) {
  return functionInterval(seconds, [=](Node& node) {
    return [&node, fromDegrees, byDegrees](float progress) {
      // The vertical scale is read in each step, so a change of size during the turn is followed.
      node.setScaleX(node.getScaleY() * Vec2::fromAngle(fromDegrees + byDegrees * progress).x);
    };
  });
}

Ref<Interval> animate(Ref<Animation> animation, int loopCount, bool restorePicture) {
  const double seconds = animation->durationSeconds() * loopCount;
  return functionInterval(seconds, [=](Node& node) {
    // The casts throw std::bad_cast when the action begins on a node that isn't a Sprite. The
    // picture to restore is the one shown at that moment.
    return [&sprite = dynamic_cast<Sprite&>(node), animation, loopCount, restorePicture,
            previousPicture = dynamic_cast<Sprite&>(node).getPicture()](float progress) {
      const size_t frameCount = animation->frames.size();
      // Counts frames across all loops, each with an equal share of the time: with 4 frames and 2
      // loops, 0.6 gives 4, the first frame of the second loop. An ease can go below 0, which must
      // not be converted to an unsigned number.
      const auto frameIndex =
          size_t(std::max(progress, 0.f) * float(frameCount) * float(loopCount));
      const bool isOver = progress >= 1;
      if (isOver && restorePicture) return sprite.setPicture(previousPicture);
      // At the end, the remainder would lead back to the first frame, so the last one is chosen
      // explicitly. Without frames, the picture stays as it is.
      if (frameCount > 0)
        sprite.setPicture(animation->frames[isOver ? frameCount - 1 : frameIndex % frameCount]);
    };
  });
}

Ref<Interval> ease(Ease kind, Ref<Interval> action, float exponentOrPeriod) {
  return make<EasedInterval>(kind, std::move(action), exponentOrPeriod);
}

// --- Immediate ---

Ref<Action> call(std::function<void()> callback) {
  return immediateAction([callback = std::move(callback)](Node&) { callback(); });
}
Ref<Action> show() {
  return immediateAction([](Node& node) { node.setVisible(true); });
}
Ref<Action> hide() {
  return immediateAction([](Node& node) { node.setVisible(false); });
}
// A movement that is running on the node takes this as a shift of its start and continues from the
// new place.
Ref<Action> place(Vec2 position) {
  return immediateAction([=](Node& node) { node.setPosition(position); });
}
Ref<Action> flipX(bool isFlipped) {
  return immediateAction([=](Node& node) { node.setFlippedX(isFlipped); });
}
Ref<Action> flipY(bool isFlipped) {
  return immediateAction([=](Node& node) { node.setFlippedY(isFlipped); });
}
Ref<Action> removeSelf(bool withCleanup) {
  return immediateAction([=](Node& node) { node.removeFromParent(withCleanup); });
}
