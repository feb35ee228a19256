// Special catches and the bonus games that show what they have won, in a room of the test server.
// However a bonus game ends, nothing may stay hidden, and the displayed totals have to match those
// of the server.
#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/weapons/GoldenEggs.h"
#include "module/sdk/pb/Cmd.h"
#include "peer/room/RoomServer.h"
#include "test/HallFixture.h"

namespace {

class SpecialCatches : public HallFixture {
 protected:
  void enter(int guests) {
    testServers->game.playerFacts.set("guests", guests);
    roomEntry().enter({Kelpora::kId, 1});
    ASSERT_TRUE(waitUntil([] { return Room::current() && Room::current()->ownSeat(); }, 30));
    ASSERT_TRUE(waitUntil(
        [&] { return std::ranges::count(server().seats, true, &Seat::isBot) == guests; }, 120));
    for (const int id : {Grow::KELPORA_GROW_ICE, Grow::DIAMOND, Grow::KELPORA_GROW_LOCK})
      server().inventory(own())[id] = data().player.count(id);
    runFor(5);
  }
  using Seat = RoomServer::Seat;
  RoomServer& server() { return *testServers->rooms.anyRoom(); }
  Seat& own() { return *server().firstPlayerSeat(); }

  // Closes the window with won prizes as soon as it opens, and counts it.
  void closePrizes() {
    Node* list = view("CurrentAwardView");
    if (!list) return;
    list->removeFromParent();
    ++shownLists_;
  }
  int shownLists_ = 0;

