// A container, optionally with a colour or a picture as background. It can clip its children.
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
  // Lets the panel grow to its size in a short animation when it becomes visible. This is only
  // drawn: positions and touches are those of the final size from the start.
  void setGrowAnimation(bool swells) { swells_ = swells; }

 protected:
  void onEnter() override;
  void drawTree(Canvas& canvas) override;
  Ref<Node> copySelf() const override;

 private:
  Skin background_;
  Color top_{0, 0, 0, 0}, bottom_{0, 0, 0, 0};
  bool clips_ = false, swells_ = false;
  double seen_ = 0;  // how long it has been visible, in seconds
};
