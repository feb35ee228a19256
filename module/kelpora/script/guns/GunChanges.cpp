// Handles changes of a player's gun, wings, title and avatar frame. The server sends them to all
// seats.
#include <algorithm>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/guns/ExpiryWatch.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/PopupManager.h"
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

// --- Items with a limited time are taken off at its end ---

class Worn : public Node {
 public:
  explicit Worn(Room& room) {
    // If the game doesn't know the skin, it shows the first one. The server should do so, too.
    room.playerSeated.connect(this, [](const SeatRecord& player) {
      if (player.isSelf && !tables().skins.getRecordById(player.skinId)) equipFirstSkin();
    });
    expiryWatch_.watch([&room] { return room.ownSeat() ? room.ownSeat()->skinId : 0; },
                       [] {
                         newTip("限时炮台到期", 3);
                         equipFirstSkin();
                       });
    expiryWatch_.watch([&room] { return room.ownSeat() ? room.ownSeat()->wing.id : 0; },
                       [] {
                         newTip("限时翅膀到期", 3);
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
