/*
 * Sorts, marks and shows rewards by their AwardState. Records without a "state" first get one from
 * withState(), because sorting, the search for claimable rewards and fillClaimRow() read that
 * field.
 */
#include "module/hall2/script/component/ClaimRows.h"

#include <algorithm>

#include "engine/ui/Button.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/public/script/utils/Items.h"
#include "module/public/script/utils/Records.h"

Value sortedByState(const Value& rewards) {
  Value sortedRewards = Value::list();
  // One pass per state keeps the original order among rewards of the same state. A reward with
  // another state value is left out.
  for (const AwardState state :
       {AwardState::Claimable, AwardState::NotReached, AwardState::Claimed})
    for (const Value& reward : rewards)
      if (reward["state"].toInt() == int(state)) sortedRewards.push(reward);
  return sortedRewards;
}

bool hasClaimableReward(const Value& rewards) {
  return std::ranges::any_of(
      rewards, [](const Value& reward) { return reward["state"] == int(AwardState::Claimable); });
}

float percentOf(int64_t count, int64_t goal) {
  // Also covers a goal of 0, which would otherwise be a divisor, and caps the result: 3 of 12
  // gives 25, 15 of 12 gives 100.
  return count < goal ? 100 * float(count) / float(goal) : 100;
}

void markRewardClaimed(Value& rewards, const Value& id, std::string_view idField) {
  setFieldById(rewards, {idField, id}, {"state", int(AwardState::Claimed)});
}

AwardState awardState(const Value& reward, bool isReached) {
  // Checked first, so a claimed reward stays claimed whether or not the goal counts as reached.
  if (reward["alreadyGetAward"].toBool()) return AwardState::Claimed;
  return isReached ? AwardState::Claimable : AwardState::NotReached;
}

// Takes the reward by value and returns the changed copy, so the caller's record keeps its schema
// and fields.
Value withState(Value reward, bool isReached) {
  const AwardState state = awardState(reward, isReached);
  reward.setSchema(nullptr);  // so that any field may be read and set
  reward.set("state", int(state));
  return reward;
}

void fillClaimRow(const Row& row, const std::string& condition, const Value& reward,
                  std::function<void()> claim, const ClaimTexts& texts) {
  row.setText("Text_des", condition, 230);
  row.fillPanel("Panel_items", "Panel_item", itemsOf(reward), showItem, 6);
  setClaimButton(row.part<Button>("Button_receive"), AwardState(reward["state"].toInt()),
                 std::move(claim), texts);
}
