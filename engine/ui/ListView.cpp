#include "engine/ui/ListView.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/ui/Control.h"

ListView::ListView(Size size, Direction direction) : ScrollView(size, direction) {}

// The rows are the content's children, ordered by z. So if a row is inserted, those after it get a
// higher z.
Node& ListView::insert(Ref<Node> row, size_t index) {
  const auto rows = innerNode().getChildren();
  const int z = rows.empty() ? 0 : rows[std::min(index, rows.size() - 1)]->getLocalZOrder();
  for (size_t i = index; i < rows.size(); ++i)
    rows[i]->setLocalZOrder(rows[i]->getLocalZOrder() + 1);
  auto& addedRow = innerNode().addChild(std::move(row), z);
  arrange();
  return addedRow;
}

void ListView::remove(size_t index) {
  innerNode().removeChild(row(index));
  arrange();
}

void ListView::clear() {
  innerNode().removeAllChildren();
  arrange();
}

Node& ListView::row(size_t index) const {
  if (index < count()) return *innerNode().getChildren()[index];
  throw ProgramError(
      textf("\"%s\" has %zu rows, so there is no row %zu", getName().c_str(), count(), index + 1));
}

void ListView::setMargin(float points) {
  margin_ = points;
  rowLayouts_.clear();
  arrange();
}

void ListView::setContentSize(Size size) {
  ScrollView::setContentSize(size);
  rowLayouts_.clear();
  arrange();
}

void ListView::setTemplate(Node& node) {
  template_ = Ref<Node>(&node);
  node.removeFromParent();
  node.setVisible(true);
  arrange();
}

Node& ListView::pushTemplateCopy() {
  if (!template_)
    throw ProgramError(
        textf("\"%s\" has no template: call setTemplate() first", getName().c_str()));
  return push(template_->clone());
}

Size ListView::sizeOfRow(const Node& row) const { return row.getBoundingBox().size(); }

void ListView::arrange() {
  const auto& rows = innerNode().getChildren();
  auto isUnchanged = [this](const Ref<Node>& row, const RowLayout& rowLayout) {
    return row == rowLayout.row.get() && sizeOfRow(*row) == rowLayout.size;
  };
  if (std::ranges::equal(rows, rowLayouts_, isUnchanged)) return;

  const bool isHorizontal = getDirection() == Direction::Horizontal;
  float contentLength = 0;
  rowLayouts_.clear();
  for (auto& row : rows) {
    auto size = sizeOfRow(*row);
    if (contentLength > 0) contentLength += margin_;
    rowLayouts_.push_back({row, size, contentLength});
    contentLength += isHorizontal ? size.width : size.height;
  }
  setMinInnerSize(isHorizontal ? Size{contentLength, 0} : Size{0, contentLength});

  const auto innerSize = getInnerSize();
  // If there are only a few columns, they are centred.
  const float sideMargin = std::max(0.f, innerSize.width - contentLength) / 2;
  for (size_t i = 0; i < rows.size(); ++i) {
    auto [row, size, startOffset] = rowLayouts_[i];
    const Vec2 center =
        isHorizontal ? Vec2{sideMargin + startOffset + size.width / 2, innerSize.height / 2}
                     : Vec2{innerSize.width / 2, innerSize.height - startOffset - size.height / 2};
    rows[i]->setPosition(rows[i]->getPosition() + center - rows[i]->getBoundingBox().center());
  }
}

// A badge or a glow may extend beyond its row, but hardly by more than the row's own size.
bool ListView::isInView(const Node& row) const {
  const Rect box = row.getBoundingBox();
  const Vec2 lowerLeft = Vec2{box.x, box.y} + innerNode().getPosition();
  const auto [width, height] = getContentSize();
  return lowerLeft.x < width + box.width && lowerLeft.x + 2 * box.width > 0 &&
         lowerLeft.y < height + box.height && lowerLeft.y + 2 * box.height > 0;
}

void ListView::handleTap(const Touch& touch) {
  for (size_t i = 0; i < count(); ++i)
    if (row(i).isVisible() && row(i).isTouchInside(touch.startPoint)) return callIfSet(onSelect, i);
}

Ref<Node> ListView::copySelf() const { return make<ListView>(*this); }

void ListView::onCloned(const Node& original) {
  ScrollView::onCloned(original);
  onSelect = nullptr;
}
