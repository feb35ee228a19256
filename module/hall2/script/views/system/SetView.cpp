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
    closeByMask();
    click("Button_switch", [] { hall().showLogin(); });
    setCheckBox("Image_sound", Settings::music.get(), [](bool on) {
      Settings::music.set(on);
      if (!on) soundManager().stopBg();  // switching it on plays nothing: the lobby has no music
    });
    setCheckBox("Image_effect", Settings::soundEffect.get(),
                [](bool on) { Settings::soundEffect.set(on); });
    setCheckBox("Image_voice", Settings::soundVoice.get(),
                [](bool on) { Settings::soundVoice.set(on); });

    const int level = data().player.getMemberInfo().level;
    const float maxWidth =
        part("Button_switch").getBoundingBox().x - part("Text_name").getPositionX();
    setText("Text_name", data().player.getPlayer()["nick"], maxWidth - 10);
    setShown("Image_lv", level > 0);
    if (level > 0) setPicture("Image_lv", get_vip_img(level));
    Node& avatar = part("Node_Kuang").addChild(newHeadCell());
    avatar.child("iv_vip").removeFromParent();  // the level is shown next to the avatar
    showOwnHead(avatar);
  }
};

}  // namespace

REGISTER_VIEW(SetView);
