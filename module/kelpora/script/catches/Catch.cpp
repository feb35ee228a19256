#include "module/kelpora/script/catches/Catch.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "engine/core/Clock.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/data/FishType.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/room/Bounty.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/wins/Plates.h"

namespace {

// Removes the fish from the field. The key is the position in the list; fish that weren't on the
// field are missing.
std::map<size_t, Ref<Fish>> removeFish(Room& room, const Value& fishIds) {
  const Value idList = fishIds.isList() ? fishIds : Value::list({fishIds});
  std::map<size_t, Ref<Fish>> removedFish;
  for (size_t i = 0; i < idList.size(); ++i)
    if (auto fish = room.part<FishField>()->remove(idList[i].toInt()))
      removedFish[i] = std::move(fish);
  return removedFish;
}

// A single sum counts for the first fish. If the sum is missing, there were no coins. If this type
// of message never has a sum, the win is calculated from the value of the fish.
int64_t wonCoinsOf(const Catch& caught, const Fish& fish, size_t listIndex) {
  const Value& coins = caught.messageValue(caught.messageFormat.wonCoinsField);
  if (coins.isList()) return coins[listIndex].toInt();
  if (*caught.messageFormat.wonCoinsField) return caught.fishList.empty() ? coins.toInt() : 0;
  return std::llround(double(fish.kind.baseValue) * caught.cannonLevel * fish.kind.paidFraction);
}

// The tables only estimate the value of a fish. If the message contains no sums but a new gold
// total, the total shows how much was paid for all fish together, apart from the wins that the
// message does list.
void correctWonCoins(Catch& caught) {
  const Value& message = caught.message;
  if (!message.has("gold")) return;
  int64_t paidCoins = caught.seat.purse().recentGain() - amountOf(caught.items(), Grow::GOLD);
  if (message.has("lotteryFishCatch"))
    for (const Value& lotteryRecord : message["lotteryFishCatch"])
      paidCoins -= lotteryFishCoins(lotteryRecord);
  paidCoins = std::max<int64_t>(0, paidCoins);
  int64_t estimatedCoins = std::exchange(caught.wonCoins, paidCoins);
  for (Catch::CaughtFish& caughtFish : caught.fishList) {
    const int64_t correctedCoins =
        std::llround(double(paidCoins) * double(caughtFish.wonCoins) / double(estimatedCoins));
    estimatedCoins -= std::exchange(caughtFish.wonCoins, correctedCoins);
    paidCoins -= correctedCoins;
  }
}

const CatchRule& ruleFor(const std::vector<CatchRule>& rules, int fishType) {
  const auto found = std::ranges::find(rules, fishType, &CatchRule::type);
  return found == rules.end() ? rules.front() : *found;
}

// The lightning jumps from one fish to the next before they die. Fish that explode don't wait for
// it.
double lightningDelay(const Catch& caught) {
  const bool waitsForLightning = !caught.fishList.empty() &&
                                 caught.messageValue(caught.messageFormat.skillField).toInt() ==
                                     KelporaDef::ESkill_ID_ChainLighting &&
                                 caught.firstFishKind().death != FishKind::Death::bomb;
  return waitsForLightning ? 1.2 : 0;
}

// A formation of gold fish has a separate plate.
const FishKind& plateFishKind(const Fish& fish) {
  const FishKind* formationKind =
      fish.isFormation && fish.type == FishType::EFT_Gold
          ? tables().fish.getRecordById(fish.kind.id, FishType::EFT_Formation)
          : nullptr;
  return formationKind ? *formationKind : fish.kind;
}

void dropItems(const Catch& caught) {
  caught.coinsLayer().dropItems(caught.position, caught.seat.seatNumber, caught.items(),
                                std::max(caught.rule.itemDelay, lightningDelay(caught)),
                                caught.rule.itemTargetX);
}

// The fish dies, and its coins fly. They are held back from now on until they land.
void killAndPay(const Catch& caught, const Catch::CaughtFish& caughtFish, double delay) {
  const Fish& fish = *caughtFish.fish;
  const bool paysCoins = !fish.prizeItemId || fish.prizeItemId == KelporaDef::Item_FishCoin;
  if (caught.rule.hasFlyingCoins && paysCoins && caughtFish.wonCoins > 0 &&
      caught.room.zone.dropsCoins) {
    caught.coinsLayer().burst(fish.getPosition(), caught.seat.seatNumber,
                              caught.seat.purse().holdBack(caughtFish.wonCoins),
                              fish.kind.baseValue, delay, !fish.kind.hasBossMusic);
  }
  caughtFish.fish->die(delay);
}

// Only single gold fish add to the lottery.
int64_t lotteryPoints(const Catch& caught, const Fish& fish) {
  if (fish.type != FishType::EFT_Gold || fish.isFormation) return 0;
  return std::llround(double(fish.kind.baseValue) * caught.cannonLevel *
                      KelporaDef::LotteryPercentage);
}

void reportCatch(const Catch& caught, const Catch::CaughtFish& caughtFish) {
  const FishKind& kind = caughtFish.fish->kind;
  if (caught.rule.countsForBounty && kind.countsForBounty)
    caught.room.roomData.bounty->countCatch(caught.seat.seatNumber, kind.id);
  caught.room.fishCaught({caught.seat, kind, caughtFish.wonCoins, caught.rule.countsForTasks,
                          lotteryPoints(caught, *caughtFish.fish)});
}

void killAndPayAll(const Catch& caught) {
  const double lightningSeconds = lightningDelay(caught);
  std::set<const FishKind*> kindsWithSound;
  for (const auto& caughtFish : caught.fishList) {
    const bool isFirst = &caughtFish == &caught.fishList.front();
    const double delay =
        lightningSeconds + (isFirst ? caught.rule.firstDiesAfter : caught.rule.othersDieAfter);
    const FishKind& kind = caughtFish.fish->kind;
    if (kindsWithSound.insert(&kind).second)
      caught.coinsLayer().performWithDelay(
          [&kind, isOwn = caught.seat.isSelf] { sounds().playFishDeadSound(kind, isOwn); }, delay);
    killAndPay(caught, caughtFish, delay);
    reportCatch(caught, caughtFish);
  }
}

void handleCatch(Room& room, const CatchMessageFormat& messageFormat,
                 const std::vector<CatchRule>& rules, const Value& message) {
  SeatRecord* seat = room.updateSeatGold(message);
  const Value& fishIds = message[messageFormat.fishField];
  const auto removedFish = removeFish(room, fishIds);
  if (!seat) {  // the player has just left: remove the fish anyway, or it would stop bullets
    for (const auto& [index, fish] : removedFish) fish->die();
    return;
  }
  const bool hasItems = *messageFormat.itemsField && !message[messageFormat.itemsField].empty();
  // Nothing was won. The next message may be the same without being a duplicate.
  const bool isMiss = !fishIds.size() && !fishIds.toInt() && !hasItems;
  if (isDuplicate(room, message) && removedFish.empty() && !isMiss) return;
  const Fish* firstFish = removedFish.empty() ? nullptr : removedFish.begin()->second.get();
  Catch caught{room, *seat, messageFormat, message,
               ruleFor(rules, firstFish ? firstFish->type : 0)};
  caught.cannonLevel =
      seat->reportedOrCurrentLevel(caught.messageValue(messageFormat.cannonLevelField).toInt());
  for (const auto& [index, fish] : removedFish) {
    caught.fishList.push_back({fish, wonCoinsOf(caught, *fish, index)});
    caught.wonCoins += caught.fishList.back().wonCoins;
  }
  if (!*messageFormat.wonCoinsField && caught.wonCoins > 0) correctWonCoins(caught);
  if (firstFish) caught.position = firstFish->getPosition();

  if (caught.rule.beforeShowing) caught.rule.beforeShowing(caught);
  dropItems(caught);
  if (caught.rule.extraStep) caught.rule.extraStep(caught);
  if (caught.rule.showsWinPlate && firstFish)
    showWinPlate(room, {.seatNumber = seat->seatNumber,
                        .fishKind = plateFishKind(*firstFish),
                        .coins = caught.wonCoins,
                        .cannonLevel = caught.cannonLevel,
                        .rewardPanelDelay = caught.rewardPanelDelay});
  killAndPayAll(caught);
  room.seatChanged(*seat);
}

}  // namespace

