/*
 * Opens the lottery, or first a tip that leads to it. openGoldFishLottery() chooses by the time
 * that the tip has saved if its box was checked, so the tip stays away for the rest of that day.
 * The time is kept by player id, and one product band skips the tip on every day.
 */
#include "module/kelpora/script/hud/PopupPhoneChargeTip.h"

#include "engine/node/Sprite.h"
#include "engine/ui/CheckBox.h"
#include "module/game/data/PlayerSettings.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

struct PopupPhoneChargeTip : ViewBase {
  PopupPhoneChargeTip() : ViewBase("kelpora/res/popup/PopupPhoneChargeTip.csb") {}

  void onCreate() override {
    showItemIcon(part<Sprite>("Image_item1/Image_icon"), Grow::COUPON);
    // A tap on the text works like one on the check box.
    click("Text_today", SoundCue::None, [this] { part<CheckBox>("CheckBox_today").click(); });
    click("Button_begin", [this] {
      // A checked box has no effect until this button is pressed.
      if (part<CheckBox>("CheckBox_today").isSelected())
        PlayerSettings::phoneChargeTipHiddenAt.set(data().player.getPlayerId(),
                                                   int(VQTimeUtil::getCurrentSecondInt()));
      removeSelf();
      showPopup("popupphonecharge");
    });
  }
};
REGISTER_POPUP("popupChargeTip", PopupPhoneChargeTip);

}  // namespace

// The key of the lottery is "popupphonecharge".
void openGoldFishLottery() {
  const int hiddenAt = PlayerSettings::phoneChargeTipHiddenAt.get(data().player.getPlayerId());
  const bool skipsTip =
      VQTimeUtil::checkIsToday(hiddenAt) || data().channelData.get_product_band() == "vuvevi";
  showPopup(skipsTip ? "popupphonecharge" : "popupChargeTip");
}
