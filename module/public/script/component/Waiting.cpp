#include "module/public/script/component/Waiting.h"

#include "engine/action/Actions.h"
#include "engine/layout/Layout.h"
#include "module/public/script/mvc/Parts.h"

namespace {

void wait(const Parts& parts, Node& sign) {
  constexpr double kMoment = 0.4, kLong = 4.6;  // s
  parts.setShown("Panel_again", false);
  const auto show = [parts](const char* part) {
    return call([parts, part] { parts.setShown(part, true); });
  };
  sign.runAction(
      sequence(::wait(kMoment), show("Image_wheel"), ::wait(kLong), show("Panel_again")));
}

std::string signOf(const Node& part) { return "Waiting for " + part.getName(); }

}  // namespace

Node& blockScreen(Scene& scene, double after) {
  constexpr int kOrder = 996;
  Node& mask = scene.addChild(loadLayout("public/res/Wait.csb"), kOrder, "Wait");
  Node& wheel = mask.child("Image_wheel");
  wheel.runAction(sequence(::wait(after), show()));
  wheel.runAction(repeatForever(rotateBy(1, 360)));
  return mask;
}

Node& showLoading(Node& parent, Vec2 at, std::function<void()> retry) {
  Node& sign = parent.addChild(loadLayout("public/res/Waiting.csb"));
  sign.setPosition(at);
  const Parts parts(sign);
  parts.part("Image_wheel").runAction(repeatForever(rotateBy(1, 360)));
  parts.click("Panel_again", SoundCue::Click, [&sign, parts, retry = std::move(retry)] {
    wait(parts, sign);
    retry();
  });
  wait(parts, sign);
  return sign;
}

void showLoadingInstead(Node& part, std::function<void()> retry) {
  hideLoading(part);
  part.setVisible(false);
  showLoading(*part.getParent(), part.getBoundingBox().center(), std::move(retry))
      .setName(signOf(part));
}

void hideLoading(Node& part) {
  part.setVisible(true);
  if (Node* sign = part.getParent()->findChild(signOf(part))) sign->removeFromParent();
}
