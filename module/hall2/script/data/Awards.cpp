/*
 * Equips won items by sending commands to the server, and sums up the rewards for invited friends
 * from the server's reply.
 */
#include "module/hall2/script/data/Awards.h"

#include <algorithm>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/utils/Items.h"
#include "module/sdk/pb/Cmd.h"

void equipNewItems(const Value& items) {
  // Each flag becomes true with the first new item of its kind. So of two new titles only the
  // first is equipped, and none if the player had one before.
  bool hasTitle = data().player.count(Grow::KVOR_TITLE_TYPE) != 0,
       hasWings = data().player.count(Grow::USE_WING_ID) != 0;
  for (const Value& item : items) {
    const int growId = int(item["growId"].toInt());
    const ItemKind kind = data().csv.getKind(growId);
    if (std::ranges::find(kHeadFrames, growId) != std::end(kHeadFrames))
      cmd("fish_switch_head_frame_type", {{"headFrameType", growId}});
    if (kind == ItemKind::Title && !std::exchange(hasTitle, true))
      cmd("fish_switch_title_type", {{"titleType", growId}});
    if (kind == ItemKind::Wing && !std::exchange(hasWings, true))
      cmd("fish_switch_wing", {{"wingId", growId}});
  }
}

InvitationAwards checkFriendsInvitationAward(const Value& info) {
  Value claimableItems = Value::list(), claimedItems = Value::list();
  size_t claimedStepCount = 0;
  const Value& steps = info["friendTotalChargeAwards"];
  for (const Value& step : steps) {
    // A step that the friends' payments haven't reached adds nothing, whatever its state. It still
    // counts in steps.size(), so `isAllClaimed` stays false.
    if (step["charge"].toInt() > info["friendTotalCharge"].toInt()) continue;
    const auto state = AwardState(step["state"].toInt());
    claimedStepCount += state == AwardState::Claimed;
    for (const Value& item : itemsOf(step)) {
      if (state == AwardState::Claimable) claimableItems.push(item);
      if (state == AwardState::Claimed) claimedItems.push(item);
    }
  }
  // An empty list doesn't count as claimed. With 3 of 4 steps claimed, itemsIfAllClaimed is null.
  const bool isAllClaimed = !steps.empty() && claimedStepCount == steps.size();
  return {mergeItems(claimableItems), isAllClaimed ? mergeItems(claimedItems) : Value()};
}
