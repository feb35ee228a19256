// A picture as it stands in water: its foot rests, and the higher a part of it lies, the farther it
// sways.
#pragma once

#include "engine/draw/Sprite.h"

class Swaying : public Sprite {
 public:
  using Sprite::Sprite;
  void setSway(float points) { sway_ = points; }  // of its upper edge, to each side

 protected:
  void draw(Canvas& canvas) override;
  Ref<Node> copySelf() const override;

 private:
  float sway_ = 0;
};
