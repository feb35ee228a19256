#include "engine/scene/Keys.h"

#include <algorithm>
#include <ranges>

#include "engine/core/Errors.h"

void Keys::listen(Node& owner, std::function<void(Key)> callback) {
  std::erase_if(listeners_, [](auto& listener) { return !listener.owner; });
  listeners_.push_back({&owner, std::move(callback)});
}

void Keys::release(Node& root, Key key) const {
  const auto [width, height] = root.getContentSize();
  bool isCovered = false;
  if (const Listener* found = front(root, {width - 1, height - 1}, isCovered))
    guarded([&, callback = found->callback] { callback(key); });
}

// A node that covers the whole screen ends the search, except for its own parts. If a node has
// several listeners, the newest one is used.
const Keys::Listener* Keys::front(Node& node, Vec2 farCorner, bool& isCovered) const {
  if (!node.isVisible()) return nullptr;
  for (const auto& child : std::views::reverse(node.getChildren())) {
    if (const Listener* found = front(*child, farCorner, isCovered)) return found;
    if (isCovered) break;
  }
  const auto newest = std::ranges::find(listeners_.rbegin(), listeners_.rend(), &node,
                                        [](auto& listener) { return listener.owner.get(); });
  if (newest != listeners_.rend()) return &*newest;
  isCovered |= node.isTouchEnabled() && node.isTouchInside({1, 1}) && node.isTouchInside(farCorner);
  return nullptr;
}
