// The children of a node, from back to front. The list doesn't change while a loop uses it, even if
// children are added and removed.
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

  static std::shared_ptr<List> emptyList();
  List& writableList();  // the list for changes; a copy if a loop still uses the old one

  std::shared_ptr<List> list_ = emptyList();
};
