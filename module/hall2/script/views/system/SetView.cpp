// The settings: sounds, and a button to change the account.
#include "module/game/sound/SoundManager.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/Head.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/public/script/utils/Settings.h"

namespace {

class SetView : public ViewBase {
 public:
  SetView() : ViewBase("hall2/res/set/LayerSet.csb") {}

 protected:
  void onCreate() override {
    closeOnMaskTap();
    click("Button_switch", [] { hall().showLogin(); });
    setCheckBox("Image_sound", Settings::isMusicOn.get(), [](bool isOn) {
      Settings::isMusicOn.set(isOn);
      if (!isOn) soundManager().stopBg();  // switching it on plays nothing: the lobby has no music
    });
    setCheckBox("Image_effect", Settings::areSoundEffectsOn.get(),
                [](bool isOn) { Settings::areSoundEffectsOn.set(isOn); });
    setCheckBox("Image_voice", Settings::areVoicesOn.get(),
                [](bool isOn) { Settings::areVoicesOn.set(isOn); });

    const int vipLevel = data().player.getMemberInfo().level;
    const float maxWidth =
        part("Button_switch").getBoundingBox().x - part("Text_name").getPositionX();
    setText("Text_name", data().player.getPlayer()["nick"], maxWidth - 10);
    setShown("Image_lv", vipLevel > 0);
    if (vipLevel > 0) setPicture("Image_lv", get_vip_img(vipLevel));
    Node& avatar = part("Node_Kuang").addChild(newHeadCell());
    avatar.child("iv_vip").removeFromParent();  // the level is shown next to the avatar
    showOwnHead(avatar);
  }
};

}  // namespace

REGISTER_VIEW(SetView);
