// A box that holds other things: plain, coloured or with a picture; it may clip what is in it.
#pragma once

#include "engine/draw/Skin.h"
#include "engine/scene/Node.h"

class Panel : public Node {
 public:
  explicit Panel(Size size = {});

  void setFill(Color color) { setFill(color, color); }  // alpha 0: none
  void setFill(Color top, Color bottom);                // a gradient
  void setBackground(std::string_view picture, Rect caps = {});
  void setClipping(bool clips) { clips_ = clips; }
  bool isClipping() const override { return clips_; }

 protected:
  void draw(Canvas& canvas) override;
  Ref<Node> copySelf() const override;

 private:
  Skin background_;
  Color top_{0, 0, 0, 0}, bottom_{0, 0, 0, 0};
  bool clips_ = false;
};
