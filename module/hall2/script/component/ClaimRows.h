// Rewards that what the player did brings nearer, {id, state, growId, growValue} each, where the
// state is an AwardState.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "module/hall2/script/component/Buttons.h"

Value byState(const Value& rewards);  // those to be taken first, those that were taken last
bool hasReady(const Value& rewards);
float percentOf(int64_t done, int64_t goal);  // for their bars: 100 without a goal
// Marks the one with that id as taken.
void markTaken(Value& rewards, const Value& id, std::string_view idName = "id");

// Some rewards come without a state, and only say "alreadyGetAward".
AwardState awardState(const Value& reward, bool isReached);
Value withState(Value reward, bool isReached);
inline AwardState taskState(const Value& task) {
  return awardState(task, task["isComplete"].toBool());
}

// Fills a ClaimRow of a layout: what it takes, what it gives, and the button.
void claimRow(const Row& row, const std::string& condition, const Value& reward,
              std::function<void()> claim,
              const ClaimTexts& texts = {.notReached = "未达成", .ready = "领取奖励"});
