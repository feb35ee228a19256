// Handles changes of a player's gun, wings, title and avatar frame. The server sends them to all
// seats.
#include <algorithm>

#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guides/IsCovered.h"
#include "module/kelpora/script/guns/ExpiryWatch.h"
#include "module/kelpora/script/guns/Gun.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/guns/Unlock.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/wins/Coins.h"
#include "module/kelpora/script/wins/WinAnimations.h"
#include "module/public/script/utils/Items.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// Redraws a seat whose record has changed. If it is the player's own, this also updates the lobby's
// wardrobe, which stores what is equipped under `wardrobeSlotGrowId`.
void showEquipped(Room& room, SeatRecord& seat, int wardrobeSlotGrowId, int equippedId) {
  if (seat.isSelf) data().player.setGrow(wardrobeSlotGrowId, equippedId);
  room.seatChanged(seat);
}
void showEquippedWithSound(Room& room, SeatRecord& seat, int wardrobeSlotGrowId, int equippedId) {
  if (seat.isSelf) sounds().playEffect("SwitchSkin");
  showEquipped(room, seat, wardrobeSlotGrowId, equippedId);
}

void readWing(SeatRecord& seat, const Value& wing) {
  seat.wing = {int(wing["wingId"].toInt()), int(wing["wingUseLv"].toInt()),
               int(wing["maxWingLv"].toInt())};
}

const bool areHandlersAdded = Room::addHandlers({
    {"fish_switch_cannon_level",
     [](Room& room, SeatRecord& seat, const Value& message) {
       const int level = int(message["level"].toInt());
       if (!tables().cannons.getRecordByLevel(level)) return;  // its shots would cost nothing
       seat.cannonLevel = level;
       room.seatChanged(seat);
     }},
    {"fish_switch_cannon_power",
     [](Room& room, SeatRecord& seat, const Value& message) {
       seat.cannonPower = std::max(1, int(message["power"].toInt()));
       room.seatChanged(seat);
     }},
    // If this version of the game doesn't know the skin, the gun stays as it is.
    {"fish_switch_cannon_type",
     [](Room& room, SeatRecord& seat, const Value& message) {
       const int skinId = int(message["cannonType"].toInt());
       if (!tables().skins.getRecordById(skinId)) return;
       seat.skinId = skinId;
       showEquippedWithSound(room, seat, Grow::KELPORA_CURRENT_GUN, seat.skinId);
     }},
    {"fish_switch_wing",
     [](Room& room, SeatRecord& seat, const Value& message) {
       readWing(seat, message);
       showEquippedWithSound(room, seat, Grow::USE_WING_ID, seat.wing.id);
     }},
    {"fish_switch_wing_lv",
     [](Room& room, SeatRecord& seat, const Value& message) {
       readWing(seat, message);
       room.seatChanged(seat);
     }},
    {"fish_switch_title_type",
     [](Room& room, SeatRecord& seat, const Value& message) {
       seat.useTitleType = int(message["titleType"].toInt());
       showEquipped(room, seat, Grow::KVOR_TITLE_TYPE, seat.useTitleType);
     }},
    {"fish_switch_head_frame_type",
     [](Room& room, SeatRecord& seat, const Value& message) {
       seat.useHeadFrameType = int(message["headFrameType"].toInt());
       seat.vipLevel = int(message["vip"].toInt(seat.vipLevel));
       showEquipped(room, seat, Grow::FrameType, seat.useHeadFrameType);
     }},
    // The first packs that a player buys contain a skin for a limited time. This offers to equip
    // it.
    {"charge_notify",
     [](Room& room, const Value& purchase) {
       constexpr int kPackIdsWithSkin[] = {101, 102};
       if (!room.ownSeat() || !std::ranges::count(kPackIdsWithSkin, purchase["shopId"].toInt()))
         return;
       for (const Value& itemId : purchase["growId"])
         if (data().csv.checkItemIsTimeProp(int(itemId.toInt()))) {
           if (itemId != room.ownSeat()->skinId) showPopup("skin");
           return;
         }
     }},
});

// --- Unlocking a higher level ---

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
  giftItems.size() ? room.part<WinAnimations>()->showCannonGift({room, seat, giftItems}, offerZone)
                   : offerZone();
  // Levels that open a window.
  constexpr int kNewPlayerWindowLevel = 25, kFirstPaymentWindowLevel = 40;
  if (level == kNewPlayerWindowLevel)
    runWhenUncovered(room, [] { hall().open("showNewerTopicView"); });
  if (level == kFirstPaymentWindowLevel)
    runWhenUncovered(room, [] { hall().open("showPayFirst"); });
}

const bool areUnlockHandlersAdded = Room::addHandlers({{"fish_cannon_upgrade", handleUnlock}});

// --- Items with a limited time are taken off at its end ---

class Worn : public Node {
 public:
  explicit Worn(Room& room) {
    expiryWatch_.watch([&room] { return room.ownSeat() ? room.ownSeat()->skinId : 0; },
                       [] {
                         newTip("限时炮台到期");
                         equipFirstSkin();
                       });
    expiryWatch_.watch([&room] { return room.ownSeat() ? room.ownSeat()->wing.id : 0; },
                       [] {
                         newTip("限时翅膀到期");
                         cmd("fish_switch_wing", {{"wingId", 0}});
                       });
    schedule(
        [this, &room] {
          if (room.ownSeat() && !room.ownSeat()->runningPropId) expiryWatch_.check();
        },
        1);
  }

 private:
  static void equipFirstSkin() {
    cmd("fish_switch_cannon_type", {{"cannonType", Grow::KELPORA_GROW_GUN1}});
  }

  ExpiryWatch expiryWatch_;
};
REGISTER_ROOM_PART(Worn, RoomLayer::Seats);

}  // namespace
