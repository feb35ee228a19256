#include "module/sdk/ui/VQViewGroup.h"

namespace {

// Calculates the position of a view on one axis. `low` and `high` are the ends of the reference
// area.
struct Axis {
  float low, high;
  float size, anchor;  // of the view
  float marginLow, marginHigh;
  float shift;  // for Center: the left or upper margin moves the view

  float positionFor(VQEdge edge) const {
    const float beforeAnchor = size * anchor, afterAnchor = size - beforeAnchor;
    switch (edge) {
      case VQEdge::Start:
        return low + marginLow + beforeAnchor;
      case VQEdge::Center:
        return (low + high - size) / 2 + beforeAnchor + shift;
      case VQEdge::End:
        return high - marginHigh - afterAnchor;
      case VQEdge::Before:
        return low - marginHigh - afterAnchor;
      case VQEdge::After:
        return high + marginLow + beforeAnchor;
    }
    return 0;
  }
};

void placeView(VQView& view, const VQLayoutParams& params, Rect area) {
  const auto [width, height] = view.getBoundingBox().size();
  const Vec2 anchor = view.getAnchorPoint();
  const Axis x{area.x,           area.right(),      width,
               anchor.x,         params.marginLeft, params.marginRight,
               params.marginLeft};
  const Axis y{area.y,           area.top(),       height, anchor.y, params.marginBottom,
               params.marginTop, -params.marginTop};
  view.setPosition(x.positionFor(params.x), y.positionFor(params.y));
}

}  // namespace

void VQViewGroup::setLayout(VQLayout layout) {
  layout_ = layout;
  relayout();
}

void VQViewGroup::relayout() {
  if (layout_ == VQLayout::None) return;
  Rect freeArea = boxOf(*this);  // the remaining space
  for (auto& child : getChildren()) {
    auto* view = dynamic_cast<VQView*>(child.get());
    if (!view || !view->getLayoutParams()) continue;
    VQLayoutParams params = *view->getLayoutParams();
    if (layout_ == VQLayout::Relative) {
      const std::string& name = params.relativeToName;
      const Node* sibling = name.empty() ? nullptr : findChild(name);
      placeView(*view, params, sibling ? sibling->getBoundingBox() : freeArea);
    } else if (view->isVisible()) {
      const bool isVertical = layout_ == VQLayout::LinearVertical;
      (isVertical ? params.y : params.x) = isVertical ? VQEdge::End : VQEdge::Start;
      placeView(*view, params, freeArea);
      const Rect viewArea = view->getBoundingBox();
      if (isVertical) {
        freeArea.height = viewArea.y - params.marginBottom;
      } else {
        const float nextX = viewArea.right() + params.marginRight;
        freeArea = {nextX, 0, freeArea.right() - nextX, freeArea.height};
      }
    }
  }
}
