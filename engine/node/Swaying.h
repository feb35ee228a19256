// A picture that sways like a plant in water. Its lower edge stays in place, and higher parts move
// farther.
#pragma once

#include "engine/node/Sprite.h"

class Swaying : public Sprite {
 public:
  using Sprite::Sprite;
  // How far the upper edge moves to each side.
  void setSwayDistance(float points) { swayDistance_ = points; }

 protected:
  void draw(Canvas& canvas) override;
  Ref<Node> copySelf() const override;

 private:
  float swayDistance_ = 0;
};
