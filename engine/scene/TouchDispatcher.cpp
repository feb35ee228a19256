#include "engine/scene/TouchDispatcher.h"

#include <ranges>

namespace {

// Lists the nodes that a touch can reach, from front to back: the opposite of the drawing order.
void listListeners(Node& node, Vec2 point, std::vector<Weak<Node>>& found) {
  if (!node.isVisible()) return;
  bool isChecked = !node.isTouchEnabled();
  auto check = [&] {
    if (!std::exchange(isChecked, true) && node.isTouchInside(point)) found.push_back(&node);
  };
  if (!node.isClipping() || node.isTouchInside(point))
    for (auto& child : std::views::reverse(node.getChildren())) {
      if (child->getLocalZOrder() < 0) check();
      listListeners(*child, point, found);
    }
  check();
}

}  // namespace

void TouchDispatcher::Held::moveTo(Vec2 point) {
  touch.previous = touch.point;
  touch.point = point;
}

// If a node has left the scene, its touch is cancelled instead.
void TouchDispatcher::Held::callHolders(void (Node::*event)(const Touch&)) const {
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
  Held held{{finger, point, point, point}, {}};
  for (auto& listener : listeners) {
    Ref<Node> node(listener.get());
    if (!node || !node->isRunning() || !node->isShown()) continue;
    auto claim = TouchClaim::No;
    guarded([&] { claim = node->touchBegan(held.touch); });
    if (claim != TouchClaim::No) held.holders.push_back(listener);
    if (claim == TouchClaim::Yes) break;
  }
  fingers_[finger] = std::move(held);
}

void TouchDispatcher::move(int finger, Vec2 point) {
  auto found = fingers_.find(finger);
  if (found == fingers_.end()) return;
  found->second.moveTo(point);
  auto held = found->second;
  std::erase_if(found->second.holders, [](auto& node) { return !node || !node->isRunning(); });
  held.callHolders(&Node::touchMoved);
}

void TouchDispatcher::up(int finger, Vec2 point) {
  auto ended = fingers_.extract(finger);
  if (!ended) return;
  ended.mapped().moveTo(point);
  ended.mapped().callHolders(&Node::touchEnded);
}

void TouchDispatcher::cancel(int finger) {
  if (auto lost = fingers_.extract(finger)) lost.mapped().callHolders(&Node::touchCancelled);
}

void TouchDispatcher::cancel() {
  for (auto& [finger, held] : std::exchange(fingers_, {})) held.callHolders(&Node::touchCancelled);
}

std::optional<Touch> TouchDispatcher::take(int finger, Node& holder) {
  const auto found = fingers_.find(finger);
  if (found == fingers_.end()) return {};
  const auto isThere = [](auto& node) { return node && node->isRunning(); };
  if (std::ranges::any_of(found->second.holders, isThere)) return {};
  found->second.holders = {&holder};
  return found->second.touch;
}

Node* TouchDispatcher::front(Node& root, Vec2 point) {
  std::vector<Weak<Node>> listeners;
  listListeners(root, point, listeners);
  return listeners.empty() ? nullptr : listeners.front().get();
}

std::vector<Node*> TouchDispatcher::holders(int finger) const {
  std::vector<Node*> alive;
  if (auto found = fingers_.find(finger); found != fingers_.end())
    for (auto& holder : found->second.holders)
      if (holder) alive.push_back(holder.get());
  return alive;
}
