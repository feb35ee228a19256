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
  // Whenever it comes into view it grows to its size within a moment. Only the eye sees that: who
  // taps at once, or measures, finds everything where it is going to be.
  void setSwelling(bool swells) { swells_ = swells; }

 protected:
  void onEnter() override;
  void drawTree(Canvas& canvas) override;
  Ref<Node> copySelf() const override;

 private:
  Skin background_;
  Color top_{0, 0, 0, 0}, bottom_{0, 0, 0, 0};
  bool clips_ = false, swells_ = false;
  double seen_ = 0;  // s
};
