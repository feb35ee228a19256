/*
 * Places the children of a group that are a VQView with layout parameters, in the order of the
 * children. relayout() picks a reference area for each one, and placeView() turns it into a
 * position with one Axis for x and one for y. In a column or row, the area shrinks after each
 * visible view; in a relative layout it is the group or a sibling.
 */
#include "module/sdk/ui/VQViewGroup.h"

namespace {

// Calculates the position of a view on one axis. `areaLow` and `areaHigh` are the ends of the
// reference area.
struct Axis {
  float areaLow, areaHigh;
  float viewSize, viewAnchor;
  float marginLow, marginHigh;
  float centerOffset;  // for Center: the left or upper margin moves the view

  // Returns where the anchor point belongs. For an area from 0 to 200, a view of 50 with anchor
  // 0.5 and margins of 10, Start gives 35, Center 110, End 165, Before -35 and After 235.
  float positionFor(VQEdge edge) const {
    const float sizeBeforeAnchor = viewSize * viewAnchor,
                sizeAfterAnchor = viewSize - sizeBeforeAnchor;
    switch (edge) {
      case VQEdge::Start:
        return areaLow + marginLow + sizeBeforeAnchor;
      case VQEdge::Center:
        return (areaLow + areaHigh - viewSize) / 2 + sizeBeforeAnchor + centerOffset;
      case VQEdge::End:
        return areaHigh - marginHigh - sizeAfterAnchor;
      case VQEdge::Before:
        return areaLow - marginHigh - sizeAfterAnchor;
      case VQEdge::After:
        return areaHigh + marginLow + sizeBeforeAnchor;
    }
    return 0;
  }
};

void placeView(VQView& view, const VQLayoutParams& params, Rect area) {
  const auto [width, height] = view.getBoundingBox().size();
  const Vec2 anchor = view.getAnchorPoint();
  const Axis xAxis{area.x,           area.right(),      width,
                   anchor.x,         params.marginLeft, params.marginRight,
                   params.marginLeft};
  // The low end of this axis is the bottom, so an upper margin has to move a centered view down,
  // hence the minus sign.
  const Axis yAxis{area.y,           area.top(),       height, anchor.y, params.marginBottom,
                   params.marginTop, -params.marginTop};
  view.setPosition(xAxis.positionFor(params.x), yAxis.positionFor(params.y));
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
    // A copy, since the linear layouts replace one edge below and the view has to keep its own
    // parameters.
    VQLayoutParams params = *view->getLayoutParams();
    if (layout_ == VQLayout::Relative) {
      const std::string& name = params.relativeToName;
      // A name that isn't found falls back to the area of the group. A sibling that comes later in
      // the loop would still have its old position here.
      const Node* sibling = name.empty() ? nullptr : findChild(name);
      placeView(*view, params, sibling ? sibling->getBoundingBox() : freeArea);
    } else if (view->isVisible()) {
      const bool isVertical = layout_ == VQLayout::LinearVertical;
      (isVertical ? params.y : params.x) = isVertical ? VQEdge::End : VQEdge::Start;
      placeView(*view, params, freeArea);
      const Rect viewArea = view->getBoundingBox();
      if (isVertical) {
        // In a group 300 high, a view of 50 with an upper margin of 10 and a lower one of 5
        // occupies 240 to 290, which leaves a height of 235.
        freeArea.height = viewArea.y - params.marginBottom;
      } else {
        const float nextX = viewArea.right() + params.marginRight;
        freeArea = {nextX, 0, freeArea.right() - nextX, freeArea.height};
      }
    }
  }
}
