/*
 * Asks for confirmation before `confirmed` is run, unless the saved setting says not to ask. The
 * callback is handed to the popup after it has opened, and the confirm button runs it.
 */
#include "module/kelpora/script/popup/PopupNoFreeSkillWarning.h"

#include "engine/ui/CheckBox.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"

namespace {

struct PopupNoFreeSkillWarning : ViewBase {
  PopupNoFreeSkillWarning() : ViewBase("kelpora/res/popup/PopupNoFreeSkillWarning.csb") {}

  std::function<void()> confirmed;

  void onCreate() override {
    closeByMask();
    closeBy("Button_cancel");
    // The check box is used only if the player confirms.
    click("Button_confirm", [this] {
      // The setting means "ask", so a ticked box is stored as false.
      KelporaUserDefault::noFreeSkillWarning.set(!part<CheckBox>("CheckBox_never").isSelected());
      removeSelf();
      if (confirmed) confirmed();
    });
  }
};
REGISTER_POPUP("nofreeskillwarning", PopupNoFreeSkillWarning);

}  // namespace

void askBeforeDiamonds(std::function<void()> confirmed) {
  if (!KelporaUserDefault::noFreeSkillWarning.get()) return confirmed();
  // If no popup opened, for example because one is open already, the callback is dropped.
  if (auto* popup = dynamic_cast<PopupNoFreeSkillWarning*>(showPopup("nofreeskillwarning")))
    popup->confirmed = std::move(confirmed);
}
