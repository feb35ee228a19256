// Keys go where fingers go: to whoever listens furthest in front. What keeps every finger from the
// things beneath it keeps the keys from them, too.
#pragma once

#include <functional>
#include <vector>

#include "engine/scene/Node.h"

enum class Key;

class Keys {
 public:
  void listen(Node& owner, std::function<void(Key)> call);
  void release(Node& root, Key key) const;

 private:
  struct Listener {
    Weak<Node> owner;
    std::function<void(Key)> call;
  };
  const Listener* front(Node& node, Vec2 farCorner, bool& isCovered) const;

  std::vector<Listener> listeners_;
};
