#include "engine/ui/ListView.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/ui/Control.h"

ListView::ListView(Size size, Direction direction) : ScrollView(size, direction) {}

// The rows are the content's children, ordered by z. So if a row is inserted, those after it get a
// higher z.
Node& ListView::insert(Ref<Node> row, size_t index) {
  const auto rows = inner().getChildren();
  const int z = rows.empty() ? 0 : rows[std::min(index, rows.size() - 1)]->getLocalZOrder();
  for (size_t i = index; i < rows.size(); ++i)
    rows[i]->setLocalZOrder(rows[i]->getLocalZOrder() + 1);
  auto& addedRow = inner().addChild(std::move(row), z);
  arrange();
  return addedRow;
}

void ListView::remove(size_t index) {
  inner().removeChild(row(index));
  arrange();
}

void ListView::clear() {
  inner().removeAllChildren();
  arrange();
}

Node& ListView::row(size_t index) const {
  if (index < count()) return *inner().getChildren()[index];
  throw ProgramError(
      textf("\"%s\" has %zu rows, so there is no row %zu", getName().c_str(), count(), index + 1));
}

void ListView::setMargin(float points) {
  margin_ = points;
  layout_.clear();
  arrange();
}

void ListView::setContentSize(Size size) {
  ScrollView::setContentSize(size);
  layout_.clear();
  arrange();
}

void ListView::setTemplate(Node& node) {
  template_ = Ref<Node>(&node);
  node.removeFromParent();
  node.setVisible(true);
  arrange();
}

Node& ListView::pushTemplate() {
  if (!template_)
    throw ProgramError(
        textf("\"%s\" has no template: call setTemplate() first", getName().c_str()));
  return push(template_->clone());
}

Size ListView::spaceFor(const Node& row) const { return row.getBoundingBox().size(); }

void ListView::arrange() {
  const auto& rows = inner().getChildren();
  auto isUnchanged = [this](const Ref<Node>& row, const RowLayout& rowLayout) {
    return row == rowLayout.row.get() && spaceFor(*row) == rowLayout.space;
  };
  if (std::ranges::equal(rows, layout_, isUnchanged)) return;

  const bool isHorizontal = getDirection() == Direction::Horizontal;
  float length = 0;
  layout_.clear();
  for (auto& row : rows) {
    auto space = spaceFor(*row);
    if (length > 0) length += margin_;
    layout_.push_back({row, space, length});
    length += isHorizontal ? space.width : space.height;
  }
  setInnerSize(isHorizontal ? Size{length, 0} : Size{0, length});

  const auto inner = getInnerSize();
  // If there are only a few columns, they are centred.
  const float margin = std::max(0.f, inner.width - length) / 2;
  for (size_t i = 0; i < rows.size(); ++i) {
    auto [row, space, start] = layout_[i];
    const Vec2 center = isHorizontal
                            ? Vec2{margin + start + space.width / 2, inner.height / 2}
                            : Vec2{inner.width / 2, inner.height - start - space.height / 2};
    rows[i]->setPosition(rows[i]->getPosition() + center - rows[i]->getBoundingBox().center());
  }
}

// A badge or a glow may extend beyond its row, but hardly by more than the row's own size.
bool ListView::isInView(const Node& row) const {
  const Rect box = row.getBoundingBox();
  const Vec2 corner = Vec2{box.x, box.y} + inner().getPosition();
  const auto [width, height] = getContentSize();
  return corner.x < width + box.width && corner.x + 2 * box.width > 0 &&
         corner.y < height + box.height && corner.y + 2 * box.height > 0;
}

void ListView::tapped(const Touch& touch) {
  for (size_t i = 0; i < count(); ++i)
    if (row(i).isVisible() && row(i).isTouchInside(touch.start)) return callIfSet(onSelect, i);
}

Ref<Node> ListView::copySelf() const { return make<ListView>(*this); }

void ListView::onCloned(const Node& original) {
  ScrollView::onCloned(original);
  onSelect = nullptr;
}
