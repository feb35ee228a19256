/*
 * Chooses the design resolution from the shape of the window and answers questions about that
 * shape.
 */
#include "module/public/script/utils/ScreenFit.h"

#include "engine/scene/Director.h"
#include "host/Host.h"

// Needs fitScreen() first. A window of 2436 x 1125 gives a design height of about 591, so 0.82.
float windowScale() { return director().getDesignSize().height / 720; }

bool IPhoneXMore() {
  const Size frameSize = director().getFrameSize();
  for (const float width : {1792, 2436, 2688})
    if (frameSize.width == width) return true;
  return host().facts.platform == "android" && frameSize.width / frameSize.height >= 2.05f;
}

void fitScreen() {
  const Size frameSize = director().getFrameSize();
  const bool isWide = frameSize.width / frameSize.height >= 16 / 9.f;
  director().setDesignResolution({1280, 720}, isWide ? FitPolicy::FixedWidth : FitPolicy::ShowAll);
}
