#include "module/kelpora/script/popup/PopupNoFreeSkillWarning.h"

#include "engine/ui/CheckBox.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"

namespace {

struct PopupNoFreeSkillWarning : ViewBase {
  PopupNoFreeSkillWarning() : ViewBase("kelpora/res/popup/PopupNoFreeSkillWarning.csb") {}

  std::function<void()> use;

  void onCreate() override {
    closeByMask();
    closeBy("Button_cancel");
    // The check box is used only if the player confirms.
    click("Button_confirm", [this] {
      KelporaUserDefault::noFreeSkillWarning.set(!part<CheckBox>("CheckBox_never").isSelected());
      removeSelf();
      if (use) use();
    });
  }
};
REGISTER_POPUP("nofreeskillwarning", PopupNoFreeSkillWarning);

}  // namespace

void askBeforeDiamonds(std::function<void()> use) {
  if (!KelporaUserDefault::noFreeSkillWarning.get()) return use();
  if (auto* popup = dynamic_cast<PopupNoFreeSkillWarning*>(showPopup("nofreeskillwarning")))
    popup->use = std::move(use);
}
