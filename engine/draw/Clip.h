// Nodes that show only a part of what is in them.
#pragma once

#include "engine/scene/Node.h"

// Shows its children inside its own box only.
class ClipNode : public Node {
 public:
  explicit ClipNode(Size size = {}) { setContentSize(size); }
  bool isClipping() const override { return true; }

 protected:
  Ref<Node> copySelf() const override;
};

// Shows its children only where the stencil has been drawn; inverted, everywhere else (a hole of
// light in a dark overlay). Parts of the stencil fainter than the threshold do not count.
class StencilNode : public Node {
 public:
  explicit StencilNode(Ref<Node> stencil) : stencil_(std::move(stencil)) {}
  void setInverted(bool inverted) { inverted_ = inverted; }
  void setAlphaThreshold(float threshold) { threshold_ = threshold; }

 protected:
  void drawTree(Canvas& canvas) override;
  Ref<Node> copySelf() const override;

 private:
  Ref<Node> stencil_;
  float threshold_ = 0;
  bool inverted_ = false;
};
