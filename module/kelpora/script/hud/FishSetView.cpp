// The settings of the fishing game. The argument is true if they were opened in a room: then the
// last button only leaves the room.
#include "module/config/config.h"
#include "module/game/controller/MainController.h"
#include "module/game/sound/SoundManager.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/Settings.h"
#include "module/sdk/util/VQInterface.h"

namespace {

// The room is checked first, so in a room the other cases don't matter and the player stays in the
// game's lobby flow. There the popup does the asking, while the fishing-only edition asks with a
// dialog before it shows the login.
void quit(bool fromRoom) {
  if (fromRoom) {
    showPopup("leavegame");
  } else if (config().isFishingOnlyEdition) {
    newDialog("确定退出游戏", [] { hall().showLogin(); }, [] {});
  } else if (data().channelData.get_product_band() == "vuzazoz") {
    vqInterface().report("logout");
  } else {
    mainController().backToHallforOriginal();
  }
}

struct FishSetView : ViewBase {
  FishSetView() : ViewBase("kelpora/res/popup/FishSet.csb") {}

  void onCreate() override {
    // The box starts with the stored setting, and a tap both stores the new value and applies it
    // to the music that is playing.
    setCheckBox("Image_music", Settings::isMusicOn.get(), [](bool on) {
      Settings::isMusicOn.set(on);
      // sounds() knows which music belongs to the room.
      on ? sounds().resumeBgMusic() : soundManager().pauseBg();
    });
    setCheckBox("Image_sound", Settings::areSoundEffectsOn.get(),
                [](bool on) { Settings::areSoundEffectsOn.set(on); });
    click("Button_custom", SoundCue::Close, [] { hall().open("showService"); });
    click("Button_help", SoundCue::Close, [] { showPopup("popupbaike"); });
    // The argument is read now and copied into the callback, which therefore doesn't need the view
    // when it runs.
    click("Button_quit", SoundCue::Close, [fromRoom = arguments().toBool()] { quit(fromRoom); });
    click("Panel_fwxy", SoundCue::Close, [] { hall().open("showXieyi", {{"tab", 1}}); });
    click("Panel_ysxy", SoundCue::Close, [] { hall().open("showXieyi", {{"tab", 2}}); });

    const bool hasCustomerService = data().switches.isOn("btncustomService");
    // Must come before the loop below, which skips hidden buttons when it hands out positions.
    setShown("Button_custom", hasCustomerService);
    const float middleX = part("Panel_buttons").getContentSize().width / 2;
    // Centres the row around middleX. Three buttons stand 200 apart at -200, 0 and +200; two stand
    // 210 apart at -105 and +105.
    float x = middleX - (hasCustomerService ? 200 : 105);
    for (const char* button : {"Button_custom", "Button_help", "Button_quit"}) {
      if (!part(button).isVisible()) continue;
      part(button).setPositionX(x);
      x += hasCustomerService ? 200 : 210;
    }
  }
};
REGISTER_POPUP("popupsetting", FishSetView);

}  // namespace
