#include "module/public/script/component/Waiting.h"

#include "engine/action/Actions.h"
#include "engine/layout/Layout.h"

Node& showWaiting(Scene& scene, double after) {
  constexpr int kOrder = 996;
  Node& mask = scene.addChild(loadLayout("public/res/Wait.csb"), kOrder, "Wait");
  Node& wheel = mask.child("Image_wheel");
  wheel.runAction(sequence(wait(after), show()));
  wheel.runAction(repeatForever(rotateBy(1, 360)));
  return mask;
}
