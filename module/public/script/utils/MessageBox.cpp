/*
 * Builds toasts and message boxes from layouts and adds them to the top scene. Both forms of
 * newDialog() go through openBox(), which fits the box to its text, connects the buttons and
 * returns the box, or null if there is nothing to show. The form with a screen wraps both
 * functions in a check that the screen still exists, and also watches the screen from the box's
 * own update. Toasts are found again by their name, so that a new one replaces the old one.
 */
#include "module/public/script/utils/MessageBox.h"

#include <algorithm>

#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "engine/node/Label.h"
#include "engine/scene/Director.h"
#include "engine/ui/Button.h"
#include "module/public/script/utils/BoxKeys.h"
#include "module/public/script/utils/DoubleTap.h"
#include "module/public/script/utils/SoundCue.h"

namespace {

// On top of everything else, since the player may have to answer before he can continue.
constexpr int kToastZOrder = 1001, kBoxZOrder = 1000;

void setUpButton(Node& box, const char* name, const char* text, std::function<void()> act) {
  auto& button = box.child<Button>(name);
  button.setText(text);
  // The function may itself cause the box to be removed, for example by changing the scene. The
  // Ref keeps the box alive until the last line has used it.
  button.onClick = [&box, act = std::move(act)] {
    const Ref<Node> openedBox(&box);
    playCue(SoundCue::Open);
    if (act) runAndReportErrors(act);
    openedBox->removeFromParent();
  };
}

// Writes the text into the box. A long text makes the box higher. If it doesn't fit on the screen,
// it ends with "…".
void setBoxText(std::string_view text, Node& background, float screenHeight) {
  constexpr float kScreenMargin = 60;  // the free space above and below the box
  auto& label = background.child<Label>("Text_text");
  // Both sizes are read before the text is set, since they are the measure for the growth. With a
  // label of 100 points, a text that needs 180 and a box of 300 on a screen of 720, 80 points are
  // missing and 360 are free, so 80 are added. A text that needs 600 gets only the 360 and an
  // ellipsis.
  const Size boxSize = background.getContentSize(), labelSize = label.getContentSize();
  label.setText(text);
  // The height 0 lets the label take the height that the text needs, which is then measured. The
  // final height is set below.
  label.setTextArea({labelSize.width, 0});
  const float missingHeight = label.getContentSize().height - labelSize.height;
  const float addedHeight =
      std::max(0.f, std::min(missingHeight, screenHeight - kScreenMargin - boxSize.height));
  label.setTextArea({labelSize.width, labelSize.height + addedHeight});
  label.setEllipsis(missingHeight > addedHeight);
  // The label moves by half of the growth and the title by all of it: for 80 added points, by 40
  // and 80.
  label.setPositionY(label.getPositionY() + addedHeight / 2);
  Node& title = background.child("Text_title");
  title.setPositionY(title.getPositionY() + addedHeight);
  background.setContentSize({boxSize.width, boxSize.height + addedHeight});
}

Node* openBox(std::string_view text, std::function<void()> onConfirm,
              std::function<void()> onCancel, const DialogButtonTexts& buttonTexts) {
  Scene* scene = director().getTopScene();
  if (text.empty() || !scene) return nullptr;
  // Must be read before the functions are moved into the buttons, because a function that was
  // moved from can no longer be tested.
  const bool isQuestion = onConfirm || onCancel;
  const Ref<Node> box = loadLayout("public/res/MessageBox.csb");
  Node& background = box->child("Image_bg");
  setBoxText(text, background, scene->getContentSize().height);
  setUpButton(*box, "Image_bg/Button_sure", buttonTexts.confirm, std::move(onConfirm));
  if (onCancel) {
    setUpButton(*box, "Image_bg/Button_cancel", buttonTexts.cancel, std::move(onCancel));
  } else {
    background.child("Button_cancel").setVisible(false);
    background.child("Button_sure").setPositionX(background.getContentSize().width / 2);
  }
  // The tap goes through click(), so it plays the same sound and closes the box in the same way as
  // the button.
  if (!isQuestion)
    onTap(box->child("Image_mask"),
          ignoreDoubleTap([&background] { background.child<Button>("Button_sure").click(); }));
  background.setOpacity(0);
  background.runAction(together(fadeIn(0.04), moveBy(0.2, {0, 30})));
  // The back key presses the cancel button. If the box has only one button, the key does nothing.
  listenForKeys(*box, background.child<Button>("Button_cancel"),
                background.child<Button>("Button_sure"));
  // The scene holds the box from here on. The returned pointer is valid only until the box is
  // removed.
  return &scene->addChild(box, kBoxZOrder);
}

}  // namespace

void newTip(std::string_view text, double seconds) {
  Scene* scene = director().getTopScene();
  if (text.empty() || !scene) return;
  constexpr std::string_view kToastName = "Toast";
  if (Node* previousToast = scene->findChild(kToastName))
    previousToast->removeFromParent();  // they would overlap
  const Ref<Node> toast = loadLayout("public/res/Toast.csb");
  Node& background = toast->child("Image_bg");
  auto& label = background.child<Label>("Text_text");
  label.setText(text);
  const Size size = background.getContentSize();
  // Leaves 12 points above and below the label, but the toast doesn't get lower than its layout. A
  // label of 60 points needs 84.
  const float height = std::max(size.height, label.getContentSize().height + 24);
  background.setContentSize({size.width, height});
  label.setPositionY(height / 2);
  toast->setOpacity(0);
  // With the default of 1.5 seconds, the toast is on the screen for 1.9 seconds, including both
  // fades.
  toast->runAction(sequence(together(fadeIn(0.2), moveBy(0.2, {0, 20})), wait(seconds),
                            together(fadeOut(0.2), moveBy(0.2, {0, 20})), removeSelf()));
  scene->addChild(toast, kToastZOrder, kToastName);
}

void newDialog(std::string_view text, std::function<void()> onConfirm,
               std::function<void()> onCancel, const DialogButtonTexts& buttonTexts) {
  openBox(text, std::move(onConfirm), std::move(onCancel), buttonTexts);
}

void newDialog(const Object& screen, std::string_view text, std::function<void()> onConfirm,
               std::function<void()> onCancel, const DialogButtonTexts& buttonTexts) {
  // The wrappers are never empty, so openBox() sees a question with two buttons here. act() is
  // called without a check, so both functions must be set; the default for onCancel is a lambda
  // that does nothing.
  const auto ifScreenOpen = [screenCheck = AliveCheck(&screen)](std::function<void()> act) {
    return [screenCheck, act = std::move(act)] {
      if (screenCheck.isAlive()) act();
    };
  };
  Node* box = openBox(text, ifScreenOpen(std::move(onConfirm)), ifScreenOpen(std::move(onCancel)),
                      buttonTexts);
  if (!box) return;
  // The box polls the screen, so it may outlive it until the next update. A button pressed in that
  // time is covered by the check in the wrappers.
  box->scheduleUpdate([box, screenCheck = AliveCheck(&screen)](double) {
    if (!screenCheck.isAlive()) box->removeFromParent();
  });
}
