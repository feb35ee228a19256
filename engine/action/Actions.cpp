/*
 * Builds the actions that move, scale, turn, tint, show or hide a node, mostly from small
 * functions instead of a class for each. An action over time reads what it needs from the node
 * when it begins and then works out each frame from the progress. Movements also read the position
 * in each frame, so that several of them can add up. Immediate actions do their work in their
 * first advance() and pass on all of the frame's time.
 */
#include "engine/action/Actions.h"

#include <cmath>

#include "engine/anim/Animation.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Progress.h"

namespace {

// --- Over time: the action saves the target's values when it begins ---

using Apply = std::function<void(float progress)>;

// An action that consists of two functions. The first one is called when the action begins: it
// saves the target's values and returns the second one, which is called in each frame.
class FunctionInterval : public Interval {
 public:
  using Begin = std::function<Apply(Node&)>;
  FunctionInterval(double seconds, Begin begin) : Interval(seconds), begin_(std::move(begin)) {}

  // Replaces the function of an earlier run, so an action that is started again saves the target's
  // values anew. It must come before apply(), because calling an empty std::function throws.
  void begin(Node& target) override { apply_ = begin_(target); }
  void apply(Node&, float progress) override { apply_(progress); }

 private:
  Begin begin_;
  Apply apply_;
};

Ref<Interval> functionInterval(double seconds, FunctionInterval::Begin begin) {
  return make<FunctionInterval>(seconds, std::move(begin));
}

// Several of these can move a node at the same time. Their movements add up.
Ref<Interval> movementBy(double seconds, std::function<Vec2(float progress)> offset) {
  return functionInterval(seconds, [offset = std::move(offset)](Node& node) {
    const Vec2 here = node.getPosition();
    // The function changes its own start and last in each frame, so it is mutable. It holds the
    // node by reference, so the node must live as long as the run.
    return [&node, offset, start = here, last = here](float progress) mutable {
      // Adds to the start whatever else has moved the node since the last frame. With a start of 0
      // and an offset of 10, last is 10. If another movement has then put the node at 13, the
      // start becomes 3, and the next offset of 20 leads to 23.
      start += node.getPosition() - last;
      last = start + offset(progress);
      node.setPosition(last);
    };
  });
}

// Moves a node to a position. `createBy` creates the movement for a given distance.
template <class CreateBy>
Ref<Interval> movementTo(double seconds, Vec2 position, CreateBy createBy) {
  return functionInterval(seconds, [=](Node& node) -> Apply {
    // The distance is known only now, so each run creates its own movement: from 10 to 50 it is
    // 40. This action passes the progress on to the movement, whose own clock is not used. If
    // something else moves the node meanwhile, that is added, and the node ends beside the
    // position by as much.
    const Ref<Interval> movement = createBy(position - node.getPosition());
    movement->begin(node);
    return [&node, movement](float progress) { movement->apply(node, progress); };
  });
}

class Eased : public Interval {
 public:
  // Only begin() and apply() of the inner action are called, so this class takes over its
  // duration. The base class is initialized first, so the duration is read before the reference is
  // moved.
  Eased(Ease kind, Ref<Interval> inner, float rate)
      : Interval(inner->duration()), kind_(kind), rate_(rate), inner_(std::move(inner)) {}

  void begin(Node& target) override { inner_->begin(target); }
  void apply(Node& target, float progress) override {
    // The eased progress can leave the range from 0 to 1: BackOut passes 1 before the end and then
    // comes back. The inner action must cope with that.
    inner_->apply(target, eased(kind_, progress, rate_));
  }

 private:
  Ease kind_;
  float rate_;
  Ref<Interval> inner_;
};

// --- Immediate ---

// Calls a function once and ends immediately.
class ImmediateAction : public Action {
 public:
  explicit ImmediateAction(std::function<void(Node&)> act) : act_(std::move(act)) {}

