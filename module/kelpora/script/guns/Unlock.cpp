/*
 * Works out what the next cannon level costs and how the player can pay, then sends the request or
 * asks him first. nextUnlock builds the plan from the tables and the current item counts each time
 * and stores nothing. tryUnlock acts on its payment: a request, one of the two prompts registered
 * here, or a tip. The server's reply goes through storeUnlockReply into the player data, from
 * which the next plan is made.
 */
#include "module/kelpora/script/guns/Unlock.h"

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/utils/Prompt.h"
#include "module/public/script/utils/Items.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr int kStoneCostType = 1;  // the cost type of the higher levels

int64_t ownedAmount(int itemId) { return data().player.count(itemId); }

// Missing stones can be made from fragments.
void planFragmentPayment(UnlockPlan& plan) {
  // Example: at a cost of 10 stones with 7 owned and 5 fragments per stone, 15 fragments are
  // needed. With fewer, the payment stays Unaffordable.
  const int64_t fragmentsPerStone =
      data().csv.getItem(Grow::SEA_STONE_FRAGMENTS)["spprice1"].toInt();
  plan.replacementCost = (plan.cost - plan.ownedAmount) * fragmentsPerStone;
  // A price of 0 would make the replacement cost 0 and any number of fragments sufficient, so it
  // must not count as payable.
  if (fragmentsPerStone && ownedAmount(Grow::SEA_STONE_FRAGMENTS) >= plan.replacementCost)
    plan.payment = UnlockPlan::ByFragments;
}

std::string costText(const UnlockPlan& plan, const char* itemName) {
  return "解锁至" + std::to_string(plan.nextLevel.level) + "倍炮需要消耗" +
         std::to_string(plan.cost) + itemName;
}

// Unlocks the level that a prompt has offered. If the reply to an earlier request has unlocked it
// meanwhile, nothing is sent: the next level has another price.
void unlockOfferedLevel(int level) {
  if (nextUnlock().nextLevel.level == level) requestUnlock();
}

// The plan is made when the prompt is built, so the text shows current amounts. The button keeps
// only the level, which is compared again when it is pressed.
const bool isFragmentPromptAdded = addPrompt("popupCostSeaStoneTip", [](const Value&) {
  const UnlockPlan plan = nextUnlock();
  return Prompt{costText(plan, "个海皇石，") + "\n是否消耗" + std::to_string(plan.replacementCost) +
                    "个海皇石碎片来合成补足？",
                [level = plan.nextLevel.level] { unlockOfferedLevel(level); }};
});

const bool isDiamondPromptAdded = addPrompt("UnlockDiamond", [](const Value&) {
  const UnlockPlan plan = nextUnlock();
  return Prompt{costText(plan, "个强化石，") + "\n是否消耗" + std::to_string(plan.replacementCost) +
                    "个钻石来补足强化石？",
                [level = plan.nextLevel.level, neededDiamonds = plan.replacementCost] {
                  const Room* room = Room::current();
                  // The diamonds are counted when the button is pressed, because the plan chooses
                  // ByDiamonds without looking at them. The room's limit comes next: a player who
                  // has reached it is offered another zone instead of a request.
                  if (ownedAmount(Grow::DIAMOND) < neededDiamonds)
                    showPopup("Message", {{"index", 2}});
                  else if (room && unlockedCannonLevel() >= room->roomData.maxCannonLevel)
                    offerNextZone();
                  else
                    unlockOfferedLevel(level);
                }};
});

}  // namespace

int unlockedCannonLevel() {
  // The last record that the stored count reaches wins, so the records must be in ascending order.
  // With levels 1, 5 and 10, a count of 7 gives 5. A count below the first level still gives the
  // first.
  int level = tables().cannons.getFirstRecord().level;
  for (const CannonLevel& record : tables().cannons.records())
    if (record.level <= ownedAmount(Grow::KELPORA_GROW_GUNMAX)) level = record.level;
  return level;
}

bool hasAllCannonLevels() {
  return unlockedCannonLevel() >= tables().cannons.getLastRecord().level;
}

UnlockPlan nextUnlock() {
  // nextLevel is a reference to the record, not a copy. The payment starts as Unaffordable and
  // stays so unless a branch below changes it.
  UnlockPlan plan{tables().cannons.getHigherLevelRecord(unlockedCannonLevel())};
  const bool needsStones = plan.nextLevel.costType == kStoneCostType;
  plan.currencyId = needsStones ? Grow::SEA_EAGLE_STONE : Grow::KVOR_OCEAN_STAR_ID;
  plan.cost = plan.nextLevel.oceanStarNum;
  plan.ownedAmount = ownedAmount(plan.currencyId);
  if (plan.ownedAmount >= plan.cost) {
    plan.payment = UnlockPlan::ByItems;
  } else if (needsStones) {
    planFragmentPayment(plan);
  } else {
    // One diamond replaces one missing item: a cost of 8 with 3 owned needs 5. Whether he has them
    // is checked in the prompt.
    plan.replacementCost = plan.cost - plan.ownedAmount;
    plan.payment = UnlockPlan::ByDiamonds;
  }
  return plan;
}

void tryUnlock() {
  switch (nextUnlock().payment) {
    case UnlockPlan::ByItems:
      return requestUnlock();
    case UnlockPlan::ByFragments:
      showPopup("popupCostSeaStoneTip");
      return;
    case UnlockPlan::ByDiamonds:
      showPopup("UnlockDiamond");
      return;
    case UnlockPlan::Unaffordable:
      newTip("海皇石不足！");
  }
}

void requestUnlock(int level) { cmd("fish_cannon_upgrade", {{"cannonLv", level}}); }

void offerNextZone() {
  const Room* room = Room::current();
  // Race zones, and calls without a room, get neither the popup nor the tip.
  if (!room || room->zone.raceScoreId) return;
  if (room->zone.nextZoneId)
    showPopup("UpgradeScene", room->zone.nextZoneId);
  else
    newTip("已是最高炮倍!");
}

void storeUnlockReply(const Value& reply) {
  // In one step: the old count must not seem to pay for the next level.
  Value totals = Value::list();
  // A field that is missing in the reply is skipped, so its stored count stays as it is instead of
  // becoming 0.
  for (const auto& [itemId, field] : {std::pair{Grow::KELPORA_GROW_GUNMAX, "level"},
                                      {Grow::KVOR_OCEAN_STAR_ID, "oceanStar"},
                                      {Grow::DIAMOND, "diamond"},
                                      {Grow::SEA_EAGLE_STONE, "seaKingStone"},
                                      {Grow::SEA_STONE_FRAGMENTS, "seaKingDebris"}})
    if (reply.has(field)) totals.push({{"growId", itemId}, {"value", reply[field]}});
  data().player.setGrows(totals, false);  // the totals may not include the gifts
}

Value giftsForUnlock(const Value& reply) {
  Value items = Value::list();
  // One reply can hold several gifts with several items each. They are put into one list first, so
  // that the same item from two gifts can be merged: 2 and 3 become 5.
  for (const Value& gift : reply["giftList"])
    for (const Value& item : itemsOf(gift)) items.push(item);
  return mergeItems(items);
}
