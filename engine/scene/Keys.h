// Passes a key to the frontmost listener. A node that keeps all touches from the nodes behind it
// also keeps the keys from them.
#pragma once

#include <functional>
#include <vector>

#include "engine/scene/Node.h"

enum class Key;

class Keys {
 public:
  void listen(Node& owner, std::function<void(Key)> callback);
  void release(Node& root, Key key) const;

 private:
  struct Listener {
    Weak<Node> owner;
    std::function<void(Key)> callback;
  };
  const Listener* front(Node& node, Vec2 farCorner, bool& isCovered) const;

  std::vector<Listener> listeners_;
};
