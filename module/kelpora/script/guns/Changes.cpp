// A player changes his gun: its level and power, its skin, the wings. The server tells all seats.
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/guns/Gun.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/room/ExpiryWatch.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// Of the own gun the lobby's wardrobe knows, too.
void wear(Room& room, SeatRecord& seat, int growId, int worn) {
  // Called after the seat has its new value, since room.changed announces the seat as it is then.
  if (seat.isSelf) {
    data().player.setGrow(growId, worn);
    sounds().playEffect("SwitchSkin");
  }
  room.changed(seat);
}

// Sets id, level in use and highest level together; both wing messages bring all three.
void takeWing(SeatRecord& seat, const Value& wing) {
  seat.wing = {int(wing["wingId"].toInt()), int(wing["wingUseLv"].toInt()),
               int(wing["maxWingLv"].toInt())};
}

const char* wingRefusal(int64_t failId) {
  return failId == 1   ? "没有对应翅膀"
         : failId == 2 ? "切换等级错误"
         : failId == 3 ? "当前场次不支持"
                       : "";
}

// The handlers are added while this constant is initialized, so no other code has to call them. A
// refusal only shows a tip, and the seat keeps what it had.
const bool changes = Room::hears({
    {"fish_switch_cannon_level",
     [](Room& room, SeatRecord& seat, const Value& news) {
       seat.cannonLevel = int(news["level"].toInt());
       room.changed(seat);
     }},
    {"fish_switch_cannon_power",
     [](Room& room, SeatRecord& seat, const Value& news) {
       // A power of 0 or less counts as 1.
       seat.cannonPower = std::max(1, int(news["power"].toInt()));
       room.changed(seat);
     }},
    {"fish_switch_cannon_type",
     [](Room& room, SeatRecord& seat, const Value& news) {
       seat.skinId = int(news["cannonType"].toInt());
       wear(room, seat, Grow::KELPORA_CURRENT_GUN, seat.skinId);
     }},
    {"fish_switch_wing",
     [](Room& room, SeatRecord& seat, const Value& news) {
       takeWing(seat, news);
       wear(room, seat, Grow::USE_WING_ID, seat.wing.id);
     }},
    {"fish_switch_wing_lv",
     [](Room& room, SeatRecord& seat, const Value& news) {
       takeWing(seat, news);
       room.changed(seat);
     }},
    {"fish_switch_wing_fail",
     [](Room&, const Value& refused) {
       // Other reasons for a refusal show no tip here.
       if (refused["failId"] == 1) newTip("翅膀已过期或者不存在");
     }},
    {"fish_switch_wing_lv_fail",
     [](Room&, const Value& refused) { newTip(wingRefusal(refused["failId"].toInt())); }},
});

// --- A higher level is unlocked ---

int64_t coinsOf(const Value& items) {
  // Adds up all gold entries and skips the rest: 500 gold and 3 diamonds give 500, an empty list
  // 0.
  int64_t coins = 0;
  for (const Value& item : items)
    if (item["growId"] == Grow::GOLD) coins += item["value"].toInt();
  return coins;
}

