// The tables of the fishing game: whether they are consistent, and the rules that use them.
#include <set>

#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Attributes.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/kelpora/script/data/FishPathConfig.h"
#include "module/kelpora/script/data/FishType.h"
#include "module/kelpora/script/data/KelporaGiftBtnDatas.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/KelporaUI.h"
#include "module/kelpora/script/data/TableBaike.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"
#include "module/kelpora/script/data/TableChiBangSkin.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/fish/FishOrder.h"
#include "module/kelpora/script/utils/KelporaSaveDataToLocal.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "test/TablesFixture.h"

namespace {

using FishingTables = TablesFixture;

// The expected strings in the tests end with a space because one follows each name, the last one
// too. A single string comparison thus checks both which things are listed and their order; an
// empty list gives an empty string.
template <class Thing>
std::string names(const std::vector<const Thing*>& things) {
  std::string all;
  for (const Thing* thing : things) all += thing->name + " ";
  return all;
}

// Works like names() above, but identifies a button by its funcType, the string that the
// expectations of the gift test list.
std::string buttons(const std::vector<OfferButton>& list) {
  std::string all;
  for (const OfferButton& button : list) all += button.funcType + " ";
  return all;
}

// If a table doesn't have a name that another one uses, this is logged as an error. So every test
// here fails.
TEST_F(FishingTables, AreConsistent) {
  // Both sets do double duty: inserting reports a duplicate id or name, and afterwards they hold
  // what the zones may refer to. The loop over the kinds therefore has to run before the loop over
  // the zones.
  std::set<int> ids;
  std::set<std::string> known;
  for (const FishKind& kind : tables().fish.records()) {
    EXPECT_TRUE(ids.insert(kind.id).second) << kind.id;
    EXPECT_TRUE(known.insert(kind.name).second) << kind.name;
    EXPECT_FALSE(kind.chinesename.empty() || kind.size.empty() || kind.baseValue <= 0) << kind.id;
  }
  // Adding or removing a zone means changing this number; a mismatch ends the test before the
  // references are looked at.
  ASSERT_EQ(tables().zones.records().size(), 12u);
  for (const Zone& zone : tables().zones.records()) {
    for (const std::string& fish : zone.extraFishNames)
      EXPECT_TRUE(known.contains(fish)) << zone.id << " " << fish;
    for (const int kind : zone.introducedFishIds) EXPECT_TRUE(ids.contains(kind)) << zone.id;
    // An id of 0 stands for a zone without a boss, so only other values have to be found. The same
    // holds for summonPropId below.
    EXPECT_TRUE(!zone.bossFishId || ids.contains(zone.bossFishId)) << zone.id;
    for (const auto& reward : zone.rewards) EXPECT_TRUE(tables().items.getRecordById(reward.id));
    EXPECT_TRUE(!zone.summonPropId || tables().items.getRecordById(zone.summonPropId)) << zone.id;
    for (const OfferButton& pack : zone.giftButtons)
      EXPECT_TRUE(std::ranges::count(popupKeys(), pack.popupKey)) << pack.popupKey;
  }
  // These are lower bounds: entries can be added without touching the test, but losing one below
  // the bound fails it.
  EXPECT_GE(tables().encyclopaedia.allfish.size(), 61u);
  EXPECT_GE(tables().encyclopaedia.specialfish.size(), 37u);
  for (const auto* list : {&tables().encyclopaedia.allfish, &tables().encyclopaedia.specialfish})
    for (const BaikeEntry& entry : *list) EXPECT_FALSE(entry.name.empty()) << entry.picture;
}

TEST_F(FishingTables, FishInheritFieldsOfTheirType) {
  const TableFish& fish = tables().fish;
  // Kind 11 is the plain example, without boss music; the phoenix has both flags set. The lookups
  // with another type further down are compared with this same kind 11.
  const FishKind &turtle = *fish.getRecordById(11), &phoenix = *fish.getRecordByName("fenghuang");
  EXPECT_FALSE(turtle.hasBossMusic);
  EXPECT_TRUE(phoenix.hasBossMusic && phoenix.ignoresFreeze);
  EXPECT_EQ(phoenix.lockPriority(), 800);
  EXPECT_FALSE(fish.getRecordById(48)->hasBossMusic);
  // The server can send a common fish with another type: as a king, which kills other fish, or as a
  // group, which always has the same plate.
  EXPECT_EQ(fish.getRecordById(11, FishType::EFT_King)->lockPriority(), 8);
  EXPECT_EQ(fish.getRecordById(11, FishType::EFT_NetGroup)->plate, "middle 36");
  // Without a second argument the kind keeps its own type, and its priority is its base value. As
  // this runs after the lookups as king and as group, it also shows that those left the common
  // record alone.
  EXPECT_EQ(fish.getRecordById(11)->lockPriority(), turtle.baseValue);
  // An id without a record gives null, so callers have to check before they dereference.
  EXPECT_EQ(fish.getRecordById(36), nullptr);

  const FishKind* king = fish.getRecordByName("jinlongyuwang");
  // The king leads to the common gold fish, kind 30, whereas 35 comes back unchanged.
  EXPECT_EQ(fish.getGoldFishIdByGoldKingFishId(king->id), 30);
  EXPECT_EQ(fish.getGoldFishIdByGoldKingFishId(35), 35);
}

TEST_F(FishingTables, FishOrderDependsOnState) {
  // By default a fish swims and is alone, so a case names only what differs. Fields of FishOrder
  // that a case leaves out keep their default values.
  const auto z = [](const char* name, FishOrder order, bool swims = true, bool alone = true) {
    return order.zOrder(*tables().fish.getRecordByName(name), swims, alone);
  };
  EXPECT_EQ(z("najia", {}), 60);
  // Freezing the room lifts this fish by 100, from 60 to 160. The next case is frozen too, but its
  // fish doesn't swim and gets -1.
  EXPECT_EQ(z("najia", {.isRoomFrozen = true}), 160);
  EXPECT_EQ(z("xiantun", {.isRoomFrozen = true}, false), -1);
  EXPECT_EQ(z("jinlongyu", {.isTorpedoAimed = true}), 1020);
  // The same fish under the same torpedo aim drops from 1020 to -1 as soon as it isn't alone.
  EXPECT_EQ(z("jinlongyu", {.isTorpedoAimed = true}, true, false), -1);
  // Each aim raises its own targets: this fish gets 1040 for the hook but only 40 for the torpedo,
  // a difference of 1000.
  EXPECT_EQ(z("meihuayu", {.isHookAimed = true}), 1040);
  EXPECT_EQ(z("meihuayu", {.isTorpedoAimed = true}), 40);
}

TEST_F(FishingTables, PathsCrossRoomSmoothly) {
  // A position counts as outside when it is more than 100 beyond an area of 1280 by 720 on at
  // least one side. For example, x = 1381 is outside whatever y is, while x = 1380 with y = 300 is
  // not.
  const auto isOutside = [](Vec2 position) {
    return position.x < -100 || position.x > 1380 || position.y < -100 || position.y > 820;
  };
  // Ids count up from 0, and the first one that has() denies ends the loop.
  for (int id = 0; tables().fishPaths.has(id); ++id) {
    const FishPath& path = tables().fishPaths.getPath(id);
    ASSERT_GT(path.duration(), 5) << id;
    EXPECT_TRUE(isOutside(path.startPosition()) &&
                isOutside(path.pointAt(path.duration()).position))
        << id;
    // A path can be asked for points after its end: one unit of time later the fish must have
    // moved on by more than 50, so it doesn't stop at the edge.
    EXPECT_GT(
        path.pointAt(path.duration() + 1).position.distance(path.pointAt(path.duration()).position),
        50);
    // Starting at 0.1 keeps the earlier sample, t - 0.1, from falling before the start of the
    // path. A step of less than 25 per 0.1 limits the speed to 250 per unit of time.
    for (double t = 0.1; t < path.duration(); t += 0.1) {
      const PathPoint previous = path.pointAt(t - 0.1), current = path.pointAt(t);
      EXPECT_LT(current.position.distance(previous.position), 25) << id << " jumps at " << t;
      // Comparing directions instead of angles keeps a change from 359 to 1 degree from looking
      // like a sharp turn. With unit vectors, 0.9 allows about 25 degrees per step.
      EXPECT_GT(Vec2::fromAngle(current.heading).dot(Vec2::fromAngle(previous.heading)), 0.9)
          << id << " turns at " << t;
    }
  }
  // An unknown id falls back on path 0. The addresses are compared because getPath returns a
  // reference, and it has to be the very same path.
  EXPECT_EQ(&tables().fishPaths.getPath(4711), &tables().fishPaths.getPath(0));
}

TEST_F(FishingTables, CannonLevelsAreInOrder) {
  const TableCannonUpgrade& ladder = tables().cannons;
  EXPECT_EQ(ladder.records().size(), 56u);
  // The ladder is a ring: above the highest level, 100000, comes the lowest, 10, and the other way
  // round. A level that isn't on the ladder, like 12, gets the same two ends as its neighbours.
  EXPECT_EQ(ladder.getHigherLevelRecord(100000).level, 10);
  EXPECT_EQ(ladder.getLowerLevelRecord(10).level, 100000);
  EXPECT_EQ(ladder.getHigherLevelRecord(12).level, 10);
  EXPECT_EQ(ladder.getLowerLevelRecord(12).level, 100000);
  EXPECT_EQ(ladder.getUnlockCount(10, 50), 70);
  EXPECT_EQ(ladder.getUnlockCount(10000, 14000), 200);
  // Null means that no gift follows, so the result has to be checked. From 29 the next gift is the
  // one for level 30, as its text says.
  EXPECT_EQ(ladder.getNextGiftRecord(1000), nullptr);
  EXPECT_EQ(ladder.getNextGiftRecord(29)->giftDesc(), "解锁30倍炮后自动获得");
  EXPECT_EQ(describe(ladder.getRecordByLevel(50)->awards), "[{growId: 1000203, value: 86400}]");

  // The last two arguments are the lowest and highest level allowed, and the steps wrap around
  // within them: 100 goes up to 150, 1000 goes up to 100, and 100 goes down to 1000.
  EXPECT_EQ(ladder.levelAbove(100, 100, 1000), 150);
  EXPECT_EQ(ladder.levelAbove(1000, 100, 1000), 100);
  EXPECT_EQ(ladder.levelBelow(150, 100, 1000), 100);
  EXPECT_EQ(ladder.levelBelow(100, 100, 1000), 1000);
}

TEST_F(FishingTables, PicturesAndFiguresAreFound) {
  EXPECT_EQ(KelporaUI::current().homeViewName, "PatternSelectView");
  EXPECT_EQ(tables().items.picture(Grow::KELPORA_GROW_LOCK), "Items/lock.png")
      << "The room has no separate picture for this item.";
  EXPECT_EQ(tables().items.picture(42), "game/items/icon_diamond.png");
  // The paths carry no file extension. The second figure lies in a folder named after the part of
  // its name before the hyphen.
  EXPECT_EQ(tables().resources.figurePath("BY_JINBIdz"), "game/animation/jingbi/BY_JINBIdz");
  EXPECT_EQ(tables().resources.figurePath("longhuangsihai-dizuo"),
            "game/cannon/seat/longhuangsihai/longhuangsihai-dizuo");
}

// The lobby has its own tables of skins and wings. They have to agree with those of the room.
TEST_F(FishingTables, LobbyTablesMatchSkinsAndWings) {
  // Skins and wings are both passed as Wearable. The growId is the link between the tables: under
  // it the lobby must have the same name, letter for letter, and a grade that isn't empty.
  const auto expectKnown = [](const Wearable& wearable) {
    EXPECT_EQ(data().csv.getItem(wearable.growId)["name"], wearable.name);
    EXPECT_NE(attributesOf(wearable.growId).grade, "") << wearable.name;
  };
  for (const CannonSkin& skin : tables().skins.getRecords()) expectKnown(skin);
  for (const Wing& wing : tables().wings.getRecords()) {
    expectKnown(wing);
    // The lobby states the surcharge as a finished sentence, while the room keeps it as a number.
    // A wing with 5 needs a sentence ending in "5%", so whoever changes one table has to change
    // the other.
    EXPECT_EQ(attributesOf(wing.growId).effectTexts[0],
              "捕鱼概率加成的基础额度为" + std::to_string(wing.baseSurchargePercent) + "%");
  }
}

TEST_F(FishingTables, WardrobeListsOwnedItemsFirst) {
  // With nothing owned this is the basic order, against which the second list is to be read.
  EXPECT_EQ(names(tables().wings.getOrderChiBang()),
            "荒野之息 琉璃神迹 朱雀圣翎 璀璨之舞 零之冰刃 黯宇流星 海神逆羽 ");
  // The count of a wing is the time at which it expires, in seconds, hence the division by 1000,
  // or the value for permanent. One wing here is permanent, one has an hour left and one ended a
  // second ago. Only the first two move to the front; the expired one stays among the others,
  // which keep their order.
  setItemCounts({{Grow::WING_ZQSL_ID, ShopData::Permanent},
                 {Grow::WING_SEA_KING_ID, kNowMillis / 1000 + kSecondsPerHour},
                 {Grow::WING_LLSJ_ID, kNowMillis / 1000 - 1}});
  EXPECT_EQ(names(tables().wings.getOrderChiBang()),
            "朱雀圣翎 海神逆羽 荒野之息 琉璃神迹 璀璨之舞 零之冰刃 黯宇流星 ");
}

TEST_F(FishingTables, GiftButtonsDependOnZoneAndTime) {
  KelporaGiftBtnDatas gifts;
  const Zone &harbour = tables().zones[1], &palace = tables().zones[4];
  EXPECT_EQ(buttons(gifts.packButtons(palace)), "btnDslb btnJPLB ");
  // These times are in milliseconds, unlike the counts of the wings above; one millisecond after
  // now is enough for a pack to be on offer.
  gifts.setGiftBagTime(55, kNowMillis + 1);
  gifts.setGiftBagTime(56, kNowMillis + 1);
  gifts.setGiftBagTime(99, kNowMillis + 1);
  EXPECT_EQ(buttons(gifts.packButtons(palace)), "btnDslb btnJPLB btnYCXS ");
  // A running time alone isn't enough: the harbour shows no pack although all three times are
  // still running.
  EXPECT_EQ(buttons(gifts.packButtons(harbour)), "");
  EXPECT_EQ(buttons(gifts.promotedButtons()), "btnHDZX btnHYLB ");
  // A time of 0 takes the offer back, and the promoted button that depended on it disappears;
  // btnHDZX remains without any time.
  for (const int pack : {55, 56, 99}) gifts.setGiftBagTime(pack, 0);
  EXPECT_EQ(buttons(gifts.promotedButtons()), "btnHDZX ");
}

TEST_F(FishingTables, InvalidSavedSkillsAreReplaced) {
  const char kFile[] = "update/module/kelpora/res/config/fish_ChoosedSkills.json";
  // No choice has been saved yet, so the two default skills are returned.
  EXPECT_EQ(describe(KelporaSaveDataToLocal::getSavedCannonSkills()), "[{id: 100}, {id: 101}]");
  files().write(kFile, R"({"0": [{"id": 101}], "7": []})");
  EXPECT_EQ(describe(KelporaSaveDataToLocal::getSavedCannonSkills()), "[{id: 101}]");
  // This isn't complete JSON. The defaults return, the error is logged, and the unreadable file is
  // kept under a name ending in ".broken".
  files().write(kFile, "{");
  EXPECT_EQ(describe(KelporaSaveDataToLocal::getSavedCannonSkills()), "[{id: 100}, {id: 101}]");
  // The error is expected here, so it is fetched from the log as well as checked; errors that stay
  // logged make a test fail.
  EXPECT_NE(takeErrors(), "");
  EXPECT_TRUE(files().exists(std::string(kFile) + ".broken"));
}

// --- Entering a room ---

TEST_F(FishingTables, RoomAccessDependsOnCannonGoldAndVip) {
  FishRooms& rooms = data().fishRooms;
  // Before the server's data has been set there is no room to choose, and the result is 0.
  EXPECT_EQ(rooms.checkQuickEnterGameThing(), 0);
  const auto room = [](int id, int cannon) {
    return Value{{"zoneId", id}, {"minCannonLv", cannon}};
  };
  // The rooms come in different shapes: couponInfo is a single room, the others are lists. Zone 4
  // comes without a cannon level, and minGold is a string that must still be compared as a number.
  rooms.setClassicRoomData(
      {{"zoneList", Value::list({room(1, 10), room(2, 100), room(3, 1000), {{"zoneId", 4}}})},
       {"couponInfo",
        {{"zoneId", 7}, {"minCannonLv", 500}, {"vipMinCannonLv", 200}, {"minVip", 1}}},
       {"conchInfo", Value::list({{{"zoneId", 6}, {"minCannonLv", 500}, {"minGold", "600"}}})},
       {"specialInfo", Value::list({room(12, 300)})}});

  struct Case {
    int64_t cannon, gold, vip;
    int zone;
    const char* obstacle;
  };
  // Turns the answer into one word or phrase, taking the first obstacle in this order. An empty
  // string means that entry is refused without a reason, as for zone 5, which isn't in the data
  // above.
  const auto obstacleOf = [&](int zone) -> std::string {
    const auto entry = rooms.checkCanGoToZhiDingRoom(zone);
    if (entry.canEnter) return "go";
    if (entry.isTimeUsedUp) return "time";
    if (entry.needsVip) return "vip";
    if (entry.neededCannonLevel) return "cannon " + std::to_string(entry.neededCannonLevel);
    return entry.neededGold ? "gold " + std::to_string(entry.neededGold) : "";
  };
  // Zone 7 has two ways in: cannon 500 for everybody, or 200 with VIP 1. At 200 without VIP the
  // obstacle is therefore VIP; at 150 it is the cannon, with 200 named to a VIP and 500 to others.
  // In zone 6 a gold count of exactly 600 is enough.
  for (const Case& c :
       std::initializer_list<Case>{{100, 0, 0, 2, "go"},
                                   {90, 0, 0, 2, "cannon 100"},
                                   {90, 0, 0, 4, "cannon 5000"},  // from the game's own table
                                   {500, 600, 0, 6, "go"},
                                   {500, 599, 0, 6, "gold 600"},
                                   {450, 600, 0, 6, "cannon 500"},
                                   {300, 0, 0, 12, "go"},
                                   {500, 0, 0, 7, "go"},
                                   {200, 0, 1, 7, "go"},
                                   {200, 0, 0, 7, "vip"},
                                   {150, 0, 1, 7, "cannon 200"},
                                   {150, 0, 0, 7, "cannon 500"},
                                   {100000, 0, 9, 5, ""}}) {
    // All three counts are set for each case, so that none is left over from the case before.
    setItemCounts(
        {{Grow::KELPORA_GROW_GUNMAX, c.cannon}, {Grow::GOLD, c.gold}, {Grow::VIP, c.vip}});
    EXPECT_EQ(obstacleOf(c.zone), c.obstacle) << "zone " << c.zone << ", cannon " << c.cannon;
  }
  // Cannon 500 opened zone 7 above. The time count of 2,390,000, ten seconds less than forty
  // minutes in milliseconds, is what now closes it.
  setItemCounts({{Grow::KELPORA_GROW_GUNMAX, 500},
                 {Grow::VIP, 0},
                 {Grow::COUPON_ZONE_TIME_ID, 40 * 60'000 - 10'000}});
  EXPECT_EQ(obstacleOf(7), "time");
}

TEST_F(FishingTables, QuickPlayChoosesBestAffordableRoom) {
  FishRooms& rooms = data().fishRooms;
  const auto room = [](int id, int minCannon, int maxCannon) {
    return Value{{"zoneId", id}, {"minCannonLv", minCannon}, {"maxCannonLv", maxCannon}};
  };
  // Zone 7 would admit cannon 300 too, but quick play is expected to choose only between the two
  // rooms of zoneList.
  rooms.setClassicRoomData({{"zoneList", Value::list({room(1, 10, 300), room(2, 100, 1000)})},
                            {"couponInfo", room(7, 200, 300)}});
  struct Case {
    int64_t cannon, level, gold;
    int zone;
  };
  // A room's highest cannon caps the price of a shot. With cannon 400, 20 shots cost 8000 in room
  // 2 but 20 * 300 = 6000 in room 1, so 6000 gold leads a player of level 9 to room 1. Cannon 50
  // is below the minimum of room 2.
  for (const Case& c : std::initializer_list<Case>{{300, 9, 6000, 2},   // 20 shots of his cannon
                                                   {400, 9, 6000, 1},   // 20 shots only in room 1
                                                   {400, 9, 5999, 2},   // in none: gold is ignored
                                                   {400, 10, 6000, 2},  // no longer a new player
                                                   {50, 1, 100, 1}}) {
    setItemCounts({{Grow::KELPORA_GROW_GUNMAX, c.cannon},
                   {Grow::KVOR_PLAYER_LV, c.level},
                   {Grow::GOLD, c.gold}});
    EXPECT_EQ(rooms.checkQuickEnterGameThing(), c.zone)
        << c.cannon << " " << c.level << " " << c.gold;
  }
}

TEST_F(FishingTables, RaceAndDragonTreasureAreUpdated) {
  FishRooms& rooms = data().fishRooms;
  FishRace& race = rooms.scoreRace;
  // Without any task data no catch counts.
  EXPECT_FALSE(race.countCatchForTasks(5));
  race.taskInfo = {
      {"taskInfo", Value::list({{{"taskId", 1}, {"fishKindId", 5}, {"needKillCount", 1}}})},
      {"specialFishKillInfo", Value::list({{{"fishKindId", 72}}})}};
  EXPECT_TRUE(race.isNeededForTask(5));
  // Kind 5 still counts on its second catch, when its task is already fulfilled, and kind 72
  // counts through the special list. The order matters, as && stops at the first failure and 72
  // would then not be caught.
  EXPECT_TRUE(race.countCatchForTasks(5) && race.countCatchForTasks(5) &&
              race.countCatchForTasks(72));
  EXPECT_FALSE(race.isNeededForTask(5) || race.countCatchForTasks(6));
  // The entry had no killCount, so counting starts from zero.
  EXPECT_EQ(describe(race.taskInfo["specialFishKillInfo"]), "[{fishKindId: 72, killCount: 1}]");

  rooms.changeDragonTreasureInfo({{"expertState", 1}});
  // A change that arrives before the full information is dropped and doesn't create a partial
  // record.
  EXPECT_TRUE(rooms.getDragonTreasureInfo().isNull());
  // The lists are matched by position: conch gets 30 and gold has no value, while exchange ids 1,
  // 2 and 3 start with counts 0, 4 and -9. The conch count also goes to the player and into
  // myConch.
  rooms.setDragonTreasureInfo({{"growIds", Value::list({Grow::KVOR_CONCH_ID, Grow::GOLD})},
                               {"growValues", Value::list({30})},
                               {"exchangeId", Value::list({1, 2, 3})},
                               {"exchangeCount", Value::list({0, 4, -9})},
                               {"maxUseStone", 3}});
  EXPECT_EQ(data().player.count(Grow::KVOR_CONCH_ID), 30);
  EXPECT_EQ(rooms.getDragonTreasureInfo()["myConch"].toInt(), 30);
  // Only this change takes effect, raising id 2 from 4 to 5. Id 1 stays at 0 despite the -9, and
  // id 3 keeps its -9.
  rooms.changeDragonTreasureInfo({{"exchangeId", 2}, {"exchangeCount", 5}});
  rooms.changeDragonTreasureInfo({{"exchangeId", 1}, {"exchangeCount", -9}});
  rooms.changeDragonTreasureInfo({{"exchangeId", 3}, {"exchangeCount", 0}});  // 0: no count
  EXPECT_EQ(describe(rooms.getDragonTreasureInfo()["exchangeCount"]), "[0, 5, -9]");
  setItemCounts({{Grow::CONCH_TIMES_ID, 100}, {Grow::CONCH_TIMES_ADD_ID, 2}});
  // This figure can fall below zero, so callers have to expect that; the one below stays at 0 with
  // the same counts.
  EXPECT_LT(rooms.getDragonConchTimes(), 0);
  EXPECT_EQ(rooms.getDragonLastExcTimes(), 0);
}

}  // namespace
