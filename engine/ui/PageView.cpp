#include "engine/ui/PageView.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/Control.h"

namespace {

constexpr float kMinFlickSpeed = 300;  // points a second

}  // namespace

PageView::PageView(Size size, Direction direction) : ListView(size, direction) {}

float PageView::alongPages(Vec2 movement) const {
  return getDirection() == Direction::Horizontal ? movement.x : movement.y;
}

Vec2 PageView::offsetOf(size_t page) const {
  const auto [width, height] = getContentSize();
  if (getDirection() == Direction::Horizontal) return {float(page) * (width + getMargin()), 0};
  return {0, float(page) * (height + getMargin())};
}

void PageView::turnTo(size_t index, double seconds) {
  arrange();
  if (count() == 0) return;
  index = std::min(index, count() - 1);
  if (index != current_) isTurning_ = true;
  current_ = index;
  currentPage_ = &page(index);
  travelTo(offsetOf(index), seconds);
}

// If the displayed page has moved in the list, the view follows it. If it has been removed, the
// view displays the page that took its place.
void PageView::arrange() {
  const auto& pages = inner().getChildren();
  auto currentPage = std::ranges::find(pages, currentPage_.get(), &Ref<Node>::get);
  size_t index = currentPage - pages.begin();
  if (currentPage == pages.end()) index = pages.empty() ? 0 : std::min(current_, pages.size() - 1);
  if (index != current_) shift(offsetOf(index) - offsetOf(current_));
  current_ = index;
  if (!pages.empty()) currentPage_ = pages[index];
  ListView::arrange();
}

void PageView::released(Vec2 moved, Vec2 speed) {
  const float distance = alongPages(moved), flickSpeed = alongPages(speed);
  const float minDistance =
      threshold_ * alongPages({getContentSize().width, getContentSize().height});
  const bool isTurn = std::abs(distance) > minDistance ||
                      (std::abs(flickSpeed) > kMinFlickSpeed && flickSpeed * distance > 0);
  size_t next = current_;
  if (isTurn && distance > 0) ++next;
  if (isTurn && distance < 0 && next > 0) --next;
  turnTo(next);
}

// One page at a time, however fast the wheel turns.
void PageView::wheeled(Vec2 notches) {
  const float pages = alongPages(notches);
  if (isTurning_ || pages == 0 || (pages < 0 && current_ == 0)) return;
  turnTo(pages > 0 ? current_ + 1 : current_ - 1);
}

void PageView::arrived() {
  if (std::exchange(isTurning_, false)) callIfSet(onTurn, current_);
}

Ref<Node> PageView::copySelf() const { return make<PageView>(*this); }

void PageView::onCloned(const Node& original) {
  ListView::onCloned(original);
  onTurn = nullptr;
  currentPage_ = count() > 0 ? &page(current_) : nullptr;
  isTurning_ = false;
}
