#include "module/public/script/utils/ScreenFit.h"

#include "engine/scene/Director.h"
#include "host/Host.h"

float windowScale() { return director().getDesignSize().height / 720; }

bool IPhoneXMore() {
  const Size frame = director().getFrameSize();
  for (const float width : {1792, 2436, 2688})
    if (frame.width == width) return true;
  return host().facts.platform == "android" && frame.width / frame.height >= 2.05f;
}

void fitScreen() {
  const Size frame = director().getFrameSize();
  const bool isWide = frame.width / frame.height >= 16 / 9.f;
  director().setDesignResolution({1280, 720}, isWide ? FitPolicy::FixedWidth : FitPolicy::ShowAll);
}
