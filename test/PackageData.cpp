// What the games share beside their screens.
#include "engine/file/Files.h"
#include "engine/file/UserDefault.h"
#include "module/config/config.h"
#include "module/game/controller/DownloadController.h"
#include "module/game/data/DynamicDisplayManager.h"
#include "module/game/data/game/PlayerInfo.h"
#include "module/game/data/login/GameLoginData.h"
#include "module/game/data/match/IslandData.h"
#include "module/game/data/match/MatchData.h"
#include "test/ServerStage.h"

namespace {

class PackageData : public ServerStage {
 protected:
  void SetUp() override { start(); }
};

TEST_F(PackageData, PasswordsNeedAKey) {
  GameLoginData().addRecord("VQ", "ann", "secret");
  EXPECT_EQ(GameLoginData().getLastRecord()["name_"], "ann");
  EXPECT_EQ(GameLoginData().getLastRecord()["pw_"], "");

  config().services.set("LOGIN_DATA_ENCRYPT_KEY", "the host's own");
  EXPECT_TRUE(GameLoginData().getLastRecord().isNull()) << "written with another key";
  GameLoginData accounts;
  for (const char* name : {"ann", "ben", "ann"}) accounts.addRecord("VQ", name, "secret");
  EXPECT_EQ(GameLoginData().getLoginData("VQ").size(), 2u);
  EXPECT_EQ(GameLoginData().getLastRecord()["name_"], "ann");
  EXPECT_EQ(GameLoginData().getLastRecord()["pw_"], "secret");
  accounts.removeRecord("VQ", "ann");
  EXPECT_EQ(GameLoginData().getLastRecord()["name_"], "ben");

  userDefault().set("loginAccount", "no such text");
  EXPECT_TRUE(GameLoginData().getLastRecord().isNull());
}

TEST_F(PackageData, FilesComeWhenTheNetworkIsGood) {
  frame = 1 / 4.;
  DownloadController downloads;
  std::string log;
  const auto want = [&](const std::string& name, bool byPlayer = false) {
    downloads.add({.url = "http://" + peer->configServer() + "/" + name,
                   .path = "data/" + name,
                   .byPlayer = byPlayer,
                   .done = [&log, name](bool came) { log += name + (came ? "+ " : "- "); }});
  };
  const auto hears = [&](const char* all) { return until([&] { return log == all; }, 200); };
  peer->served["/a"] = peer->served["/c"] = "something";
  want("b");  // not there yet
  want("a");
  want("c", true);
  EXPECT_TRUE(hears("c+ ")) << log;
  EXPECT_TRUE(hears("c+ a+ ")) << log << "a failure blocks nobody";
  peer->served["/b"] = "something";
  EXPECT_TRUE(hears("c+ a+ b+ ")) << log;
  takeErrors();
  want("a", true);
  EXPECT_EQ(log, "c+ a+ b+ a+ ") << "what is there is not fetched again";
}

TEST_F(PackageData, EntriesCanBeHidden) {
  files().writeJson("data/900_DynamicDisplayConfig.lua", {{"15", 0}, {"26", 1}, {"28", 1}});
  const DynamicDisplayManager entries(900);
  EXPECT_FALSE(entries.canDisplay(DynamicDisplayManager::CHARGE));
  EXPECT_TRUE(entries.canDisplay(DynamicDisplayManager::REGISTER));
  EXPECT_FALSE(entries.canDisplay(DynamicDisplayManager::FEEDBACK));
  EXPECT_TRUE(DynamicDisplayManager(901).canDisplay(DynamicDisplayManager::CHARGE));
}

TEST_F(PackageData, ExperienceMakesLevels) {
  const std::pair<int64_t, int> levels[] = {
      {0, 1}, {900, 1}, {901, 2}, {350'000'000, 44}, {350'000'001, 45}};
  for (const auto& [experience, level] : levels)
    EXPECT_EQ(PlayerInfo::getPlayerLevel(experience), level) << experience;
}

TEST_F(PackageData, ATournament) {
  MatchData match;
  match.setLeavePlayer(10);
  match.tablePlayers = 4;
  const struct {
    int rank, shown, atTable;
  } ranks[] = {{5, 5, 1}, {1, 1, 1}, {15, 10, 4}, {0, 1, 1}};
  for (const auto& [rank, shown, atTable] : ranks) {
    match.setRank(rank);
    EXPECT_EQ(match.getRank(), shown) << rank;
    EXPECT_EQ(match.getTableRank(), atTable) << rank;
  }

  const auto award = [](int id, int count) {
    return Value{{"dtid", id}, {"classid", 1}, {"oriid", id == 3 ? 79 : 0}, {"accumulate", count}};
  };
  match.updateProcessAwards(Value::list({award(1, 5), award(2, 5), award(3, 1), award(4, 5)}));
  match.updateProcessAwards(Value::list({award(1, 0), award(2, 7)}));
  EXPECT_EQ(match.getProcessAwards(), Value::list({award(2, 7)}));
  match.cvAwards = {"one", "two", "three"};
  match.cvWins = 7;
  EXPECT_EQ(*match.getCurCvAwardInfo(), "one");

  EXPECT_EQ(IslandData({{"life", 50000}, {"coin", 5}}).getCoin(), 5);
  EXPECT_EQ(IslandData({{"life", 50000}, {"coin", 0}, {"exchangerate", 2}}).getCoin(), 10);
  const IslandData island({{"awardtimespan", 600}, {"nextawardleftsecond", 100}});
  advanceClocks(250);
  EXPECT_EQ(island.getNextAwardTime(), 450);
}

}  // namespace
