// The children of a node, back to front, as they were when they were asked for: whoever walks over
// them may add and remove nodes on the way.
#pragma once

#include <memory>
#include <vector>

#include "engine/core/Object.h"

class Node;

class Children {
  using List = std::vector<Ref<Node>>;

 public:
  auto begin() const { return list_->cbegin(); }
  auto end() const { return list_->cend(); }
  size_t size() const { return list_->size(); }
  bool empty() const { return list_->empty(); }
  const Ref<Node>& operator[](size_t index) const { return (*list_)[index]; }
  const Ref<Node>& front() const { return list_->front(); }
  const Ref<Node>& back() const { return list_->back(); }

 private:
  friend class Node;

  static std::shared_ptr<List> none();
  List& own();  // to be changed: a copy, when somebody else looks at this one

  std::shared_ptr<List> list_ = none();
};
