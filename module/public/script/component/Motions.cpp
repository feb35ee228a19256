#include "module/public/script/component/Motions.h"

#include "engine/action/Actions.h"
#include "engine/scene/Director.h"
#include "module/public/script/component/ActionTags.h"

void popIn(Node& panel) {
  const float scale = panel.getScale();
  panel.setScale(0);
  panel.runAction(
      sequence(scaleTo(0.2, 1.15f * scale), scaleTo(0.15, 0.85f * scale), scaleTo(0.15, scale)));
}

void popOut(Node& panel, std::function<void()> then) {
  panel.runAction(
      sequence(scaleTo(0.15, 1.2f * panel.getScale()), scaleTo(0.15, 0), call(std::move(then))));
}

std::function<void(bool in)> slidePanel(Node& panel, Edge from) {
  constexpr double kSeconds = 0.25;
  const Size size = panel.getContentSize(), screen = director().getDesignSize();
  const Rect box = panel.toWorld().apply(Rect{0, 0, size.width, size.height});
  const Vec2 ways[] = {
      {-box.right(), 0}, {screen.width - box.x, 0}, {0, screen.height - box.y}, {0, -box.top()}};
  const Vec2 in = panel.getPosition(), out = in + ways[int(from)];
  panel.setPosition(out);
  panel.setVisible(false);
  return [&panel, in, out](bool coming) {
    panel.stopActionByTag(kSlideTag);
    panel.setVisible(true);
    panel.runAction(coming ? Ref<Action>(ease(Ease::Out, moveTo(kSeconds, in)))
                           : sequence(ease(Ease::In, moveTo(kSeconds, out)), hide()),
                    kSlideTag);
  };
}
