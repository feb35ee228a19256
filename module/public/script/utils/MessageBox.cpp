#include "module/public/script/utils/MessageBox.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/draw/Label.h"
#include "engine/layout/Layout.h"
#include "engine/scene/Director.h"
#include "engine/ui/Button.h"
#include "module/public/script/utils/BoxKeys.h"
#include "module/public/script/utils/SoundCue.h"

namespace {

// On top of everything else, since the player may have to answer before he can continue.
constexpr int kToastOrder = 1001, kBoxOrder = 1000;

void answerButton(Node& box, const char* name, const char* text, std::function<void()> act) {
  auto& button = box.child<Button>(name);
  button.setText(text);
  button.onClick = [&box, act = std::move(act)] {
    const Ref<Node> open(&box);
    playCue(SoundCue::Open);
    if (act) guarded(act);
    open->removeFromParent();
  };
}

// Writes the text into the box. A long text makes the box higher. If it doesn't fit on the screen,
// it ends with "…".
void write(std::string_view text, Node& plate, float screen) {
  constexpr float kAround = 60;  // the free space above and below the box
  auto& label = plate.child<Label>("Text_text");
  const Size size = plate.getContentSize(), room = label.getContentSize();
  label.setText(text);
  label.setBox({room.width, 0});
  const float lacking = label.getContentSize().height - room.height;
  const float more = std::max(0.f, std::min(lacking, screen - kAround - size.height));
  label.setBox({room.width, room.height + more});
  label.setEllipsis(lacking > more);
  label.setPositionY(label.getPositionY() + more / 2);
  Node& title = plate.child("Text_title");
  title.setPositionY(title.getPositionY() + more);
  plate.setContentSize({size.width, size.height + more});
}

Node* openBox(std::string_view text, std::function<void()> onConfirm,
              std::function<void()> onCancel, const DialogTexts& texts) {
  Scene* scene = director().getComingScene();
  if (text.empty() || !scene) return nullptr;
  const Ref<Node> box = loadLayout("public/res/MessageBox.csb");
  Node& plate = box->child("Image_bg");
  write(text, plate, scene->getContentSize().height);
  answerButton(*box, "Image_bg/Button_sure", texts.confirm, std::move(onConfirm));
  if (onCancel) {
    answerButton(*box, "Image_bg/Button_cancel", texts.cancel, std::move(onCancel));
  } else {
    plate.child("Button_cancel").setVisible(false);
    plate.child("Button_sure").setPositionX(plate.getContentSize().width / 2);
  }
  plate.setOpacity(0);
  plate.runAction(spawn(fadeIn(0.04), moveBy(0.2, {0, 30})));
  // The back key presses the cancel button. If the box has only one button, the key does nothing.
  listenForKeys(*box, plate.child<Button>("Button_cancel"), plate.child<Button>("Button_sure"));
  return &scene->addChild(box, kBoxOrder);
}

}  // namespace

void newTip(std::string_view text, double seconds) {
  Scene* scene = director().getComingScene();
  if (text.empty() || !scene) return;
  constexpr std::string_view kName = "Toast";
  if (Node* before = scene->findChild(kName)) before->removeFromParent();  // they would overlap
  const Ref<Node> toast = loadLayout("public/res/Toast.csb");
  Node& plate = toast->child("Image_bg");
  auto& label = plate.child<Label>("Text_text");
  label.setText(text);
  const Size size = plate.getContentSize();
  const float height = std::max(size.height, label.getContentSize().height + 24);
  plate.setContentSize({size.width, height});
  label.setPositionY(height / 2);
  toast->setOpacity(0);
  toast->runAction(sequence(spawn(fadeIn(0.2), moveBy(0.2, {0, 20})), wait(seconds),
                            spawn(fadeOut(0.2), moveBy(0.2, {0, 20})), removeSelf()));
  scene->addChild(toast, kToastOrder, kName);
}

void newDialog(std::string_view text, std::function<void()> onConfirm,
               std::function<void()> onCancel, const DialogTexts& texts) {
  openBox(text, std::move(onConfirm), std::move(onCancel), texts);
}

void newDialog(const Object& screen, std::string_view text, std::function<void()> onConfirm,
               std::function<void()> onCancel, const DialogTexts& texts) {
  const auto ifOpen = [life = AliveCheck(&screen)](std::function<void()> act) {
    return [life, act = std::move(act)] {
      if (life.alive()) act();
    };
  };
  Node* box = openBox(text, ifOpen(std::move(onConfirm)), ifOpen(std::move(onCancel)), texts);
  if (!box) return;
  box->scheduleUpdate([box, life = AliveCheck(&screen)](double) {
    if (!life.alive()) box->removeFromParent();
  });
}
