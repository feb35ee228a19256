/*
 * Keeps the node's size and the picture in its skin in step, and draws the skin or tiles into the
 * node's box. Until a size is set from outside, each new picture determines it; afterwards
 * pictures adapt to the size.
 */
#include "engine/node/Sprite.h"

Sprite::Sprite(std::string_view picture, Size placeholderSize)
    : Sprite(picture.empty() ? nullptr : pictures().get(picture, placeholderSize)) {}

Sprite::Sprite(Ref<Picture> picture) {
  setAnchorPoint({0.5f, 0.5f});
  setPicture(std::move(picture));
}

void Sprite::setPicture(std::string_view name) {
  setPicture(name.empty() ? nullptr : pictures().get(name));
}

void Sprite::setPicture(Ref<Picture> picture) {
  skin_.picture = std::move(picture);
  // Uses Node::setContentSize(), since the sprite's own method would mark the size as fixed.
  if (hasFixedSize_)
    skin_.fitPlaceholder(getContentSize());
  else
    Node::setContentSize(skin_.size());
}

void Sprite::setContentSize(Size size) {
  hasFixedSize_ = true;
  Node::setContentSize(size);
  skin_.fitPlaceholder(size);
}

std::string Sprite::describeSelf() const { return skin_ ? skin_.picture->name : ""; }

void Sprite::draw(Canvas& canvas) {
  if (!skin_) return;
  const auto [width, height] = getContentSize();
  const Affine previousTransform = canvas.state.transform;
  // Maps x to width - x, which mirrors the picture inside its box: at width 40, 10 becomes 30.
  if (isFlippedX()) canvas.state.transform = canvas.state.transform * Affine{-1, 0, 0, 1, width, 0};
  if (isFlippedY())
    canvas.state.transform = canvas.state.transform * Affine{1, 0, 0, -1, 0, height};
  canvas.state.blend = blend_;
  if (isTiled_ && !skin_.picture->isPlaceholder)
    canvas.drawTiles(*skin_.picture, boxOf(*this));
  else
    skin_.draw(canvas, boxOf(*this));
  canvas.state.blend = Blend::Normal;
  canvas.state.transform = previousTransform;
}

Ref<Node> Sprite::copySelf() const { return make<Sprite>(*this); }
