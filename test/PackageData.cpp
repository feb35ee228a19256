// The data that all games share.
#include "engine/file/Files.h"
#include "engine/file/UserDefault.h"
#include "module/game/data/MatchWaits.h"
#include "module/game/def/Grow.h"
#include "module/game/others/DownloadController.h"
#include "module/game/others/DynamicDisplayManager.h"
#include "module/game/others/GameLoginData.h"
#include "module/game/others/HandData.h"
#include "module/game/others/IslandData.h"
#include "module/game/others/MatchData.h"
#include "module/game/others/UserInfo.h"
#include "module/hall2/script/Hall.h"
#include "module/public/script/utils/Secret.h"
#include "test/ServerFixture.h"

namespace {

class PackageData : public ServerFixture {
 protected:
  void SetUp() override { startApp(); }
};

TEST_F(PackageData, AccountsAreSaved) {
  // Reads the accounts through a new object, so it shows what has been saved and not what the
  // object under test remembers. An empty password leaves two spaces after the name.
  const auto names = [] {
    const GameLoginData savedAccounts;
    std::string text;
    for (const Value& account : savedAccounts.getLoginData("VQ"))
      text += account["name_"].toText() + " " + account["pw_"].toText() + " ";
    return text;
  };
  GameLoginData accounts;
  // The repeated name must not lead to a second record.
  for (const char* name : {"ann", "ben", "ann"}) accounts.addRecord("VQ", name, "secret");
  EXPECT_EQ(names(), "ann secret ben secret ");
  // The position is 0 only if the decrypted text starts with a brace. Text saved without
  // encryption would not come out of decrypt() like this.
  EXPECT_EQ(decrypt(userDefault().getString("loginAccount")).find("{"), 0u)
      << "The accounts must be encrypted.";
  accounts.replacePassword("VQ", "ben", "new");
  accounts.removeRecord("VQ", "ann");
  EXPECT_EQ(GameLoginData().getLastRecord()["name_"], "ben");

  // From here on new records are saved without their password, while ben keeps the one he has.
  GameLoginData::savePwdFlag(false);
  accounts.addRecord("VQ", "cid", "secret", GameLoginData::Last);
  EXPECT_EQ(names(), "ben new cid  ");
  // After a guest without a name there is no last record, although the VQ accounts are still
  // saved.
  accounts.addRecord("GUEST", "", "");
  EXPECT_TRUE(GameLoginData().getLastRecord().isNull());
  // Unlike Last, which kept ben in the list, Only drops the other accounts.
  accounts.addRecord("VQ", "dan", "secret", GameLoginData::Only);
  EXPECT_EQ(names(), "dan  ");

  // Saved text that can't be decrypted must count as no accounts, not as an error.
  userDefault().set("loginAccount", "no such text");
  EXPECT_TRUE(GameLoginData().getLastRecord().isNull());
}

TEST_F(PackageData, DownloadsForThePlayerComeFirst) {
  frameSeconds = 1 / 4.;
  DownloadController downloads;
  std::string log;
  // Logs "name+ " for a file that has arrived and "name- " for a failure. The callback copies the
  // name, because it usually runs long after this function has returned.
  const auto startDownload = [&](const std::string& name, bool byPlayer = false) {
    downloads.add(
        {.url = "http://" + testServers->configServerAddress() + "/" + name,
         .path = "data/" + name,
         .isUrgent = byPlayer,
         .done = [&log, name](bool hasArrived) { log += name + (hasArrived ? "+ " : "- "); }});
  };
  const auto waitForLog = [&](const char* expectedLog) {
    // Compares the whole log, so a result too many or in the wrong order makes the wait fail.
    return waitUntil([&] { return log == expectedLog; }, 200);
  };
  testServers->servedFiles["/a"] = testServers->servedFiles["/c"] = "something";
  startDownload("b");  // the server doesn't have it yet
  startDownload("a");
  startDownload("c", true);
  // Both requests for c together give a single "c+ " in the log.
  startDownload("c");  // must not lower its priority
  EXPECT_TRUE(waitForLog("c+ ")) << log;
  EXPECT_TRUE(waitForLog("c+ a+ ")) << log << ": a failed download must not block the others";
  testServers->servedFiles["/b"] = "";
  // An urgent request reports its failure, while the failure of the first, ordinary request for b
  // has left no "b- " in the log. That one stays in the queue and gives the "b+ " below.
  startDownload("b", true);
  EXPECT_TRUE(waitForLog("c+ a+ b- ")) << log << ": an empty file is a failure";
  testServers->servedFiles["/b"] = "something";
  EXPECT_TRUE(waitForLog("c+ a+ b- b+ "))
      << log << ": the first request for this file must still be repeated";
  takeErrors();
  startDownload("a", true);
  // There is no wait before this check, so the callback must already run inside add().
  EXPECT_EQ(log, "c+ a+ b- b+ a+ ") << "An existing file must not be downloaded again.";
}

TEST_F(PackageData, EntriesCanBeHidden) {
  files().writeJson("data/900_DynamicDisplayConfig.lua", {{"15", 0}, {"26", 1}, {"28", 1}});
  const DynamicDisplayManager entries(900);
  EXPECT_FALSE(entries.canDisplay(DynamicDisplayManager::CHARGE));
  EXPECT_TRUE(entries.canDisplay(DynamicDisplayManager::REGISTER));
  EXPECT_FALSE(entries.canDisplay(DynamicDisplayManager::FEEDBACK));
  // The number in the file's name is the one given to the constructor. This test writes no file
  // for 901, and without one the entry is shown.
  EXPECT_TRUE(DynamicDisplayManager(901).canDisplay(DynamicDisplayManager::CHARGE));
}

TEST_F(PackageData, LevelFollowsExperience) {
  // The upper limit of a level still belongs to it: 900 is level 1, and 901 is the first value of
  // level 2.
  const std::pair<int64_t, int> levels[] = {
      {0, 1}, {900, 1}, {901, 2}, {350'000'000, 44}, {350'000'001, 45}};
  for (const auto& [experience, level] : levels)
    EXPECT_EQ(PlayerInfo::getPlayerLevel(experience), level) << experience;
}

TEST_F(PackageData, TournamentComputesRanksAndAwards) {
  MatchData match;
  match.setLeavePlayer(10);
  for (const int id : {11, 7, 12, 13}) match.tablePlayers.push_back({{"userId", id}});
  // The given player comes first, and the others keep their order: 11, 7, 12, 13 becomes 7, 11,
  // 12, 13.
  EXPECT_EQ(match.getTablePlayerIDs(7), (std::vector<int64_t>{7, 11, 12, 13}));
  EXPECT_EQ(match.getTablePlayerById(12)["userId"], 12);
  EXPECT_FALSE(match.getMatchPlayer(12)) << "The server hasn't sent the players of the match.";
  match.characterAttributes = Value::list(
      {{{"uid", 7}, {"attributes", Value::list({{{"attrtype", 2}, {"attrvalue", 5}}})}}});
  // A stored value comes back one higher, here 5 as 6. A type that the player doesn't have gives
  // 0.
  EXPECT_EQ(match.getAttrvalueByIdType(7, 2), 6);
  EXPECT_EQ(match.getAttrvalueByIdType(7, 3), 0);
  const struct {
    int rank, shown, atTable;
  } ranks[] = {{5, 5, 1}, {1, 1, 1}, {15, 10, 4}, {0, 1, 1}};
  // The shown rank stays between 1 and the number of players left, which is 10 here: 15 becomes
  // 10, and 0 becomes 1. The rows share one match, so they run in this order.
  for (const auto& [rank, shown, atTable] : ranks) {
    match.setRank(rank);
    EXPECT_EQ(match.getRank(), shown) << rank;
    EXPECT_EQ(match.getTableRank(), atTable) << rank;
  }

  const auto award = [](int id, int count) {
    return Value{{"dtid", id}, {"classid", 1}, {"oriid", id == 3 ? 79 : 0}, {"accumulate", count}};
  };
  match.updateProcessAwards(Value::list({award(1, 5), award(2, 5), award(3, 1), award(4, 5)}));
  match.updateProcessAwards(Value::list({award(5, 3), award(1, 0), award(2, 7)}));
  // The second update replaces the count of award 2, so it is 7 and not 5 + 7 = 12, and it adds
  // award 5. Awards 1, 3 and 4 must not be in the result.
  EXPECT_EQ(match.getProcessAwards(), (std::vector{award(2, 7), award(5, 3)}));
  const Value streak[] = {{{"count", 2}}, {{"count", 1}}, {{"count", 3}}, {{"count", 2}}};
  match.setCvAwards(Value::list({streak[0], streak[1], streak[2], streak[3], {{"count", 5}}}));
  // The fifth entry, with a count of 5, doesn't raise the maximum.
  EXPECT_EQ(match.getMaxCvCount(), 3);
  match.consecutiveWins = 8;
  // Wins in a row start again after the highest count: 8 wins are 3 + 3 + 2, so 2 are left. The
  // current awards are then the two entries whose count is 2.
  EXPECT_EQ(match.getCVWin(), 2);
  EXPECT_EQ(*match.getCurCvAwardInfo(), Value::list({streak[0], streak[3]}));

  // An entry holds the phase, the bout and the number of winners. When bout 2 begins, the 8
  // winners of bout 1 are the players who are left.
  match.winnerCountList = {{1, 1, 8}, {1, 2, 4}};
  match.phase = 1;
  match.setCurrentStageStartTime();
  advanceClocks(30);
  EXPECT_EQ(match.getCurrentStagePastTime(), 30);
  match.setBoutId(2);
  EXPECT_EQ(match.getLeavePlayer(), 8) << "Two of the ten players have lost.";
  EXPECT_TRUE(match.isFinalAwardBout());

  for (const int coin : {5, 93})
    EXPECT_EQ(IslandData({{"life", 1}, {"coin", coin}}).getCoin(), coin);
  // If there are no coins, the amount is computed from life and the exchange rate.
  EXPECT_EQ(IslandData({{"life", 50000}, {"coin", 0}, {"exchangerate", 2}}).getCoin(), 10);
  const IslandData island({{"awardtimespan", 600}, {"nextawardleftsecond", 100}});
  advanceClocks(250);
  // The award was due after 100 seconds, so 150 seconds of the next span of 600 have passed, and
  // 450 are left.
  EXPECT_EQ(island.getNextAwardTime(), 450);
}

TEST_F(PackageData, MatchShowsMostImportantState) {
  using W = MatchWaits;
  // The view and the state are chosen separately: MatchError with History shows the error view,
  // but the state is History. A reason may need a view that the game supports: Peak alone falls
  // back to Round. The traits of the match matter, too, as savesProgress does for a plain Round.
  const struct {
    std::vector<int> views;  // supported by this game in addition to the usual ones
    std::vector<W::Reason> waits;
    MatchTraits match;
    bool isFirstRound;
    int view;
    W::Reason state;
  } cases[] = {
      {{}, {}, {}, true, MATCH_VIEW_ROUND_WAIT, W::FirstRound},
      {{MATCH_VIEW_FIRST_ROUND_WAIT}, {}, {}, true, MATCH_VIEW_FIRST_ROUND_WAIT, W::FirstRound},
      {{}, {W::Peak}, {}, false, MATCH_VIEW_ROUND_WAIT, W::Round},
      {{MATCH_VIEW_PEAK}, {W::Peak}, {}, false, MATCH_VIEW_PEAK, W::Peak},
      {{}, {W::MatchError, W::History}, {}, false, MATCH_VIEW_ERROR_EXIT, W::History},
      {{}, {W::Award, W::Island}, {.hasAward = true}, false, MATCH_VIEW_ISLAND_WAIT, W::Island},
      {{}, {W::Award}, {.hasAward = true}, false, MATCH_VIEW_DIPLOMA, W::Award},
      {{MATCH_VIEW_PLAYVIEW_WAIT},
       {W::PlayviewWait},
       {},
       true,
       MATCH_VIEW_ROUND_WAIT,
       W::PlayviewWait},
      {{MATCH_VIEW_PLAYVIEW_WAIT}, {W::PlayviewWait}, {}, false, MATCH_VIEW_PLAY, W::PlayviewWait},
      {{}, {}, {.savesProgress = true}, false, MATCH_VIEW_READ_RECORD, W::Round},
      {{}, {}, {.is1V1Match = true}, true, MATCH_VIEW_1V1_LOADING_WAIT, W::FirstRound},
  };
  for (const auto& row : cases) {
    // Each row needs a new object, since views and reasons add up.
    MatchWaits match;
    for (const int view : row.views) match.setSupportView(view);
    for (const W::Reason wait : row.waits) match.set(wait);
    match.isFirstRound = row.isFirstRound;
    EXPECT_EQ(match.getWaitMatchView(row.match), row.view);
    EXPECT_EQ(match.getWaitState(), row.state) << row.view;
  }
}

TEST_F(PackageData, NewRoundResetsTheLastOne) {
  HandData match;
  EXPECT_EQ(match.getSelfSeat(), 1) << "The default seat is needed to place the other players.";
  // Seat 0 is a real seat and must not be mistaken for an unknown one, which gives 1.
  match.ownSeatNumber = 0;
  EXPECT_EQ(match.getSelfSeat(), 0);

  constexpr const char* kAward = "<award DataID='7' Count='2' measure='个' name='金币'/>";
  match.updateMyPeakAwards(kAward);
  EXPECT_TRUE(match.roundPeakAwards.empty()) << "The game has no view for this award.";
  match.waitReasons.setSupportView(MATCH_VIEW_PEAK);
  // Only the first text holds an award. The empty text and the one without an element must neither
  // add an entry nor remove the one that is there.
  for (const char* xml : {kAward, "", "no element"}) match.updateMyPeakAwards(xml);
  ASSERT_EQ(match.roundPeakAwards.size(), 1u);
  EXPECT_EQ(match.roundPeakAwards[0]["count"], "2");
  match.updateSpinAndGoInfo("<spin id='3' delay='5' SchemeID='9'/>");
  // An empty text keeps the earlier info. The attribute SchemeID is found under the key schemeID_.
  match.updateSpinAndGoInfo("");
  EXPECT_EQ(match.spinAndGoInfo["schemeID_"], "9");

  match.ownHandResult = HandData::Win;
  for (const auto wait : {MatchWaits::Addon, MatchWaits::Peak}) match.waitReasons.set(wait);
  // The end of a round must not drop the wait for the peak award. It takes resetGame() to remove
  // that wait and the awards themselves.
  match.resetRound();
  EXPECT_EQ(match.ownHandResult, HandData::Draw);
  EXPECT_EQ(match.waitReasons.getWaitState(), MatchWaits::Peak);
  match.resetGame();
  EXPECT_EQ(match.waitReasons.getWaitState(), MatchWaits::FirstRound);
  EXPECT_TRUE(match.roundPeakAwards.empty());

  match.isInWaitState = false;
  EXPECT_EQ(match.getMatchViewId(), MATCH_VIEW_PLAY);
  // The error wins although the match is not in a wait state.
  match.setErrExit();
  EXPECT_EQ(match.getMatchViewId(), MATCH_VIEW_ERROR_EXIT);
}

TEST_F(PackageData, PlayerIsWarnedOnceBeforeTheTimeEnds) {
  hall().run();
  HandData match;
  // One call of countDownTime() goes from 126 to 125, the time of the warning, which is 2 * 60 + 5
  // seconds. Setting warningSecondsLeft to 0 afterwards keeps the warning from coming again.
  match.secondsLeft = 126;
  match.warningSecondsLeft = 125;
  match.countDownTime();
  EXPECT_TRUE(waitForNode("Text_text", "比赛限定时间剩余2分钟5秒，请注意抓紧时间"));
  EXPECT_EQ(match.warningSecondsLeft, 0);
}

TEST_F(PackageData, UnknownInfoIsRequestedOnce) {
  UserInfo user;
  std::string requested;
  user.requestValue = [&](const UserInfo::ValueKey& key) {
    requested += std::to_string(key.id) + " ";
  };
  const UserInfo::ValueKey grow{UserInfo::GROW, 7};
  // Both calls find nothing, but just the first one sends a request. The id 0 below gives 0
  // without any request.
  for (int i = 0; i < 2; ++i) EXPECT_TRUE(user.getUserInfo(grow).isNull());
  EXPECT_EQ(user.getUserInfo({UserInfo::GROW, 0}), 0);
  EXPECT_EQ(requested, "7 ");
  user.onUserInfoChange(grow, 40);
  EXPECT_EQ(user.getUserInfo(grow), 40);
  // The list of values is shorter than the list of ids. Id 7 gets 41, and id 8, which has no
  // value, must count as 0.
  user.setUserData({{"playerId", 5},
                    {"gold", 900},
                    {"growId", Value::list({7, 8})},
                    {"growValue", Value::list({41})}});
  EXPECT_EQ(user.getGrowCount(Grow::GOLD), 900);
  EXPECT_EQ(user.getGrowCount(7), 41);
  EXPECT_EQ(user.getGrowCount(8), 0);

  // Here the count comes before the type, while addWare() takes the type before the count. Ware 5
  // now has 3 of type 1 and gets 9 of type 2.
  user.onUserInfoChange({UserInfo::WARE, 5}, 3, 1);
  user.addWare(5, 2, 9);
  EXPECT_EQ(user.getUserInfo({UserInfo::WARE, 5}), 3)
      << "This must be the count of the first type.";
  // addWare() sets the count instead of adding to it. Type 1 drops from 3 to 0, and the sum over
  // both types is 9, not 12.
  user.addWare(5, 1, 0);
  EXPECT_EQ(user.getWareCount(5), 9);
  user.setMaxScore(9);
  user.setMaxScore(5);
  user.reset();
  EXPECT_FALSE(user.isLogin());
  EXPECT_EQ(user.getWareCount(5) + user.getGrowCount(7), 0);
  EXPECT_EQ(user.getMaxScore(), 9) << "The highest score must stay.";
}

TEST_F(PackageData, EnteringAMatchRemovesOthers) {
  StartedMatches started;
  for (int id = 1; id <= 3; ++id) {
    MatchData match;
    match.matchId = id;
    match.tourneyId = 10 * id;
    // The player has asked to enter matches 1 and 2 but not match 3. This is why removeOthers(2)
    // removes the first and keeps the third.
    match.hasAskedToEnter = id != 3;
    match.hasReceivedAward = id == 1;
    started.add(match);
  }
  EXPECT_TRUE(started.hasOtherUnfinished(20)) << "The third match has started, too.";
  // Match 1 must survive a call with the id 0.
  started.removeOthers(0);
  ASSERT_TRUE(started.findByTourney(10));
  started.removeOthers(2);
  EXPECT_FALSE(started.find(1));
  EXPECT_TRUE(started.find(2) && started.find(3));
  started.remove(3);
  EXPECT_FALSE(started.hasOtherUnfinished(20));
}

}  // namespace
