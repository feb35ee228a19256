/*
 * Limits what a subtree shows, either to the node's own box or to the shape of another node, by
 * wrapping Node::drawTree in canvas calls.
 */
#include "engine/draw/Clip.h"

#include "engine/draw/Canvas.h"

ClipNode::ClipNode(Size size) { setContentSize(size); }

void ClipNode::drawTree(Canvas& canvas) {
  canvas.pushClip({0, 0, getContentSize().width, getContentSize().height});
  Node::drawTree(canvas);
  canvas.popClip();
}

Ref<Node> ClipNode::copySelf() const { return make<ClipNode>(*this); }

StencilNode::StencilNode(Ref<Node> stencil) : stencil_(std::move(stencil)) {}

void StencilNode::setStencil(Ref<Node> stencil) { stencil_ = std::move(stencil); }

void StencilNode::drawTree(Canvas& canvas) {
  // Without a stencil the children are drawn unmasked.
  if (!stencil_) return Node::drawTree(canvas);
  auto stencil = [&] {
    auto before = canvas.state.tint;
    canvas.state.tint = {};  // the shape counts, however faint the node itself is shown
    stencil_->visit(canvas);
    canvas.state.tint = before;
  };
  canvas.masked(
      stencil, [&] { Node::drawTree(canvas); }, threshold_, inverted_);
}

Ref<Node> StencilNode::copySelf() const {
  auto copy = make<StencilNode>(*this);
  // The copy gets its own clone, so that changing one node's stencil leaves the other's alone.
  if (stencil_) copy->stencil_ = stencil_->clone();
  return copy;
}
