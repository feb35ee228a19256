// Handles the unlocking of a higher cannon level: shows the rewards and offers what it opens.
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guns/Gun.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/guns/Unlock.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/weapons/Tray.h"
#include "module/kelpora/script/wins/Coins.h"
#include "module/kelpora/script/wins/WinAnimations.h"
#include "module/public/script/utils/Items.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// The zone that the player can enter from now on; 0 for none.
int zoneIdOpenedBy(const Room& room, int level, bool hasGift) {
  constexpr int kFirstZoneEndLevel = 100;
  if (room.zone.offersZoneOpenedByLevel)
    for (const Value& roomInfo : data().fishRooms.getClassicRoomData())
      if (const int zoneId = int(roomInfo["zoneId"].toInt());
          roomInfo["minCannonLv"] == level && !tables().zones[zoneId].isCouponZone)
        return zoneId;
  return hasGift && level == kFirstZoneEndLevel && room.zone.offersNextZoneAtLevel100
             ? room.zone.nextZoneId
             : 0;
}

void handleUnlock(Room& room, SeatRecord& seat, const Value& message) {
  const int level = int(message["level"].toInt());
  if (!tables().cannons.getRecordByLevel(level)) return;
  seat.unlockedCannonLevel = level;
  const Value awards = itemsOf(message["upgradeAwardId"], message["upgradeAwardCount"]);
  const Value giftItems = giftsForUnlock(message);
  if (seat.isSelf) {
    storeUnlockReply(message);
    // The new total includes the diamonds that are about to fly to the player. These are added
    // later, when they are shown.
    const int64_t flyingDiamonds =
        amountOf(awards, Grow::DIAMOND) + amountOf(giftItems, Grow::DIAMOND);
    data().player.setGrow(Grow::DIAMOND, seat.itemCount(Grow::DIAMOND) - flyingDiamonds);
  } else if (message.has("diamond")) {
    seat.setItemCount(Grow::DIAMOND, message["diamond"].toInt());
  }
  // The message has no gold total, so the coins are added here.
  const int64_t coins =
      amountOf(awards, Grow::GOLD) + (seat.isSelf ? 0 : amountOf(giftItems, Grow::GOLD));
  room.addGold(seat, coins);
  room.part<Guns>()->showWonCoins(seat.seatNumber, coins);
  if (!seat.isSelf) return;

  room.part<Coins>()->dropItemRowAround(room.fieldView.inFrontOf(seat.seatNumber, 330),
                                        seat.seatNumber, awards);
  cmd("fish_switch_cannon_level", {{"level", level}});
  sounds().playEffect("CannonLevelUpgrade");
  room.part<GunMenu>()->close();  // it would cover the messages that follow
  if (Gun* gun = room.part<Guns>()->gun(seat.seatNumber)) gun->showUnlockedLevel(level);
  const int zoneId = zoneIdOpenedBy(room, level, giftItems.size() > 0);
  const auto offerZone = [zoneId] {
    if (ViewBase* previousView = zoneId ? findPopup("UpgradeScene") : nullptr)
      previousView->removeSelf();
    if (zoneId) showPopup("UpgradeScene", zoneId);
  };
  const auto openTray = [&room](const Value& items) {
    if (Tray* tray = room.part<Tray>()) tray->openForGifts(items);
  };
  giftItems.size()
      ? room.part<WinAnimations>()->showCannonGift({room, seat, giftItems}, offerZone, openTray)
      : offerZone();
  // Levels that open a window, after the rewards have flown to the player.
  constexpr int kNewPlayerWindowLevel = 25, kFirstPaymentWindowLevel = 40;
  constexpr double kRewardSeconds = 3.2;
  const char* windowName = level == kNewPlayerWindowLevel      ? "showNewerTopicView"
                           : level == kFirstPaymentWindowLevel ? "showPayFirst"
                                                               : nullptr;
  if (windowName) room.openLater(kRewardSeconds, [windowName] { hall().open(windowName); });
}

const bool areHandlersAdded = Room::addHandlers({{"fish_cannon_upgrade", handleUnlock}});

}  // namespace
