#include "engine/ui/PageView.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/Control.h"

namespace {

constexpr float kMinFlickSpeed = 300;  // points a second

}  // namespace

PageView::PageView(Size size, Direction direction) : ListView(size, direction) {}

float PageView::componentAlongPages(Vec2 vector) const {
  return getDirection() == Direction::Horizontal ? vector.x : vector.y;
}

Vec2 PageView::offsetOfPage(size_t pageIndex) const {
  const auto [width, height] = getContentSize();
  if (getDirection() == Direction::Horizontal) return {float(pageIndex) * (width + getMargin()), 0};
  return {0, float(pageIndex) * (height + getMargin())};
}

void PageView::turnTo(size_t index, double seconds) {
  arrange();
  if (count() == 0) return;
  index = std::min(index, count() - 1);
  if (index != currentIndex_) isTurning_ = true;
  currentIndex_ = index;
  currentPage_ = &page(index);
  scrollToOffset(offsetOfPage(index), seconds);
}

// If the displayed page has moved in the list, the view follows it. If it has been removed, the
// view displays the page that took its place.
void PageView::arrange() {
  const auto& pages = innerNode().getChildren();
  auto foundPage = std::ranges::find(pages, currentPage_.get(), &Ref<Node>::get);
  size_t index = foundPage - pages.begin();
  if (foundPage == pages.end())
    index = pages.empty() ? 0 : std::min(currentIndex_, pages.size() - 1);
  if (index != currentIndex_) shiftOffsets(offsetOfPage(index) - offsetOfPage(currentIndex_));
  currentIndex_ = index;
  if (!pages.empty()) currentPage_ = pages[index];
  ListView::arrange();
}

void PageView::handleRelease(Vec2 offsetChange, Vec2 scrollSpeed) {
  const float scrolledDistance = componentAlongPages(offsetChange),
              flickSpeed = componentAlongPages(scrollSpeed);
  const float minDistance =
      minDragFraction_ * componentAlongPages({getContentSize().width, getContentSize().height});
  const bool turnsPage =
      std::abs(scrolledDistance) > minDistance ||
      (std::abs(flickSpeed) > kMinFlickSpeed && flickSpeed * scrolledDistance > 0);
  size_t nextIndex = currentIndex_;
  if (turnsPage && scrolledDistance > 0) ++nextIndex;
  if (turnsPage && scrolledDistance < 0 && nextIndex > 0) --nextIndex;
  turnTo(nextIndex);
}

// One page at a time, however fast the wheel turns.
void PageView::handleWheel(Vec2 notches) {
  const float turnDirection = componentAlongPages(notches);
  if (isTurning_ || turnDirection == 0 || (turnDirection < 0 && currentIndex_ == 0)) return;
  turnTo(turnDirection > 0 ? currentIndex_ + 1 : currentIndex_ - 1);
}

void PageView::handleAnimationEnd() {
  if (std::exchange(isTurning_, false)) callIfSet(onTurn, currentIndex_);
}

Ref<Node> PageView::copySelf() const { return make<PageView>(*this); }

void PageView::onCloned(const Node& original) {
  ListView::onCloned(original);
  onTurn = nullptr;
  currentPage_ = count() > 0 ? &page(currentIndex_) : nullptr;
  isTurning_ = false;
}
