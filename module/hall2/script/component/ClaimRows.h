// Rewards for reaching a goal, {id, state, growId, growValue} each. The state is an AwardState.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "module/hall2/script/component/Buttons.h"

Value sortedByState(const Value& rewards);  // claimable ones first, claimed ones last
bool hasClaimableReward(const Value& rewards);
float percentOf(int64_t count, int64_t goal);  // for progress bars; 100 if there is no goal
// Marks the reward with this id as claimed.
void markRewardClaimed(Value& rewards, const Value& id, std::string_view idField = "id");

// For rewards that have no state, but a field "alreadyGetAward".
AwardState awardState(const Value& reward, bool isReached);
Value withState(Value reward, bool isReached);
inline AwardState taskState(const Value& task) {
  return awardState(task, task["isComplete"].toBool());
}

// Fills the layout piece ClaimRow: the condition, the reward and the button.
void fillClaimRow(const Row& row, const std::string& condition, const Value& reward,
                  std::function<void()> claim,
                  const ClaimTexts& texts = {.notReached = "未达成", .claimable = "领取奖励"});
