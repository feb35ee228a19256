// The room of the test server, as its players see it: only by its messages.
#include <filesystem>
#include <functional>
#include <random>
#include <set>

#include "engine/net/TcpClient.h"
#include "module/config/Paths.h"
#include "module/public/script/utils/Items.h"
#include "peer/TestServers.h"
#include "peer/lobby/Workshop.h"
#include "peer/room/RoomServer.h"
#include "peer/server/PeerTables.h"
#include "test/EngineFixture.h"

namespace {

// The message definitions are loaded on the first call and then shared by all players.
const Messages& messages() {
  static const Messages loaded;
  return loaded;
}

// A client that knows only the protocol.
class Player : public Object {
 public:
  // The login is sent as soon as the connection stands, since nothing can be sent before. TCP may
  // split a message between two events, so the reader is a member that lives as long as the
  // connection.
  Player(int port, const char* account) {
    connection_ =
        make<TcpClient>("127.0.0.1", port, this, [=, this](TcpClient::Event event, auto bytes) {
          if (event == TcpClient::Event::Connected)
            sendToServer("LOGIN_REQC", {{"account", account}});
          reader_.readMessages(bytes, [this](int id, std::string_view body) {
            receivedMessages.push_back(messages().unpack(id, body));
          });
        });
  }

  void sendToServer(const char* request, const Value& record = Value::record()) {
    connection_->send(messages().pack(request, record));
  }
  void enter(int zone = 1) {
    // Without this, a wait after entering could end at once with a message from the previous room.
    receivedMessages.clear();
    sendToServer("ENTER_GAME_VERIFY_REQC", {{"gameId", 100}, {"zoneId", zone}});
  }
  // The records keep the order in which they arrived since the list was last cleared.
  std::vector<Value> all(std::string_view name) const {
    std::vector<Value> records;
    for (const auto& message : receivedMessages)
      if (message.name == name) records.push_back(message.record);
    return records;
  }
  Value last(std::string_view name) const {  // null if there is none
    const auto records = all(name);
    return records.empty() ? Value() : records.back();
  }

  std::vector<Messages::Message> receivedMessages;

 private:
  Ref<TcpClient> connection_;
  MessageReader reader_;
};

// Runs the servers and their clients in one process. A test acts through the messages of its
// players, and reaches into the room directly to arrange a state or to check what the server has
// counted.
class TestServerRoom : public EngineFixture {
 protected:
  // Clocks and search paths are set before the servers are created, so that these start at a known
  // time and find their tables.
  TestServerRoom() {
    stopClocks(1'700'000'000'000);
    setSearchPaths();
    testServers.emplace();
    // No guests means that no simulated players join, so seats and gold change only through the
    // test. The gun level of 100 is the price of a plain shot in the tests below.
    testServers->game.playerFacts.merge({{"guests", 0}, {"underWay", 0}, {"gunLevel", 100}});
    // The servers work only when they are polled. Without this callback, no request would be
    // answered while a test waits.
    pollServers = [this] { testServers->poll(); };
    frameSeconds = 1 / 20.;
  }
  Ref<Player> login(const char* account) {
    auto player = make<Player>(testServers->game.port(), account);
    EXPECT_TRUE(waitForMessage(*player, "LOGIN_ACKC"));
    return player;
  }
  // The first fish come after the other messages about the room, so when this returns, the player
  // has the whole state and his seat is taken.
  Ref<Player> loginAndEnter(const char* account) {
    auto player = login(account);
    player->enter();
    EXPECT_TRUE(waitForMessage(*player, "KVOR_CREATE_FISH_ACKC"));
    return player;
  }
  // Searches everything since the list was last cleared. An older message of that name ends the
  // wait at once, so clear the list first if only a new one counts.
  bool waitForMessage(const Player& player, std::string_view name, double seconds = 5) {
    return waitUntil([&] { return !player.last(name).isNull(); }, seconds);
  }
  // Returns the gold that the server has counted for the seat.
  int64_t serverGold(int seat) {
    // There must be an open room, as the pointer isn't checked. Seats count from 0, in the order
    // in which the players of a test enter.
    RoomServer& room = *testServers->rooms.anyRoom();
    return room.gold(room.seats[size_t(seat)]);
  }

