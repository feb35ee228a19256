#include "module/hall2/script/data/Awards.h"

#include <algorithm>
#include <ctime>

#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Head.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/utils/Items.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Cmd.h"

Value mergeItems(const Value& items) {
  Value mergedItems = Value::list();
  for (const Value& item : items) {
    size_t i = 0;
    while (i < mergedItems.size() && !(mergedItems[i]["growId"] == item["growId"])) ++i;
    if (i == mergedItems.size())
      mergedItems.push(item);
    else
      mergedItems.at(i).set("value", mergedItems[i]["value"].toInt() + item["value"].toInt());
  }
  return mergedItems;
}

void equipNewItems(const Value& items) {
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
    if (step["charge"].toInt() > info["friendTotalCharge"].toInt()) continue;
    const auto state = AwardState(step["state"].toInt());
    claimedStepCount += state == AwardState::Claimed;
    for (const Value& item : itemsOf(step)) {
      if (state == AwardState::Claimable) claimableItems.push(item);
      if (state == AwardState::Claimed) claimedItems.push(item);
    }
  }
  const bool isAllClaimed = !steps.empty() && claimedStepCount == steps.size();
  return {mergeItems(claimableItems), isAllClaimed ? mergeItems(claimedItems) : Value()};
}

GoldCard goldCard(int growId) {
  static const GoldCard cards[] = {{"通吃牌", 0},      {"黑桃A", 200'000},  {"方块2", 300'000},
                                   {"红桃3", 350'000}, {"梅花4", 400'000},  {"红桃5", 450'000},
                                   {"黑桃6", 500'000}, {"方块7", 550'000},  {"红桃8", 600'000},
                                   {"梅花9", 650'000}, {"黑桃10", 700'000}, {"方块J", 800'000},
                                   {"黑桃Q", 900'000}, {"红桃K", 1'000'000}};
  constexpr int kFirstCardId = 1001720;
  const auto index = size_t(growId - kFirstCardId);
  return index < std::size(cards) ? cards[index] : GoldCard{"", 0};
}

int64_t valueOfGoldCards(const Value& growIds) {
  int64_t totalValue = 0;
  for (const Value& growId : growIds) totalValue += goldCard(int(growId.toInt())).value;
  return totalValue;
}

static tm localServerTime() {
  const time_t now = VQTimeUtil::getCurrentSecondInt();
  return *std::localtime(&now);
}

int secondsToNextInterval(int intervalMinutes) {
  const tm now = localServerTime();
  return (intervalMinutes - now.tm_min % intervalMinutes) * 60 - now.tm_sec;
}

int64_t secondsToNextDay() {
  tm nextDay = localServerTime();
  ++nextDay.tm_mday;
  nextDay.tm_hour = nextDay.tm_min = nextDay.tm_sec = 0;
  nextDay.tm_isdst = -1;
  return std::mktime(&nextDay) - VQTimeUtil::getCurrentSecondInt();
}

std::string timedGiftPeriodText() {
  return localServerTime().tm_hour < 14 ? "12:00-14:00" : "19:00-21:00";
}
