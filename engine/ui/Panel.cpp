#include "engine/ui/Panel.h"

Panel::Panel(Size size) { setContentSize(size); }

void Panel::setFill(Color top, Color bottom) {
  top_ = top;
  bottom_ = bottom;
}

void Panel::setBackground(std::string_view picture, Rect caps) { background_ = {picture, caps}; }

void Panel::draw(Canvas& canvas) {
  const Rect box = boxOf(*this);
  if (top_.a > 0 || bottom_.a > 0) canvas.quad(nullptr, {}, box, top_, bottom_);
  background_.draw(canvas, box, getChildren().empty() ? "" : "bg");
}

Ref<Node> Panel::copySelf() const { return make<Panel>(*this); }
