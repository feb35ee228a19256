// The games of the lobby: their state, their download, and the adverts next to them.
#include <zip.h>

#include "engine/file/Files.h"
#include "engine/file/Json.h"
#include "engine/ui/PageView.h"
#include "module/hall2/script/managers/GameItemManager.h"
#include "test/HallFixture.h"

namespace {

// Tests how the lobby decides whether a game can be started, has to be downloaded or is closed,
// and how its pages of games and adverts move. A test puts files into testServers, pushes a list
// of games with offer, and taps a game by its name. The lobby then downloads, checks the
// signature, installs and starts, while hall().downloader is set as long as a download runs. What
// is installed stays for the later steps of a test, so their order matters.
class HallGames : public HallFixture {
 protected:
  // The gameId is 901 for whatever name is given, which is why the tip about a game that the
  // program lacks ends in 901.
  static Value game(const char* name, int major, int minor, int tag = 0) {
    return {{"gameId", 901},  {"gameName", name}, {"gameOpen", 1},
            {"major", major}, {"minor", minor},   {"tag", tag}};
  }
  void offer(const Value& game) {
    pushFromServer("GAMES_ACKC",
                   {{"games", Value::list({game, {{"gameId", 902}, {"gameName", "other"}}})}});
  }
  std::string package() {
    const std::string path = files().writableFolder() + "made.zip",
                      version = R"({"major": 2, "minor": 3})";
    // ZIP_CREATE opens an archive that exists already, and adding the same name to it again would
    // fail.
    std::filesystem::remove(path);
    zip_t* zip = zip_open(path.c_str(), ZIP_CREATE, nullptr);
    // The source refers to the buffer of version without copying it, so version has to live until
    // zip_close, which writes the archive. Only after that can the file be read.
    zip_file_add(zip, "module/cards/version.json",
                 zip_source_buffer(zip, version.data(), version.size(), 0), 0);
    zip_close(zip);
    return *files().read(path);
  }
};

TEST_F(HallGames, StatusDependsOnVersionsAndServer) {
  using Status = GameItemManager::GameStatus;
  // Version 2.1 counts as installed. An offer of 2.0 doesn't lead back to the older version, while
  // 2.3 and 3.0 need an update, and "dice", which has no such file, a download. A closed game, tag
  // 4 and the name "hall" give NOTOPEN whatever the versions are.
  files().writeJson("update/module/cards/version.json", {{"major", 2}, {"minor", 1}});
  Value closed = game("cards", 2, 1);
  closed.set("gameOpen", 0);
  const struct {
    Value game;
    Status status;
  } cases[] = {{game("cards", 2, 1), Status::NORMAL},     {game("cards", 2, 0), Status::NORMAL},
               {game("cards", 2, 3), Status::UPDATE},     {game("cards", 3, 0), Status::UPDATE},
               {game("dice", 1, 0), Status::DOWNLOAD},    {game("hall", 6, 0), Status::NOTOPEN},
               {game("cards", 2, 1, 4), Status::NOTOPEN}, {closed, Status::NOTOPEN}};
  for (const auto& [game, status] : cases)
    EXPECT_EQ(GameItemManager(game).checkStatus(), status) << describe(game);
}

TEST_F(HallGames, MissingPackageIsDownloaded) {
  const std::string archivePath = "/files/cards/2.3/update.zip";
  offer(game("cards", 2, 3));
  press("cards");
  ASSERT_TRUE(waitForNode("Image_download"))
      << "The server has no package, so the game must still be marked as missing.";
  EXPECT_FALSE(hall().downloader);

  testServers->servedFiles[archivePath] = package();
  // A signature that doesn't match must stop the installation although the package itself is
  // complete.
  testServers->servedFiles[archivePath + ".sig"] = "nobody's";
  runFor(1);
  press("cards");
  EXPECT_TRUE(waitForNode("Text_desc", "下载失败"));
  EXPECT_EQ(takeErrors(), "temp/cards.zip: the signature doesn't match update_key.pem\n");

  testServers->servedFiles.erase(archivePath + ".sig");
  runFor(1);
  press("cards");
  // Pressed while the download of "cards" still runs, so the lobby must refuse with a tip and let
  // the download go on to its end.
  press("other");
  EXPECT_TRUE(waitForTip("游戏下载中，请稍后！！！"));
  EXPECT_TRUE(waitForTip("无此游戏：901"))
      << "The resources are installed, but the program doesn't contain this game.";
  EXPECT_FALSE(hall().downloader);
  EXPECT_FALSE(findVisible("Image_download"));

  // For a newer version only the changes are downloaded, or the whole package if the server doesn't
  // have them.
  for (const char* newer : {"/files/cards/2.4/2.3/update.zip", "/files/cards/2.4/update.zip"}) {
    // Replaces all served files, so just one of the two addresses has a package in each pass.
    testServers->servedFiles = {{newer, package()}};
    // package() names version 2.3 inside, so 2.3 is still what is installed after the first pass,
    // and the same offer of 2.4 needs an update again in the second.
    offer(game("cards", 2, 4));
    runFor(1);
    press("cards");
    EXPECT_TRUE(waitUntil([&] { return testServers->downloadCounts[newer] > 0; })) << newer;
    // The download has to end before the next pass replaces the served files and offers the game
    // again.
    EXPECT_TRUE(waitUntil([&] { return !hall().downloader; }));
  }
}

TEST_F(HallGames, GameStartsIfItsUpdateIsMissing) {
  const std::string archive = "/files/kelpora/7.2/update.zip", page = "<html>";
  const auto enters = [this](const char* server) {
    // Fetched in each pass, so that the change to testServers->config before the last one takes
    // effect.
    fetchConfig();
    offer({{"gameId", 100}, {"gameName", "kelpora"}, {"gameOpen", 1}, {"major", 7}, {"minor", 2}});
    press("kelpora");
    EXPECT_TRUE(waitUntil([] { return !mainController().isHall(); })) << server;
    mainController().backToHallforOriginal();
    runFor(0.5);
  };
  enters("reports a missing update");
  // The page is served for both the package and its signature, as by a server that answers each
  // request with a page instead of an error.
  testServers->servedFiles = {{archive, page}, {archive + ".sig", page}};
  enters("sends a web page instead");
  testServers->config.at("hall").erase("where");
  enters("names no address for updates");
  EXPECT_EQ(testServers->downloadCounts[archive + ".sig"], 2);
  // One line for three passes: a missing update or address is no error, but a package that its
  // signature doesn't match is. The game starts in each case.
  EXPECT_EQ(takeErrors(), "temp/kelpora.zip: the signature doesn't match update_key.pem\n");
}

TEST_F(HallGames, UpdateWindowCanBeClosed) {
  const auto ends = [this](const Value& game, const char* text) {
    hall().open("showUpdateView", game);
    EXPECT_TRUE(waitForNode("Text_desc", text));
    press("GameUpdateView/Button_close");
    runFor(0.2);
    EXPECT_FALSE(findVisible("GameUpdateView"));
  };
  // Tag 4 means that the game isn't open. Without the tag the window tries a download, which fails
  // because the server has no such package.
  ends(game("cards", 1, 0, 4), "游戏暂未开启");
  ends(game("cards", 1, 0), "下载失败");
}

TEST_F(HallGames, PageShowsFourGames) {
  Value games = Value::list();
  for (int i = 0; i < 5; ++i)
    games.push({{"gameId", 901 + i}, {"gameName", "game" + std::to_string(i)}});
  pushFromServer("GAMES_ACKC", {{"games", games}});
  auto& pages = dynamic_cast<PageView&>(*findVisible("PageView_games"));
  // Five games at four per page leave one for the second page.
  ASSERT_EQ(pages.count(), 2u);
  const Vec2 middle = pages.convertToWorldSpace({400, 180});
  const auto swipe = [&](float points) {
    // Touches are given in points of the frame, not of the design, so the start is converted and
    // the distance is applied after that.
    const Vec2 from = director().designToFrame().apply(middle);
    director().touchDown(0, from);
    for (int i = 1; i <= 4; ++i) {
      director().touchMove(0, {from.x, from.y - points * float(i) / 4});
      runFor(0.1);
    }
    // The finger rests before it is lifted, so the distance decides about the page and not the
    // speed: 9 points are too few, 14 are enough.
    runFor(0.5);
    director().touchUp(0, {from.x, from.y - points});
    runFor(1);
    return pages.currentIndex();
  };
  EXPECT_EQ(swipe(9), 0u);
  EXPECT_EQ(swipe(14), 1u);
  EXPECT_EQ(swipe(14), 1u) << "There is no third page.";
  EXPECT_EQ(swipe(-14), 0u);
}

TEST_F(HallGames, AdvertsAreShownInTurn) {
  const auto show = [this](const Value& adverts) {
    testServers->servedFiles["/files/ad_config.json"] = "{\"adList\":" + toJson(adverts) + "}";
    // The lobby is built anew so that it shows the adverts just written to ad_config.json.
    hall().replaceScene("HallView");
    runFor(1);
  };
  const auto priority = [](int of) {
    return Value{{"priority", of}, {"image", "ad_first.png"}, {"jump", "vip"}};
  };
  show(Value::list());
  EXPECT_FALSE(findVisible("Panel_notice"));
  show(Value::list({priority(1), priority(10)}));
  auto& two = dynamic_cast<PageView&>(*findVisible("PageView_1"));
  // The first five seconds bring the second advert, the next five lead back from the last to the
  // first.
  runFor(5);
  EXPECT_EQ(two.currentIndex(), 1u);
  runFor(5);
  EXPECT_EQ(two.currentIndex(), 0u);
  tap(two);
  EXPECT_TRUE(waitForNode("VipView"));

  Value outside = priority(5);
  // A picture whose name leads out of its folder must be refused with an error. As it belongs to
  // the only advert, the whole panel stays away.
  outside.set("image", "../escaped.png");
  show(Value::list({outside}));
  EXPECT_NE(takeErrors(), "");
  EXPECT_FALSE(findVisible("Panel_notice")) << "An advert without a picture must not be shown.";

  Value missing = priority(5);
  missing.set("image", "missing.png");
  testServers->servedFiles["/files/missing.png"] = "<html>";  // some servers don't send an error
  show(Value::list({missing}));
  EXPECT_NE(takeErrors(), "");
  EXPECT_FALSE(findVisible("Panel_notice"));
}

}  // namespace
