/*
 * Shows turning wheels while the player waits, either over the whole screen or in place of one
 * part. The loading sign consists of timed actions on its own node, so removing the node also ends
 * what is still to come. showLoadingInPlaceOf() and hideLoading() find the same sign by a name
 * made from the part's name.
 */
#include "module/public/script/component/Waiting.h"

#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "module/public/script/mvc/Parts.h"

namespace {

// Runs at the start and again at each retry, when it hides the button for another 5 s (0.4 + 4.6).
void scheduleWheelAndButton(const Parts& parts, Node& spinner) {
  constexpr double kWheelDelay = 0.4, kButtonDelayAfterWheel = 4.6;
  parts.setShown("Panel_again", false);
  const auto showPart = [parts](const char* part) {
    return call([parts, part] { parts.setShown(part, true); });
  };
  spinner.runAction(sequence(::wait(kWheelDelay), showPart("Image_wheel"),
                             ::wait(kButtonDelayAfterWheel), showPart("Panel_again")));
}

// The part must keep its name while it loads, and parts under the same parent need different
// names.
std::string spinnerName(const Node& part) { return "Waiting for " + part.getName(); }

}  // namespace

Node& blockScreen(Scene& scene, double spinnerDelay) {
  // One above the rules window, so the mask covers that too.
  constexpr int kMaskZOrder = 996;
  Node& mask = scene.addChild(loadLayout("public/res/Wait.csb"), kMaskZOrder, "Wait");
  Node& wheel = mask.child("Image_wheel");
  // The two actions run side by side, so the wheel is already turning when it appears.
  wheel.runAction(sequence(::wait(spinnerDelay), show()));
  wheel.runAction(repeatForever(rotateBy(1, 360)));
  return mask;
}

Node& showLoading(Node& parent, Vec2 position, std::function<void()> retry) {
  Node& spinner = parent.addChild(loadLayout("public/res/Waiting.csb"));
  spinner.setPosition(position);
  const Parts parts(spinner);
  parts.part("Image_wheel").runAction(repeatForever(rotateBy(1, 360)));
  parts.click("Panel_again", SoundCue::Click, [&spinner, parts, retry = std::move(retry)] {
    scheduleWheelAndButton(parts, spinner);
    retry();
  });
  scheduleWheelAndButton(parts, spinner);
  return spinner;
}

void showLoadingInPlaceOf(Node& part, std::function<void()> retry) {
  // Removes the sign of an earlier call, so that a part has at most one. It also shows the part,
  // so it must come before the part is hidden.
  hideLoading(part);
  part.setVisible(false);
  // The bounding box is in the parent's coordinates, where the sign is placed too. The part must
  // therefore have a parent.
  showLoading(*part.getParent(), part.getBoundingBox().center(), std::move(retry))
      .setName(spinnerName(part));
}

// Also works if no sign is there; then it just shows the part.
void hideLoading(Node& part) {
  part.setVisible(true);
  if (Node* spinner = part.getParent()->findChild(spinnerName(part))) spinner->removeFromParent();
}
