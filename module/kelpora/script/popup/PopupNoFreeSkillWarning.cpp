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
    // Only who agrees can mean it for the next time, too.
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