  // Optional, since a plain member would be constructed before the body of the constructor has set
  // the clocks and the paths.
  std::optional<TestServers> testServers;
};

TEST_F(TestServerRoom, NewPlayerGetsStateOfRoom) {
  const auto ann = loginAndEnter("ann");
  std::string order;
  for (const auto& message : ann->receivedMessages) order += message.name + " ";
  // Only the beginning is compared, as more messages may follow. The order is part of the protocol
  // that the test fixes: the fish come last.
  EXPECT_TRUE(
      order.starts_with("ENTER_GAME_VERIFY_ACKC ADD_GAME_PLAYER_INFO_ACKC KVOR_INIT_GAME_ACKC "
                        "KVOR_PLAYER_INFO_ACKC KVOR_CREATE_FISH_ACKC"))
      << order;
  // The fish swim for 8 s before ben enters, so he must get them with the time that they have
  // already swum, not as new ones.
  runFor(8);
  const auto ben = loginAndEnter("ben");
  EXPECT_EQ(ben->last("ADD_GAME_PLAYER_INFO_ACKC")["playerInfoList"].size(), 2u);
  EXPECT_EQ(ann->last("ADD_GAME_PLAYER_INFO_ACKC")["playerInfoList"].size(), 1u)
      << "Only the new player must be sent.";
  // This is ben in seat 1: ann's latest message about players came when he entered, and holds only
  // him.
  EXPECT_EQ(ann->last("KVOR_PLAYER_INFO_ACKC")["players"][0]["seat"], 1);
  const Value fish = ben->last("KVOR_CREATE_FISH_ACKC");
  EXPECT_EQ(fish["fishId"][0], ann->last("KVOR_CREATE_FISH_ACKC")["fishId"][0]);
  EXPECT_GT(fish["aiTime"][0].toInt(), 3000) << "The fish must have been swimming for a while.";

  ben->sendToServer("KVOR_CUR_STRP_REQC");
  ASSERT_TRUE(waitForMessage(*ben, "KVOR_CUR_STRP_ACKC"));
  const int64_t entered = ben->last("KVOR_INIT_GAME_ACKC")["curTime"].toInt();
  // Allows a difference of 0 to 200 ms, which is four frames of 50 ms. The clock of the room must
  // go on from the time that ben was told when he entered.
  EXPECT_NEAR(double(ben->last("KVOR_CUR_STRP_ACKC")["curStep"].toInt() - entered), 100, 100);

  // Ann and ben have two of the four seats, and cat and dan take the rest, so nothing is left for
  // eve.
  auto cat = login("cat"), dan = login("dan"), eve = login("eve");
  for (const auto& player : {cat, dan, eve}) player->enter();
  ASSERT_TRUE(waitForMessage(*eve, "ENTER_GAME_VERIFY_ACKC"));
  EXPECT_FALSE(eve->last("ENTER_GAME_VERIFY_ACKC")["result"].toBool(true))
      << "All four seats are taken.";
  eve->enter(13);
  ASSERT_TRUE(waitForMessage(*eve, "ENTER_GAME_VERIFY_ACKC"));
  EXPECT_FALSE(eve->last("ENTER_GAME_VERIFY_ACKC")["result"].toBool(true))
      << "This zone doesn't exist.";
}

TEST_F(TestServerRoom, ServerCountsCoins) {
  const auto ann = loginAndEnter("ann"), ben = loginAndEnter("ben");
  const int64_t previousGold = serverGold(0), level = 100;
  runFor(5);
  const Value fish = ann->last("KVOR_CREATE_FISH_ACKC")["fishId"];
  RoomServer& room = *testServers->rooms.anyRoom();
  // The value is taken now, because a caught fish is no longer in the room.
  const int64_t fishValue = room.fishValue(room.fishById.at(int(fish[0].toInt())), room.seats[0]);
  // Waits for any reply, not only for a successful one, since a refused shot is answered with
  // another message. The result is null in that case.
  const auto shoot = [&] {
    ann->receivedMessages.clear();
    ann->sendToServer("KVOR_BULLET_CREATE_REQC", {{"angle", -60.5}});
    waitUntil([&] { return !ann->receivedMessages.empty(); }, 2);
    return ann->last("KVOR_BULLET_CREATE_ACKC");
  };
  const Value shot = shoot();
  EXPECT_EQ(shot["gold"], previousGold - level);
  EXPECT_EQ(describe(ben->last("KVOR_BULLET_CREATE_ACKC")), describe(shot))
      << "All players must get the same message.";

  // A hit is valid only with the player's own bullet, only once, and only for a fish that exists.
  const auto hit = [&](Player& player, const Value& bullet, const Value& target) {
    player.sendToServer("KVOR_BULLET_BOMB_REQC", {{"bulletId", bullet}, {"fishId", target}});
    runFor(0.1);
  };
  // A catch is a matter of chance, so a single miss would prove nothing. Ten tries each make it
  // likely that a hit which is wrongly accepted shows up.
  for (int i = 0; i < 10; ++i) hit(*ben, shot["bulletId"], fish[0]);
  hit(*ann, shot["bulletId"], 99999);
  for (int i = 0; i < 10; ++i) hit(*ann, shot["bulletId"], fish[0]);
  EXPECT_TRUE(ann->last("KVOR_FISH_CATCH_ACKC").isNull());

  // Starts at 1, as the shot above is already paid. The limit of 50 ends the loop even if luck
  // never comes, and the checks below then fail.
  int shots = 1;
  while (ann->last("KVOR_FISH_CATCH_ACKC").isNull() && shots < 50) {
    ++shots;
    hit(*ann, shoot()["bulletId"], fish[0]);
  }
  const Value caught = ann->last("KVOR_FISH_CATCH_ACKC");
  EXPECT_EQ(caught["fishId"], Value::list({fish[0]}));
  // With three shots in all, for example, the gold must be the previous amount minus 300 plus the
  // value of the fish.
  EXPECT_EQ(caught["gold"], previousGold - shots * level + fishValue);
  EXPECT_EQ(describe(ben->last("KVOR_FISH_CATCH_ACKC")), describe(caught));

  // 99 coins are one too few for a shot of 100. The shot must be refused without touching the
  // gold.
  room.gold(room.seats[0]) = level - 1;
  shoot();
  EXPECT_FALSE(ann->last("KVOR_BULLET_CREATE_FAIL_ACKC").isNull());
  EXPECT_EQ(serverGold(0), level - 1);
  ann->sendToServer("FISH_SWITCH_CANNON_LEVEL_REQC", {{"level", 5000}});
  ASSERT_TRUE(waitForMessage(*ann, "FISH_SWITCH_CANNON_LEVEL_FAIL_ACKC"));
  // The refused level 5000 must leave the cannon usable. Level 10 is then announced to ben as
  // well, and the next shot costs 10, which leaves 89 of the 99 coins.
  ann->sendToServer("FISH_SWITCH_CANNON_LEVEL_REQC", {{"level", 10}});
  ASSERT_TRUE(waitForMessage(*ben, "FISH_SWITCH_CANNON_LEVEL_ACKC"));
  EXPECT_EQ(shoot()["gold"], level - 1 - 10);

  ann->sendToServer("EXIT_GAME_REQC");
  ASSERT_TRUE(waitForMessage(*ben, "OTHER_LEAVE_GAME_ACKC"));
  EXPECT_EQ(login("ann")->last("LOGIN_ACKC")["playerInfo"]["gold"], level - 11)
      << "The gold must be the same as when the player left.";
}

// An expensive shot catches fish more often, or more of them: it can hit as many as its gun allows.
TEST_F(TestServerRoom, GunAndWingsChangeCostAndCatches) {
  const auto ann = loginAndEnter("ann");
  RoomServer& room = *testServers->rooms.anyRoom();
  RoomServer::Seat& seat = room.seats[0];
  const auto shoot = [&](bool isLock) {
    ann->receivedMessages.clear();
    ann->sendToServer("KVOR_SPECIAL_BULLET_FIRE_CREATE_REQC",
                      {{"lockFishId", Value::list({9000})}, {"isLock", isLock}});
    EXPECT_TRUE(waitForMessage(*ann, "KVOR_SPECIAL_BULLET_FIRE_CREATE_ACKC"));
    return ann->last("KVOR_SPECIAL_BULLET_FIRE_CREATE_ACKC");
  };
  // The prices are multiples of the level 100. Wings add 100 on top of the gun's price rather than
  // doubling it: 200 becomes 300, not 400. The last gun costs 300, but only 100 if it is locked on
  // a fish.
  const struct {
    const char* gun;
    int wingLevel;
    bool isLock;
    int64_t cost;
  } shots[] = {{"KELPORA_GROW_GUN1", 0, false, 100}, {"KELPORA_GROW_GUN1", 7, true, 200},
               {"KELPORA_GROW_YSZQ", 0, true, 200},  {"KELPORA_GROW_YSZQ", 7, true, 300},
               {"KELPORA_GROW_KNH", 0, true, 100},   {"KELPORA_GROW_KNH", 0, false, 300}};
  for (const auto& [gun, wingLevel, isLock, cost] : shots) {
    // The last entry stays in force after the loop, so the hits and the prop below are tested with
    // KELPORA_GROW_KNH, unlocked, at 300 a shot.
    seat.playerState.merge(
        {{"cannonType", idOf(gun)}, {"useWingId", idOf("WING_AYLX_ID")}, {"useWingLv", wingLevel}});
    const int64_t previousGold = serverGold(0);
    EXPECT_EQ(previousGold - shoot(isLock)["gold"].toInt(), cost) << gun << " " << wingLevel;
  }

  size_t maxHits = 0;
  for (int i = 0; i < 50; ++i) {
    const Value bullet = shoot(false)["bulletId"][0];
    // The room must hold nothing but the five fish that follow, since the hits are counted by how
    // many of them are gone. They started a second ago and last 10 s, so none of them ends by
    // itself.
    room.fishById.clear();
    for (int id = 9000; id < 9005; ++id) {
      room.fishById[id] = {.id = id,
                           .kindId = 1,
                           .startTime = room.millisSinceSeasonStart() - 1000,
                           .duration = 10'000};
      ann->sendToServer("KVOR_BULLET_BOMB_REQC", {{"bulletId", bullet}, {"fishId", id}});
    }
    runFor(0.1);
    maxHits = std::max(maxHits, 5 - room.fishById.size());
  }
  // One shot often catches fewer, as each hit depends on chance, so the highest count of 50 rounds
  // is compared. It must reach 3 and never exceed it, although five fish are hit.
  EXPECT_EQ(maxHits, 3u);

  ann->sendToServer("KVOR_USER_PROP_REQC", {{"propType", idOf("KELPORA_GROW_ICE")}});
  ASSERT_TRUE(waitForMessage(*ann, "KVOR_USER_PROP_ACKC"));
  EXPECT_EQ(ann->last("KVOR_USER_PROP_ACKC")["lifeTime"], 7000)
      << "With this gun, the prop must last 2 s longer.";
}

TEST_F(TestServerRoom, ItemShownOnFishIsWon) {
  const auto ann = loginAndEnter("ann");
  RoomServer& room = *testServers->rooms.anyRoom();
  for (const Value& kind : roomTable("fish")) {
    std::string item = kind["sign"]["item"].toText();
    if (item.empty()) continue;
    if (item == "KELPORA_GROW_LOTTERY") item = "COUPON";  // the lobby uses this one
    // Only count is a reference and follows the inventory. The ampersand doesn't apply to
    // previousCount, which is a copy of the amount before the catch.
    const int64_t &count = room.inventory(room.seats[0])[idOf(item)], previousCount = count;
    ann->receivedMessages.clear();
    room.catchFishOfKind(room.seats[0], int(kind["id"].toInt()));
    runFor(1);
    EXPECT_GT(count, previousCount) << kind["name"].toText();
    const auto containsItem = [&](const auto& message) {
      // Items are announced by different messages, so the id is searched for in the text of every
      // record instead of in one field.
      return describe(message.record).find(std::to_string(idOf(item))) != std::string::npos;
    };
    EXPECT_TRUE(std::ranges::any_of(ann->receivedMessages, containsItem)) << kind["name"].toText();
  }
}

// Players must be able to win or buy whatever the replies take as a price, and what they can
// combine or open in the backpack.
TEST_F(TestServerRoom, EveryPriceCanBeEarned) {
  enum ButtonAction { BuyMore = 4, Combine = 7, OpenBag = 8 };  // of an item in the backpack
  std::set<int64_t> earnedIds, priceIds;
  // Visits every list and record of a reply at any depth, and collects what it gives and what it
  // takes. It is a std::function because a lambda with an auto type can't call itself by name.
  const std::function<void(const Value&)> readReply = [&](const Value& content) {
    for (const Value& entry : content) readReply(entry);
    if (!content.isRecord()) return;
    for (const Field& field : content.fields()) readReply(field.value);
    for (const Value& item : wonItems(content)) earnedIds.insert(item["growId"].toInt());
    for (const char* field :
         {"consumeGrowId", "consumeGrowIds", "consumeType", "costGrowId", "costItemId"})
      for (const Value& id : content[field]) priceIds.insert(id.toInt());
  };
  // Reads all files of the folder, so the prices in a new reply are checked without a change here.
  for (const auto& file : std::filesystem::directory_iterator("peer/answers"))
    readReply(testServers->game.repliesFromFile(file.path().stem()));
  for (const Value& goods : lobbyTable("GameShop"))
    for (const Value& item : parseAwardItems(goods["prop"].toText()))
      earnedIds.insert(item["growId"].toInt());
  for (const Value& item : lobbyTable("item"))
    for (const int action : {BuyMore, Combine, OpenBag})
      if (item["bottom"] == action) priceIds.insert(item["id"].toInt());

  // This room has no network: the test enters, moves the clock and polls by itself. One second
  // after each catch lets rewards arrive that aren't paid at once.
  RoomServer room(testServers->game, 1);
  RoomServer::Seat& seat = *room.enter(1, 0);
  for (const Value& kind : roomTable("fish")) {
    room.catchFishOfKind(seat, int(kind["id"].toInt()));
    advanceClocks(1);
    room.poll();
  }
  // An entry may exist with a count of 0, which doesn't mean that the player has won the item.
  for (const auto& [id, count] : room.inventory(seat))
    if (count > 0) earnedIds.insert(id);
  // Guards the loop below, which would pass without checking anything if the fields with prices
  // were no longer found.
  EXPECT_GT(priceIds.size(), 30u);
  for (const int64_t id : priceIds)
    EXPECT_TRUE(earnedIds.contains(id)) << id << " " << lobbyRow("item", "id", id)["name"].toText();
}

TEST_F(TestServerRoom, AllFishOfAnExplosionCountForTasks) {
  constexpr int kBombFishId = 38;
  const auto ann = loginAndEnter("ann");
  runFor(8);  // until other fish are in view
  RoomServer& room = *testServers->rooms.anyRoom();
  room.catchFishOfKind(room.seats[0], kBombFishId);
  ASSERT_TRUE(waitForMessage(*ann, "KVOR_FISH_CATCH_ACKC"));
  const size_t caughtFishCount = ann->last("KVOR_FISH_CATCH_ACKC")["fishId"].size();
  EXPECT_GT(caughtFishCount, 1u);
  ann->sendToServer("ACTIVE_NOVICE_EXP_EXCHANGE_INFO_REQC");  // each fish gives 1 experience
  ASSERT_TRUE(waitForMessage(*ann, "ACTIVE_NOVICE_EXP_EXCHANGE_INFO_ACKC"));
  // Ann hasn't caught anything before, so her experience equals the size of this one catch: five
  // fish, for example, must give 5.
  EXPECT_EQ(ann->last("ACTIVE_NOVICE_EXP_EXCHANGE_INFO_ACKC")["curExp"], int64_t(caughtFishCount));
}

// The player gets a god's gift once, after he has caught him often enough.
TEST_F(TestServerRoom, CaughtGodsCountForTheirGifts) {
  constexpr int kGodZone = 11, kGodFishId = 89, kNeededCatches = 2;
  // The order gives the values of resultId: 0 is paid, 1 already claimed and 2 not reached.
  enum { Paid, AlreadyClaimed, NotReached };
  const auto ann = login("ann");
  ann->enter(kGodZone);
  ASSERT_TRUE(waitForMessage(*ann, "KVOR_CREATE_FISH_ACKC"));
  const auto claim = [&] {
    ann->receivedMessages.clear();
    ann->sendToServer("FISH_GOD_INVITE_RECEIVE_REQC", {{"godId", 1}});
    EXPECT_TRUE(waitForMessage(*ann, "FISH_GOD_INVITE_RECEIVE_ACKC"));
    return ann->last("FISH_GOD_INVITE_RECEIVE_ACKC")["resultId"].toInt();
  };
  testServers->game.playerFacts.set("god", 1);
  RoomServer& room = *testServers->rooms.anyRoom();
  for (int i = 0; i < kNeededCatches; ++i) {
    // The claim is tried after no catch and after one catch. Both must be refused, and a refusal
    // must not use up the gift.
    EXPECT_EQ(claim(), NotReached);
    room.catchFishOfKind(*room.firstPlayerSeat(), kGodFishId);
    runFor(1);
  }
  // Read only now, because the catches have paid coins, too. After two more claims, exactly one
  // gift of 50,000 may have been added.
  const int64_t gold = serverGold(0);
  EXPECT_EQ(claim(), Paid);
  EXPECT_EQ(claim(), AlreadyClaimed);
  EXPECT_EQ(serverGold(0), gold + 50'000);
}

TEST_F(TestServerRoom, BeadsBuyOneSkyStoneADay) {
  constexpr int kBeadZone = 12, kSkyStoneOffer = 5;
  const auto ann = login("ann");
  ann->enter(kBeadZone);
  ASSERT_TRUE(waitForMessage(*ann, "KVOR_CREATE_FISH_ACKC"));
  RoomServer& room = *testServers->rooms.anyRoom();
  room.inventory(room.seats[0])[idOf("Lei_LingZhu")] = 200;
  // Each day the offer is requested twice, but the stones may grow by only one: 1 after the first
  // day and 2 after the second. Moving the wall clock by a day must open the offer again.
  for (const int day : {1, 2}) {
    for (int i = 0; i < 2; ++i)
      ann->sendToServer("NUWA_SPIRIT_EXCHANGE_REQC", {{"itemId", kSkyStoneOffer}});
    runFor(1);
    EXPECT_EQ(room.inventory(room.seats[0])[idOf("Tonifying_God_stone")], day);
    setWallMillis(wallMillis() + kMillisPerDay);
  }
}

TEST_F(TestServerRoom, BetterWeaponsWinMore) {
  const auto ann = loginAndEnter("ann");
  // Gives the player exactly one of the item, uses it, and returns how much the gold has grown
  // when the message named by end arrives. The wait ends there, so coins that come later don't
  // count.
  const auto wins = [&](const char* item, const char* request, const char* type, const char* end) {
    RoomServer& room = *testServers->rooms.anyRoom();
    room.inventory(room.seats[0])[idOf(item)] = 1;
    const int64_t previousGold = serverGold(0);
    ann->receivedMessages.clear();
    ann->sendToServer(request, {{type, idOf(item)}});
    EXPECT_TRUE(waitForMessage(*ann, end, 10)) << item;
    // Not every final message states the gold. If one does, it must agree with the count of the
    // server.
    if (const Value& message = ann->last(end); message.has("gold")) {
      EXPECT_EQ(message["gold"], serverGold(0));
    }
    return serverGold(0) - previousGold;
  };
  const auto torpedoWins = [&](const char* torpedo) {
    return wins(torpedo, "FISH_USE_TORPEDO_REQC", "torpedoTypeId", "FISH_TORPEDO_BOMB_ACKC");
  };
  int64_t previousWin = torpedoWins("TORPEDO_BRONDE_ID");
  EXPECT_EQ(previousWin, 1'500'000) << "This must match the description of the item.";
  for (const char* torpedo :
       {"TORPEDO_SILVER_ID", "TORPEDO_GOLD_ID", "TORPEDO_POSEIDON_ID", "TORPEDO_SUPRE"}) {
    const int64_t won = torpedoWins(torpedo);
    // Exchange returns the win of the weaker torpedo and stores the new one, so each is compared
    // with its predecessor: silver must win more than the 1,500,000 of bronze.
    EXPECT_GT(won, std::exchange(previousWin, won)) << torpedo;
  }
  // The super weapons are a scale of their own and aren't compared with the torpedoes. The first
  // one only has to win something.
  previousWin = 0;
  for (const char* weapon :
       {"Super_Weapons_C", "Super_Weapons_B", "Super_Weapons_A", "Super_Weapons_S"}) {
    const int64_t won = wins(weapon, "FISH_SUPER_WEAPONS_USE_REQC", "superWeaponsType",
                             "FISH_SUPER_WEAPONS_BOMB_ACKC");
    EXPECT_GT(won, std::exchange(previousWin, won)) << weapon;
    EXPECT_EQ(ann->last("FISH_SUPER_WEAPONS_BOMB_ACKC")["sumAddGold"], won);
  }
  // Here the wait ends with the reply to the use, not with the explosion as above, and the million
  // must already be there.
  EXPECT_EQ(wins("Super_Weapons_C", "FISH_SUPER_WEAPONS_USE_REQC", "superWeaponsType",
                 "FISH_SUPER_WEAPONS_USE_ACKC"),
            1'000'000)
      << "The coins must count immediately, as the player may leave before the weapon ends.";
  const int64_t gold = serverGold(0);
  ann->sendToServer("EXIT_GAME_REQC");
  EXPECT_TRUE(waitForMessage(*ann, "EXIT_GAME_ACKC"));
  EXPECT_EQ(amountOf(ann->last("PUSH_UPDATE_GROW_ACKC")["growList"], idOf("GOLD")), gold)
      << "The lobby must show them.";
}

TEST_F(TestServerRoom, WalkCanCatchAnyFish) {
  const auto ann = loginAndEnter("ann");
  const int64_t previousGold = serverGold(0);
  RoomServer& room = *testServers->rooms.anyRoom();
  room.catchFishOfKind(room.seats[0], 32);
  ASSERT_TRUE(waitForMessage(*ann, "KVOR_BOSS_FISH_CATCH_ACKC"));
  // Catching kind 32 calls a boss fish and catches it at once, so both messages must name the same
  // fish. It pays 200 times the level of 100, which is 20,000 coins.
  const Value boss = ann->last("KVOR_CREATE_TYPE_FISH_ACKC");
  EXPECT_EQ(boss["type"], Value::list({idOf("EFT_Boss")}));
  EXPECT_EQ(boss["fishId"], ann->last("KVOR_BOSS_FISH_CATCH_ACKC")["fishId"]);
  EXPECT_GT(boss["aiTime"][0].toInt(), 5000) << "The fish must be in the middle of its path.";
  EXPECT_EQ(serverGold(0), previousGold + 200 * 100);
}

TEST_F(TestServerRoom, SeatIsKeptForAMinuteWithoutConnection) {
  auto ann = loginAndEnter("ann");
  const auto ben = loginAndEnter("ben");
  // Dropping the only reference destroys the client and its connection, without a request to
  // leave.
  ann = nullptr;
  runFor(30);
  ann = login("ann");
  // After 30 s the seat still waits, so the login names the zone to return to. Ben must not have
  // been told that ann left.
  EXPECT_EQ(ann->last("LOGIN_ACKC")["zoneId"], 1);
  ann->enter();
  ASSERT_TRUE(waitForMessage(*ann, "KVOR_PLAYER_INFO_ACKC"));
  EXPECT_TRUE(ben->last("OTHER_LEAVE_GAME_ACKC").isNull());
  ann = nullptr;
  // The 70 s leave some room beyond the minute. After that the seat is free, and a login no longer
  // names a zone.
  EXPECT_TRUE(waitForMessage(*ben, "OTHER_LEAVE_GAME_ACKC", 70));
  EXPECT_FALSE(login("ann")->last("LOGIN_ACKC").has("zoneId"));
}

// In the race for points no shot costs coins, so no catch may give any.
TEST_F(TestServerRoom, RaceForPointsPaysOnlyPoints) {
  constexpr int kZone = 9, kEel = 17, kBomb = 38;
  RoomServer room(testServers->game, kZone);
  RoomServer::Seat& seat = *room.enter(1, 0);
  const int64_t gold = room.gold(seat);
  int64_t score = 0;
  for (const int kind : {1, kEel, kBomb}) {
    room.catchFishOfKind(seat, kind);
    // Eels and bombs may act for a while after the catch, so time has to pass before gold and
    // points are read.
    advanceClocks(1);
    room.poll();
    EXPECT_EQ(room.gold(seat), gold) << kind;
    // Exchange hands back the old score while storing the new one, so each kind has to add points
    // of its own.
    const int64_t before = std::exchange(score, room.inventory(seat)[idOf("PointRace_Score")]);
    EXPECT_GT(score, before) << kind;
  }
}

// A start gives bullets, and the last of them gives the reward. The player pays for another start.
TEST_F(TestServerRoom, RaceGivesRewardAndCanBeRestarted) {
  const struct {
    int zone;
    const char *state, *bullets, *award, *restart, *currency;
    int64_t price, shotPrice;
  } races[] = {{5, "goldRace", "KVOR_MATCH_BULLET_ID", "FISH_MATCH_SCORE_AWARD_ACKC",
                "FISH_MATCH_RESTART_REQC", "DIAMOND", 20, 100},
               {9, "pointRace", "PointRace_Bullet", "FISH_SCORE_ZONE_AWARD_ACKC",
                "FISH_SCORE_ZONE_RESTART_REQC", "GOLD", 15000, 0}};
  const auto ann = login("ann");
  for (const auto& race : races) {
    SCOPED_TRACE(race.zone);
    testServers->game.playerFacts.set(race.state, 0);
    ann->enter(race.zone);
    ASSERT_TRUE(waitForMessage(*ann, "KVOR_PLAYER_INFO_ACKC"));
    RoomServer& room = *testServers->rooms.anyRoom();
    Inventory& inventory = room.inventory(*room.firstPlayerSeat());
    int64_t &bulletsLeft = inventory[idOf(race.bullets)],
            &currency = inventory[idOf(race.currency)];
    // Gold is read before the price is set below, because in zone 9 the currency is gold itself
    // and both names mean the same entry.
    const int64_t startBullets = bulletsLeft, gold = inventory[idOf("GOLD")];
    EXPECT_GT(startBullets, 0);
    // Fires five shots more than there are bullets. The surplus must be refused, so the
    // acknowledged shots equal the bullets. In zone 5 each costs 100 coins, in zone 9 none.
    for (int64_t i = 0; i < startBullets + 5; ++i)
      ann->sendToServer("KVOR_BULLET_CREATE_REQC", {{"angle", -60}});
    ASSERT_TRUE(waitForMessage(*ann, race.award));
    EXPECT_EQ(int64_t(ann->all("KVOR_BULLET_CREATE_ACKC").size()), startBullets);
    EXPECT_EQ(inventory[idOf("GOLD")], gold - startBullets * race.shotPrice);
    // The money covers exactly one start, but two are requested. The second must neither push the
    // amount below 0 nor add bullets to those of the first.
    currency = race.price;
    for (int i = 0; i < 2; ++i) ann->sendToServer(race.restart);
    runFor(0.5);
    EXPECT_EQ(currency, 0);
    EXPECT_EQ(bulletsLeft, startBullets);
    EXPECT_EQ(ann->all(race.award).size(), 1u);
  }
}

// After an absence, the server sends the player's weapons again, with the time that is left.
TEST_F(TestServerRoom, HeldWeaponsSurviveAbsence) {
  constexpr int kEgg = 54, kKun = 98;
  const char *eggs = "FISH_EGG_CATCH_ACKC", *gun = "FISH_STARRY_SKY_SYNC_ACKC";
  const auto ann = loginAndEnter("ann");
  RoomServer& room = *testServers->rooms.anyRoom();
  for (const int kind : {kEgg, kEgg, kKun}) room.catchFishOfKind(room.seats[0], kind);
  runFor(6);
  // Returns nothing, since the ASSERT macros need a void function. The times are in milliseconds
  // and may be off by 600.
  const auto expectWeapons = [&](size_t eggCount, double eggsLast, double gunLasts) {
    ann->receivedMessages.clear();
    ann->sendToServer("KVOR_SYNC_REQC");
    ASSERT_TRUE(waitForMessage(*ann, gun));
    ASSERT_EQ(ann->all(eggs).size(), eggCount);
    EXPECT_FALSE(ann->last(eggs)["dead"].toBool()) << "The fish must not die again.";
    EXPECT_NEAR(ann->last(eggs)["residueTime"].toDouble(), eggsLast, 600);
    EXPECT_NEAR(ann->last(gun)["residueTime"].toDouble(), gunLasts, 600);
  };
  // After about 6 s, the eggs have about 4.5 s left and the gun about 24.5 s. That makes about
  // 10.5 s and 30.5 s in all.
  expectWeapons(2, 4500, 24'500);
  ASSERT_TRUE(waitForMessage(*ann, "KVOR_SCENE_CHANGE_ACKC", 200))
      << "With a new season, the clock must restart.";
  // Much more time than that has passed, yet both weapons are still held with about one second
  // left. Unused weapons must not expire, nor get a time below zero.
  expectWeapons(2, 1000, 1000);
  ann->sendToServer("FISH_OPEN_EGG_REQC", {{"eggId", ann->last(eggs)["eggId"]}});
  ASSERT_TRUE(waitForMessage(*ann, "FISH_OPEN_EGG_ACKC"));
  expectWeapons(1, 1000, 1000);
}

TEST_F(TestServerRoom, PropCanBeUsedAgainInNewSeason) {
  const auto ann = loginAndEnter("ann");
  // Without a reply within a second, the use counts as refused. The list is cleared first, so an
  // earlier success can't be mistaken for a new one.
  const auto isUsed = [&] {
    ann->receivedMessages.clear();
    ann->sendToServer("KVOR_USER_PROP_REQC", {{"propType", idOf("KELPORA_GROW_LOCK")}});
    return waitForMessage(*ann, "KVOR_USER_PROP_ACKC", 1);
  };
  EXPECT_TRUE(isUsed());
  EXPECT_FALSE(isUsed());
  ASSERT_TRUE(waitForMessage(*ann, "KVOR_SCENE_CHANGE_ACKC", 200));
  EXPECT_TRUE(isUsed());
}

TEST_F(TestServerRoom, FishFrozenByTwoPlayersStopOnceAndCanBeCaught) {
  const auto ann = loginAndEnter("ann"), ben = loginAndEnter("ben");
  runFor(7);
  RoomServer& room = *testServers->rooms.anyRoom();
  // A copy, as the entry in the room changes when the fish is frozen and disappears when it is
  // caught.
  const RoomServer::Fish fish = room.fishById.begin()->second;
  for (const auto& player : {ann, ben})
    player->sendToServer("KVOR_USER_PROP_REQC", {{"propType", idOf("KELPORA_GROW_ICE")}});
  runFor(0.5);
  EXPECT_EQ(ann->all("KVOR_USER_PROP_ACKC").size(), 2u);
  // A frozen fish stands still because its start is moved later, by 5 s here. Two props at the
  // same time must not add up to 10 s.
  EXPECT_NEAR(double(room.fishById.at(fish.id).startTime - fish.startTime), 5000, 500);
  room.hit(room.seats[0], fish.id, room.createBullet(room.seats[0], 0, 1000));
  EXPECT_FALSE(room.fishById.contains(fish.id));
  EXPECT_FALSE(room.removeVisibleCommonFish(1).empty()) << "Explosions must kill frozen fish, too.";
}

TEST_F(TestServerRoom, NewPlayerLevelIsSentToAllPlayers) {
  const auto ann = loginAndEnter("ann"), ben = loginAndEnter("ben");
  for (int i = 0; i < 10; ++i) ann->sendToServer("HEART_REQC");
  ASSERT_TRUE(waitForMessage(*ben, "FISH_PLAYER_UPGRADE_AWARD_ACKC"));
  runFor(0.5);
  const Value award = ann->last("FISH_PLAYER_UPGRADE_AWARD_ACKC");
  EXPECT_EQ(describe(ben->last("FISH_PLAYER_UPGRADE_AWARD_ACKC")), describe(award));
  // The level must be kept as well as announced: when ann asks for the state again, her record has
  // to show it.
  ann->sendToServer("KVOR_SYNC_REQC");
  runFor(0.5);
  EXPECT_EQ(ann->last("KVOR_PLAYER_INFO_ACKC")["players"][0]["playerLevel"], award["playerLevel"]);
}

// Between two requests, the room uses the facts of the player that it deals with, not those of the
// player who sent the last request.
TEST_F(TestServerRoom, EachPlayerHasHisOwnProgress) {
  auto ben = login("ben");
  const auto ann = loginAndEnter("ann");
  // Ann sent the last request, so these are her facts. Ben must still be told a progress of 1 when
  // he enters.
  testServers->game.playerFacts.at("today").set("onlineStages", 2);
  runFor(8);
  ben->enter();
  ann->sendToServer("KVOR_CUR_STRP_REQC");
  ASSERT_TRUE(waitForMessage(*ben, "GAME_TIME_PROGRESS_INFO_ACKC"));
  EXPECT_EQ(ben->last("GAME_TIME_PROGRESS_INFO_ACKC")["curProgress"], 1);

  const RoomServer& room = *testServers->rooms.anyRoom();
  ben->sendToServer("KVOR_CHAIN_LIGHTING_BULLET_BOMB_REQC",
                    {{"fishId", Value::list({room.fishById.begin()->first})}});
  runFor(0.2);
  // Ben leaves before his catch is counted, and then ann's request makes her the last sender. The
  // fish must be credited to seat 1 all the same.
  ben = nullptr;
  runFor(0.2);
  ann->sendToServer("KVOR_CUR_STRP_REQC");
  ASSERT_TRUE(waitForMessage(*ann, "KVOR_FISH_CATCH_ACKC"));
  const auto caughtFishOf = [&](int seat) {
    return testServers->game.factsOf(room.seats[size_t(seat)].player)["counts"]["fish"].toInt();
  };
  EXPECT_EQ(caughtFishOf(0), 0);
  EXPECT_GT(caughtFishOf(1), 0) << "He has only lost his connection.";
}

// Five gold fish pay for a draw. The new total of diamonds includes the gift for a new cannon
// level.
TEST_F(TestServerRoom, DrawsAndCannonLevelsArePaidFor) {
  constexpr int kGoldFish = 26;
  const auto ann = loginAndEnter("ann");
  RoomServer& room = *testServers->rooms.anyRoom();
  Inventory& inventory = room.inventory(room.seats[0]);
  const int64_t &fish = inventory[idOf("KVOR_LOTTER_FISH")],
                &credits = inventory[idOf("KVOR_LOTTER_CREDITS")];
  // Each round tries the draw before the catch, so round n starts with n - 1 fish. Rounds 1 to 5
  // fail with 0 to 4 fish, which is why the last failure states 4. Round 6 spends five, and its
  // catch leaves one.
  for (int caught = 1; caught <= 6; ++caught) {
    ann->sendToServer("FISH_LOTTER_REQC");
    ASSERT_TRUE(waitForMessage(*ann, caught > 5 ? "FISH_LOTTER_ACKC" : "FISH_LOTTER_FAIL_ACKC"));
    room.catchFishOfKind(room.seats[0], kGoldFish);
    runFor(1);
  }
  EXPECT_EQ(ann->last("FISH_LOTTER_FAIL_ACKC")["fishNum"], 4);
  EXPECT_EQ(fish, 1) << "Only the fish after the draw must be left.";
  EXPECT_GT(credits, 0);

  inventory[idOf("KVOR_GUN_LV")] = 500;
  inventory[idOf("DIAMOND")] = 1000;
  const Value unlocked =
      unlockCannonLevels(inventory, {{"cannonLv", 800}})["FISH_CANNON_UPGRADE_ACKC"];
  // Compared after the call, which changes the inventory itself. The reply must state the final
  // total, not the total before the gift.
  EXPECT_EQ(unlocked["diamond"], inventory[idOf("DIAMOND")]);
}

TEST_F(TestServerRoom, LoginMarksButtonsWithRewards) {
  constexpr int kCards = 2, kDayPacks = 18, kRedDot = 2;
  // The marks come with the reply to a login, so each check logs in again to see the current
  // state.
  const auto hasRedDot = [&](int button) {
    return login("ann")->last("LOGIN_ACKC")["functions"][button] == kRedDot;
  };
  testServers->game.playerFacts.set("monthCardEnd", wallMillis() + 1000);
  EXPECT_TRUE(hasRedDot(kCards) && hasRedDot(kDayPacks));
  const auto ann = login("ann");
  ann->sendToServer("HALL_MONTH_CARD_GET_REQC");
  ASSERT_TRUE(waitForMessage(*ann, "HALL_MONTH_CARD_GET_ACKC"));
  // Claiming the card must clear its own mark only; the other button keeps its reward.
  EXPECT_FALSE(hasRedDot(kCards));
  EXPECT_TRUE(hasRedDot(kDayPacks));
}

TEST_F(TestServerRoom, SimulatedPlayersArriveShootAndLeave) {
  // The fixture sets the guests to 0. Without that entry, simulated players come and go.
  testServers->game.playerFacts.erase("guests");
  const auto ann = loginAndEnter("ann");
  const int64_t previousGold = serverGold(0);
  runFor(400);
  // Seat 0 is ann's. The loop replays the messages in their order, so each shot is checked against
  // the seats that were taken at that moment, not at the end.
  std::set<int64_t> takenSeats{0}, playerIds;
  int catches = 0;
  for (const auto& [name, record] : ann->receivedMessages) {
    if (name == "ADD_GAME_PLAYER_INFO_ACKC")
      for (const Value& person : record["playerInfoList"]) {
        takenSeats.insert(person["seat"].toInt());
        playerIds.insert(person["playerId"].toInt());
      }
    if (name == "OTHER_LEAVE_GAME_ACKC") takenSeats.erase(record["seat"].toInt());
    if (name == "KVOR_BULLET_CREATE_ACKC" || name == "KVOR_FISH_CATCH_ACKC") {
      ASSERT_TRUE(takenSeats.contains(record["seat"].toInt()))
          << "An empty seat must not shoot or catch fish.";
    }
    catches += name == "KVOR_FISH_CATCH_ACKC";
  }
  // Only three seats are free besides ann's, so more than five ids prove that players leave and
  // others follow.
  EXPECT_GT(playerIds.size(), 5u);
  EXPECT_GT(catches, 20);
  EXPECT_EQ(serverGold(0), previousGold);
  EXPECT_FALSE(ann->last("KVOR_SCENE_CHANGE_ACKC").isNull());
  // Fish that have swum out must be removed, or they would pile up over the 400 s.
  EXPECT_LT(testServers->rooms.anyRoom()->fishById.size(), 200u);
}

TEST_F(TestServerRoom, EachZoneHasItsOwnFishAndIsNeverLongEmpty) {
  // The test simulates more than 2,600 s, two rounds of 109 s in each of 12 zones. Frames of a
  // quarter of a second keep that to about 10,500 frames.
  frameSeconds = 0.25;
  const auto ann = login("ann");
  std::set<std::string> seas;
  for (int zone = 1; zone <= 12; ++zone) {
    ann->enter(zone);
    ASSERT_TRUE(waitUntil([&] {  // until the previous room is closed
      const RoomServer* room = testServers->rooms.anyRoom();
      return room && room->zone == zone;
    }));
    const RoomServer& room = *testServers->rooms.anyRoom();
    // The first and last 2 s of a path don't count, as the fish may still be outside the picture
    // then.
    const auto isSeen = [&](const auto& entry) {
      const int64_t swum = room.millisSinceSeasonStart() - entry.second.startTime;
      return swum > 2000 && swum < entry.second.duration - 2000;
    };
    for (int round = 0; round < 2; ++round) {
      runFor(30);
      std::string sea;
      // The kinds in the order of the fish ids serve as a fingerprint. It must differ between the
      // zones, and between the two rounds of one zone.
      for (const auto& [id, fish] : room.fishById) sea += std::to_string(fish.kindId) + " ";
      EXPECT_TRUE(seas.insert(sea).second) << "zone " << zone << " looks like another: " << sea;
      for (int second = 0; second < 79; ++second) {
        runFor(1);
        EXPECT_TRUE(waitUntil([&] { return std::ranges::any_of(room.fishById, isSeen); }, 5))
            << zone;
      }
    }
  }
}

// The introduction of a room shows some fish, and the room loads the figures of others in advance:
// these must come there. Every other kind must come in some room, unless an event or the catch of
// another fish brings it.
TEST_F(TestServerRoom, EveryFishComesByItselfAndIsNeverRemovedHalfway) {
  const std::set<std::string> called{"fenghuang", "chiyanyu",  "huodongyu",
                                     "paodanyu",  "duancaiyu", "zuiyu"};
  const auto contains = [](const Value& list, const Value& entry) {
    return std::ranges::find(list, entry) != list.end();
  };
  std::set<int64_t> comeAnywhere;
  for (const Value& zone : roomTable("zones")) {
    RoomServer room(testServers->game, int(zone["id"].toInt()));
    std::set<int64_t> come;
    for (int second = 0; second < 900; ++second) {
      // A copy from before the step shows which fish the poll has removed.
      const auto before = room.fishById;
      const int64_t time = room.millisSinceSeasonStart();
      advanceClocks(1);
      room.poll();
      for (const auto& [id, fish] : room.fishById) come.insert(fish.kindId);
      for (const auto& [id, fish] : before)
        if (!room.fishById.contains(id) && room.typeName(fish) != "EFT_Normal") {
          // A fish may go only if its path ended within this second. One that started at 5,000 and
          // lasts 20,000 may vanish in the step from 24,000 to 25,000, but not in the one before.
          EXPECT_LE(fish.startTime + fish.duration, time + 1000)
              << "zone " << room.zone << ": the tide has removed a fish of kind " << fish.kindId;
        }
    }
    for (const Value& kind : roomTable("fish")) {
      const bool isShown =
                     kind["id"] == zone["cardBoss"] || contains(zone["sceneFish"], kind["id"]),
                 isLoaded = contains(zone["fish"], kind["name"]) && !raceIn(room.zone);
      if ((isShown || isLoaded) && !called.contains(kind["name"].toText())) {
        EXPECT_TRUE(come.contains(kind["id"].toInt()))
            << "zone " << room.zone << " never has " << kind["name"].toText();
      }
    }
    // Merging moves the entries out of the set, so it has to come after the checks of this zone.
    comeAnywhere.merge(come);
  }
  // Exactly one of the two must hold. A kind that never comes fails, and so does one that is
  // listed as called but comes by itself.
  for (const Value& kind : roomTable("fish"))
    EXPECT_NE(comeAnywhere.contains(kind["id"].toInt()), called.contains(kind["name"].toText()))
        << kind["id"].toInt() << " " << kind["name"].toText();
}

// A new player fires the smallest cannon five times a second, at whatever swims by.
TEST_F(TestServerRoom, NewPlayerCanShootForHalfAnHour) {
  constexpr int64_t kGold = 20'000;
  constexpr double kShotSeconds = 0.2;
  for (unsigned seed = 1; seed <= 3; ++seed) {
    SCOPED_TRACE(seed);
    std::minstd_rand chance(seed);
    RoomServer room(testServers->game, 1);
    RoomServer::Seat& seat = *room.enter(seed, 0);
    // Sets the gold and binds the name to the same counter, so it follows each shot and win.
    int64_t& gold = room.gold(seat) = kGold;
    int bullet = 0, bigWins = 0;
    for (double time = 0; time < 1800; time += kShotSeconds) {
      advanceClocks(kShotSeconds);
      room.poll();
      std::vector<int> visibleFish;
      for (const auto& [id, fish] : room.fishById)
        if (room.millisSinceSeasonStart() > fish.startTime + 2000) visibleFish.push_back(id);
      if (visibleFish.empty()) continue;
      // Half an hour allows up to 9,000 shots. The 20,000 coins must last, with the wins, until
      // the end.
      ASSERT_TRUE(room.shoot(seat, -90)) << "The gold is used up after " << time << " s.";
      const int64_t before = gold;
      // The counter is used as the id of the bullet, starting with 1. It stays in step because
      // each shot is followed by exactly one hit, and rounds without fish skip both.
      room.hit(seat, visibleFish[chance() % visibleFish.size()], ++bullet);
      // Counts wins of at least 50 times the price of a shot. The gold was read after paying, so
      // only the catch is measured.
      bigWins += gold >= before + 50 * RoomServer::cannonLevel(seat);
    }
    EXPECT_GE(bigWins, 3);
    EXPECT_LT(gold, 2 * kGold) << "The wins must fit the price of the shots.";
  }
}

TEST_F(TestServerRoom, SlowConnectionKeepsTheOrder) {
  const auto ann = loginAndEnter("ann");
  ann->receivedMessages.clear();
  testServers->game.setLag(0.05, 0.2);
  const double sent = steadySeconds();
  for (int i = 0; i < 20; ++i) {
    ann->sendToServer("KVOR_CUR_STRP_REQC");
    runFor(0.05);
  }
  ASSERT_TRUE(waitUntil([&] { return ann->all("KVOR_CUR_STRP_ACKC").size() == 20; }, 5));
  const auto steps = ann->all("KVOR_CUR_STRP_ACKC");
  // Equal times are allowed, but no reply may overtake an earlier one, even if it was delayed
  // less.
  EXPECT_TRUE(
      std::ranges::is_sorted(steps, {}, [](const Value& step) { return step["curStep"].toInt(); }));
  // The last request leaves after 19 steps of 0.05 s, at 0.95 s, so its reply must have taken more
  // than 0.1 s. This shows that the lag was applied.
  EXPECT_GT(steadySeconds() - sent, 1.05);
}

}  // namespace
