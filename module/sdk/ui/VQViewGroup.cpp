#include "module/sdk/ui/VQViewGroup.h"

namespace {

// Calculates the position of a view on one axis. `low` and `high` are the ends of the reference
// area.
struct Axis {
  float low, high;
  float size, anchor;  // of the view
  float marginLow, marginHigh;
  float shift;  // for Center: the left or upper margin moves the view

  float place(VQEdge edge) const {
    const float before = size * anchor, after = size - before;
    switch (edge) {
      case VQEdge::Start:
        return low + marginLow + before;
      case VQEdge::Center:
        return (low + high - size) / 2 + before + shift;
      case VQEdge::End:
        return high - marginHigh - after;
      case VQEdge::Before:
        return low - marginHigh - after;
      case VQEdge::After:
        return high + marginLow + before;
    }
    return 0;
  }
};

void place(VQView& view, const VQLayoutParams& at, Rect box) {
  const auto [width, height] = view.getBoundingBox().size();
  const Vec2 anchor = view.getAnchorPoint();
  const Axis x{box.x, box.right(), width, anchor.x, at.marginLeft, at.marginRight, at.marginLeft};
  const Axis y{box.y, box.top(), height, anchor.y, at.marginBottom, at.marginTop, -at.marginTop};
  view.setPosition(x.place(at.x), y.place(at.y));
}

}  // namespace

void VQViewGroup::setLayout(VQLayout layout) {
  layout_ = layout;
  relayout();
}

void VQViewGroup::relayout() {
  if (layout_ == VQLayout::None) return;
  Rect room = boxOf(*this);  // the remaining space
  for (auto& child : getChildren()) {
    auto* view = dynamic_cast<VQView*>(child.get());
    if (!view || !view->getLayoutParams()) continue;
    VQLayoutParams params = *view->getLayoutParams();
    if (layout_ == VQLayout::Relative) {
      const std::string& name = params.relativeToName;
      const Node* sibling = name.empty() ? nullptr : findChild(name);
      place(*view, params, sibling ? sibling->getBoundingBox() : room);
    } else if (view->isVisible()) {
      const bool down = layout_ == VQLayout::LinearVertical;
      (down ? params.y : params.x) = down ? VQEdge::End : VQEdge::Start;
      place(*view, params, room);
      const Rect taken = view->getBoundingBox();
      if (down) {
        room.height = taken.y - params.marginBottom;
      } else {
        const float next = taken.right() + params.marginRight;
        room = {next, 0, room.right() - next, room.height};
      }
    }
  }
}
