#include "engine/scene/TouchDispatcher.h"

#include <ranges>

#include "engine/core/Clock.h"

namespace {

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
  if (!isSecondTap(point)) {  // nor a quick third one
    closingTap_.reset();
    collectTouchedNodes(root, point, touchedNodes);
  }
  ActiveTouch activeTouch{{finger, point, point, point}, {}};
  for (auto& touchedNode : touchedNodes) {
    Ref<Node> node(touchedNode.get());
    if (!node || !node->isRunning() || !node->isVisibleWithParents()) continue;
    auto claim = TouchClaim::No;
    runAndReportErrors([&] { claim = node->touchBegan(activeTouch.touch); });
    if (claim != TouchClaim::No) activeTouch.holders.push_back(touchedNode);
    if (claim == TouchClaim::Yes) break;
  }
  activeTouches_[finger] = std::move(activeTouch);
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
  lastTap_ = endingTap_ = {point, steadySeconds()};
  entry.mapped().callHolders(&Node::touchEnded);
  endingTap_.reset();
}

// If the last tap is the first of a double tap, the second one was meant for the previous scene.
void TouchDispatcher::handleNewScene() {
  cancel();
  closingTap_ = lastTap_;
}

void TouchDispatcher::ignoreSecondTap() {
  if (endingTap_) closingTap_ = endingTap_;
}

bool TouchDispatcher::isSecondTap(Vec2 point) const {
  constexpr double kDoubleTapSeconds = 0.35;
  constexpr float kDoubleTapDistance = 30;
  return closingTap_ && steadySeconds() < closingTap_->time + kDoubleTapSeconds &&
         point.distance(closingTap_->point) < kDoubleTapDistance;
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
