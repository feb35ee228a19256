#include "engine/action/Actions.h"

#include <cmath>

#include "engine/anim/Animation.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Progress.h"

namespace {

// --- Over time: the action saves the target's values when it begins ---

using Moment = std::function<void(float part)>;

// An action that consists of two functions. The first one is called when the action begins: it
// saves the target's values and returns the second one, which is called in each frame.
class FunctionInterval : public Interval {
 public:
  using Begin = std::function<Moment(Node&)>;
  FunctionInterval(double seconds, Begin begin) : Interval(seconds), begin_(std::move(begin)) {}

  void begin(Node& target) override { moment_ = begin_(target); }
  void apply(Node&, float part) override { moment_(part); }

 private:
  Begin begin_;
  Moment moment_;
};

Ref<Interval> functionInterval(double seconds, FunctionInterval::Begin begin) {
  return make<FunctionInterval>(seconds, std::move(begin));
}

// Several of these can move a node at the same time. Their movements add up.
Ref<Interval> movementBy(double seconds, std::function<Vec2(float part)> offset) {
  return functionInterval(seconds, [offset = std::move(offset)](Node& node) {
    const Vec2 here = node.getPosition();
    return [&node, offset, start = here, last = here](float part) mutable {
      start += node.getPosition() - last;
      last = start + offset(part);
      node.setPosition(last);
    };
  });
}

// Creates a movement to a position from a function that creates one by a distance.
template <class By>
Ref<Interval> towards(double seconds, Vec2 place, By by) {
  return functionInterval(seconds, [=](Node& node) -> Moment {
    const Ref<Interval> whole = by(place - node.getPosition());
    whole->begin(node);
    return [&node, whole](float part) { whole->apply(node, part); };
  });
}

class Eased : public Interval {
 public:
  Eased(Ease kind, Ref<Interval> inner, float rate)
      : Interval(inner->duration()), kind_(kind), rate_(rate), inner_(std::move(inner)) {}

  void begin(Node& target) override { inner_->begin(target); }
  void apply(Node& target, float part) override {
    inner_->apply(target, eased(kind_, part, rate_));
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
  return movementBy(seconds, [=](float part) { return delta * part; });
}
Ref<Interval> moveTo(double seconds, Vec2 position) {
  return towards(seconds, position, [=](Vec2 delta) { return moveBy(seconds, delta); });
}
Ref<Interval> jumpBy(double seconds, Vec2 delta, float height, int jumps) {
  return movementBy(seconds, [=](float part) {
    const float t = std::fmod(part * float(jumps), 1.f);
    return delta * part + Vec2{0, height * 4 * t * (1 - t)};
  });
}
Ref<Interval> jumpTo(double seconds, Vec2 position, float height, int jumps) {
  return towards(seconds, position,
                 [=](Vec2 delta) { return jumpBy(seconds, delta, height, jumps); });
}
Ref<Interval> bezierBy(double seconds, Vec2 control1, Vec2 control2, Vec2 end) {
  return movementBy(seconds, [=](float t) {
    const float u = 1 - t;
    return control1 * (3 * u * u * t) + control2 * (3 * u * t * t) + end * (t * t * t);
  });
}
Ref<Interval> bezierTo(double seconds, Vec2 control1, Vec2 control2, Vec2 end) {
  return towards(seconds, end, [=](Vec2 delta) {
    const Vec2 start = end - delta;
    return bezierBy(seconds, control1 - start, control2 - start, delta);
  });
}

// --- Appearance ---

Ref<Interval> scaleTo(double seconds, float x, float y) {
  return functionInterval(seconds, [=](Node& node) {
    return [&node, x, y, x0 = node.getScaleX(), y0 = node.getScaleY()](float part) {
      node.setScale(std::lerp(x0, x, part), std::lerp(y0, y, part));
    };
  });
}
Ref<Interval> scaleTo(double seconds, float scale) { return scaleTo(seconds, scale, scale); }
Ref<Interval> scaleBy(double seconds, float x, float y) {
  return functionInterval(seconds, [=](Node& node) {
    return [&node, x, y, x0 = node.getScaleX(), y0 = node.getScaleY()](float part) {
      node.setScale(x0 * std::lerp(1.f, x, part), y0 * std::lerp(1.f, y, part));
    };
  });
}
Ref<Interval> scaleBy(double seconds, float factor) { return scaleBy(seconds, factor, factor); }

Ref<Interval> rotateTo(double seconds, float degrees) {
  return functionInterval(seconds, [=](Node& node) {
    return [&node, degrees, from = node.getRotation()](float part) {
      node.setRotation(std::lerp(from, degrees, part));
    };
  });
}
Ref<Interval> rotateBy(double seconds, float degrees) {
  return functionInterval(seconds, [=](Node& node) {
    return [&node, degrees, from = node.getRotation()](float part) {
      node.setRotation(from + degrees * part);
    };
  });
}

Ref<Interval> fadeTo(double seconds, int opacity) {
  return functionInterval(seconds, [=](Node& node) {
    return [&node, opacity, from = node.getOpacity()](float part) {
      node.setOpacity(int(std::lround(std::lerp(float(from), float(opacity), part))));
    };
  });
}
Ref<Interval> fadeIn(double seconds) { return fadeTo(seconds, 255); }
Ref<Interval> fadeOut(double seconds) { return fadeTo(seconds, 0); }

Ref<Interval> tintTo(double seconds, Color color) {
  return functionInterval(seconds, [=](Node& node) {
    return [&node, color, from = node.getColor()](float part) {
      node.setColor(mixed(from, color, part));
    };
  });
}

Ref<Interval> blink(double seconds, int times) {
  return functionInterval(seconds, [=](Node& node) {
    return [&node, times](float part) {
      node.setVisible(part >= 1 || std::fmod(part * float(times), 1.f) >= 0.5f);
    };
  });
}

// Takes the node's size from its vertical scale: seen from the side, its horizontal scale is 0.
Ref<Interval> turnOver(double seconds, float fromDegrees, float byDegrees) {
  return functionInterval(seconds, [=](Node& node) {
    return [&node, fromDegrees, byDegrees](float part) {
      node.setScaleX(node.getScaleY() * Vec2::fromAngle(fromDegrees + byDegrees * part).x);
    };
  });
}

Ref<Interval> progressTo(double seconds, float percent) {
  return functionInterval(seconds, [=](Node& node) {
    return [&bar = dynamic_cast<Progress&>(node), percent,
            from = dynamic_cast<Progress&>(node).getPercent()](float part) {
      bar.setPercent(std::lerp(from, percent, part));
    };
  });
}

Ref<Interval> animate(Ref<Animation> animation, int loops, bool restore) {
  const double seconds = animation->seconds() * loops;
  return functionInterval(seconds, [=](Node& node) {
    return [&sprite = dynamic_cast<Sprite&>(node), animation, loops, restore,
            before = dynamic_cast<Sprite&>(node).getPicture()](float part) {
      const size_t count = animation->frames.size();
      const auto frame = size_t(std::max(part, 0.f) * float(count) * float(loops));
      const bool over = part >= 1;
      if (over && restore) return sprite.setPicture(before);
      if (count > 0) sprite.setPicture(animation->frames[over ? count - 1 : frame % count]);
    };
  });
}

Ref<Interval> ease(Ease kind, Ref<Interval> action, float rate) {
  return make<Eased>(kind, std::move(action), rate);
}

// --- Immediate ---

Ref<Action> call(std::function<void()> call) {
  return immediateAction([call = std::move(call)](Node&) { call(); });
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
