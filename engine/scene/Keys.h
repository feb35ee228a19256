// Passes a key to the frontmost listener. A node that keeps all touches from the nodes behind it
// also keeps the keys from them.
#pragma once

#include <functional>
#include <vector>

#include "engine/node/Node.h"

enum class Key;

class Keys {
 public:
  void addListener(Node& owner, std::function<void(Key)> callback);
  void handleKey(Node& root, Key key) const;

 private:
  struct Listener {
    Weak<Node> owner;
    std::function<void(Key)> callback;
  };
  const Listener* frontListener(Node& node, Vec2 screenTopRight, bool& isScreenCovered) const;

  std::vector<Listener> listeners_;
};
