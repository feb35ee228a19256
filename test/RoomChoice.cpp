// The room selection: the order of the rooms, the reasons why a player can't enter, and where
// leaving a room leads.
#include <zip.h>

#include "engine/file/Files.h"
#include "engine/ui/ListView.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/TopicData.h"
#include "module/hall2/script/data/WelfareData.h"
#include "module/kelpora/script/room/ZoneEntry.h"
#include "module/kelpora/script/selection/Greeting.h"
#include "module/kelpora/script/selection/KelporaMatchSelectSceneController.h"
#include "module/sdk/VQSDK.h"
#include "test/Approved.h"
#include "test/HallFixture.h"

namespace {

// Starts each test in the room selection, sets the player's progress directly in the client's
// data, and then taps buttons, sends events or changes the replies of the test servers. The checks
// look at what follows: the view or tip that appears, the room entered, or how often enter_game
// was requested. SetUp leads from the lobby into the selection, switchView moves between its views
// at a pace at which taps are accepted, and classicRooms and package turn a list and an archive
// into strings for the tests.
class RoomChoice : public HallFixture {
 protected:
  void SetUp() override {
    HallFixture::SetUp();
    press("kelpora");
    ASSERT_TRUE(waitForNode("Button_classical", "*", 20));
    runFor(0.5);
  }
  static void setProgress(int64_t cannon, int64_t level, int64_t vip = 2) {
    data().player.setGrow(Grow::KELPORA_GROW_GUNMAX, cannon);
    data().player.setGrow(Grow::KVOR_PLAYER_LV, level);
    data().player.setGrow(Grow::VIP, vip);
  }
  static void switchAllOn() {  // also functions that the test servers don't have
    Value functions = Value::list();
    for (int i = 0; i < 54; ++i) functions.push(1);
    data().switches.setFuncs(functions);
  }
  // Opens another view, and waits until it accepts taps. Earlier ones are ignored, as they may have
  // been meant for the view before.
  void switchView(const char* button) {
    press(button);
    runFor(0.4);
  }
  // Lists the rooms in their order, with a space after each row. The caller counts these spaces as
  // rooms, so the descriptions themselves must contain none. It presses the back button before it
  // returns, so it can be called repeatedly.
  std::string classicRooms() {
    switchView("Button_classical");
    EXPECT_TRUE(waitForNode("ListView_1"));
    std::string titles;
    const auto& list = dynamic_cast<ListView&>(*findVisible("ListView_1"));
    for (size_t i = 0; i < list.count(); ++i)
      titles += list.row(i).child("Button_play").describeSelf() +
                list.row(i).child("Button_play/Image_title").describeSelf() + " ";
    switchView("Button_back");
    return titles;
  }
  std::string package(const char* file) {
    const std::string path = files().writableFolder() + "made.zip",
                      version = R"({"major": 3, "minor": 12})";
    // zip_open with ZIP_CREATE would open an archive left by an earlier call, and the new one
    // would then contain the old entry too.
    std::filesystem::remove(path);
    zip_t* zip = zip_open(path.c_str(), ZIP_CREATE, nullptr);
    // The 0 in zip_source_buffer leaves the buffer to the caller. libzip reads it only in
    // zip_close, so version has to live until then.
    zip_file_add(zip, file, zip_source_buffer(zip, version.data(), version.size(), 0), 0);
    zip_close(zip);
    return *files().read(path);
  }
};

TEST_F(RoomChoice, RoomForThePlayersCannonComesFirst) {
  // Level and cannon decide together. At level 9, cannon 500 only moves xsyc from the first to the
  // sixth place. At level 10, cannon 299 still has it first, and 300 removes it.
  const struct {
    int cannon, level;
    std::vector<const char*> titles;
  } cases[] = {{499, 9, {"xsyc", "shyj", "title1", "ldls", "title1", "dnlg", "hyjq"}},
               {500, 9, {"shyj", "title1", "ldls", "title1", "dnlg", "xsyc", "hyjq"}},
               {299, 10, {"xsyc", "shyj", "title1", "ldls", "title1", "dnlg", "hyjq"}},
               {300, 10, {"shyj", "title1", "ldls", "title1", "dnlg", "hyjq"}},
               {5000, 10, {"title1", "dnlg", "ldls", "title1", "shyj", "hyjq"}}};
  for (const auto& [cannon, level, titles] : cases) {
    setProgress(cannon, level);
    const std::string rooms = classicRooms();
    size_t position = 0, count = 0;
    for (const char* title : titles) {
      // Searching from position + 1 makes each title come after the one before, so the repeated
      // title1 has to be found at two places.
      position = rooms.find(title, position + 1);
      ASSERT_NE(position, rooms.npos) << cannon << ": " << title << " in " << rooms;
    }
    for (const char letter : rooms) count += letter == ' ';
    EXPECT_EQ(count, titles.size()) << rooms;
  }
}

TEST_F(RoomChoice, RefusedPlayerSeesReason) {
  // Some cases sit just below a limit, such as 2999 of 3000. Zone 9 shows the order of the checks:
  // with cannon 50 and vip 0 the cannon is named, and with 100 the membership.
  const struct {
    int zone, cannon, level, vip;
    const char* why;
  } cases[] = {
      {3, 500, 15, 2, "1000倍率解锁雷电龙神"}, {1, 300, 10, 2, "您已不是新手啦，去更高的场次"},
      {7, 200, 10, 0, "您还不是会员！"},       {9, 50, 10, 0, "您的炮倍不足100，请先升级炮倍。"},
      {9, 100, 10, 0, "您的会员等级不足！"},   {12, 2999, 10, 0, "炮倍不足3000倍"},
      {10, 300, 10, 0, "金币不足50万"}};
  for (const auto& [zone, cannon, level, vip, why] : cases) {
    setProgress(cannon, level, vip);
    enterZone(*director().getRunningScene(), zone);
    EXPECT_TRUE(waitForTip(why)) << zone;
  }
  // Refusals are decided in the client, so after all these attempts no request may have gone out.
  EXPECT_EQ(requestCount("enter_game"), 0);
}

TEST_F(RoomChoice, LeavingARoomReturnsToItsList) {
  constexpr int kRaceOver = 2, kPrice = 20;
  testServers->game.playerFacts.set("goldRace", kRaceOver);
  // With 19 diamonds the dialog about the lack of them appears and is cancelled. With 20 the loop
  // stops before that step, as the player is on the way into the room.
  for (const int diamonds : {kPrice - 1, kPrice}) {
    data().player.setGrow(Grow::DIAMOND, diamonds);
    switchView("Button_sports");
    press("But_challenge");
    press("Button_take");
    if (diamonds == kPrice) break;
    press("lackofdiamond/Button_cancel");
    switchView("Button_back");
  }
  ASSERT_TRUE(waitUntil([] { return roomEntry().isInRoom(); }, 20));
  EXPECT_EQ(mainController().curZoneId, 5);
  runFor(1);
  roomEntry().leave();
  EXPECT_TRUE(waitForNode("PvpSelectView", "*", 20)) << visibleTree();
  switchView("Button_back");
  press("Button_play");
  ASSERT_TRUE(waitUntil([] { return roomEntry().isInRoom(); }, 20))
      << "The button must lead directly into the best room.";
  EXPECT_EQ(mainController().curZoneId, 2);
}

// The back button has the same position in all views, and so have the cards. So a quick second tap
// must not act on the next view.
TEST_F(RoomChoice, SecondTapDoesNotActOnNextView) {
  // The position is taken once, before the first tap. The second touch follows 0.15 seconds later
  // at the same pixel, even if another view is there by then.
  const auto tapTwice = [this](const char* button) {
    const Vec2 position = middlePixel(*findVisible(button));
    for (int tap = 0; tap < 2; ++tap) {
      director().touchDown(0, position);
      runFor(0.05);
      director().touchUp(0, position);
      runFor(0.1);
    }
    runFor(1);
  };
  tapTwice("Button_classical");
  EXPECT_TRUE(findVisible("ListView_1")) << visibleTree();
  EXPECT_EQ(requestCount("enter_game"), 0);
  tapTwice("Button_back");
  EXPECT_TRUE(findVisible("Button_classical")) << "The second tap must not lead to the lobby.";
}

// If a reply is lost with the connection, the view sends its request again.
TEST_F(RoomChoice, ArenaFillsAfterReconnection) {
  // The empty reply keeps the expected text from appearing. The handler is removed while the
  // server is stopped, so a full reply can come only to a request sent after the reconnection, and
  // the test presses nothing to cause one.
  testServers->game.handlers["fish_match_info"] = [](const Value&, Value) {
    return Value::record();
  };
  switchView("Button_sports");
  EXPECT_FALSE(waitForNode("But_challenge", "免费挑战", 0.5));
  testServers->game.stop();
  testServers->game.handlers.erase("fish_match_info");
  runFor(0.5);
  testServers->game.start();
  EXPECT_TRUE(waitForNode("But_challenge", "免费挑战", 20)) << visibleTree();
}

TEST_F(RoomChoice, NewPlayerIsLedIntoHisFirstRoom) {
  vqsdk().sendToGame("KVOR_FIRST_ENTER_GAME");
  EXPECT_TRUE(waitForNode("Image_shou"));
  EXPECT_TRUE(waitUntil([] { return roomEntry().isInRoom(); }, 20))
      << "After a while, the player must enter without a tap.";
  EXPECT_EQ(requestCount("enter_game"), 1);
}

TEST_F(RoomChoice, AdvertLeadsToItsRoom) {
  setProgress(100, 10);
  hall().showAdJump("jinPaiGui", {});
  EXPECT_TRUE(waitForNode("Button_unlock")) << "The player must see what he needs.";
  setProgress(5000, 10);
  hall().showAdJump("jinPaiGui", {});
  EXPECT_TRUE(waitUntil([] { return roomEntry().isInRoom(); }, 20));
}

TEST_F(RoomChoice, RequiredIdentityCheckCannotBeClosed) {
  // SetUp has already entered the selection, so the test returns to the lobby and sets the
  // identity fields before it enters again. The pause is needed as the lobby takes one tap a
  // second.
  mainController().backToHallforOriginal();
  runFor(1.2);
  data().player.setPlayer({{"realNameState", 0}, {"realNameWindow", 2}});
  press("kelpora");
  ASSERT_TRUE(waitForNode("CertificationLayer", "*", 20)) << visibleTree();
  director().handleKey(Key::Back);
  runFor(0.2);
  EXPECT_TRUE(findVisible("CertificationLayer"));
}

// The windows open one after the other, and each only once.
TEST_F(RoomChoice, NewsIsShownHereIfThereIsNoLobby) {
  data().player.setPlayer({{"versionPop", 1},
                           {"replenishGoldInfo", {{"push", 1}, {"inform", 1}, {"gold", 500000}}},
                           {"privilegeAuthPopupInfo", {{"popupPrivilegeAuth", 1}}}});
  data().welfare.isFirst = true;
  showWelcomeWindows();
  for (const char* window : {"UpdateTipsLayer", "PrivilegeGold", "VipCerView"}) {
    ASSERT_TRUE(waitForNode(window)) << visibleTree();
    hall().getView(window)->removeSelf();
  }
  EXPECT_FALSE(data().welfare.isFirst) << "The offers of the lobby must follow.";
  // False means that there is nothing left to show, as the membership window has already been open
  // once.
  EXPECT_FALSE(showVipNews());
}

TEST_F(RoomChoice, CannonLevelGivesItsRewardsHereToo) {
  const Value gifts = Value::list({{{"growId", Value::list({100010, 1000104})},  // unlocks a skill
                                    {"growValue", Value::list({20, 1})}}});
  runFor(1);  // otherwise the totals of the login would count as including the reward
  const int64_t gold = data().player.count(Grow::GOLD);
  vqsdk().sendToGame("fish_cannon_upgrade", {{"upgradeAwardId", Value::list({100010, Grow::GOLD})},
                                             {"upgradeAwardCount", Value::list({5, 1000})},
                                             {"giftList", gifts}});
  // The upgrade award has 5 of item 100010 and the gift another 20, and the window must show them
  // as one sum, x25.
  EXPECT_TRUE(waitForNode("CurrentAwardView", "*x25*")) << visibleTree();
  EXPECT_EQ(data().player.count(Grow::GOLD), gold + 1000);
}

TEST_F(RoomChoice, TopicNeedsCannonLevelAndPackage) {
  switchAllOn();
  setProgress(799, 10);
  EXPECT_FALSE(findVisible("Button_activetopic"));
  setProgress(800, 10);
  EXPECT_TRUE(findVisible("Button_activetopic"));
  data().eventTopics.update(EventTopic::Main,
                            {{"topicActiveVersion", "3.12"}, {"topicActiveGroup", 1}});
  // Nothing is served for this version yet, so the download fails and the button has to offer it
  // again.
  press("Button_activetopic");
  EXPECT_TRUE(waitForTip("下载失败"));
  EXPECT_TRUE(waitForNode("Button_activetopic/Text_state", "点击下载"));
  // The path contains the version announced above, 3.12, and the packed version.json states the
  // same as major 3 and minor 12.
  testServers->servedFiles["/files/activetopic/3.12/update.zip"] =
      package("module/activetopic/version.json");
  setServerReply("active_topic_info", "ACTIVE_TOPIC_INFO_SUCC_ACKC", {{"topicActiveGroup", 1}});
  runFor(1.2);
  // Polling only the game server holds the download at 0% while the game connection goes on. Both
  // are polled again below, after the back button was refused.
  pollServers = [this] { testServers->game.poll(); };  // the web server is slow
  press("Button_activetopic");
  EXPECT_TRUE(waitForNode("Button_activetopic/Text_state", "0%"));
  press("Button_back");
  EXPECT_TRUE(waitForTip("游戏下载中，请稍后！！！")) << "Leaving would cancel the download.";
  pollServers = [this] { testServers->poll(); };
  EXPECT_TRUE(waitForNode("Text_title", "主题活动")) << visibleTree();
}

// Each control is pressed twice, as players do, whatever it opens.
TEST_F(RoomChoice, EverythingCanBePressed) {
  frameSeconds = 0.1;
  for (const auto& [view, name] : {std::pair(SelectionPage::Home, "PatternSelectView"),
                                   {SelectionPage::Classical, "matchSelectView"},
                                   {SelectionPage::Pvp, "PvpSelectView"},
                                   {SelectionPage::DragonHalls, "DragonSelectView"},
                                   {SelectionPage::SpecialZones, "SpecialSelectView"}}) {
    Approved approved(testServers->game);
    ButtonWalker things(
        [this, view = view] {
          mainController().backToHallforOriginal();
          runFor(1.2);  // the lobby's games take one tap a second
          press("kelpora");
          ASSERT_TRUE(waitForNode("Button_classical", "*", 20)) << visibleTree();
          transferView(view);
          runFor(1);
        },
        [] { return director().getRunningScene(); });
    approved.recordScreen(*director().getRunningScene());
    while (things.next()) {
      if (view != SelectionPage::Home &&
          (things.name().starts_with("btn_") || things.name().starts_with("iv_")))
        continue;  // the bar on top is the same in all
      approved.preparePress();
      if (!things.press()) continue;
      runFor(0.6);
      approved.recordPress(things.name());
      // The second press comes after the record, so its effect isn't compared with the file. It
      // only has to cause no errors, which are collected after both presses.
      things.press();
      runFor(0.3);
      EXPECT_EQ(takeErrors(), "") << things.name();
    }
    approved.compareWithFile("RoomChoice", name);
  }
}

TEST_F(RoomChoice, SiblingGameIsInstalledOnlyIfComplete) {
  const std::string archivePath = "/files/vdq/3.12/update.zip",
                    installed = "update/module/vdq/version.json";
  data().player.setPlayer({{"smallGameVersion", "3.12"}});
  switchAllOn();
  const auto fetch = [this] {
    runFor(1.2);
    press("Button_specail");
  };
  fetch();
  EXPECT_TRUE(waitForTip("下载失败"));
  // An entry that leads out of the target folder must make the extraction fail with a logged
  // error.
  testServers->servedFiles[archivePath] = package("../escaped.json");
  fetch();
  EXPECT_TRUE(waitForTip("解压失败"));
  EXPECT_NE(takeErrors(), "");
  testServers->servedFiles[archivePath] = package("module/vdq/version.json");
  fetch();
  // Closing the window must end the download even though the archive is complete this time. The
  // missing file also shows that neither failed attempt before installed anything.
  press("VDQLoadingView/Button_close");
  runFor(1);
  EXPECT_FALSE(hall().downloader);
  EXPECT_FALSE(files().exists(installed));
  fetch();
  EXPECT_TRUE(waitForTip("活动尚未开放"))
      << "The resources are installed, but the program doesn't contain this game.";
  EXPECT_TRUE(files().exists(installed));
}

}  // namespace
