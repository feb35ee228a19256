// A preview of a cannon skin with wings. The gun fires by itself.
#pragma once

#include "engine/node/Animation.h"
#include "module/kelpora/script/guns/Gun.h"

class GunPreview : public Node {
 public:
  GunPreview();

  void setEquipment(int skinId, int wingId);

 private:
  void fire();

  Gun& gun_;
  int skinId_ = 0;
};
