/*
 * Opens one greeting window after another by letting the onClose of the current one call
 * showWelcomeWindows again. The flags for the update news and the VIP invitation are cleared
 * before their windows open, so the next round moves on. When nothing is left to show, the usual
 * popups follow.
 */
#include "module/kelpora/script/selection/Greeting.h"

#include "module/game/data/PlayerSettings.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/WelfareData.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/hall2/script/views/hall/PopupChain.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

ViewBase* showUpdateNews() {
  if (data().player.getPlayer()["versionPop"] != 1) return nullptr;
  data().player.setPlayer({{"versionPop", 0}});
  return hall().open("showUpdateTipsLayer", {{"award", true}});
}

// Reminds a guest once a day that creating an account brings a reward.
void displayGuestBindTips() {
  const int64_t playerId = data().player.getPlayerId();
  // The time is kept per player id, so two accounts on one device each get their own daily
  // reminder.
  if (!loginManager().isneedthird_bind() ||
      VQTimeUtil::checkIsToday(PlayerSettings::guestReminderShownAt.get(playerId)))
    return;
  PlayerSettings::guestReminderShownAt.set(playerId, int(VQTimeUtil::getCurrentSecondInt()));
  newDialog("绑定账号有奖励！", [] { loginManager().third_bind(); }, [] {});
}

}  // namespace

ViewBase* showVipNews() {
  // Gold comes first: if its window opens, the invitation keeps its flag and can still appear in a
  // later call.
  if (ViewBase* goldView = hall().open("showPrivilegeGold")) return goldView;
  const Value player = data().player.getPlayer();
  if (!player["privilegeAuthPopupInfo"]["popupPrivilegeAuth"].toBool()) return nullptr;
  data().player.setField("privilegeAuthPopupInfo", "popupPrivilegeAuth", 0);
  return hall().open("showVipCer");
}

void showWelcomeWindows() {
  const bool isFirstAfterLogin = data().welfare.isFirst;
  ViewBase* view = isFirstAfterLogin ? showUpdateNews() : nullptr;
  if (isFirstAfterLogin && !view) view = showVipNews();
  if (view) return view->onClose.connect(&hall(), showWelcomeWindows);
  showPopups();
  if (!isFirstAfterLogin) displayGuestBindTips();
}
