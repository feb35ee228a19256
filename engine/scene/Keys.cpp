/*
 * Delivers a key to one listener, found by walking the node tree from front to back. Children are
 * tried before their parent, and a visible, touch-enabled node that covers two opposite screen
 * corners hides what lies behind it. Owners are held weakly.
 */
#include "engine/scene/Keys.h"

#include <algorithm>
#include <ranges>

#include "engine/core/Errors.h"

void Keys::addListener(Node& owner, std::function<void(Key)> callback) {
  std::erase_if(listeners_, [](auto& listener) { return !listener.owner; });
  listeners_.push_back({&owner, std::move(callback)});
}

void Keys::handleKey(Node& root, Key key) const {
  const auto [width, height] = root.getContentSize();
  bool isScreenCovered = false;
  // The callback is copied first because it may call addListener(), which can move or erase the
  // entries of listeners_.
  if (const Listener* found = frontListener(root, {width - 1, height - 1}, isScreenCovered))
    runAndReportErrors([&, callback = found->callback] { callback(key); });
}

// A node that covers the whole screen ends the search, except for its own parts. If a node has
// several listeners, the newest one is used.
const Keys::Listener* Keys::frontListener(Node& node, Vec2 screenTopRight,
                                          bool& isScreenCovered) const {
  if (!node.isVisible()) return nullptr;
  for (const auto& child : std::views::reverse(node.getChildren())) {
    if (const Listener* found = frontListener(*child, screenTopRight, isScreenCovered))
      return found;
    if (isScreenCovered) break;
  }
  const auto newestListener =
      std::ranges::find(listeners_.rbegin(), listeners_.rend(), &node,
                        [](auto& listener) { return listener.owner.get(); });
  if (newestListener != listeners_.rend()) return &*newestListener;
  // Comes after the listener lookup, so that a covering node can still receive the key itself.
  isScreenCovered |=
      node.isTouchEnabled() && node.isTouchInside({1, 1}) && node.isTouchInside(screenTopRight);
  return nullptr;
}
