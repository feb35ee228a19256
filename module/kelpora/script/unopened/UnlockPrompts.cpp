// Questions about cannon levels and the zones that they unlock. The game doesn't open them yet.
#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guns/Unlock.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/utils/Prompt.h"
#include "module/public/script/utils/Amounts.h"

namespace {

// The zone id is copied into the callback, because the player answers the prompt after this
// function has returned.
std::function<void()> enterZoneCallback(int zoneId) {
  return [zoneId] { roomEntry().enter({Kelpora::kId, zoneId}); };
}

// A zone was unlocked. The argument is its id.
const bool isZoneUnlockedPromptAdded = addPrompt("popuplocktips", [](const Value& param) {
  const int zoneId = int(param.toInt(1));
  return Prompt{"您已成功解锁" + tables().zones[zoneId].name + "，\n是否立即前往？",
                enterZoneCallback(zoneId)};
});

// The arguments are {ownCount, needCount, level}. Each missing stone costs a diamond.
const bool isMissingStonesPromptAdded = addPrompt("popupnoenough", [](const Value& param) {
  // The shortfall is priced one to one: with 30 stones needed and 12 owned, the text asks for 18
  // diamonds and the callback checks for the same 18.
  const int64_t neededDiamonds = param["needCount"].toInt() - param["ownCount"].toInt();
  return Prompt{std::to_string(neededDiamonds) + "钻石补足强化石？",
                [neededDiamonds, cannonLevel = int(param["level"].toInt())] {
                  // Diamonds are counted on confirmation and not when the prompt opens, since the
                  // balance can change in between. A balance equal to the price is enough.
                  if (data().player.count(Grow::DIAMOND) < neededDiamonds)
                    showPopup("lackofdiamond");
                  else
                    requestUnlock(cannonLevel);
                }};
});

// Shared by the two prompts below, which differ in how they find the name and the cannon level.
// Both stone counts are taken when the prompt opens and copied into the callback, so the answer is
// judged by the numbers that the text was built from.
Prompt unlockPrompt(const std::string& roomName, int cannonLevel) {
  const int64_t neededStones = tables().cannons.getUnlockCount(unlockedCannonLevel(), cannonLevel);
  const int64_t ownedStones = data().player.count(Grow::KVOR_OCEAN_STAR_ID);
  return {"消耗" + std::to_string(neededStones) + "个强化石解锁" + roomName + "吗？\n您拥有" +
              amountText(ownedStones) + "个强化石",
          [=] {
            if (ownedStones >= neededStones) return requestUnlock(cannonLevel);
            // The shortfall goes to the next popup: with 50 stones needed and 20 owned,
            // "condition" is 30. The diamonds are counted only now.
            showPopup("Message", {{"index", 1},
                                  {"progress", data().player.count(Grow::DIAMOND)},
                                  {"condition", neededStones - ownedStones},
                                  {"data", cannonLevel}});
          }};
}

// The arguments are {name, limit}: a room and the cannon level that it needs. For the second prompt
// it is the id of a zone.
const bool isRoomUnlockPromptAdded = addPrompt("Unlock", [](const Value& param) {
  return unlockPrompt(param["name"].toText(), int(param["limit"].toInt()));
});
const bool isZoneUnlockPromptAdded = addPrompt("popupunlockconfirm", [](const Value& param) {
  const int zoneId = int(param.toInt(1));
  // A zone without a minimum power is treated as level 0.
  return unlockPrompt(tables().zones[zoneId].name,
                      int(data().fishRooms.getClassicRoomMinPower(zoneId).value_or(0)));
});
const bool isLevelUnlockPromptAdded = addPrompt("PopupNeedUpgrade", [](const Value& param) {
  // Confirming doesn't unlock anything yet: it leads to the "Unlock" prompt above, which reads
  // this level as its "limit" and shows the price.
  return Prompt{"需要解锁" + param.toText() + "倍炮", [neededCannonLevel = param] {
                  showPopup("Unlock", {{"name", "大奖赛"}, {"limit", neededCannonLevel}});
                }};
});

// The zone after the last island that is too easy for this cannon level.
int nextIslandZoneId(int64_t cannonLevel) {
  // Zone 1 is the answer when no zone qualifies. Otherwise the highest id counts, whatever the
  // order of the rows: if zones 2, 4 and 3 qualify, the result is 4 + 1 = 5. A limit equal to the
  // cannon level doesn't qualify.
  int nextZoneId = 1;
  for (const Zone& zone : tables().zones.records())
    if (zone.islandLevel > 0 && zone.islandLevel < 4 && zone.levelLimit < cannonLevel)
      nextZoneId = std::max(nextZoneId, zone.id + 1);
  return nextZoneId;
}

const bool isNextZonePromptAdded = addPrompt("GoNext", [](const Value& param) {
  const Room* room = Room::current();
  // Outside a room there is no maximum level to go by, so 0 is used.
  const Zone& nextZone = tables().zones[nextIslandZoneId(room ? room->roomData.maxCannonLevel : 0)];
  const std::string text = param["bupgrade"].toBool()
                               ? nextZone.islandLevelName + nextZone.name + "可继续升级！"
                               : "恭喜船长！" + nextZone.islandLevelName + "\n" + nextZone.name;
  return Prompt{text, enterZoneCallback(nextZone.id)};
});
const bool isLevelCapPromptAdded = addPrompt("GoNextUpgrade", [](const Value&) {
  // Unlike in nextIslandZoneId(), a limit equal to the level qualifies, islands above 3 count too,
  // and the zone itself is taken, not the one after it. The last matching row wins, so the order
  // of the table matters.
  int nextZoneId = 1;
  for (const Zone& zone : tables().zones.records())
    if (zone.islandLevel > 0 && zone.levelLimit <= unlockedCannonLevel()) nextZoneId = zone.id;
  const Zone& nextZone = tables().zones[nextZoneId];
  return Prompt{
      "您已达到本场的倍率上限，前往" + nextZone.islandLevelName + nextZone.name + "\n可继续升级！",
      enterZoneCallback(nextZoneId), true, true};
});

}  // namespace
