// Handles changes of a player's gun, wings, title and avatar frame. The server sends them to all
// seats.
#include <algorithm>

#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/kelpora/script/animations/WinAnimations.h"
#include "module/kelpora/script/coins/Coins.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guns/Gun.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/guns/Unlock.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/room/ExpiryWatch.h"
#include "module/kelpora/script/room/IsCovered.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/public/script/utils/Items.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// If it is the player himself, this also updates the lobby's wardrobe.
void setEquipped(Room& room, SeatRecord& seat, int growId, int equippedId) {
  if (seat.isSelf) data().player.setGrow(growId, equippedId);
  room.seatChanged(seat);
}
void changeGun(Room& room, SeatRecord& seat, int growId, int equippedId) {
  if (seat.isSelf) sounds().playEffect("SwitchSkin");
  setEquipped(room, seat, growId, equippedId);
}

void readWing(SeatRecord& seat, const Value& wing) {
  seat.wing = {int(wing["wingId"].toInt()), int(wing["wingUseLv"].toInt()),
               int(wing["maxWingLv"].toInt())};
}

const bool changes = Room::addHandlers({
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
       const int skin = int(message["cannonType"].toInt());
       if (!tables().skins.getRecordById(skin)) return;
       seat.skinId = skin;
       changeGun(room, seat, Grow::KELPORA_CURRENT_GUN, seat.skinId);
     }},
    {"fish_switch_wing",
     [](Room& room, SeatRecord& seat, const Value& message) {
       readWing(seat, message);
       changeGun(room, seat, Grow::USE_WING_ID, seat.wing.id);
     }},
    {"fish_switch_wing_lv",
     [](Room& room, SeatRecord& seat, const Value& message) {
       readWing(seat, message);
       room.seatChanged(seat);
     }},
    {"fish_switch_title_type",
     [](Room& room, SeatRecord& seat, const Value& message) {
       seat.useTitleType = int(message["titleType"].toInt());
       setEquipped(room, seat, Grow::KVOR_TITLE_TYPE, seat.useTitleType);
     }},
    {"fish_switch_head_frame_type",
     [](Room& room, SeatRecord& seat, const Value& message) {
       seat.useHeadFrameType = int(message["headFrameType"].toInt());
       seat.vip = int(message["vip"].toInt(seat.vip));
       setEquipped(room, seat, Grow::FrameType, seat.useHeadFrameType);
     }},
    // The first packs that a player buys contain a skin for a limited time. This offers to equip
    // it.
    {"charge_notify",
     [](Room& room, const Value& purchase) {
       constexpr int kPacksWithSkin[] = {101, 102};
       if (!room.ownSeat() || !std::ranges::count(kPacksWithSkin, purchase["shopId"].toInt()))
         return;
       for (const Value& item : purchase["growId"])
         if (data().csv.checkItemIsTimeProp(int(item.toInt()))) {
           if (item != room.ownSeat()->skinId) showPopup("skin");
           return;
         }
     }},
});

// --- Unlocking a higher level ---

// The zone that the player can enter from now on; 0 for none.
int zoneOpenedBy(const Room& room, int level, bool hasGift) {
  constexpr int kHarbourEndLevel = 100;
  if (room.zone.offersNewZone)
    for (const Value& roomInfo : data().fishRooms.getClassicRoomData())
      if (const int zone = int(roomInfo["zoneId"].toInt());
          roomInfo["minCannonLv"] == level && !tables().zones[zone].couponLevels)
        return zone;
  return hasGift && level == kHarbourEndLevel && room.zone.offerAt100 ? room.zone.nextTier : 0;
}

void upgrade(Room& room, SeatRecord& seat, const Value& message) {
  const int level = int(message["level"].toInt());
  if (!tables().cannons.getRecordByLevel(level)) return;
  seat.unlockedMaxLevel = level;
  const Value awards = itemsOf(message["upgradeAwardId"], message["upgradeAwardCount"]);
  const Value gift = giftsOf(message);
  if (seat.isSelf) {
    storeUnlock(message);
    // The new total includes the diamonds that are about to fly to the player. These are added
    // later, when they are shown.
    const int64_t flyingDiamonds = amountOf(awards, Grow::DIAMOND) + amountOf(gift, Grow::DIAMOND);
    data().player.setGrow(Grow::DIAMOND, seat.item(Grow::DIAMOND) - flyingDiamonds);
  } else if (message.has("diamond")) {
    seat.setItem(Grow::DIAMOND, message["diamond"].toInt());
  }
  // The message has no gold total, so the coins are added here.
  const int64_t coins =
      amountOf(awards, Grow::GOLD) + (seat.isSelf ? 0 : amountOf(gift, Grow::GOLD));
  room.addGold(seat, coins);
  room.part<Guns>()->showWin(seat.seat, coins);
  if (!seat.isSelf) return;

  room.part<Coins>()->dropAwards(room.fieldView.inFrontOf(seat.seat, 330), seat.seat, awards);
  cmd("fish_switch_cannon_level", {{"level", level}});
  sounds().playEffect("CannonLevelUpgrade");
  room.part<GunMenu>()->close();  // it would cover the messages that follow
  if (Gun* gun = room.part<Guns>()->gun(seat.seat)) gun->showUnlockedLevel(level);
  const int zone = zoneOpenedBy(room, level, gift.size() > 0);
  const auto offerZone = [zone] {
    if (ViewBase* previousView = zone ? findPopup("UpgradeScene") : nullptr)
      previousView->removeSelf();
    if (zone) showPopup("UpgradeScene", zone);
  };
  gift.size() ? room.part<WinAnimations>()->openGift({room, seat, gift}, offerZone) : offerZone();
  constexpr int kNewPlayerLevel = 25, kFirstPaymentLevel = 40;  // levels that open a window
  if (level == kNewPlayerLevel) whenUncovered(room, [] { hall().open("showNewerTopicView"); });
  if (level == kFirstPaymentLevel) whenUncovered(room, [] { hall().open("showPayFirst"); });
}

const bool upgrades = Room::addHandlers({{"fish_cannon_upgrade", upgrade}});

// --- Items with a limited time are taken off at its end ---

class Worn : public Node {
 public:
  explicit Worn(Room& room) {
    watch_.watch([&room] { return room.ownSeat() ? room.ownSeat()->skinId : 0; },
                 [] {
                   newTip("限时炮台到期");
                   equipFirstSkin();
                 });
    watch_.watch([&room] { return room.ownSeat() ? room.ownSeat()->wing.id : 0; },
                 [] {
                   newTip("限时翅膀到期");
                   cmd("fish_switch_wing", {{"wingId", 0}});
                 });
    schedule(
        [this, &room] {
          if (room.ownSeat() && !room.ownSeat()->runningProp) watch_.check();
        },
        1);
  }

 private:
  static void equipFirstSkin() {
    cmd("fish_switch_cannon_type", {{"cannonType", Grow::KELPORA_GROW_GUN1}});
  }

  ExpiryWatch watch_;
};
REGISTER_ROOM_PART(Worn, RoomLayer::Seats);

}  // namespace