  bool waitForServerGold(const Seat& seat, double seconds = 40) {
    return waitUntil(
        [&] {
          closePrizes();
          Room* room = Room::current();
          const SeatRecord* shown = room ? room->seat(seat.number) : nullptr;
          return shown && shown->purse().amount() == server().gold(seat) &&
                 shown->purse().shownAmount() == server().gold(seat);
        },
        seconds);
  }
  void expectItemsAgree(const std::string& when) {
    for (const auto& [id, count] : server().inventory(own()))
      if (id != Grow::GOLD && data().player.count(id) != count)
        ADD_FAILURE() << when << ": " << id << " is " << data().player.count(id) << ", not "
                      << count;
  }
  // Caught fish that are still displayed, for example because a black hole pulls them in.
  static size_t displayedCaughtFish() {
    const FishField& field = *Room::current()->part<FishField>();
    size_t fish = 0;
    for (const auto& child : field.getChildren())
      fish += dynamic_cast<const Fish*>(child.get()) != nullptr;
    return fish - field.allFish().size();
  }
};

// Whether a window shows the prizes at the end of a bonus game: always, only if it was interrupted,
// or depending on what the server has drawn.
enum class Lists { Always, IfCutShort, Perhaps };
// `needs` is the field of the server's message without which there is nothing to show.
struct Play {
  int kind;
  const char *popup, *needs = "";
  Lists lists = Lists::Always;
};
const Play kPlays[] = {{100, "popupOctopusPlay", "itemGroup"},
                       {54, "popupSmashGoldenEggs", "", Lists::IfCutShort},
                       {98, "popupGiantKunPlay", "starId"},
                       {74, "popupCornucopiaZhuanPan", "lotteryId"},
                       {39, "Deposit"},
                       {48, "popupconchdice", "", Lists::Perhaps},
                       {49, "popupDragonKindPlay", "conchDrop"},
                       {84, "popupAncientStart", "conchDrop"},
                       {83, "popupDragonSoaring", "conchDrop"},
                       {89, "popupYaoChiShenDiPlay", "godId", Lists::Perhaps},
                       {92, "popupNvWaSecretSeaZP", "nuwaSpiritRate"}};

class EveryBonusGame : public SpecialCatches, public testing::WithParamInterface<Play> {
 protected:
  // Taps everything that can be tapped, again and again. The bonus game may close itself meanwhile.
  void tapEverything() {
    for (int i = 0; i < 60; ++i) {
      const Ref<Node> popup(findPopup(GetParam().popup));
      if (!popup) return;
      for (Node* control : tappableNodes(*popup)) {
        const Ref<Node> controlRef(control);
        if (controlRef->getName() != "Button_close" && popup->getParent()) tap(*controlRef);
      }
      runFor(0.5);
    }
  }
  // Checks that the displayed totals match those of the server, and that nothing is hidden.
  void expectPaid(const std::string& when) {
    EXPECT_TRUE(waitUntil(
        [&] {
          return std::ranges::none_of(own().temporaryState.fields(), [](const Field& field) {
            return field.name.starts_with("dice");
          });
        },
        20))
        << when << ": the server still waits for a bet";
    EXPECT_TRUE(waitForServerGold(own()))
        << when << ": " << Room::current()->ownSeat()->purse().shownAmount() << ", not "
        << server().gold(own());
    EXPECT_TRUE(waitUntil(
        [&] {
          closePrizes();
          return std::ranges::all_of(server().inventory(own()), [](const auto& count) {
            return data().player.displayedCount(count.first) == data().player.count(count.first);
          });
        },
        20))
        << when << ": some items stay hidden";
    expectItemsAgree(when);
    EXPECT_EQ(takeErrors(), "") << when;
  }
};

TEST_P(EveryBonusGame, IsPaidOnceHoweverItEnds) {
  enter(0);
  const Play& play = GetParam();
  const struct {
    const char* description;
    std::function<void()> interrupt;
    int catches = 1;
    bool isCutShort = false;
  } cases[] = {
      {"no input", [] {}},
      {"tapped", [&] { tapEverything(); }},
      {"back key",
       [&] {
         director().handleKey(Key::Back);
         runFor(0.2);
       }},
      {"closed from outside", [] { closeAllPopup(); }, 1, true},
      {"a second catch", [&] { server().catchFishOfKind(own(), play.kind); }, 2},
      {"in the background",
       [&] {
         director().enterBackground();
         runFor(1);
         director().enterForeground();
       },
       1, true},
      {"a lost connection",
       [&] {
         testServers->game.stop();
         runFor(0.1);
         testServers->game.start();
         ASSERT_TRUE(
             waitUntil([] { return Room::current() && !Room::current()->awaitsState(); }, 30));
       },
       1, true},
  };
  for (const auto& row : cases) {
    ASSERT_TRUE(Room::current() && testServers->rooms.anyRoom())
        << row.description << visibleTree();
    shownLists_ = 0;
    ++Room::current()->ownSeat()->lastShotAt;  // a player who doesn't shoot would lose his seat
    server().catchFishOfKind(own(), play.kind);
    ASSERT_TRUE(waitUntil([&] { return findPopup(play.popup); }, 20)) << row.description;
    runFor(1);
    row.interrupt();
    const auto isOver = [&] {
      return !findPopup(play.popup) && Room::current()->part<GoldenEggs>()->getChildren().empty();
    };
    EXPECT_TRUE(waitUntil(isOver, 150)) << row.description;
    expectPaid(row.description);
    EXPECT_LE(shownLists_, row.catches) << row.description;
    const bool isListed =
        play.lists == Lists::Always || (play.lists == Lists::IfCutShort && row.isCutShort);
    EXPECT_GE(shownLists_, isListed) << row.description;
  }
  if (!*play.needs) return;
  testServers->game.playerFacts.set("without", play.needs);
  server().catchFishOfKind(own(), play.kind);
  runFor(1.5);
  testServers->game.playerFacts.erase("without");
  EXPECT_FALSE(findPopup(play.popup));
  expectPaid("without the necessary field");
}

// The player's last shot hits while the game is in the background. He must see the result when he
// returns.
TEST_P(EveryBonusGame, ResultIsShownAfterReturn) {
  enter(0);
  director().enterBackground();
  server().catchFishOfKind(own(), GetParam().kind);
  runFor(1);
  director().enterForeground();
  const auto isShown = [] {
    return findPopup(GetParam().popup) || findPopup("popupYaoChiShenDiGet") ||
           hall().getView("CurrentAwardView");
  };
  EXPECT_TRUE(waitUntil(isShown, 20));
  closeAllPopup();
  expectPaid("after the return");
}

INSTANTIATE_TEST_SUITE_P(Special, EveryBonusGame, testing::ValuesIn(kPlays),
                         [](const auto& play) { return std::string(play.param.popup); });

// No total may show the win before the bonus game does.
TEST_F(SpecialCatches, WinIsNotShownTooEarly) {
  enter(0);
  for (const int kind : {100, 98, 74, 49}) {
    const int64_t gold = Room::current()->ownSeat()->purse().shownAmount();
    const int64_t conches = data().player.displayedCount(Grow::KVOR_CONCH_ID);
    server().catchFishOfKind(own(), kind);
    runFor(2);
    EXPECT_EQ(Room::current()->ownSeat()->purse().shownAmount(), gold) << kind;
    EXPECT_EQ(data().player.displayedCount(Grow::KVOR_CONCH_ID), conches) << kind;
    closeAllPopup();
    EXPECT_TRUE(waitForServerGold(own())) << kind;
  }
}

// Too many beads, too many digits, a divisor of 0: each bonus game must still end by itself.
TEST_F(SpecialCatches, EndWhateverTheServerSends) {
  enter(0);
  const struct {
    int kind;
    const char* popup;
    Value drops;
    int level;
  } records[] = {{84, "popupAncientStart", Value::list({10, 20, 30, 40, 50, 60}), 100},
                 {84, "popupAncientStart", Value::list({0}), 100},
                 {84, "popupAncientStart", Value::list({10}), 0},
                 {83, "popupDragonSoaring", Value::list({10}), 0},
                 {83, "popupDragonSoaring", Value::list({1'000'000}), 100},
                 {49, "popupDragonKindPlay", Value::list({123'456'789, 1'234'567}), 100}};
  for (const auto& row : records) {
    int64_t& conches = server().inventory(own())[Grow::KVOR_CONCH_ID];
    for (const Value& drop : row.drops) conches += drop.toInt();
    server().broadcast("KVOR_CATCH_CONCH_FISH_ACKC", {{"seat", own().number},
                                                      {"kindId", row.kind},
                                                      {"conch", conches},
                                                      {"conchDrop", row.drops},
                                                      {"bulletLevel", row.level}});
    runFor(1);
    EXPECT_TRUE(waitUntil([&] { return !findPopup(row.popup); }, 40)) << row.popup;
    EXPECT_TRUE(waitUntil(
        [&] {
          closePrizes();
          return data().player.displayedCount(Grow::KVOR_CONCH_ID) == conches;
        },
        20))
        << row.popup;
    EXPECT_EQ(takeErrors(), "") << row.popup;
  }
}

// The player has exactly his time to bet. If the server doesn't accept the bet, the game ends.
TEST_F(SpecialCatches, DiceWaitOnlyForABet) {
  enter(0);
  const auto isOpen = [] { return findPopup("popupconchdice") != nullptr; };
  server().catchFishOfKind(own(), 48);
  ASSERT_TRUE(waitUntil(isOpen, 5));
  runFor(9.1);
  EXPECT_TRUE(isOpen());
  runFor(0.9);
  EXPECT_FALSE(isOpen());

  server().catchFishOfKind(own(), 48);
  ASSERT_TRUE(waitUntil(isOpen, 5));
  testServers->game.playerFacts.set("without", "draw");
  runFor(1);
  press("popupconchdice/Panel_big");
  runFor(2);
  testServers->game.playerFacts.erase("without");
  EXPECT_FALSE(isOpen());
  EXPECT_EQ(takeErrors(), "");
}

// All seats are told who has unlocked a cannon. The player's own request must still wait for its
// reply.
TEST_F(SpecialCatches, MessageAboutOtherPlayerIsNoReply) {
  enter(0);
  testServers->game.setLag(1, 1);
  testServers->game.push("FISH_CANNON_UPGRADE_ACKC",
                         {{"seat", (own().number + 1) % 4}, {"level", 5}});
  runFor(0.3);
  cmd("fish_cannon_upgrade");
  runFor(0.85);
  cmd("fish_cannon_upgrade");
  runFor(2);
  EXPECT_EQ(requestCount("fish_cannon_upgrade"), 1);
  cmd("fish_cannon_upgrade");
  runFor(0.5);
  EXPECT_EQ(requestCount("fish_cannon_upgrade"), 2);
}

TEST_F(SpecialCatches, EachGodHasHisGame) {
  const struct {
    int god;
    const char *what, *result;  // null if his record has nothing to play with
    const char* title;
  } games[] = {
      {1, "Text_beiLv", "x888倍", "财神赐福"},  {2, "Text_jiFenCount", "x5", "福神赐福"},
      {3, "Text_none", "未中奖", "海神赐福"},   {4, "Text_touZiNum", "骰子点数：8", "赌神赐福"},
      {5, "Text_jiFenCount", "x5", "酒神赐福"}, {6, "Text_hand", "同花顺", "火神赐福"},
      {7, nullptr, nullptr, "众神赐福"}};
  enter(0);
  for (const auto& [god, what, result, title] : games) {
    testServers->game.playerFacts.set("god", god);
    server().catchFishOfKind(own(), 89);
    if (what) {
      EXPECT_TRUE(waitForNode(what, result, 40)) << title;
      EXPECT_NE(Room::current()->ownSeat()->purse().shownAmount(), server().gold(own()))
          << "The win must not be displayed yet.";
      EXPECT_TRUE(waitUntil([&] { return !findPopup("popupYaoChiShenDiPlay"); }, 20)) << title;
    }
    EXPECT_TRUE(waitForNode("popupYaoChiShenDiGet/Text_title", title)) << god;
    EXPECT_TRUE(waitUntil([&] { return !findPopup("popupYaoChiShenDiGet"); }, 6)) << title;
    EXPECT_TRUE(waitForServerGold(own())) << title;
    expectItemsAgree(title);
  }
  // The game goes to the background while the scroll of the god unrolls: there is no bonus game,
  // but the player gets the prizes.
  server().catchFishOfKind(own(), 89);
  runFor(2);
  director().enterBackground();
  runFor(1);
  director().enterForeground();
  EXPECT_TRUE(waitForNode("CurrentAwardView"));
  EXPECT_TRUE(waitForServerGold(own()));
  expectItemsAgree("in the background");

  // The connection is lost during the game. It closes, but the player sees what he has won.
  testServers->game.playerFacts.set("god", 1);
  server().catchFishOfKind(own(), 89);
  ASSERT_TRUE(waitForNode("popupYaoChiShenDiPlay"));
  testServers->game.stop();
  ASSERT_TRUE(waitForNode("ReconnectView"));
  testServers->game.start();
  EXPECT_TRUE(waitForNode("popupYaoChiShenDiGet"));
  EXPECT_EQ(takeErrors(), "");
}

// The coins count in any case, but only a window can show them.
TEST_F(SpecialCatches, PrizesAreShownIfRoomCloses) {
  const auto leaveRoom = [this](const std::string& game) {
    roomEntry().leave();
    ASSERT_TRUE(waitUntil([] { return !Room::current(); }));
    EXPECT_TRUE(waitUntil([this] { return view("CurrentAwardView"); }, 5)) << game;
    closePrizes();
  };
  for (const int kind : {98, 89}) {
    enter(0);
    server().catchFishOfKind(own(), kind);
    ASSERT_TRUE(waitUntil([] { return isBonusGameInFront(); }, 10)) << kind;
    leaveRoom(std::to_string(kind));
  }
  enter(0);
  for (const auto& [id, count] :
       {std::pair{Grow::KVOR_LOTTER_FISH, 5}, {Grow::KVOR_LOTTER_CREDITS, 1000}}) {
    server().inventory(own())[id] = count;
    data().player.setGrow(id, count);
  }
  showPopup("popupphonecharge");
  for (const char* name : {"Button_draw", "Button_confirm", "Image_egg"}) {
    press(name);
    runFor(1);
  }
  leaveRoom("lottery");
}

class EveryCatch : public SpecialCatches, public testing::WithParamInterface<int> {};

TEST_P(EveryCatch, PaysThePlayerWhoMadeIt) {
  enter(1);
  const Seat& guest = *std::ranges::find(server().seats, true, &Seat::isBot);
  for (const Seat* seat : {&std::as_const(own()), &guest}) {
    server().catchFishOfKind(const_cast<Seat&>(*seat), GetParam());
    runFor(1);
    EXPECT_TRUE(waitForServerGold(*seat, 90)) << "by seat " << seat->number;
    EXPECT_TRUE(waitUntil([] { return displayedCaughtFish() == 0; }, 10));
    EXPECT_EQ(takeErrors(), "");
  }
}

INSTANTIATE_TEST_SUITE_P(Special, EveryCatch,
                         testing::Values(17, 32, 38, 39, 40, 45, 48, 49, 54, 55, 57, 58, 74, 83, 84,
                                         89, 92, 98, 100),
                         testing::PrintToStringParamName());

}  // namespace
