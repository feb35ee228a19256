/*
 * Shows a picture at its own size until setContentSize() fixes another one, which later pictures
 * then have to fill.
 */
#include "engine/draw/Sprite.h"

Sprite::Sprite(std::string_view picture, Size wanted) {
  setAnchorPoint({0.5f, 0.5f});
  // The wanted size only goes to the lookup. sizeFixed_ stays false, so the sprite still takes the
  // size of the picture it gets.
  if (!picture.empty()) setPicture(pictures().get(picture, wanted));
}

Sprite::Sprite(Ref<Picture> picture) {
  setAnchorPoint({0.5f, 0.5f});
  setPicture(std::move(picture));
}

void Sprite::setPicture(std::string_view name) {
  if (name.empty()) return setPicture(Ref<Picture>());
  setPicture(pictures().get(name, sizeFixed_ ? getContentSize() : Size{}));
}

void Sprite::setPicture(Ref<Picture> picture) {
  picture_ = std::move(picture);
  // Calls the base class, because the sprite's own setContentSize() would fix the size.
  if (!sizeFixed_) Node::setContentSize(picture_ ? picture_->size : Size{});
}

void Sprite::setContentSize(Size size) {
  sizeFixed_ = true;
  Node::setContentSize(size);
  if (picture_ && picture_->standIn && !size.empty() && size != picture_->size)
    picture_ = pictures().get(picture_->name, size);  // made to measure, not stretched
}

void Sprite::setCaps(Rect middle) { caps_ = middle; }

std::string Sprite::describeSelf() const { return picture_ ? picture_->name : std::string(); }

void Sprite::draw(Canvas& canvas) {
  if (!picture_) return;
  auto [width, height] = getContentSize();
  // The part is in fractions of the content size: {0, 0, 0.5, 1} of 200 x 100 clips to 100 x 100.
  const bool partly = part_ != Rect{0, 0, 1, 1};
  if (partly)
    canvas.pushClip(
        {part_.x * width, part_.y * height, part_.width * width, part_.height * height});
  canvas.state.blend = blend_;
  Rect box{0, 0, width, height};
  if (picture_->standIn)
    canvas.picture(*picture_, box);
  else if (tiled_)
    canvas.tiled(*picture_, box);
  else if (!caps_.empty())
    canvas.nineSlice(*picture_, box, caps_);
  else
    canvas.picture(*picture_, box);
  // The state belongs to the canvas, so without this the blend mode would leak into whatever is
  // drawn next.
  canvas.state.blend = Blend::Normal;
  if (partly) canvas.popClip();
}

Ref<Node> Sprite::copySelf() const { return make<Sprite>(*this); }
