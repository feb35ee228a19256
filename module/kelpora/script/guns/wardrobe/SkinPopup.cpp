// The wardrobe in a room: cannon skins and wings, on the same pages as in the personal centre.
#include "module/hall2/script/component/kit.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

class PopupSwitchCannon : public ViewBase {
 public:
  PopupSwitchCannon() : ViewBase("kelpora/res/wardrobe/SkinPopup.csb") {}

 private:
  void onCreate() override {
    static constexpr const char* kPageViews[] = {"SkinsPage", "WingsPage"};
    setTabs(
        {"Image_paotai", "Image_chibang"},
        [this](size_t tab) {
          part("Panel_page").removeAllChildren();
          hall().addView(kPageViews[tab], {}, &part("Panel_page"));
        },
        arguments()["page"] == "wing");
  }
};
REGISTER_POPUP("skin", PopupSwitchCannon);

}  // namespace
