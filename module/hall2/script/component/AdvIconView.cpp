/*
 * Switches an icon between two states: ready to be tapped, or locked with a countdown. refresh()
 * picks the state from the player's record and the server's time. It runs at the start, when the
 * record changes and when the countdown ends, so a claimed reward locks the icon once the new
 * record arrives.
 */
#include "module/hall2/script/component/AdvIconView.h"

#include "engine/core/Text.h"
#include "engine/layout/Layout.h"
#include "engine/node/Label.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Requests.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/component/Countdown.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/util/VQInterface.h"

AdvIconView::AdvIconView() {
  Node& icon = addChild(loadLayout("public/AdvIcon.csb"));
  setContentSize(icon.getContentSize());
  Parts(icon).click("Image_icon", SoundCue::Click, [this] { playAdvert(); });
  data().player.changed.connect(this, [this](int growId) {
    if (growId == PlayerStore::kPlayerRecord) refresh();
  });
  refresh();
}

void AdvIconView::refresh() {
  const int64_t nextAdvertAt = data().player.getPlayer()["nextCanReceiveADRewardTime"].toInt();
  const bool isAdvertAvailable = nextAdvertAt <= VQTimeUtil::getCurrentServerTime();
  // The layout must stay the first child, since it is looked up by its place.
  const Parts parts(*getChildren()[0]);
  parts.part("Image_icon").setTouchEnabled(isAdvertAvailable);
  parts.setShown("BFL_time", !isAdvertAvailable);
  if (isAdvertAvailable) return;
  showCountdown(
      parts.part<Label>("BFL_time"), nextAdvertAt, [this] { refresh(); },
      [](int64_t seconds) {
        // 125 seconds are shown as "02m05".
        return textf("%02dm%02d", int(seconds / 60 % 60), int(seconds % 60));
      });
}

void AdvIconView::playAdvert() {
  const auto& player = data().player;
  // Checked before the advert starts, so that nobody watches one in vain. Having exactly the limit
  // already counts as too much.
  if (player.count(Grow::GOLD) >= player.getPlayer()["advertiseRewardGoldLimit"].toInt())
    return newTip("您已经是大富豪了，无法领取此福利！");
  vqInterface().ApplyVideoAdv(this, [this] { claim(*this, "advertise_receive_award"); });
}
