// A picture in the tree: as large as the picture, or stretched to the size it was given; with caps
// its edges keep their shape; tiled it repeats.
#pragma once

#include "engine/draw/Skin.h"
#include "engine/scene/Node.h"

class Sprite : public Node {
 public:
  explicit Sprite(std::string_view picture = {}, Size wanted = {});  // centred on its position
  explicit Sprite(Ref<Picture> picture);

  // Keeps the size once setContentSize has fixed it; otherwise takes the picture's.
  void setPicture(std::string_view name);
  void setPicture(Ref<Picture> picture);
  const Ref<Picture>& getPicture() const { return skin_.picture; }

  void setContentSize(Size size) override;
  void setCaps(Rect middle) { skin_.caps = middle; }
  void setTiled(bool tiled) { tiled_ = tiled; }
  void setBlend(Blend blend) { blend_ = blend; }

  std::string describeSelf() const override;

 protected:
  Blend blend() const { return blend_; }
  void draw(Canvas& canvas) override;
  bool flipsAll() const override { return false; }
  Ref<Node> copySelf() const override;

 private:
  Skin skin_;
  Blend blend_ = Blend::Normal;
  bool tiled_ = false, sizeFixed_ = false;
};
