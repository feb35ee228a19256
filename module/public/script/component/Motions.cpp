/*
 * Animates popups and panels by running actions on their nodes. The first two functions change the
 * scale; setUpSlidingPanel() measures the panel once and returns a function that moves it between
 * two fixed positions. That function refers to the panel, so it must not be called after the panel
 * is gone.
 */
#include "module/public/script/component/Motions.h"

#include "engine/node/Actions.h"
#include "engine/scene/Director.h"
#include "module/public/script/component/ActionTags.h"

void popIn(Node& panel) {
  // The present scale is taken as the final one. From 0.8 the panel goes through 0, 0.92 and 0.68
  // back to 0.8.
  const float scale = panel.getScale();
  panel.setScale(0);
  panel.runAction(
      sequence(scaleTo(0.2, 1.15f * scale), scaleTo(0.15, 0.85f * scale), scaleTo(0.15, scale)));
}

void shrinkAway(Node& panel, std::function<void()> done) {
  // The panel stays in the scene with scale 0. Whatever should follow, such as its removal,
  // belongs in `done`.
  panel.runAction(
      sequence(scaleTo(0.15, 1.2f * panel.getScale()), scaleTo(0.15, 0), call(std::move(done))));
}

std::function<void(bool slideIn)> setUpSlidingPanel(Node& panel, Edge edge) {
  constexpr double kSlideSeconds = 0.25;
  const Size panelSize = panel.getContentSize(), screenSize = director().getDesignSize();
  const Rect panelArea =
      panel.transformToWorld().apply(Rect{0, 0, panelSize.width, panelSize.height});
  // In the order of Edge, which serves as the index. A panel at x = 1080 on a screen 1280 wide
  // moves 200 to the right, so that its left side meets the edge.
  const Vec2 hiddenOffsets[] = {{-panelArea.right(), 0},
                                {screenSize.width - panelArea.x, 0},
                                {0, screenSize.height - panelArea.y},
                                {0, -panelArea.top()}};
  const Vec2 shownPosition = panel.getPosition(),
             hiddenPosition = shownPosition + hiddenOffsets[int(edge)];
  panel.setPosition(hiddenPosition);
  panel.setVisible(false);
  return [&panel, shownPosition, hiddenPosition](bool slideIn) {
    // Ends a slide that is still under way, so that the new one starts from where the panel is
    // now.
    panel.stopActionByTag(kSlideTag);
    // Sliding out ends with hide(), so the panel must be made visible again before each slide.
    panel.setVisible(true);
    panel.runAction(slideIn
                        ? Ref<Action>(ease(Ease::Out, moveTo(kSlideSeconds, shownPosition)))
                        : sequence(ease(Ease::In, moveTo(kSlideSeconds, hiddenPosition)), hide()),
                    kSlideTag);
  };
}
