#include "engine/ui/Panel.h"

Panel::Panel(Size size) { setContentSize(size); }

void Panel::setFill(Color top, Color bottom) {
  top_ = top;
  bottom_ = bottom;
}

void Panel::setBackground(std::string_view picture, Rect caps) { background_ = {picture, caps}; }

void Panel::onEnter() {
  shownSeconds_ = 0;
  if (hasGrowAnimation_)
    scheduleOwnUpdate(
        [this](double seconds) { shownSeconds_ = isShown() ? shownSeconds_ + seconds : 0; });
}

// Draws the background behind all children, whatever their z is.
void Panel::drawTree(Canvas& canvas) {
  constexpr double kGrowSeconds = 0.16;
  const Rect box = boxOf(*this);
  if (hasGrowAnimation_ && shownSeconds_ < kGrowSeconds) {
    const auto remaining = float(1 - shownSeconds_ / kGrowSeconds),
               scale = 1 - 0.1f * remaining * remaining;
    canvas.state.transform =
        canvas.state.transform *
        Affine{scale, 0, 0, scale, (1 - scale) * box.width / 2, (1 - scale) * box.height / 2};
  }
  if (top_.a > 0 || bottom_.a > 0) canvas.drawQuad(nullptr, {}, box, top_, bottom_);
  background_.draw(canvas, box, getChildren().empty() ? "" : "bg");
  Node::drawTree(canvas);
}

Ref<Node> Panel::copySelf() const { return make<Panel>(*this); }
