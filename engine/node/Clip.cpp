/*
 * Draws a node's subtree through the mask of a stencil node, and copies both kinds of clipping
 * nodes.
 */
#include "engine/node/Clip.h"

#include "engine/draw/Canvas.h"

void StencilNode::drawTree(Canvas& canvas) {
  auto drawStencil = [&] {
    auto previousTint = canvas.state.tint;
    canvas.state.tint = {};  // only the shape matters, not the node's own colour and opacity
    stencil_->visit(canvas);
    canvas.state.tint = previousTint;
  };
  canvas.drawMasked(drawStencil, [&] { Node::drawTree(canvas); }, alphaThreshold_, isInverted_);
}

Ref<Node> StencilNode::copySelf() const {
  auto copy = make<StencilNode>(*this);
  // Otherwise the copy would share the stencil, and moving one would move both.
  copy->stencil_ = stencil_->clone();
  return copy;
}

Ref<Node> ClipNode::copySelf() const { return make<ClipNode>(*this); }
