/*
 * Calls the callback at once if the stored setting is off, and otherwise shows the registered
 * popup and hands the callback to it. The popup runs it only after Button_confirm.
 */
#include "module/kelpora/script/weapons/PopupNoFreeSkillWarning.h"

#include "engine/ui/CheckBox.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

struct PopupNoFreeSkillWarning : ViewBase {
  PopupNoFreeSkillWarning() : ViewBase("kelpora/res/popup/PopupNoFreeSkillWarning.csb") {}

  std::function<void()> onConfirm;

  void onCreate() override {
    closeOnMaskTap(SoundCue::Click);
    closeBy("Button_cancel");
    click("Text_never", SoundCue::None, [this] { part<CheckBox>("CheckBox_never").click(); });
    // The check box is used only if the player confirms.
    click("Button_confirm", [this] {
      // A ticked box stores false, so the next askBeforeDiamondPayment() calls its callback
      // without a popup.
      KelporaUserDefault::asksBeforeDiamondPayment.set(
          !part<CheckBox>("CheckBox_never").isSelected());
      removeSelf();
      if (onConfirm) onConfirm();
    });
  }
};
REGISTER_POPUP("nofreeskillwarning", PopupNoFreeSkillWarning);

}  // namespace

void askBeforeDiamondPayment(std::function<void()> onConfirm) {
  if (!KelporaUserDefault::asksBeforeDiamondPayment.get()) return onConfirm();
  // If showPopup() returns no popup of this type, the callback is dropped and the payment doesn't
  // go ahead.
  if (auto* popup = dynamic_cast<PopupNoFreeSkillWarning*>(showPopup("nofreeskillwarning")))
    popup->onConfirm = std::move(onConfirm);
}
