/*
 * Decides whether the player may enter a zone, and then sends him into its room or shows a tip
 * with the reason. Entering by zone, quick entry and the check before a window all pass through
 * withZones(), so the rooms' data has been asked for before it is judged. The dragon's halls take
 * another path: their state is requested on every entry and read back from the shared store. The
 * other functions read what is stored and request nothing.
 */
#include "module/kelpora/script/utils/ZoneEntry.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/controller/KelporaMatchSelectSceneController.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Ask.h"

namespace {

constexpr const char* kIntroduction = "popupintroduce";

// Runs `done` at once, within this call, if the classic rooms are known. Otherwise it runs in the
// reply's handler, so callers can't rely on either order.
void withZones(const Node& owner, std::function<void()> done) {
  if (!data().fishRooms.getClassicRoomData().empty()) return done();
  ask(owner, "fish_zone_info", {{"gameId", Kelpora::kId}},
      [done = std::move(done)](const Value&) { done(); });
}

// "#" in the zone's text stands for the level. A zone that still has the default text of Zone()
// gets its name appended, since that text is the same for all such zones.
std::string lowCannonText(const Zone& zone, int64_t level) {
  const std::string text = replaceAll(zone.lowCannon, "#", std::to_string(level));
  return zone.lowCannon == Zone().lowCannon ? text + zone.name : text;
}

// Why the player can't enter, or "" if he can.
std::string refusal(const Zone& zone) {
  // The first reason that matches wins, so the order of the checks below decides which tip is seen
  // if several apply.
  const FishRooms::Entry entry = data().fishRooms.checkCanGoToZhiDingRoom(zone.id);
  const bool isRace = zone.raceScore != 0;
  // Even a zone that could be entered is refused once the player has outgrown it.
  if (entry.canEnter)
    return data().fishRooms.isOutgrown(zone.id) ? "您已不是新手啦，去更高的场次" : "";
  if (entry.isTimeUsedUp) return "会员奖券场时间已使用完，升级会员可重置时间";
  if (entry.needsVip) return isRace ? "您的会员等级不足！" : "您还不是会员！";
  if (entry.neededCannonLevel) return lowCannonText(zone, entry.neededCannonLevel);
  if (entry.neededGold) return "金币不足" + amountText(entry.neededGold);
  // Reached if the entry is refused but none of the reasons above is set.
  return isRace ? "没有获取到比赛房间信息，请重新登录！" : "房间暂未开放";
}

}  // namespace

bool hasIntroduction() {
  const auto keys = popupKeys();
  return std::ranges::find(keys, kIntroduction) != keys.end();
}

void ifAllowed(const Node& owner, int zone, std::function<void()> done) {
  withZones(owner, [zone, done = std::move(done)] {
    const std::string reason = refusal(tables().zones[zone]);
    reason.empty() ? done() : newTip(reason);
  });
}

void enterZone(const Node& owner, int zone) {
  ifAllowed(owner, zone, [zone] { roomEntry().enter({Kelpora::kId, zone}); });
}

void quickEnterGame(const Node& owner) {
  withZones(owner, [] {
    // 0 means that no room suits the player.
    const int zone = data().fishRooms.checkQuickEnterGameThing();
    if (zone) return roomEntry().enter({Kelpora::kId, zone});
    logWarn("FISH_ZONE_INFO_ACKC has no room for a player with KVOR_GUN_LV %d",
            int(data().player.grow(Grow::KVOR_GUN_LV)));
    newTip("没有适合您的房间，请先升级炮倍");
  });
}

std::string levelLimitText(int zone) {
  const FishRooms& rooms = data().fishRooms;
  const auto minLevel = rooms.getClassicRoomMinPower(zone);
  if (!minLevel) return "";
  // Outside the coupon rooms a single minimum applies, for example "炮倍≥100".
  if (!rooms.isCouponRoom(zone)) return "炮倍≥" + std::to_string(*minLevel);
  const auto minVipLevel = rooms.getClassicRoomVipMinPower(zone);
  if (!minVipLevel) return "";
  // Either of the two levels is enough: with 50 for members and 100 for others, the lines read
  // "会员炮倍≥50" and "或炮倍≥100".
  return "会员炮倍≥" + std::to_string(*minVipLevel) + "\n或炮倍≥" + std::to_string(*minLevel);
}

bool isDragonOpen() {
  const Value& state = data().fishRooms.getDragonTreasureInfo()["openState"];
  if (state == 0) newTip("亲，还未到开放时间！");
  if (state == 2) newTip("龙宫夺宝维护中...");
  // Only 1 counts as open. A state other than 0, 1 and 2 is refused without a tip.
  return state == 1;
}

void enterDragon(const Node& owner) {
  ask(owner, "fish_conch_zone_info", {{"gameId", Kelpora::kId}}, [](const Value&) {
    // The check reads the stored state and not the reply that is passed in here.
    if (isDragonOpen()) transferView(MatchView::Dragon);
  });
}
