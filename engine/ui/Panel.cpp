#include "engine/ui/Panel.h"

Panel::Panel(Size size) { setContentSize(size); }

void Panel::setFill(Color topColor, Color bottomColor) {
  topColor_ = topColor;
  bottomColor_ = bottomColor;
}

void Panel::setBackground(std::string_view picture, Rect stretchedArea) {
  background_ = {picture, stretchedArea};
}

void Panel::onEnter() {
  shownSeconds_ = 0;
  if (hasGrowAnimation_)
    scheduleInternalUpdate([this](double seconds) {
      shownSeconds_ = isVisibleWithParents() ? shownSeconds_ + seconds : 0;
    });
}

// Draws the background behind all children, whatever their z is.
void Panel::drawTree(Canvas& canvas) {
  constexpr double kGrowSeconds = 0.16;
  const Rect box = boxOf(*this);
  if (hasGrowAnimation_ && shownSeconds_ < kGrowSeconds) {
    const auto remainingFraction = float(1 - shownSeconds_ / kGrowSeconds),
               scale = 1 - 0.1f * remainingFraction * remainingFraction;
    canvas.state.transform =
        canvas.state.transform *
        Affine{scale, 0, 0, scale, (1 - scale) * box.width / 2, (1 - scale) * box.height / 2};
  }
  if (topColor_.a > 0 || bottomColor_.a > 0)
    canvas.drawQuad(nullptr, {}, box, topColor_, bottomColor_);
  // "bg" stands for a missing picture, without a text that the children would cover.
  background_.draw(canvas, box, getChildren().empty() ? "" : "bg");
  Node::drawTree(canvas);
}

Ref<Node> Panel::copySelf() const { return make<Panel>(*this); }
