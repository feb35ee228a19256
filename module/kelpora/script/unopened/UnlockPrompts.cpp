// Questions about cannon levels and the zones that they unlock. The game doesn't open them yet.
#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guns/Unlock.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/popup/Prompt.h"
#include "module/kelpora/script/room/Room.h"
#include "module/public/script/utils/Amounts.h"

namespace {

std::function<void()> entryTo(int zone) {
  return [zone] { roomEntry().enter({Kelpora::kId, zone}); };
}

// A zone was unlocked. The param is its id.
const bool zoneUnlocked = addPrompt("popuplocktips", [](const Value& param) {
  const int zone = int(param.toInt(1));
  return Prompt{"您已成功解锁" + tables().zones[zone].name + "，\n是否立即前往？", entryTo(zone)};
});

// The param is {ownCount, needCount, level}. Each missing stone costs a diamond.
const bool missingStones = addPrompt("popupnoenough", [](const Value& param) {
  const int64_t diamonds = param["needCount"].toInt() - param["ownCount"].toInt();
  return Prompt{std::to_string(diamonds) + "钻石补足强化石？",
                [diamonds, level = int(param["level"].toInt())] {
                  if (data().player.grow(Grow::DIAMOND) < diamonds)
                    showPopup("lackofdiamond");
                  else
                    sendUnlock(level);
                }};
});

Prompt unlockPrompt(const std::string& roomName, int level) {
  const int64_t neededStones = tables().cannons.getUnlockCount(unlockedLevel(), level);
  const int64_t ownedStones = data().player.grow(Grow::KVOR_OCEAN_STAR_ID);
  return {"消耗" + std::to_string(neededStones) + "个强化石解锁" + roomName + "吗？\n您拥有" +
              amountText(ownedStones) + "个强化石",
          [=] {
            if (ownedStones >= neededStones) return sendUnlock(level);
            showPopup("Message", {{"index", 1},
                                  {"progress", data().player.grow(Grow::DIAMOND)},
                                  {"condition", neededStones - ownedStones},
                                  {"data", level}});
          }};
}

// The param is {name, limit}: a room and the cannon level that it needs. For the second prompt it
// is the id of a zone.
const bool roomUnlock = addPrompt("Unlock", [](const Value& param) {
  return unlockPrompt(param["name"].toText(), int(param["limit"].toInt()));
});
const bool zoneUnlock = addPrompt("popupunlockconfirm", [](const Value& param) {
  const int zoneId = int(param.toInt(1));
  return unlockPrompt(tables().zones[zoneId].name,
                      int(data().fishRooms.getClassicRoomMinPower(zoneId).value_or(0)));
});
const bool levelUnlock = addPrompt("PopupNeedUpgrade", [](const Value& param) {
  return Prompt{"需要解锁" + param.toText() + "倍炮",
                [limit = param] { showPopup("Unlock", {{"name", "大奖赛"}, {"limit", limit}}); }};
});

// The zone after the last island that is too easy for this cannon level.
int nextIsland(int64_t level) {
  int next = 1;
  for (const Zone& zone : tables().zones.records())
    if (zone.islandLevel > 0 && zone.islandLevel < 4 && zone.levelLimit < level)
      next = std::max(next, zone.id + 1);
  return next;
}

const bool goNext = addPrompt("GoNext", [](const Value& param) {
  const Room* room = Room::current();
  const Zone& next = tables().zones[nextIsland(room ? room->roomData.maxCannonLevel : 0)];
  const std::string text = param["bupgrade"].toBool()
                               ? next.rankWord + next.name + "可继续升级！"
                               : "恭喜船长！" + next.rankWord + "\n" + next.name;
  return Prompt{text, entryTo(next.id)};
});
const bool levelCapReached = addPrompt("GoNextUpgrade", [](const Value&) {
  int zoneId = 1;
  for (const Zone& zone : tables().zones.records())
    if (zone.islandLevel > 0 && zone.levelLimit <= unlockedLevel()) zoneId = zone.id;
  const Zone& next = tables().zones[zoneId];
  return Prompt{"您已达到本场的倍率上限，前往" + next.rankWord + next.name + "\n可继续升级！",
                entryTo(zoneId), true, true};
});

}  // namespace
