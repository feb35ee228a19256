// The line to the game server, as both ends notice it.
#include "engine/net/Frames.h"
#include "engine/net/TcpClient.h"
#include "engine/walk/Visible.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/network/ConnectManager.h"
#include "peer/Shop.h"
#include "test/ServerStage.h"

namespace {

// Plays the client against a local game server and watches what both ends make of a broken, slow
// or silent line. A test that needs a player logs in first, then acts on peer->game or on the
// clocks and waits with until(). pass() lets frames run, whereas advanceClocks() moves the time
// without them, as in a sleep. The Frames test needs no fixture and hands pieces of bytes to a
// FrameReader.
class ServerLine : public ServerStage {
 protected:
  void SetUp() override { startAgreed(); }
};

TEST_F(ServerLine, AGuestPlaysAndLeaves) {
  logIn();
  EXPECT_EQ(asked("quick_register"), 1);
  EXPECT_TRUE(peer->game.clientOf(data().player.getPlayerId()));
  EXPECT_EQ(data().player.grow(Grow::GOLD), 20000);
  EXPECT_EQ(data().player.grow(Grow::DIAMOND), 188);
  EXPECT_NEAR(double(VQTimeUtil::getCurrentServerTime()), double(wallMillis()), 1000);

  pass(61);
  EXPECT_EQ(asked("heart"), 4);
  EXPECT_FALSE(peer->game.lastRequest["background"].toBool(true));

  EXPECT_EQ(request("player_domain_grow",
                    {{"gameId", 100}, {"domainIdList", Value::list({10000})}})["longValue"][0],
            20);
  // The caller got the reply, and the same amount must also have reached the player's data.
  EXPECT_EQ(data().player.grow(Grow::KVOR_LOCK), 20);

  for (const bool isClosed : {false, true}) {
    // Taken before the server goes down. A login state of true may be a leftover, so the higher
    // number shows that the client has connected anew.
    const int line = connectManager().line;
    if (isClosed) {
      peer->game.goDown();
      peer->game.comeUp();
    }
    advanceClocks(3600);  // the computer slept: no frame ran, and no timer
    EXPECT_TRUE(until([&] { return connectManager().line > line && keepAlive().isLogin(); }, 2))
        << isClosed;
  }
}

TEST_F(ServerLine, WhatWasWonIsReadWhenItIsBack) {
  logIn();
  hall().show_RewardList(Value::list({{{"growId", Grow::GOLD}, {"value", 500}}}));
  peer->game.goDown();
  // Longer than the 6 s in which the window closes at the end, so a countdown that went on without
  // the server would be noticed here.
  pass(9);
  EXPECT_TRUE(hall().getView("CurrentAwardView"));
  peer->game.comeUp();
  ASSERT_TRUE(until([] { return !keepAlive().breakReconnect; }, 20));
  // Looked up as soon as the reconnection is over, so a window that is closed by the return itself
  // fails the test.
  EXPECT_TRUE(hall().getView("CurrentAwardView"));
  EXPECT_TRUE(until([] { return !hall().getView("CurrentAwardView"); }, 6));
}

// As with a newer table of messages.
TEST_F(ServerLine, WhatTheProtocolLacksIsNotSent) {
  struct Mails : BaseMsg {
    Mails() : BaseMsg("hall2/res/pb/PBMail.pb") {
      alias("peek_mail", "look_at_mail");
      keep("burn_mail", "mail_info");
    }
  };
  const auto mails = make<Mails>();
  EXPECT_EQ(takeErrors(), "no such request: look_at_mail\nno such request: burn_mail\n");
  EXPECT_THROW(cmd("peek_mail"), ProgramError);
}

TEST_F(ServerLine, TheLoginReplyAnswersWhoAsked) {
  std::string heard;
  const auto failed = [&](const std::string& reason) { heard = reason; };
  loginManager().failed.connect(nullptr, failed);
  loginManager().registerAccount("13800000000", "secret", "1234");
  ASSERT_TRUE(until([] { return keepAlive().isLogin(); }));
  EXPECT_EQ(peer->game.lastRequest["code"].toText(), "1234");
  EXPECT_EQ(peer->game.lastRequest["register"]["phoneNumber"].toText(), "13800000000");

  loginManager().login("13800000000", "wrong");
  // Another request of the same module must not take the login's answer away.
  until([&] { return connectManager().isConnect(); });
  cmd("games");
  ASSERT_TRUE(until([&] { return !heard.empty(); }));
  EXPECT_EQ(heard, "账号或密码错误");
  // The client was logged in before this attempt, so the refusal has to end that state too.
  EXPECT_FALSE(keepAlive().isLogin());
}

TEST_F(ServerLine, AnAwardIsTakenOnceItWasSeen) {
  logIn();
  bool taken = false;
  cmd("bind_guest_award", {}, &loginManager(), [&](const Value&) { taken = true; });
  // Sent while the first request is still open. The count of 1 below shows that the client didn't
  // pass it on to the server.
  cmd("bind_guest_award");  // a second tap
  ASSERT_TRUE(until([] { return findVisible("CurrentAwardView"); }));
  EXPECT_FALSE(taken);
  EXPECT_TRUE(until([&] { return taken; })) << "it closes by itself";
  EXPECT_EQ(data().player.getPlayer()["guestState"], 2);
  EXPECT_EQ(asked("bind_guest_award"), 1);
}

TEST_F(ServerLine, ALostLineComesBackInOnePhase) {
  logIn();
  int phases = 0, disconnects = 0;
  // The comparison adds 0 or 1, so only phases announced with the full 15 s are counted.
  loginManager().reconnecting.connect(nullptr, [&](int seconds) { phases += seconds == 15; });
  vqsdk().news.connect(nullptr,
                       [&](const Message& news) { disconnects += news.name == "disconnect"; });
  peer->game.goDown();
  pass(6);
  EXPECT_EQ(disconnects, 1);
  EXPECT_FALSE(keepAlive().isLogin());
  peer->game.comeUp();
  ASSERT_TRUE(until([] { return keepAlive().isLogin(); }));
  EXPECT_EQ(peer->game.lastRequest["reconnectionId"], 77);
  EXPECT_EQ(phases, 1);

  hall().open("showCertificationLayer", {{"hideClose", true}});  // must not hide the only way on
  bool isOrdered = false;
  newDialog("20钻石", [&] { isOrdered = true; });
  peer->game.goDown();
  ASSERT_TRUE(until([] { return findVisible("ReconnectView"); }));
  tap(*findVisible("Button_sure"));
  EXPECT_FALSE(isOrdered) << "nobody would hear of it";
  // The server stays down from here on. The wait is close to 15 s only if the tap neither ended
  // nor restarted the phase.
  const double began = steadySeconds();
  ASSERT_TRUE(until([] { return !findVisible("ReconnectView"); }, 20));
  EXPECT_NEAR(steadySeconds() - began, 15, 0.2);
  EXPECT_TRUE(showsText(*findVisible("Text_text"), "自动连接失败，请重新登录"));
  tap(*findVisible("Button_sure"));
  EXPECT_TRUE(until([&] { return view("LoginView"); }));
  // Giving up has to clear this flag as well, or the client would still pass for reconnecting
  // while the login window is open.
  EXPECT_FALSE(keepAlive().breakReconnect);
}

TEST_F(ServerLine, WhoLogsInElsewhereEndsTheOlderLine) {
  logIn();
  // With the saved name and password, the second client is the same player to the server.
  const Value own = data().login.getLastRecord();
  const Value login{{"account", own["name_"]}, {"pw", own["pwd_"]}};
  Ref<TcpClient> other;
  other = make<TcpClient>("127.0.0.1", peer->game.port(), &loginManager(), [&](auto event, auto) {
    if (event == TcpClient::Event::Connected) other->send(Messages().pack("LOGIN_REQC", login));
  });
  EXPECT_TRUE(sees("Text_text", "账号已在别处登录\n自动连接失败，请重新登录"))
      << "he would end the newer one";
  press("Button_sure");
  EXPECT_TRUE(until([&] { return view("LoginView"); }));
}

TEST_F(ServerLine, EachPlayerKeepsWhatIsHis) {
  logIn();
  const int64_t first = data().player.getPlayerId();
  sell(peer->game, first, 100);
  const int64_t gold = purse()[Grow::GOLD];

  // Saved while the old server object exists, because emplace() destroys it together with its
  // players and counts.
  const Value players = peer->players();
  peer->game.goDown();
  const int port = peer->game.port();
  peer.emplace(0, port);
  peer->bringBack(players);
  ASSERT_TRUE(until([&] { return asked("login") == 1 && keepAlive().isLogin(); }));
  EXPECT_EQ(data().player.getPlayer()["firstGift"]["currBuyShopId"], 100);
  EXPECT_EQ(data().player.grow(Grow::GOLD), gold);

  loginManager().login("13800000001", "abc123");
  // isLogin() could still be true for the first player, so the test waits for a different player
  // id instead.
  ASSERT_TRUE(until([&] { return data().player.getPlayerId() != first; }));
  EXPECT_EQ(data().player.getPlayer()["firstGift"]["currBuyShopId"], 0);
}

TEST_F(ServerLine, ASlowServerGetsTheTimeItNeeds) {
  logIn();
  peer->game.goDown();
  pass(2);
  peer->game.comeUp();
  pass(1.1);  // asked again by now
  // The attempt after the first return is already in this count, so the last line measures just
  // the one made to the busy server.
  const int before = asked("login");
  peer->game.goDown();
  pass(1);
  peer->game.comeUp();
  for (int frame = 0; frame < 60; ++frame) {  // it takes the call, and is busy for three seconds
    director().step(0.05);
    // The time of the frames is simulated, but the sockets are real and need a moment of real
    // time.
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_FALSE(keepAlive().isLogin());
  EXPECT_TRUE(until([] { return keepAlive().isLogin(); }));
  EXPECT_EQ(asked("login"), before + 1);
}

TEST_F(ServerLine, AConnectionThatLeadsNowhereIsGivenUp) {
  logIn();
  peer->game.silent = true;
  peer->game.goDown();
  peer->game.comeUp();
  pass(2.5);
  ASSERT_FALSE(keepAlive().isLogin());
  peer->game.silent = false;
  EXPECT_TRUE(until([] { return keepAlive().isLogin(); }));
}

TEST_F(ServerLine, SilenceCountsAsALostLine) {
  logIn();
  pass(16);
  peer->game.silent = true;
  bool lost = false;
  double since = 0;
  loginManager().reconnecting.connect(nullptr, [&](int) { lost = true; });
  const double began = steadySeconds();
  // A day is 86400000 ms. steadySeconds() doesn't follow this jump, but a client that measured
  // silence by the date would reconnect at once, long before 43 s.
  setWallMillis(kNow + 86'400'000);  // somebody sets the phone's date: no reason to reconnect
  ASSERT_TRUE(until([&] { return lost; }, 70));
  since = steadySeconds() - began;
  EXPECT_GE(since, 43);
  EXPECT_LE(since, 61);
  peer->game.silent = false;
  EXPECT_TRUE(until([] { return keepAlive().isLogin(); }));
}

TEST_F(ServerLine, TheBackgroundKeepsTheLineForFiveMinutes) {
  logIn();
  const auto away = [&](double seconds) {
    director().enterBackground();
    for (double gone = 0; gone < seconds; gone += 5) {
      advanceClocks(5);
      director().onBackgroundTick();
      peer->poll();
    }
    director().enterForeground();
  };
  away(40);
  pass(2);
  EXPECT_TRUE(keepAlive().isLogin());
  EXPECT_EQ(asked("login"), 1) << "a short absence changes nothing";
  EXPECT_GE(asked("heart"), 2);

  away(60);
  // The login state may still be true from before the absence, so the new request is awaited first
  // and its reply after that.
  ASSERT_TRUE(until([&] { return asked("login") == 2; }));
  ASSERT_TRUE(until([] { return keepAlive().isLogin(); }));

  director().enterBackground();
  // 70 ticks of 5 s are 350 s, past the limit of 300 s. The server is not polled here, so it is
  // the client that ends the connection.
  for (int i = 0; i < 70; ++i) {
    advanceClocks(5);
    director().onBackgroundTick();
  }
  EXPECT_FALSE(connectManager().isConnect());
  director().enterForeground();
  EXPECT_TRUE(until([] { return keepAlive().isLogin(); }));
}

// The device sleeps and the line dies without a word, while somebody sets the clock.
TEST_F(ServerLine, ALineThatDiedMeanwhileIsNoticed) {
  logIn();
  // An absence of 40 s alone causes no new login, as the test above shows. The client must
  // therefore find out from the missing replies.
  for (const double away : {5, 40}) {
    pass(3);
    bool lost = false;
    loginManager().reconnecting.connect(&*app, [&](int) { lost = true; });
    director().enterBackground();
    peer->game.silent = true;
    advanceClocks(away);
    setWallMillis(wallMillis() + 3'600'000);
    director().enterForeground();
    const double since = steadySeconds();
    ASSERT_TRUE(until([&] { return lost; }, 30));
    EXPECT_LE(steadySeconds() - since, 15.5);
    peer->game.silent = false;
    ASSERT_TRUE(until([] { return keepAlive().isLogin(); }));
    // Removes the callback before lost goes out of scope; otherwise the next round would call it
    // with a dangling reference.
    loginManager().reconnecting.disconnect(&*app);
  }
}

TEST_F(ServerLine, AnEndRightAfterTheLoginIsNoticed) {
  peer->game.rules["login"] = [&](const Value&, Value replies) {
    scheduler().after(nullptr, 0, [&] { peer->game.goDown(); });
    // The rule removes itself, so it applies to a single login.
    peer->game.rules.erase("login");
    return replies;
  };
  // logIn() would insist on a lasting login, but here the line ends right after it, so the test
  // waits for the window instead.
  loginManager().loginGuest();
  EXPECT_TRUE(until([] { return findVisible("ReconnectView"); }, 10));
}

// A server that says strange things, byte by byte.
TEST(Frames, ArriveWholeOnceAndInOrder) {
  // Bodies of 5, 0 and 300 bytes: a short one, an empty one, and one that takes at least 16 pieces
  // even at the largest cut of 19.
  const std::string stream = packFrame(200000003, "heart") + packFrame(200000004, "") +
                             packFrame(7, std::string(300, 'x'));
  for (size_t cut = 1; cut < 20; ++cut) {
    FrameReader reader;
    std::string heard;
    for (size_t at = 0; at < stream.size(); at += cut)
      reader.take(stream.substr(at, cut), [&](int id, std::string_view body) {
        // Id and size in one string reveal a lost, repeated or misplaced frame with a single
        // comparison.
        heard += std::to_string(id) + ":" + std::to_string(body.size()) + " ";
      });
    EXPECT_EQ(heard, "200000003:5 200000004:0 7:300 ") << cut;
  }
  using namespace std::string_literals;
  for (const auto& length : {"\x7f\xff\xff\xff"s, "\x80\0\0\0"s, "\0\0\0\x03"s}) {
    FrameReader reader;
    int heard = 0;
    const auto count = [&](int, std::string_view) { ++heard; };
    // The reader must report the bad length and drop the bytes after it, or they would be taken
    // for the start of the next frame.
    reader.take(length + "garbage", count);
    EXPECT_NE(takeErrors(), "");
    reader.take(packFrame(1, "good"), count);
    EXPECT_EQ(heard, 1) << "what follows is read again";
  }
}

TEST_F(ServerLine, NonsenseLeavesTheConnectionAlive) {
  logIn();
  // The bad length comes last, so the two frames before it are still read and each leaves its own
  // error.
  peer->game.sendRaw(packFrame(299999999, "?") + packFrame(200000001, "\xff\xff\xff") +
                     std::string("\x7f\xff\xff\xff....", 8));
  pass(1);
  const std::string errors = takeErrors();
  EXPECT_NE(errors.find("299999999"), errors.npos);
  EXPECT_NE(errors.find("LOGIN_ACKC"), errors.npos);
  EXPECT_TRUE(connectManager().isConnect());
  // This needs a working reader and a live session, so it shows more than the open connection
  // does.
  EXPECT_TRUE(request("games").has("games"));
}

}  // namespace
