// The configuration tables, and the data that the lobby keeps for events of the fishing game.
#include <set>

#include "engine/file/Files.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/SeaTaskData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/TreasureHuntData.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/public/script/utils/Csv.h"
#include "test/StoreFixture.h"

namespace {

using Tables = StoreFixture;
using Texts = std::vector<std::string>;

// The trailing space after each id ends up in the result as well, so the expected strings below
// must end with one.
std::string ids(const Value& tasks) {
  std::string all;
  for (const Value& task : tasks) all += task["taskId"].toText() + " ";
  return all;
}

// The defaults give a task that is neither finished nor claimed, which is the state of task 9
// below.
Value task(int id, bool complete = false, bool taken = false) {
  return {{"taskId", id}, {"category", 1}, {"isComplete", complete}, {"alreadyGetAward", taken}};
}

TEST_F(Tables, AreReadFromCsv) {
  // The first line is free text, the second holds the types and the third the names. The rows
  // cover doubled quotation marks, a comma within quotes, both kinds of line ends, a missing cell,
  // an open quote and a last line without an end.
  files().write("t.csv",
                "what it is\nint,string,double,json\nid, name ,part,list\n"
                "1,\"say \"\"hi\"\", you\",0.5,\"[1,2]\"\r\n"
                "2.6, b ,None\n"
                "3,\"open\n"
                "None,last,,");
  const Value rows = loadcsv("t.csv");
  EXPECT_EQ(
      describe(rows),
      R"([{id: 1, name: "say "hi", you", part: 0.5, list: [1, 2]}, )"
      R"({id: 3, name: "b", part: 0, list: null}, {id: 0, name: "last", part: 0, list: null}])");
  // The open quote stands in the sixth line. Only that line is lost: the row after it is still
  // read. Cells are trimmed, 2.6 becomes 3 as an int, and None becomes 0.
  EXPECT_EQ(takeErrors(), "t.csv:6: skipped, since its quotation marks are wrong\n");
  EXPECT_TRUE(loadcsv("missing.csv").empty());
}

TEST_F(Tables, FindItemsAndGoodsById) {
  const auto& csv = data().csv;
  EXPECT_EQ(csv.getItem(100001)["name"].toText(), "金币");
  EXPECT_TRUE(csv.getItem(42).isNull());
  EXPECT_TRUE(csv.checkItemIsCannon(1000200) && csv.checkItemIsTimeProp(1000200));
  EXPECT_FALSE(csv.checkItemIsTimeSkill(1001001) || csv.checkItemIsCannon(42));
  EXPECT_EQ(csv.getGameTask(10001)["totalProgress"].toInt(), 100);
  EXPECT_EQ(csv.getFishLeve(50)["id"].toInt(), 50);
  EXPECT_EQ(csv.table("GameVip").size(), 13u);
  // Names of tables are case-sensitive, and an unknown one throws instead of giving an empty
  // table.
  EXPECT_THROW(csv.table("GameVIP"), ProgramError);

  const Value goods = csv.getGameShopByGroupType(3);
  ASSERT_EQ(goods.size(), 2u);
  EXPECT_EQ(goods[1]["shopId"].toInt(), 302);  // the month card
  EXPECT_TRUE(csv.getGameShopByGroupType(999).empty());
  EXPECT_EQ(csv.getGroupTypeByShopId(302), 3);
  // An unknown shop id gives group 0, not an error.
  EXPECT_EQ(csv.getGroupTypeByShopId(999), 0);
  EXPECT_TRUE(csv.checkItemInThisShop(10, 1001001));
  EXPECT_FALSE(csv.checkItemInThisShop(11, 1001001));
}

TEST_F(Tables, RandomWinnersStayTheSame) {
  auto& csv = data().csv;
  // The 30 winners must differ from each other, and a second call must return the same list in the
  // same order.
  const auto winners = csv.getRandRedData(1);
  EXPECT_EQ(std::set(winners.begin(), winners.end()).size(), 30u);
  EXPECT_EQ(csv.getRandRedData(1), winners);

  // With a single row, chance can't change the result. The new file counts only after
  // onTableLoaded, which must drop the winners drawn before.
  files().write("hall2/res/csv/red.csv",
                "\nint,string,string,string\nid,name,red_des,red_des1\n1,甲,1元,手机\n");
  networkHelper().onTableLoaded();
  EXPECT_EQ(csv.getRandRedData(1), Texts{"恭喜玩家甲\n  成功兑换微信1元"});
  EXPECT_EQ(csv.getRandRedData(2), Texts{"恭喜玩家甲\n  成功兑换手机"});
}

TEST_F(Tables, ClaimableSeaTasksComeFirst) {
  auto& sea = data().seaTasks;
  sea.setMaritimeMissionInfoMsg(
      {{"taskInfo", Value::list({task(5, true, true), task(3, true), task(9), task(1, true)})},
       {"seaGrowId", Value::list({1001037})},
       {"seaGrowValue", Value::list({30})},
       {"activityBox", Value::list({{{"boxId", 1}, {"needSeaDayActivity", 20}},
                                    {{"boxId", 2}, {"needSeaDayActivity", 60}}})},
       {"seaDayActivity", 30},
       {"lotteryAwardPlateCost", 50}});
  // Claimable tasks come first, then unfinished ones, then claimed ones, with 1 before 3 by id. A
  // draw costs 50, but only 30 are there.
  EXPECT_EQ(ids(sea.board(SeaTaskData::Daily)), "1 3 9 5 ");
  EXPECT_FALSE(sea.findMaritimeMissionTaskIsCanChou());

  // Task 1 has no successor, so it counts as claimed and moves to the end. Task 3 is replaced by
  // the unfinished task 4. The 20 are added to the 30, and exactly 50 are enough for a draw.
  sea.changeMaritimeMissionTaskInfo(
      {{"category", 1},
       {"seaTaskUpdate",
        Value::list({{{"taskId", 1}}, {{"taskId", 3}, {"nextTaskInfo", task(4)}}})},
       {"growId", Value::list({1001037})},
       {"growValue", Value::list({20})}});
  EXPECT_EQ(ids(sea.board(SeaTaskData::Daily)), "4 9 1 5 ");
  EXPECT_TRUE(sea.findMaritimeMissionTaskIsCanChou());
  // An activity of 30 reaches the 20 of the first chest but not the 60 of the second, so nothing
  // is left once the first is claimed.
  EXPECT_TRUE(sea.hasClaimableChestOrTask());  // the first chest
  sea.changeMaritimeMissionTaskInfo({{"boxId", 1}});
  EXPECT_FALSE(sea.hasClaimableChestOrTask());
}

TEST_F(Tables, TreasureHuntHasRedDotIfSomethingIsClaimable) {
  auto& hunt = data().treasureHunt;
  const auto dot = [] { return data().switches.getFuncsValue("torpenotreasure"); };
  // The score of 100 meets the condition of 100 but misses 101. Thus one award can be claimed, and
  // the dot (2) must go out (1) after that.
  hunt.setTreasureHuntCampRankMsg(
      {{"finalistAwardDatas",
        Value::list({{{"torpedoTypeId", 1},
                      {"dayMaxScore", 100},
                      {"configs", Value::list({{{"id", 1}, {"condition", 100}},
                                               {{"id", 2}, {"condition", 101}}})}}})}});
  EXPECT_EQ(dot(), 2);
  hunt.changeTreasureHuntCampRankMsg({{"torpedoTypeId", 1}, {"finalistIds", Value::list({1})}});
  EXPECT_EQ(dot(), 1);

  hunt.setTreasureAncientSealMsg({{"exploreCountDatas", Value::list({{{"torpedoTypeId", 1}}})}});
  // The order matters: an exploreType of 2 gives 1 as the first reply, but 2 after a reply with 1.
  // A reply without the field turns the dot off.
  const Value states[] = {
      {{"exploreType", 2}}, {{"exploreType", 1}}, {{"exploreType", 2}}, Value::record()};
  std::vector<int> dots;
  for (Value reply : states) {
    reply.set("torpedoTypeId", 1);
    hunt.changeTreasureAncientSealMsg(reply);
    dots.push_back(dot());
  }
  EXPECT_EQ(dots, (std::vector{1, 2, 2, 1}));
}

TEST_F(Tables, EmptyReplyKeepsRecordOfZone) {
  auto& zones = data().zoneRecords;
  zones.set("caveInfo", {{"cost", 5}});
  // An empty record must not replace the stored one, or the cost would be lost.
  zones.set("caveInfo", {});
  EXPECT_EQ(zones.get("caveInfo")["cost"].toInt(), 5);
}

}  // namespace
