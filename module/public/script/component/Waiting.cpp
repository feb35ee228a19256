#include "module/public/script/component/Waiting.h"

#include "engine/action/Actions.h"
#include "engine/layout/Layout.h"
#include "module/public/script/mvc/Parts.h"

namespace {

void startWaiting(const Parts& parts, Node& sign) {
  constexpr double kWheelDelay = 0.4, kButtonDelay = 4.6;
  parts.setShown("Panel_again", false);
  const auto showPart = [parts](const char* part) {
    return call([parts, part] { parts.setShown(part, true); });
  };
  sign.runAction(sequence(::wait(kWheelDelay), showPart("Image_wheel"), ::wait(kButtonDelay),
                          showPart("Panel_again")));
}

std::string signName(const Node& part) { return "Waiting for " + part.getName(); }

}  // namespace

Node& blockScreen(Scene& scene, double wheelDelay) {
  constexpr int kMaskOrder = 996;
  Node& mask = scene.addChild(loadLayout("public/res/Wait.csb"), kMaskOrder, "Wait");
  Node& wheel = mask.child("Image_wheel");
  wheel.runAction(sequence(::wait(wheelDelay), show()));
  wheel.runAction(repeatForever(rotateBy(1, 360)));
  return mask;
}

Node& showLoading(Node& parent, Vec2 position, std::function<void()> retry) {
  Node& sign = parent.addChild(loadLayout("public/res/Waiting.csb"));
  sign.setPosition(position);
  const Parts parts(sign);
  parts.part("Image_wheel").runAction(repeatForever(rotateBy(1, 360)));
  parts.click("Panel_again", SoundCue::Click, [&sign, parts, retry = std::move(retry)] {
    startWaiting(parts, sign);
    retry();
  });
  startWaiting(parts, sign);
  return sign;
}

void showLoadingInstead(Node& part, std::function<void()> retry) {
  hideLoading(part);
  part.setVisible(false);
  showLoading(*part.getParent(), part.getBoundingBox().center(), std::move(retry))
      .setName(signName(part));
}

void hideLoading(Node& part) {
  part.setVisible(true);
  if (Node* sign = part.getParent()->findChild(signName(part))) sign->removeFromParent();
}
