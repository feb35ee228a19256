/*
 * Shows a won item as a heap of icons that hop and move to a goal. The constructor keeps the
 * held-back win and schedules start(), which releases it, lays out the hidden icons and gives each
 * the action from fallTo(). The icons remove themselves, and the node follows after the last.
 */
#include "module/kelpora/script/wins/FallingItem.h"

#include <algorithm>

#include "engine/node/Actions.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/wins/GoodsRow.h"

namespace {

constexpr float kIconSize = 78, kHeapWidth = 130;  // points

int iconCount(const RoomItem& item, int64_t amount) {
  if (data().csv.checkItemIsTimeProp(item.id)) return 1;
  const auto& [itemsPerIcon, maxIcons] = item.heap;
  // With 10 items per icon and at most 5 icons, 37 items give 3 icons, 4 items still give 1 and
  // 900 give 5.
  return int(std::clamp<int64_t>(amount / itemsPerIcon, 1, maxIcons));
}

Ref<Node> makeIcon(const RoomItem& item, bool isOwn) {
  auto icon = make<Node>();
  if (isOwn) icon->addChild(make<Sprite>("game/items/light.png"));
  icon->addChild(itemSprite(item.id, kIconSize));
  return icon;
}

// The icon hops out of the fish, rests so that players can see what it is, and flies to its goal.
Ref<Action> fallTo(double delay, Vec2 goalOffset) {
  return sequence(wait(delay), show(), together(scaleTo(0.2, 0.8f), moveBy(0.1, {-18, 23})),
                  together(scaleTo(0.1, 1), moveBy(0.1, {13, -53})), scaleTo(0.1, 0.7f),
                  scaleTo(0.1, 0.9f),
                  repeat(sequence(moveBy(0.1, {0, 20}), moveBy(0.1, {0, -20})), 2), wait(0.8),
                  ease(Ease::Out, moveBy(0.3, {38, 39})), ease(Ease::In, moveTo(0.3, goalOffset)),
                  removeSelf());
}

}  // namespace

FallingItem::FallingItem(const RoomItem& item, int64_t amount, bool isOwn, Vec2 goalOffset,
                         HeldBackWin heldBackItem, double delay)
    : heldBackItem_(std::move(heldBackItem)) {
  // The lambda copies `item`, since the caller's object may be gone when the delay ends.
  performWithDelay([=, this] { start(item, amount, isOwn, goalOffset); }, delay);
}

void FallingItem::start(const RoomItem& item, int64_t amount, bool isOwn, Vec2 goalOffset) {
  heldBackItem_.releaseAll();
  const int heapSize = iconCount(item, amount);
  // Five icons are 130 / 5 = 26 points apart, at x from -52 to 52.
  const float iconDistance = std::min(60.f, kHeapWidth / float(heapSize));
  for (int i = 0; i < heapSize; ++i) {
    Node& icon = addChild(makeIcon(item, isOwn));
    icon.setPosition(iconDistance * (float(i) - float(heapSize - 1) / 2), i % 2 ? -20.f : 20.f);
    icon.setVisible(false);
    icon.setScale(0.3f);
    icon.runAction(fallTo(0.1 * (i + 1), goalOffset));
  }
  // fallTo() takes 2.3 s after its delay, so the last of 5 icons ends at 2.8 s and this node at 3
  // s.
  runAction(sequence(wait(2.5 + 0.1 * heapSize), removeSelf()));
}
