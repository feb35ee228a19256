#include "engine/scene/TouchDispatcher.h"

#include <ranges>

#include "engine/core/Clock.h"

namespace {

constexpr double kDoubleTapSeconds = 0.35;
constexpr float kDoubleTapDistance = 30;

// Lists the nodes that a touch can reach, from front to back: the opposite of the drawing order.
void collectTouchedNodes(Node& node, Vec2 point, std::vector<Weak<Node>>& touchedNodes) {
  if (!node.isVisible()) return;
  bool isChecked = !node.isTouchEnabled();  // such a node needs no check
  auto addIfTouched = [&] {
    if (!std::exchange(isChecked, true) && node.isTouchInside(point)) touchedNodes.push_back(&node);
  };
  if (!node.isClipping() || node.isTouchInside(point))
    for (auto& child : std::views::reverse(node.getChildren())) {
      if (child->getLocalZOrder() < 0) addIfTouched();
      collectTouchedNodes(*child, point, touchedNodes);
    }
  addIfTouched();
}

bool canBeTouched(const Node* node) {
  return node && node->isRunning() && node->isVisibleWithParents() && node->isTouchEnabled();
}

}  // namespace

void TouchDispatcher::ActiveTouch::moveTo(Vec2 point) {
  touch.previousPoint = touch.point;
  touch.point = point;
}

// If a node has left the scene, its touch is cancelled instead.
void TouchDispatcher::ActiveTouch::callHolders(void (Node::*handler)(const Touch&)) const {
  for (auto& holder : holders)
    if (Ref<Node> node(holder.get()); node)
      runAndReportErrors(
          [&] { ((*node).*(node->isRunning() ? handler : &Node::touchCancelled))(touch); });
}

void TouchDispatcher::down(Node& root, int finger, Vec2 point) {
  cancel(finger);

  // Lists the nodes first. So if one of them closes something, the nodes behind it are still asked.
  std::vector<Weak<Node>> touchedNodes;
  collectTouchedNodes(root, point, touchedNodes);
  ActiveTouch activeTouch{{finger, point, point, point}, {}};
  if (!touchedNodes.empty() && isMeantForLastNode(point, *touchedNodes.front().get())) {
    activeTouch.ignoredUntil = steadySeconds() + kDoubleTapSeconds;
    touchedNodes.clear();
  }
  for (auto& touchedNode : touchedNodes) {
    Ref<Node> node(touchedNode.get());
    if (!canBeTouched(node.get())) continue;
    auto claim = TouchClaim::No;
    runAndReportErrors([&] { claim = node->touchBegan(activeTouch.touch); });
    if (claim != TouchClaim::No) activeTouch.holders.push_back(touchedNode);
    if (claim == TouchClaim::Yes) break;
  }
  // A node that has just removed itself and let the touch through doesn't count.
  const auto frontNode = std::ranges::find_if(touchedNodes, canBeTouched, &Weak<Node>::get);
  if (frontNode != touchedNodes.end()) activeTouch.frontNode = *frontNode;
  activeTouches_[finger] = std::move(activeTouch);
}

void TouchDispatcher::offerIgnoredTouches(Node& root) {
  for (const auto& [finger, activeTouch] : std::map(activeTouches_)) {
    const Touch& touch = activeTouch.touch;
    const bool mayBeTap = steadySeconds() < activeTouch.ignoredUntil &&
                          touch.point.distance(touch.startPoint) < kDoubleTapDistance;
    if (!activeTouch.ignoredUntil || mayBeTap) continue;
    lastTouchEndedAt_ = 0;  // so that down() doesn't ignore it again
    down(root, finger, touch.startPoint);
    move(finger, touch.point);
  }
}

void TouchDispatcher::move(int finger, Vec2 point) {
  auto found = activeTouches_.find(finger);
  if (found == activeTouches_.end()) return;
  found->second.moveTo(point);
  auto activeTouch = found->second;
  std::erase_if(found->second.holders, [](auto& node) { return !node || !node->isRunning(); });
  activeTouch.callHolders(&Node::touchMoved);
}

void TouchDispatcher::up(int finger, Vec2 point) {
  auto entry = activeTouches_.extract(finger);
  if (!entry) return;
  entry.mapped().moveTo(point);
  if (!entry.mapped().holders.empty()) {
    lastTouch_ = entry.mapped();
    lastTouchEndedAt_ = steadySeconds();
  }
  entry.mapped().callHolders(&Node::touchEnded);
}

// A slow reply can open the scene long after the last touch.
void TouchDispatcher::handleNewScene() {
  cancel();
  lastTouchEndedAt_ = steadySeconds();
}

// The second tap of a double tap, or a quick third one, after the first one has closed or opened a
// window: what is there now was behind that window, or has just appeared under the finger.
bool TouchDispatcher::isMeantForLastNode(Vec2 point, const Node& frontNode) const {
  return !lastTouch_.holders.empty() && steadySeconds() < lastTouchEndedAt_ + kDoubleTapSeconds &&
         point.distance(lastTouch_.touch.startPoint) < kDoubleTapDistance &&
         point.distance(lastTouch_.touch.point) < kDoubleTapDistance &&
         &frontNode != lastTouch_.frontNode.get();
}

void TouchDispatcher::cancel(int finger) {
  if (auto entry = activeTouches_.extract(finger))
    entry.mapped().callHolders(&Node::touchCancelled);
}

void TouchDispatcher::cancel() {
  for (auto& [finger, activeTouch] : std::exchange(activeTouches_, {}))
    activeTouch.callHolders(&Node::touchCancelled);
}

std::optional<Touch> TouchDispatcher::takeOverTouch(int finger, Node& newHolder) {
  const auto found = activeTouches_.find(finger);
  if (found == activeTouches_.end()) return {};
  const auto isInScene = [](auto& node) { return node && node->isRunning(); };
  if (std::ranges::any_of(found->second.holders, isInScene)) return {};
  found->second.holders = {&newHolder};
  return found->second.touch;
}

Node* TouchDispatcher::frontNodeAt(Node& root, Vec2 point) {
  std::vector<Weak<Node>> touchedNodes;
  collectTouchedNodes(root, point, touchedNodes);
  return touchedNodes.empty() ? nullptr : touchedNodes.front().get();
}

std::vector<Node*> TouchDispatcher::holders(int finger) const {
  std::vector<Node*> nodes;
  if (auto found = activeTouches_.find(finger); found != activeTouches_.end())
    for (auto& holder : found->second.holders)
      if (holder) nodes.push_back(holder.get());
  return nodes;
}
