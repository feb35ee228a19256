// A picture in the tree: as large as the picture, or stretched to the size it was given; with caps
// its edges keep their shape; tiled it repeats.
#pragma once

#include "engine/draw/Canvas.h"
#include "engine/draw/Picture.h"
#include "engine/scene/Node.h"

class Sprite : public Node {
 public:
  explicit Sprite(std::string_view picture = {}, Size wanted = {});  // centred on its position
  explicit Sprite(Ref<Picture> picture);

  // Keeps the size once setContentSize has fixed it; otherwise takes the picture's.
  void setPicture(std::string_view name);
  void setPicture(Ref<Picture> picture);
  const Ref<Picture>& getPicture() const { return picture_; }

  void setContentSize(Size size) override;
  void setCaps(Rect middle);  // the part that stretches, in points from the lower left; empty: all
  void setTiled(bool tiled) { tiled_ = tiled; }
  void setBlend(Blend blend) { blend_ = blend; }
  void setVisiblePart(Rect part) { part_ = part; }  // 0 to 1 of the box; for bars that fill

  std::string describeSelf() const override;

 protected:
  void draw(Canvas& canvas) override;
  Ref<Node> copySelf() const override;

 private:
  Ref<Picture> picture_;
  Rect caps_;
  Rect part_{0, 0, 1, 1};
  Blend blend_ = Blend::Normal;
  bool tiled_ = false, sizeFixed_ = false;
};
