/*
 * Shows a player the pending windows one after the other. Each pass of greet() opens one window at
 * most and runs again when it closes, until nothing is left to show. Only then come the general
 * popups and, if this isn't the first greeting, the reminder for guests.
 */
#include "module/kelpora/script/utils/Greeting.h"

#include "module/game/settings/PlayerSettings.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/PopupChain.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/WelfareData.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

ViewBase* showUpdate() {
  if (data().player.getPlayer()["versionPop"] != 1) return nullptr;
  // Cleared before the window opens, so that the pass of greet() after its closing doesn't show it
  // again.
  data().player.setPlayer({{"versionPop", 0}});
  return hall().open("showUpdateTipsLayer", {{"award", true}});
}

// Reminds a guest once a day that creating an account brings a reward.
void displayGuestBindTips() {
  const int64_t player = data().player.getPlayerId();
  if (!loginManager().isneedthird_bind() ||
      VQTimeUtil::checkIsToday(PlayerSettings::guestBind.get(player)))
    return;
  // The time is stored for each player before the dialog opens, so a refusal also counts as
  // today's reminder.
  PlayerSettings::guestBind.set(player, int(VQTimeUtil::getCurrentSecondInt()));
  newDialog("绑定账号有奖励！", [] { loginManager().third_bind(); }, [] {});
}

}  // namespace

ViewBase* showAddedGold() {
  const Value gold = data().player.getPlayer()["replenishGoldInfo"];
  const bool isNew = gold["push"].toBool() || gold["inform"].toBool();
  return isNew ? hall().open("showPrivilegeGold") : nullptr;
}

ViewBase* showPrivilege() {
  // Added gold comes before the invitation. The invitation's flag stays set meanwhile, so a later
  // call can still show it.
  if (ViewBase* gold = showAddedGold()) return gold;
  const Value player = data().player.getPlayer();
  if (!player["privilegeAuthPopupInfo"]["popupPrivilegeAuth"].toBool()) return nullptr;
  data().player.setField("privilegeAuthPopupInfo", "popupPrivilegeAuth", 0);
  return hall().open("showVipCer");
}

void greet() {
  const bool isFirst = data().welfare.isFirst;
  ViewBase* view = isFirst ? showUpdate() : nullptr;
  if (isFirst && !view) view = showPrivilege();
  // Leaves early, so that the popups below don't open over this window.
  if (view) return view->closed.connect(&hall(), greet);
  showPopups();
  if (!isFirst) displayGuestBindTips();
}