void clearWonCoins(Catch& caught) {
  caught.wonCoins = 0;
  for (auto& fish : caught.fishList) fish.wonCoins = 0;
}

bool isDuplicate(Room& room, const Value& message) {
  constexpr double kDuplicateSeconds = 1;
  auto& recentCatches = room.roomData.recentCatches;
  const double now = steadySeconds();
  std::erase_if(recentCatches, [now](const auto& recentCatch) {
    return recentCatch.receivedAt < now - kDuplicateSeconds;
  });
  const bool isRepeated =
      std::ranges::count(recentCatches, message, &RoomData::RecentCatch::message) > 0;
  recentCatches.push_back({message, now});
  return isRepeated;
}

const Value& Catch::messageValue(const char* field) const {
  static const Value kNothing;
  return *field ? message[field] : kNothing;
}

Value Catch::items() const {
  return *messageFormat.itemsField
             ? itemsOf(message[messageFormat.itemsField], message[messageFormat.countsField])
             : Value::list();
}

bool Catch::addRules(const CatchMessageFormat& messageFormat, std::vector<CatchRule> rules) {
  return Room::addHandlers(
      {{messageFormat.name, messageFormat.when, [=](Room& room, const Value& message) {
          handleCatch(room, messageFormat, rules, message);
        }}});
}
