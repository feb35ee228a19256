// A preview of a cannon skin with wings. The gun fires by itself.
#pragma once

#include "engine/anim/Animation.h"
#include "module/kelpora/script/guns/Gun.h"

class GunPreview : public Node {
 public:
  GunPreview();

  void equip(int skin, int wing);

 private:
  void fire();

  Gun& gun_;
  int skin_ = 0;
};
