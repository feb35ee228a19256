// The connection to the game server, as the client and the server see it.
#include "engine/net/MessageFraming.h"
#include "engine/net/TcpClient.h"
#include "engine/walk/Visible.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/pb/ConnectManager.h"
#include "peer/lobby/Shop.h"
#include "test/ServerFixture.h"

namespace {

// Runs the whole client against a game server in the same process and checks login, heartbeat and
// reconnection when the connection breaks. SetUp() stops at an empty scene, so a test first calls
// logIn() or uses the login manager itself. The tests then stop the server, make it silent or move
// the clocks, wait with waitUntil(), and compare the server's request counts with the client's
// login state and windows. The MessageFraming test stands apart: it feeds bytes straight to a
// MessageReader, without app or sockets.
class ServerConnection : public ServerFixture {
 protected:
  void SetUp() override { startWithAgreement(); }
};

TEST_F(ServerConnection, GuestLogsInAndReconnectsAfterSleep) {
  logIn();
  EXPECT_EQ(requestCount("quick_register"), 1);
  EXPECT_TRUE(testServers->game.clientOf(data().player.getPlayerId()));
  EXPECT_EQ(data().player.count(Grow::GOLD), 20000);
  EXPECT_EQ(data().player.count(Grow::DIAMOND), 188);
  EXPECT_NEAR(double(VQTimeUtil::getCurrentServerTime()), double(wallMillis()), 1000);

  // Four heartbeats in 61 s fit one every 15 s, at 15, 30, 45 and 60; the extra second lets the
  // last one reach the server.
  runFor(61);
  EXPECT_EQ(requestCount("heart"), 4);
  EXPECT_FALSE(testServers->game.lastRequestRecord["background"].toBool(true));

  EXPECT_EQ(request("player_domain_grow",
                    {{"gameId", 100}, {"domainIdList", Value::list({10000})}})["longValue"][0],
            20);
  EXPECT_EQ(data().player.count(Grow::KVOR_LOCK), 20);

  for (const bool isClosed : {false, true}) {
    // Noted before the restart. isLogin() may still be true from before the sleep, so only a
    // higher id proves that there is a new connection.
    const int previousId = connectManager().connectionId;
    if (isClosed) {
      testServers->game.stop();
      testServers->game.start();
    }
    advanceClocks(kSecondsPerHour);  // the computer slept: there were no frames and no timers
    EXPECT_TRUE(waitUntil(
        [&] { return connectManager().connectionId > previousId && keepAlive().isLogin(); }, 2))
        << isClosed;
  }
}

TEST_F(ServerConnection, PrizesStayOpenDuringReconnection) {
  logIn();
  hall().show_RewardList(Value::list({{{"growId", Grow::GOLD}, {"value", 500}}}));
  testServers->game.stop();
  // At the end of this test the window closes within 6 s. Nine seconds would therefore be enough
  // to close it here if its time ran on during the reconnection.
  runFor(9);
  EXPECT_TRUE(hall().getView("CurrentAwardView"));
  testServers->game.start();
  ASSERT_TRUE(waitUntil([] { return !keepAlive().isReconnecting; }, 20));
  EXPECT_TRUE(hall().getView("CurrentAwardView"));
  EXPECT_TRUE(waitUntil([] { return !hall().getView("CurrentAwardView"); }, 6));
}

// This can happen if an update replaces the ids of messages.
TEST_F(ServerConnection, UnknownRequestsAreNotSent) {
  // Neither request name is in the table of messages, so both registrations report an error. The
  // first error doesn't end the constructor, which is why two lines are expected.
  struct Mails : BaseMsg {
    Mails() : BaseMsg("hall2/res/pb/PBMail.pb") {
      addAlias("peek_mail", "look_at_mail");
      resendUntilAnswered("burn_mail", "mail_info");
    }
  };
  const auto mails = make<Mails>();
  EXPECT_EQ(takeErrors(), "no such request: look_at_mail\nno such request: burn_mail\n");
  EXPECT_THROW(cmd("peek_mail"), ProgramError);
}

TEST_F(ServerConnection, LoginReplyGoesToItsRequest) {
  std::string failure;
  const auto failed = [&](const std::string& reason) { failure = reason; };
  loginManager().failed.connect(nullptr, failed);
  loginManager().registerAccount("13800000000", "secret", "1234");
  ASSERT_TRUE(waitUntil([] { return keepAlive().isLogin(); }));
  EXPECT_EQ(testServers->game.lastRequestRecord["code"].toText(), "1234");
  EXPECT_EQ(testServers->game.lastRequestRecord["register"]["phoneNumber"].toText(), "13800000000");

  loginManager().login("13800000000", "wrong");
  // Another request of the same module must not take the login's answer away.
  waitUntil([&] { return connectManager().isConnect(); });
  cmd("games");
  ASSERT_TRUE(waitUntil([&] { return !failure.empty(); }));
  EXPECT_EQ(failure, "账号或密码错误");
  EXPECT_FALSE(keepAlive().isLogin());
}

TEST_F(ServerConnection, RewardIsReportedAfterItWasShown) {
  logIn();
  bool isReported = false;
  // The client holds this callback back until the window with the reward is closed, although the
  // reply has already arrived when the window opens.
  cmd("bind_guest_award", {}, &loginManager(), [&](const Value&) { isReported = true; });
  cmd("bind_guest_award");  // a second tap
  ASSERT_TRUE(waitUntil([] { return findVisible("CurrentAwardView"); }));
  EXPECT_FALSE(isReported);
  EXPECT_TRUE(waitUntil([&] { return isReported; })) << "The window must close by itself.";
  EXPECT_EQ(data().player.getPlayer()["guestState"], 2);
  EXPECT_EQ(requestCount("bind_guest_award"), 1);
}

// After a lost connection the client tries to log in again for 15 s. This is one phase, even if the
// connection is lost again meanwhile. If it fails, the player has to log in himself.
TEST_F(ServerConnection, LostConnectionIsRestoredInOnePhase) {
  logIn();
  int phases = 0, disconnects = 0;
  loginManager().reconnecting.connect(nullptr, [&](int seconds) { phases += seconds == 15; });
  vqsdk().onGameMessage.connect(
      nullptr, [&](const Message& message) { disconnects += message.name == "disconnect"; });
  testServers->game.stop();
  // Six seconds are well inside the phase of 15 s, so the client is still trying when the server
  // returns. Failed attempts in between must not count as further disconnects.
  runFor(6);
  EXPECT_EQ(disconnects, 1);
  EXPECT_FALSE(keepAlive().isLogin());
  testServers->game.start();
  ASSERT_TRUE(waitUntil([] { return keepAlive().isLogin(); }));
  EXPECT_EQ(testServers->game.lastRequestRecord["reconnectionId"], 77);
  EXPECT_EQ(phases, 1);

  hall().open("showCertificationLayer", {{"hideClose", true}});  // must not cover the next window
  bool isOrdered = false;
  newDialog("20钻石", [&] { isOrdered = true; });
  testServers->game.stop();
  ASSERT_TRUE(waitUntil([] { return findVisible("ReconnectView"); }));
  // The tap goes to a place on the screen, so the front window receives it. If the dialog lay in
  // front, its callback would set isOrdered.
  tap(*findVisible("Button_sure"));
  EXPECT_FALSE(isOrdered)
      << "The ReconnectView must cover the dialog, whose order can't be sent now.";
  const double began = steadySeconds();
  ASSERT_TRUE(waitUntil([] { return !findVisible("ReconnectView"); }, 20));
  EXPECT_NEAR(steadySeconds() - began, 15, 0.2);
  EXPECT_TRUE(showsText(*findVisible("Text_text"), "自动连接失败，请重新登录"));
  tap(*findVisible("Button_sure"));
  EXPECT_TRUE(waitUntil([&] { return view("LoginView"); }));
  EXPECT_FALSE(keepAlive().isReconnecting);
}

TEST_F(ServerConnection, LoginElsewhereEndsOlderConnection) {
  logIn();
  const Value account = data().login.getLastRecord();
  const Value login{{"account", account["name_"]}, {"pw", account["pwd_"]}};
  // Declared before it is assigned because the callback captures it by reference. The Connected
  // event must come after make() has returned, since the callback uses the pointer.
  Ref<TcpClient> otherClient;
  otherClient = make<TcpClient>("127.0.0.1", testServers->game.port(), &loginManager(),
                                [&](auto event, auto) {
                                  if (event == TcpClient::Event::Connected)
                                    otherClient->send(Messages().pack("LOGIN_REQC", login));
                                });
  EXPECT_TRUE(waitForNode("Text_text", "账号已在别处登录\n自动连接失败，请重新登录"))
      << "The client must not reconnect: this would end the newer connection.";
  press("Button_sure");
  EXPECT_TRUE(waitUntil([&] { return view("LoginView"); }));
}

TEST_F(ServerConnection, EachPlayerKeepsHisItems) {
  logIn();
  const int64_t firstPlayer = data().player.getPlayerId();
  deliverGoods(testServers->game, firstPlayer, 100);
  const int64_t gold = serverInventory()[Grow::GOLD];

  // Players and port are read before emplace(), which destroys the old servers. The new server
  // needs the same port so that the client finds it by itself.
  const Value players = testServers->playersToSave();
  testServers->game.stop();
  const int port = testServers->game.port();
  testServers.emplace(0, port);
  testServers->restorePlayers(players);
  // The new server counts from zero, so 1 means that the client has logged in there once, without
  // a call from the test.
  ASSERT_TRUE(waitUntil([&] { return requestCount("login") == 1 && keepAlive().isLogin(); }));
  EXPECT_EQ(data().player.getPlayer()["firstGift"]["currBuyShopId"], 100);
  EXPECT_EQ(data().player.count(Grow::GOLD), gold);

  loginManager().login("13800000001", "abc123");
  ASSERT_TRUE(waitUntil([] { return keepAlive().isLogin(); }));
  EXPECT_NE(data().player.getPlayerId(), firstPlayer);
  EXPECT_EQ(data().player.getPlayer()["firstGift"]["currBuyShopId"], 0);
}

TEST_F(ServerConnection, SlowServerGetsEnoughTime) {
  logIn();
  testServers->game.stop();
  runFor(2);
  testServers->game.start();
  runFor(1.1);  // by now, the client has tried to log in again
  const int previousLogins = requestCount("login");
  testServers->game.stop();
  runFor(1);
  testServers->game.start();
  // The server accepts the connection, but is busy for three seconds.
  for (int frame = 0; frame < 60; ++frame) {
    // 60 frames of 0.05 s make three seconds for the client. They are stepped directly, because
    // runFor() would give the server its turn as well.
    director().step(0.05);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_FALSE(keepAlive().isLogin());
  EXPECT_TRUE(waitUntil([] { return keepAlive().isLogin(); }));
  // One more login means that the client kept waiting for the busy server instead of giving up and
  // asking again.
  EXPECT_EQ(requestCount("login"), previousLogins + 1);
}

TEST_F(ServerConnection, ConnectionWithoutReplyIsGivenUp) {
  logIn();
  // Set before the restart, so the server accepts the new connection but doesn't answer on it.
  testServers->game.isSilent = true;
  testServers->game.stop();
  testServers->game.start();
  runFor(2.5);
  ASSERT_FALSE(keepAlive().isLogin());
  testServers->game.isSilent = false;
  EXPECT_TRUE(waitUntil([] { return keepAlive().isLogin(); }));
}

TEST_F(ServerConnection, SilentConnectionIsReplaced) {
  logIn();
  runFor(16);
  testServers->game.isSilent = true;
  bool lost = false;
  double since = 0;
  loginManager().reconnecting.connect(nullptr, [&](int) { lost = true; });
  const double began = steadySeconds();
  setWallMillis(kNowMillis +
                kMillisPerDay);  // a changed date of the device is no reason to reconnect
  ASSERT_TRUE(waitUntil([&] { return lost; }, 70));
  since = steadySeconds() - began;
  // A reconnection before 43 s would be hasty, for instance one caused by the changed date. After
  // 61 s it would be too late for the player.
  EXPECT_GE(since, 43);
  EXPECT_LE(since, 61);
  testServers->game.isSilent = false;
  EXPECT_TRUE(waitUntil([] { return keepAlive().isLogin(); }));
}

// In the background the client still sends the heartbeat. It disconnects after five minutes. If the
// player returns earlier, but after more than 45 s, the client logs in again to get the current
// state.
TEST_F(ServerConnection, ConnectionIsKeptForFiveMinutesInBackground) {
  logIn();
  // Plays an absence in steps of 5 s, so 40 s are eight ticks without a frame. The server is
  // polled after each tick so that it receives the heartbeats.
  const auto stayInBackground = [&](double seconds) {
    director().enterBackground();
    for (double passed = 0; passed < seconds; passed += 5) {
      advanceClocks(5);
      director().onBackgroundTick();
      testServers->poll();
    }
    director().enterForeground();
  };
  stayInBackground(40);
  runFor(2);
  EXPECT_TRUE(keepAlive().isLogin());
  EXPECT_EQ(requestCount("login"), 1) << "After a short absence there must be no new login.";
  EXPECT_GE(requestCount("heart"), 2);

  stayInBackground(60);
  ASSERT_TRUE(waitUntil([&] { return requestCount("login") == 2; }));
  ASSERT_TRUE(waitUntil([] { return keepAlive().isLogin(); }));

  director().enterBackground();
  for (int i = 0; i < 70; ++i) {
    advanceClocks(5);
    director().onBackgroundTick();
  }
  EXPECT_FALSE(connectManager().isConnect());
  director().enterForeground();
  EXPECT_TRUE(waitUntil([] { return keepAlive().isLogin(); }));
}

// The connection is lost without a message while the device sleeps, and its clock is changed.
TEST_F(ServerConnection, ConnectionLostDuringSleepIsNoticed) {
  logIn();
  // Both absences are below the 45 s that cause a new login, so the client has to notice the
  // silent connection by other means.
  for (const double away : {5, 40}) {
    runFor(3);
    bool lost = false;
    loginManager().reconnecting.connect(&*app, [&](int) { lost = true; });
    director().enterBackground();
    testServers->game.isSilent = true;
    advanceClocks(away);
    setWallMillis(wallMillis() + kMillisPerHour);
    director().enterForeground();
    const double since = steadySeconds();
    ASSERT_TRUE(waitUntil([&] { return lost; }, 30));
    EXPECT_LE(steadySeconds() - since, 15.5);
    testServers->game.isSilent = false;
    ASSERT_TRUE(waitUntil([] { return keepAlive().isLogin(); }));
    // The callback refers to lost, which ends with this round. If it stayed connected, the next
    // reconnection would write to a dead variable. The app was passed as owner above so that the
    // callback can be removed here.
    loginManager().reconnecting.disconnect(&*app);
  }
}

TEST_F(ServerConnection, ConnectionLostRightAfterLoginIsNoticed) {
  testServers->game.handlers["login"] = [&](const Value&, Value replies) {
    // The stop is left to the scheduler so that the reply can still leave: the client logs in and
    // loses the connection right after.
    scheduler().after(nullptr, 0, [&] { testServers->game.stop(); });
    testServers->game.handlers.erase("login");
    return replies;
  };
  loginManager().loginGuest();
  EXPECT_TRUE(waitUntil([] { return findVisible("ReconnectView"); }, 10));
}

// Messages arrive in pieces of any size, or with an impossible length.
TEST(MessageFraming, MessagesArriveCompleteAndInOrder) {
  const std::string stream = packMessage(200000003, "heart") + packMessage(200000004, "") +
                             packMessage(7, std::string(300, 'x'));
  for (size_t chunkSize = 1; chunkSize < 20; ++chunkSize) {
    // Each chunk size gets a new reader, since a reader keeps unfinished bytes between calls.
    MessageReader reader;
    std::string received;
    for (size_t start = 0; start < stream.size(); start += chunkSize)
      reader.readMessages(stream.substr(start, chunkSize), [&](int id, std::string_view body) {
        received += std::to_string(id) + ":" + std::to_string(body.size()) + " ";
      });
    EXPECT_EQ(received, "200000003:5 200000004:0 7:300 ") << chunkSize;
  }
  using namespace std::string_literals;
  // With the highest byte first, these are 2147483647, a length with the sign bit set, and 3. The
  // suffix s keeps the zero bytes, at which a plain C string would end.
  for (const auto& length : {"\x7f\xff\xff\xff"s, "\x80\0\0\0"s, "\0\0\0\x03"s}) {
    MessageReader reader;
    int received = 0;
    const auto count = [&](int, std::string_view) { ++received; };
    reader.readMessages(length + "garbage", count);
    EXPECT_NE(takeErrors(), "");
    reader.readMessages(packMessage(1, "good"), count);
    EXPECT_EQ(received, 1) << "After invalid bytes, the next message must be handled.";
  }
}

TEST_F(ServerConnection, InvalidMessagesDoNotEndConnection) {
  logIn();
  // An unknown id, a known id with an unreadable body, and an impossible length with filler. The
  // size 8 covers the four bytes of the length and the four dots.
  testServers->game.sendRaw(packMessage(299999999, "?") + packMessage(200000001, "\xff\xff\xff") +
                            std::string("\x7f\xff\xff\xff....", 8));
  runFor(1);
  const std::string errors = takeErrors();
  EXPECT_NE(errors.find("299999999"), errors.npos);
  EXPECT_NE(errors.find("LOGIN_ACKC"), errors.npos);
  EXPECT_TRUE(connectManager().isConnect());
  // A reply proves that the reader has recovered after the bad length; an open socket alone would
  // not.
  EXPECT_TRUE(request("games").has("games"));
}

}  // namespace
