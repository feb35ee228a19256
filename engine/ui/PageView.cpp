#include "engine/ui/PageView.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/Control.h"

namespace {

constexpr float kFlick = 300;  // points a second

}  // namespace

PageView::PageView(Size size, Direction direction) : ListView(size, direction) {}

float PageView::lengthwise(Vec2 way) const {
  return getDirection() == Direction::Horizontal ? way.x : way.y;
}

Vec2 PageView::placeOf(size_t page) const {
  const auto [width, height] = getContentSize();
  if (getDirection() == Direction::Horizontal) return {float(page) * (width + getMargin()), 0};
  return {0, float(page) * (height + getMargin())};
}

void PageView::turnTo(size_t index, double seconds) {
  arrange();
  if (count() == 0) return;
  index = std::min(index, count() - 1);
  if (index != current_) turning_ = true;
  current_ = index;
  shown_ = &page(index);
  travelTo(placeOf(index), seconds);
}

// If the displayed page has moved in the list, the view follows it. If it has been removed, the
// view displays the page that took its place.
void PageView::arrange() {
  const auto& pages = inner().getChildren();
  auto shown = std::ranges::find(pages, shown_.get(), &Ref<Node>::get);
  size_t place = shown - pages.begin();
  if (shown == pages.end()) place = pages.empty() ? 0 : std::min(current_, pages.size() - 1);
  if (place != current_) shift(placeOf(place) - placeOf(current_));
  current_ = place;
  if (!pages.empty()) shown_ = pages[place];
  ListView::arrange();
}

void PageView::released(Vec2 moved, Vec2 speed) {
  const float way = lengthwise(moved), fast = lengthwise(speed);
  const float far = threshold_ * lengthwise({getContentSize().width, getContentSize().height});
  const bool turns = std::abs(way) > far || (std::abs(fast) > kFlick && fast * way > 0);
  size_t next = current_;
  if (turns && way > 0) ++next;
  if (turns && way < 0 && next > 0) --next;
  turnTo(next);
}

// One page at a time, however fast the wheel turns.
void PageView::wheeled(Vec2 way) {
  const float pages = lengthwise(way);
  if (turning_ || pages == 0 || (pages < 0 && current_ == 0)) return;
  turnTo(pages > 0 ? current_ + 1 : current_ - 1);
}

void PageView::arrived() {
  if (std::exchange(turning_, false)) callIfSet(onTurn, current_);
}

Ref<Node> PageView::copySelf() const { return make<PageView>(*this); }

void PageView::onCloned(const Node& original) {
  ListView::onCloned(original);
  onTurn = nullptr;
  shown_ = count() > 0 ? &page(current_) : nullptr;
  turning_ = false;
}
