// Displays a picture, in its own size or stretched to the size that is set. With a stretched area,
// the edges around it keep their size. If tiled, the picture is repeated instead.
#pragma once

#include "engine/draw/Skin.h"
#include "engine/node/Node.h"

class Sprite : public Node {
 public:
  // Centred on its position.
  explicit Sprite(std::string_view picture = {}, Size placeholderSize = {});
  explicit Sprite(Ref<Picture> picture);

  // Takes the size of the picture, unless setContentSize() has been called.
  void setPicture(std::string_view name);
  void setPicture(Ref<Picture> picture);
  const Ref<Picture>& getPicture() const { return skin_.picture; }

  void setContentSize(Size size) override;
  void setStretchedArea(Rect area) { skin_.stretchedArea = area; }
  void setTiled(bool isTiled) { isTiled_ = isTiled; }
  void setBlend(Blend blend) { blend_ = blend; }

  std::string describeSelf() const override;

 protected:
  Blend blend() const { return blend_; }
  void draw(Canvas& canvas) override;
  bool flipsChildren() const override { return false; }
  Ref<Node> copySelf() const override;

 private:
  Skin skin_;
  Blend blend_ = Blend::Normal;
  bool isTiled_ = false, hasFixedSize_ = false;
};