  void start(Node&) override {}
  double advance(Node& target, double seconds) override {
    guarded([&] { act_(target); });  // the next action runs even if this one throws
    // Uses no time, so the next action gets the whole rest of the frame.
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
Ref<Interval> jumpBy(double seconds, Vec2 delta, float height, int jumps) {
  return movementBy(seconds, [=](float progress) {
    // The place within the current jump. 4 * t * (1 - t) is 0 at both ends and 1 in the middle, so
    // each jump peaks at the given height. With 2 jumps, progress 0.25 gives t = 0.5, the top of
    // the first one; progress 1 gives t = 0, so the node lands on delta.
    const float t = std::fmod(progress * float(jumps), 1.f);
    return delta * progress + Vec2{0, height * 4 * t * (1 - t)};
  });
}
Ref<Interval> jumpTo(double seconds, Vec2 position, float height, int jumps) {
  return movementTo(seconds, position,
                    [=](Vec2 delta) { return jumpBy(seconds, delta, height, jumps); });
}
Ref<Interval> bezierBy(double seconds, Vec2 control1, Vec2 control2, Vec2 end) {
  return movementBy(seconds, [=](float t) {
    // A cubic Bézier curve whose first point is 0, so the term for that point is left out. At t =
    // 0.5 the two control points weigh 0.375 each and the end 0.125.
    const float u = 1 - t;
    return control1 * (3 * u * u * t) + control2 * (3 * u * t * t) + end * (t * t * t);
  });
}
Ref<Interval> bezierTo(double seconds, Vec2 control1, Vec2 control2, Vec2 end) {
  return movementTo(seconds, end, [=](Vec2 delta) {
    // The control points are positions here, but bezierBy() takes them relative to the start. With
    // an end of 100 and a delta of 70 the start is 30, so a control point at 50 becomes 20.
    const Vec2 start = end - delta;
    return bezierBy(seconds, control1 - start, control2 - start, delta);
  });
}

// --- Appearance ---

Ref<Interval> scaleTo(double seconds, float x, float y) {
  return functionInterval(seconds, [=](Node& node) {
    // Two scalings at the same time don't add up as movements do: the one applied later in the
    // frame overwrites the other.
    return [&node, x, y, x0 = node.getScaleX(), y0 = node.getScaleY()](float progress) {
      node.setScale(std::lerp(x0, x, progress), std::lerp(y0, y, progress));
    };
  });
}
Ref<Interval> scaleTo(double seconds, float scale) { return scaleTo(seconds, scale, scale); }
Ref<Interval> scaleBy(double seconds, float x, float y) {
  return functionInterval(seconds, [=](Node& node) {
    return [&node, x, y, x0 = node.getScaleX(), y0 = node.getScaleY()](float progress) {
      // The factor itself goes from 1 to its end value: a scale of 2 with a factor of 3 is 4 at
      // half time and 6 at the end.
      node.setScale(x0 * std::lerp(1.f, x, progress), y0 * std::lerp(1.f, y, progress));
    };
  });
}
Ref<Interval> scaleBy(double seconds, float factor) { return scaleBy(seconds, factor, factor); }

Ref<Interval> rotateTo(double seconds, float degrees) {
  return functionInterval(seconds, [=](Node& node) {
    return [&node, degrees, from = node.getRotation()](float progress) {
      // Goes straight from one number to the other and doesn't look for the shorter way: from 350
      // to 10 the node turns back by 340 degrees.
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
      // Rounded, not cut off: halfway from 0 to 255 is 127.5, which gives 128.
      node.setOpacity(int(std::lround(std::lerp(float(from), float(opacity), progress))));
    };
  });
}
// Begins at the node's current opacity, so a node that is already at 255 shows no change.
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
      // Each blink is hidden in its first half and visible in its second. With 2 blinks the node
      // is hidden from 0 to 0.25 and from 0.5 to 0.75. At progress 1 the remainder would be 0 and
      // hide the node, so the end is checked separately.
      node.setVisible(progress >= 1 || std::fmod(progress * float(times), 1.f) >= 0.5f);
    };
  });
}

// Takes the node's size from its vertical scale: seen from the side, its horizontal scale is 0.
Ref<Interval> turnOver(double seconds, float fromDegrees, float byDegrees) {
  return functionInterval(seconds, [=](Node& node) {
    return [&node, fromDegrees, byDegrees](float progress) {
      // The vertical scale is read in each frame, so a change of it during the turn is followed.
      // Beyond 90 degrees the factor is negative, which mirrors the node.
      node.setScaleX(node.getScaleY() * Vec2::fromAngle(fromDegrees + byDegrees * progress).x);
    };
  });
}

Ref<Interval> progressTo(double seconds, float percent) {
  return functionInterval(seconds, [=](Node& node) {
    // A cast to a reference throws std::bad_cast for a node of another type, so a wrong target
    // fails when the action begins and not in a later frame.
    return [&bar = dynamic_cast<Progress&>(node), percent,
            from = dynamic_cast<Progress&>(node).getPercent()](float progress) {
      bar.setPercent(std::lerp(from, percent, progress));
    };
  });
}

Ref<Interval> animate(Ref<Animation> animation, int loops, bool restore) {
  const double seconds = animation->seconds() * loops;
  return functionInterval(seconds, [=](Node& node) {
    return [&sprite = dynamic_cast<Sprite&>(node), animation, loops, restore,
            previousPicture = dynamic_cast<Sprite&>(node).getPicture()](float progress) {
      const size_t count = animation->frames.size();
      // Counts the frames through all loops. With 4 frames and 2 loops, progress 0.6 gives 4.8, so
      // frame 4, which is picture 0 of the second loop. An ease can make the progress negative,
      // which size_t can't hold, so it is raised to 0 first.
      const auto frame = size_t(std::max(progress, 0.f) * float(count) * float(loops));
      const bool isOver = progress >= 1;
      if (isOver && restore) return sprite.setPicture(previousPicture);
      // At the end the remainder would lead back to the first picture, so the last one is chosen
      // directly. Without frames the picture stays, and nothing is divided by 0.
      if (count > 0) sprite.setPicture(animation->frames[isOver ? count - 1 : frame % count]);
    };
  });
}

Ref<Interval> ease(Ease kind, Ref<Interval> action, float rate) {
  return make<Eased>(kind, std::move(action), rate);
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
Ref<Action> place(Vec2 position) {
  return immediateAction([=](Node& node) { node.setPosition(position); });
}
Ref<Action> flipX(bool flipped) {
  return immediateAction([=](Node& node) { node.setFlippedX(flipped); });
}
Ref<Action> flipY(bool flipped) {
  return immediateAction([=](Node& node) { node.setFlippedY(flipped); });
}
Ref<Action> removeSelf(bool cleanup) {
  return immediateAction([=](Node& node) { node.removeFromParent(cleanup); });
}
