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

void popOut(Node& panel, std::function<void()> done) {
  panel.runAction(
      sequence(scaleTo(0.15, 1.2f * panel.getScale()), scaleTo(0.15, 0), call(std::move(done))));
}

std::function<void(bool slideIn)> slidePanel(Node& panel, Edge edge) {
  constexpr double kSlideSeconds = 0.25;
  const Size size = panel.getContentSize(), screen = director().getDesignSize();
  const Rect area = panel.toWorld().apply(Rect{0, 0, size.width, size.height});
  const Vec2 hiddenOffsets[] = {{-area.right(), 0},
                                {screen.width - area.x, 0},
                                {0, screen.height - area.y},
                                {0, -area.top()}};
  const Vec2 shownPosition = panel.getPosition(),
             hiddenPosition = shownPosition + hiddenOffsets[int(edge)];
  panel.setPosition(hiddenPosition);
  panel.setVisible(false);
  return [&panel, shownPosition, hiddenPosition](bool slideIn) {
    panel.stopActionByTag(kSlideTag);
    panel.setVisible(true);
    panel.runAction(slideIn
                        ? Ref<Action>(ease(Ease::Out, moveTo(kSlideSeconds, shownPosition)))
                        : sequence(ease(Ease::In, moveTo(kSlideSeconds, hiddenPosition)), hide()),
                    kSlideTag);
  };
}
