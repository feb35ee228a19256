// A container, optionally with a colour or a picture as background. It can clip its children.
#pragma once

#include "engine/draw/Skin.h"
#include "engine/node/Node.h"

class Panel : public Node {
 public:
  explicit Panel(Size size = {});

  void setFill(Color color) { setFill(color, color); }  // alpha 0: none
  void setFill(Color topColor, Color bottomColor);      // a gradient
  void setBackground(std::string_view picture, Rect stretchedArea = {});
  void setClipping(bool isClipping) { isClipping_ = isClipping; }
  bool isClipping() const override { return isClipping_; }
  // Lets the panel grow to its size in a short animation when it becomes visible. This is only
  // drawn: positions and touches are those of the final size from the start.
  void setGrowAnimation(bool isOn) { hasGrowAnimation_ = isOn; }

 protected:
  void onEnter() override;
  void drawTree(Canvas& canvas) override;
  Ref<Node> copySelf() const override;

 private:
  Skin background_;
  Color topColor_{0, 0, 0, 0}, bottomColor_{0, 0, 0, 0};
  bool isClipping_ = false, hasGrowAnimation_ = false;
  double shownSeconds_ = 0;  // how long it has been visible
};
