/*
 * Checks whether the player can enter a zone, then enters it or shows a tip. The functions with an
 * owner first make sure that the zones are loaded, so their work may be done at once or only after
 * a server reply. enterZone() goes through runIfZoneAllowed(), while quickEnterGame() takes the
 * zone that FishRooms picks without that check. levelLimitText() loads nothing and uses the data
 * that is there.
 */
#include "module/kelpora/script/room/ZoneEntry.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Ask.h"

namespace {

constexpr const char* kIntroductionPopup = "popupintroduce";

void loadZonesIfNeeded(const Node& owner, std::function<void()> done) {
  // If the zones are there, done() runs before this function returns. Otherwise it runs with the
  // reply, whose content it doesn't get: it reads the zones from data().
  if (!data().fishRooms.getClassicRoomData().empty()) return done();
  askServer(owner, "fish_zone_info", {{"gameId", Kelpora::kId}},
            [done = std::move(done)](const Value&) { done(); });
}

std::string lowCannonText(const Zone& zone, int64_t neededCannonLevel) {
  const std::string text =
      replaceAll(zone.lowCannonMessage, "#", std::to_string(neededCannonLevel));
  // Comparing with a new Zone shows whether this one still has the default message. Only then is
  // the zone's name appended.
  return zone.lowCannonMessage == Zone().lowCannonMessage ? text + zone.name : text;
}

// Why the player can't enter, or "" if he can.
std::string refusalReason(const Zone& zone) {
  const FishRooms::EntryCheck entryCheck = data().fishRooms.checkCanGoToZhiDingRoom(zone.id);
  const bool isRace = zone.raceScoreId != 0;
  // Being allowed in isn't enough: a player whose level is too high for the zone is refused as
  // well.
  if (entryCheck.canEnter)
    return data().fishRooms.isLevelTooHigh(zone.id) ? "您已不是新手啦，去更高的场次" : "";
  // If several reasons apply, the first in this order is the one that the player sees.
  if (entryCheck.isTimeUsedUp) return "会员奖券场时间已使用完，升级会员可重置时间";
  if (entryCheck.needsVip) return isRace ? "您的会员等级不足！" : "您还不是会员！";
  if (entryCheck.neededCannonLevel) return lowCannonText(zone, entryCheck.neededCannonLevel);
  if (entryCheck.neededGold) return "金币不足" + amountText(entryCheck.neededGold);
  return isRace ? "没有获取到比赛房间信息，请重新登录！" : "房间暂未开放";
}

}  // namespace

bool hasZoneIntroductionPopup() {
  const auto keys = popupKeys();
  return std::ranges::find(keys, kIntroductionPopup) != keys.end();
}

void runIfZoneAllowed(const Node& owner, int zoneId, std::function<void()> onAllowed) {
  // The callback is moved into the lambda because the reply can arrive after the caller has
  // returned.
  loadZonesIfNeeded(owner, [zoneId, onAllowed = std::move(onAllowed)] {
    const std::string reason = refusalReason(tables().zones[zoneId]);
    reason.empty() ? onAllowed() : newTip(reason);
  });
}

void enterZone(const Node& owner, int zoneId) {
  runIfZoneAllowed(owner, zoneId, [zoneId] { roomEntry().enter({Kelpora::kId, zoneId}); });
}

void quickEnterGame(const Node& owner) {
  loadZonesIfNeeded(owner, [] {
    const int zoneId = data().fishRooms.checkQuickEnterGameThing();
    // A zone id of 0 means that no zone suits the player.
    if (zoneId) return roomEntry().enter({Kelpora::kId, zoneId});
    logWarn("FISH_ZONE_INFO_ACKC has no room for a player with KVOR_GUN_LV %d",
            int(data().player.count(Grow::KVOR_GUN_LV)));
    newTip("没有适合您的房间，请先升级炮倍");
  });
}

std::string levelLimitText(int zoneId) {
  const FishRooms& rooms = data().fishRooms;
  const auto minCannonLevel = rooms.getClassicRoomMinPower(zoneId);
  if (!minCannonLevel) return "";
  if (!rooms.isCouponRoom(zoneId)) return "炮倍≥" + std::to_string(*minCannonLevel);
  const auto minCannonLevelForVips = rooms.getClassicRoomVipMinPower(zoneId);
  // A coupon room names two limits, one for VIPs and one for everybody else, so there is no text
  // unless both are known.
  if (!minCannonLevelForVips) return "";
  return "会员炮倍≥" + std::to_string(*minCannonLevelForVips) + "\n或炮倍≥" +
         std::to_string(*minCannonLevel);
}
