#include "engine/scene/TouchDispatcher.h"

#include <ranges>

namespace {

// Lists the nodes that a touch can reach, from front to back: the opposite of the drawing order.
void listListeners(Node& node, Vec2 point, std::vector<Weak<Node>>& listeners) {
  if (!node.isVisible()) return;
  bool isChecked = !node.isTouchEnabled();
  auto checkNode = [&] {
    if (!std::exchange(isChecked, true) && node.isTouchInside(point)) listeners.push_back(&node);
  };
  if (!node.isClipping() || node.isTouchInside(point))
    for (auto& child : std::views::reverse(node.getChildren())) {
      if (child->getLocalZOrder() < 0) checkNode();
      listListeners(*child, point, listeners);
    }
  checkNode();
}

}  // namespace

void TouchDispatcher::ActiveTouch::moveTo(Vec2 point) {
  touch.previous = touch.point;
  touch.point = point;
}

// If a node has left the scene, its touch is cancelled instead.
void TouchDispatcher::ActiveTouch::callHolders(void (Node::*event)(const Touch&)) const {
  for (auto& holder : holders)
    if (Ref<Node> node(holder.get()); node)
      guarded([&] { ((*node).*(node->isRunning() ? event : &Node::touchCancelled))(touch); });
}

void TouchDispatcher::down(Node& root, int finger, Vec2 point) {
  cancel(finger);

  // Lists the listeners first. So if one of them closes something, the nodes behind are still
  // asked.
  std::vector<Weak<Node>> listeners;
  listListeners(root, point, listeners);
  ActiveTouch activeTouch{{finger, point, point, point}, {}};
  for (auto& listener : listeners) {
    Ref<Node> node(listener.get());
    if (!node || !node->isRunning() || !node->isShown()) continue;
    auto claim = TouchClaim::No;
    guarded([&] { claim = node->touchBegan(activeTouch.touch); });
    if (claim != TouchClaim::No) activeTouch.holders.push_back(listener);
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
  entry.mapped().callHolders(&Node::touchEnded);
}

void TouchDispatcher::cancel(int finger) {
  if (auto entry = activeTouches_.extract(finger))
    entry.mapped().callHolders(&Node::touchCancelled);
}

void TouchDispatcher::cancel() {
  for (auto& [finger, activeTouch] : std::exchange(activeTouches_, {}))
    activeTouch.callHolders(&Node::touchCancelled);
}

std::optional<Touch> TouchDispatcher::take(int finger, Node& holder) {
  const auto found = activeTouches_.find(finger);
  if (found == activeTouches_.end()) return {};
  const auto isInScene = [](auto& node) { return node && node->isRunning(); };
  if (std::ranges::any_of(found->second.holders, isInScene)) return {};
  found->second.holders = {&holder};
  return found->second.touch;
}

Node* TouchDispatcher::front(Node& root, Vec2 point) {
  std::vector<Weak<Node>> listeners;
  listListeners(root, point, listeners);
  return listeners.empty() ? nullptr : listeners.front().get();
}

std::vector<Node*> TouchDispatcher::holders(int finger) const {
  std::vector<Node*> nodes;
  if (auto found = activeTouches_.find(finger); found != activeTouches_.end())
    for (auto& holder : found->second.holders)
      if (holder) nodes.push_back(holder.get());
  return nodes;
}