void upgrade(Room& room, SeatRecord& seat, const Value& news) {
  const int level = int(news["level"].toInt());
  // Stored before the table is asked, so a level that the table lacks still counts as unlocked,
  // though the function then ends without awards.
  seat.unlockedMaxLevel = level;
  if (!tables().cannons.getRecordByLevel(level)) return room.changed(seat);
  // These fields hold what is left after the payment, so they replace the counts. A field that is
  // absent leaves its count as it was.
  for (const auto& [item, left] : {std::pair{Grow::KVOR_OCEAN_STAR_ID, "oceanStar"},
                                   {Grow::DIAMOND, "diamond"},
                                   {Grow::SEA_EAGLE_STONE, "seaKingStone"},
                                   {Grow::SEA_STONE_FRAGMENTS, "seaKingDebris"}})
    if (news.has(left)) seat.setItem(item, news[left].toInt());
  // The message brings no total, so the coins are added here.
  const Value awards = itemsOf(news["upgradeAwardId"], news["upgradeAwardCount"]);
  const Value gift = itemsOf(news["giftList"][0]["growId"], news["giftList"][0]["growValue"]);
  for (const Value& item : awards) {
    const int id = int(item["growId"].toInt());
    // Gold is left out because it is added below together with the gift, and diamonds because the
    // message's "diamond" field has already set their total.
    if (id != Grow::GOLD && id != Grow::DIAMOND)
      seat.win(id, item["value"].toInt()).giveBack();  // counted at once
  }
  // Award and gift are added first, so purse and display use the same sum: with 1000 coins, an
  // award of 200 and a gift of 300, the purse becomes 1500 and 500 are shown as won.
  const int64_t coins = coinsOf(awards) + coinsOf(gift);
  room.setGold(seat, seat.purse.gold + coins);
  room.part<Guns>()->won(seat.seat, coins);
  // Up to here everything applies to any seat; the rest is for the player who has unlocked the
  // level himself.
  if (!seat.isSelf) return;

  data().player.setGrow(Grow::KELPORA_GROW_GUNMAX, level);
  // Unlocking doesn't change the level in use. This asks for it, and the handler above sets it
  // when the server answers.
  cmd("fish_switch_cannon_level", {{"level", level}});
  sounds().playEffect("CannonLevelUpgrade");
  room.part<Guns>()->gun(seat.seat)->celebrate(level);
  if (gift.size()) hall().show_RewardList(gift);
  // Both comparisons are exact, so unlocking level 39 or 41 doesn't open this page.
  if (level == 40) hall().open("showPayFirst");
  if (level == 25) hall().open("showNewerTopicView");
}

const bool upgrades = Room::hears({
    {"fish_cannon_upgrade", upgrade},
    {"fish_cannon_upgrade_fail",
     [](Room&, const Value& refused) {
       const int64_t why = refused["failId"].toInt();
       newTip(why == 1   ? "升级道具不够"
              : why == 2 ? "达到当前场次最大等级，需要切换场次"
              : why == 3 ? "已经升级到满级"
                         : "");
     }},
});

// --- What is worn for a time comes off when that is over ---

class Worn : public Node {
 public:
  // Skin and wing are watched in the same way: one function tells what is worn, with 0 for nothing
  // or no seat, and the other asks the server to take it off.
  explicit Worn(Room& room) {
    // A skin that this version of the game does not know.
    room.seated.connect(this, [](const SeatRecord& player) {
      // Waits for the seat, because the worn skin isn't known before.
      if (player.isSelf && !tables().skins.getRecordById(player.skinId)) wearFirstSkin();
    });
    watch_.watch([&room] { return room.own() ? room.own()->skinId : 0; },
                 [] {
                   newTip("限时炮台到期");
                   wearFirstSkin();
                 });
    watch_.watch([&room] { return room.own() ? room.own()->wing.id : 0; },
                 [] {
                   newTip("限时翅膀到期");
                   // Wing 0 means none. A gun can't go without a skin, so there the first one is
                   // requested instead.
                   cmd("fish_switch_wing", {{"wingId", 0}});
                 });
    schedule(
        [this, &room] {
          // While a prop is running the look is put off, and an expired item stays on until a
          // later second without one.
          if (room.own() && !room.own()->runningProp) watch_.look();
        },
        1);
  }

 private:
  // Only a request: the seat's skin changes when the server's message reaches the handler above.
  static void wearFirstSkin() {
    cmd("fish_switch_cannon_type", {{"cannonType", Grow::KELPORA_GROW_GUN1}});
  }

  ExpiryWatch watch_;
};
REGISTER_ROOM_PART(Worn, RoomLayer::Seats);

}  // namespace
