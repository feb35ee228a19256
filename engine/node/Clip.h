// Clipping: nodes that display only a part of their children.
#pragma once

#include "engine/node/Node.h"

// Displays its children only inside its own box.
class ClipNode : public Node {
 public:
  explicit ClipNode(Size size = {}) { setContentSize(size); }
  bool isClipping() const override { return true; }

 protected:
  Ref<Node> copySelf() const override;
};

// Displays its children only where the stencil is drawn. If inverted, displays them everywhere
// else, such as a dark overlay with a hole. Parts of the stencil below the opacity threshold (0 to
// 1) don't count.
class StencilNode : public Node {
 public:
  explicit StencilNode(Ref<Node> stencil) : stencil_(std::move(stencil)) {}
  void setInverted(bool isInverted) { isInverted_ = isInverted; }
  void setAlphaThreshold(float threshold) { alphaThreshold_ = threshold; }

 protected:
  void drawTree(Canvas& canvas) override;
  Ref<Node> copySelf() const override;

 private:
  Ref<Node> stencil_;
  float alphaThreshold_ = 0;
  bool isInverted_ = false;
};
