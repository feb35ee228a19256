// The login screen. What follows it depends on the channel, the replies of the servers, and the
// player.
#include "engine/core/Log.h"
#include "engine/file/Files.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/TextField.h"
#include "engine/walk/Visible.h"
#include "module/config/config.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/sdk/pb/KeepAlive.h"
#include "test/BridgePhone.h"
#include "test/ServerFixture.h"
#include "test/sample/Sample.h"

namespace {

// Runs the client against servers inside the test: a test prepares replies, presses buttons by
// name and waits for the nodes that must appear. Replies have to be prepared before the press that
// leads to the request.
class LoginScreen : public ServerFixture {
 protected:
  void SetUp() override { startWithAgreement(); }

  // Changes one entry on the configuration server and fetches the configuration again, so that the
  // client knows the value before the test goes on. A failed fetch leaves isDone false, and the
  // wait fails.
  void configure(const char* name, const Value& value) {
    testServers->config.set(name, value);
    bool isDone = false;
    serverConfig().update(nullptr, [&](bool hasArrived) { isDone = hasArrived; });
    ASSERT_TRUE(waitUntil([&] { return isDone; }));
  }
  // Answers a request with a single message and remembers the record that was sent. A handler gets
  // the usual replies as its second argument; here they are ignored. Requests that weren't
  // prepared this way don't appear in the map.
  void setReply(const std::string& request, const char* message, const Value& reply) {
    testServers->game.handlers[request] = [=, this](const Value& record, const Value&) {
      requests[request] = record;
      return Value{{message, reply}};
    };
  }
  std::map<std::string, Value> requests;  // the last one of each
};

// Follows one guest account through four logins: by waiting, with the button, after deciding to
// stay, and with the account form. Only the first may register.
TEST_F(LoginScreen, IdlePlayerIsLoggedInAutomatically) {
  hall().run();
  runFor(2.5);
  EXPECT_EQ(requestCount("quick_register"), 0);
  ASSERT_TRUE(waitForNode("HallView"));
  EXPECT_EQ(data().login.getLastRecord()["type_"], "GUEST");

  host.sendResult("G_BackToLogin", {});  // a store has logged the player out
  // Read after the logout, so the two further downloads must fall into the time on the login
  // screen.
  const int fetched = testServers->downloadCounts["/ConfigServer/AppConfig"];
  runFor(32);
  EXPECT_TRUE(waitForNode("LoginView")) << "After a logout there must be no automatic login.";
  EXPECT_EQ(testServers->downloadCounts["/ConfigServer/AppConfig"], fetched + 2);

  hall().run();
  runFor(2);
  // As seen above, the automatic login doesn't come within 2.5 seconds, so after 2 the button is
  // still in time.
  press("Button_yinsi");
  runFor(5);
  EXPECT_TRUE(waitForNode("LoginView"))
      << "There must be no automatic login while the player reads something.";
  press("Button_sure");
  press("Button_guest");
  ASSERT_TRUE(waitForNode("HallView"));

  hall().run();
  runFor(2);
  director().handleKey(Key::Back);
  runFor(5);
  // The button named exit stands for staying here, as the lobby must appear after it.
  press("ExitLoginView/exit");
  ASSERT_TRUE(waitForNode("HallView"))
      << "If the player decides to stay, the automatic login must follow.";
  hall().showLogin();
  // Adds a push message to the usual replies. With setReply() they would be replaced, and the
  // client would miss the answer to its login.
  testServers->game.handlers["login"] = [](const Value&, Value replies) {
    replies.set("PUSH_VIP_INFO_ACKC", {{"level", 5}});
    return replies;
  };
  press("Button_vq");
  press("Button_start");
  ASSERT_TRUE(waitForNode("HallView")) << "The generated password of a guest must be accepted, "
                                          "though it is longer than those of players.";
  EXPECT_TRUE(waitForNode("GetVipRewardView")) << "The level arrives with the login.";
  EXPECT_EQ(requestCount("quick_register"), 1) << "All logins must use the same guest account.";
}

TEST_F(LoginScreen, LoginNeedsAgreementAndOpenServer) {
  userDefault().remove("STATE_AGREE");
  // configure() replaces the whole entry, so the change is made to a value that has its other keys
  // too. The version is set on the same value later, which keeps xieyi on.
  Value bin = testServers->config["bin"];
  bin.set("xieyi", true);
  configure("bin", bin);
  hall().run();
  ASSERT_TRUE(waitForNode("CheckBox_agree", "off"));
  press("Button_guest");
  // Closes the agreement without accepting it, which blocks the login button. The wait of one
  // second and runFor(1) together make up the two seconds after which a press works again.
  press("Button_ju");
  press("Button_guest");
  EXPECT_FALSE(waitForNode("XieyiView", "*", 1)) << "The button must be blocked for two seconds.";
  runFor(1);
  press("Button_guest");
  press("Button_agree");
  ASSERT_TRUE(waitForNode("CheckBox_agree", "on"));
  EXPECT_EQ(userDefault().getString("STATE_AGREE"), "ok");

  configure("closed", true);
  configure("closedtip", "八点开服");
  runFor(2);
  press("Button_guest");
  EXPECT_TRUE(waitForNode("Text_text", "八点开服"));
  runFor(9);
  // The server opens again, so that the version alone can be the reason for the next refusal.
  configure("closed", false);
  bin.set("version", "9.0");
  configure("bin", bin);
  runFor(2);
  press("Button_guest");
  EXPECT_TRUE(waitForNode("Text_text", "有新版本点击确认更新"));
  // Counts over the whole test: neither the missing agreement nor the closed server nor the
  // outdated version may let a registration through.
  EXPECT_EQ(requestCount("quick_register"), 0);
}

TEST_F(LoginScreen, LoginReturnsToLastRoom) {
  files().writeJson("sample/version.json", {{"major", 1}});
  const Value game{{"gameId", Sample::kId}, {"gameOpen", 1}}, otherGame{{"gameId", 1}};
  // The login reply names the game and the zone where the player was. With two games listed, both
  // must be usable: zone 0 or the unlisted game 555 leads to the lobby. With a single game its
  // rooms appear instead of the lobby, even for 555 or 0.
  const struct {
    int gameId, zoneId;
    Value games;
    const char* shown;
  } cases[] = {
      {Sample::kId, 7, Value::list({otherGame, game}), "Text_room"},
      {Sample::kId, 0, Value::list({otherGame, game}), "HallView"},
      {555, 7, Value::list({otherGame, game}), "HallView"},
      {555, 7, Value::list({game}), "Button_room1"},
      {0, 0, Value::list({game}), "Button_room1"},
  };
  for (const auto& [gameId, zoneId, games, shown] : cases) {
    setReply("games", "GAMES_ACKC", {{"games", games}});
    setReply("login", "LOGIN_ACKC",
             {{"result", true},
              {"gameId", gameId},
              {"zoneId", zoneId},
              {"playerInfo", Value::record()}});
    hall().showLogin();
    runFor(0.4);  // otherwise it would be a double tap
    press("Button_guest");
    EXPECT_TRUE(waitForNode(shown)) << gameId << " " << zoneId << "\n" << visibleTree();
  }
}

// A server that doesn't reply, one that refuses, and one that needs a newer client.
TEST_F(LoginScreen, FailedLoginShowsReason) {
  // The failures follow the course of a login: no reply, a lost connection, a refused
  // registration, an account that can't be saved, and a refused login.
  hall().showLogin();
  testServers->game.isSilent = true;
  press("Button_guest");
  ASSERT_TRUE(waitForNode("ConnView"));
  ASSERT_TRUE(waitUntil([] { return !findVisible("ConnView"); }, 16));
  EXPECT_TRUE(waitForNode("Text_text", "连接服务器超时"));
  press("Button_guest");
  // Waits until the second request has arrived, so that the connection breaks in the middle of a
  // login. The waiting view must then vanish within 2 seconds, whereas the silent server above was
  // given up to 16.
  ASSERT_TRUE(waitUntil([&] { return requestCount("quick_register") == 2; }));
  testServers->game.stop();
  ASSERT_TRUE(waitUntil([] { return !findVisible("ConnView"); }, 2))
      << "The player must not wait if the connection is lost.";
  EXPECT_TRUE(waitForNode("Text_text", "连接网络失败"));
  testServers->game.start();
  testServers->game.isSilent = false;
  runFor(2);

  setReply("quick_register", "QUICK_REGISTER_ACKC", {{"result", true}, {"account", "guest77"}});
  press("Button_guest");
  EXPECT_TRUE(waitForNode("AccountView/Tf_user", "guest77"))
      << "The reply has no password, so the player has to type it.";
  press("AccountView/Button_close");
  setReply("quick_register", "QUICK_REGISTER_ACKC", {{"result", false}, {"msg", "设备已达上限"}});
  runFor(2);
  press("Button_guest");
  EXPECT_TRUE(waitForNode("Text_text", "设备已达上限"));
  // Without a msg the client shows a general text of its own.
  setReply("quick_register", "QUICK_REGISTER_ACKC", {{"result", false}});
  runFor(3);
  press("Button_guest");
  EXPECT_TRUE(waitForNode("Text_text", "登录失败"));
  setReply("quick_register", "QUICK_REGISTER_ACKC",
           {{"result", true}, {"account", "guest78"}, {"pw", "p"}});
  // Creates a folder where the temporary file for UserDefault.json belongs, so that saving the new
  // account fails.
  files().write("UserDefault.json.part/in the way", "");
  runFor(3);
  press("Button_guest");
  EXPECT_TRUE(waitForNode("Text_text", "无法保存账号*"))
      << "The player must be warned before he owns anything.";
  // The login has to wait until the player has answered the warning.
  EXPECT_EQ(requestCount("login"), 0);
  // The folder is removed before the player confirms, so that it can't disturb later saving.
  // takeErrors() drops the messages of the expected failure.
  files().removeFolder("UserDefault.json.part");
  takeErrors();
  press("Button_sure");
  ASSERT_TRUE(waitForNode("HallView"));

  // The client recognizes this reason: it shows its own text and leads to the upgrade.
  setReply("login", "LOGIN_ACKC", {{"result", false}, {"msg", "游戏版本不匹配"}});
  loginManager().login("someone", "secret");
  EXPECT_TRUE(waitForNode("Text_text", "游戏版本需要更新"));
  press("Button_sure");
  EXPECT_TRUE(waitForNode("UpgradeView"));
}

// An operator can read in the log why players don't get into the lobby.
TEST_F(LoginScreen, LogNamesWhatIsMissingInReplies) {
  const Value otherGame{{"games", Value::list({{{"gameId", 1}}, {{"gameId", 2}}})}};
  // Each case spoils one reply: the result is missing, or the account, or the game that the client
  // looks for. A missing result counts as a refusal.
  const struct {
    const char *request, *message;
    Value reply;
    const char* logged;
  } cases[] = {
      {"quick_register", "QUICK_REGISTER_ACKC", {{"pw", "p"}}, "refused without a reason"},
      {"quick_register", "QUICK_REGISTER_ACKC", {{"result", true}, {"pw", "p"}}, "no new account"},
      {"login", "LOGIN_ACKC", {{"playerInfo", Value::record()}}, "refused without a reason"},
      {"games", "GAMES_ACKC", otherGame, "no game with the gameId 100"}};
  // Put back after each case, because login and games are only requested if the steps before them
  // succeed. A spoiled registration left in place would keep the later cases from reaching their
  // request.
  const auto usual = testServers->game.handlers;
  hall().showLogin();
  std::string log;
  setLogSink([&log](LogLevel, const std::string& line) { log += line + "\n"; });
  for (const auto& [request, message, reply, logged] : cases) {
    log.clear();
    setServerReply(request, message, reply);
    press("Button_guest");
    EXPECT_TRUE(waitUntil([&] { return log.find(logged) != log.npos; })) << log;
    testServers->game.handlers = usual;
    runFor(4);
  }
  // The sink writes to a local string, so it must be removed before that is gone. The loop has
  // only EXPECT checks, which don't leave the test early.
  setLogSink({});
}

// A guest has never seen his password, so he can't type it again. If the server is only full, he
// keeps his account.
TEST_F(LoginScreen, RefusedGuestCanStartWithNewAccount) {
  data().login.saveLoginData("GUEST", "guest9", "forgotten");
  std::string why = "服务器人数已满";
  // Refuses guest9 and passes other accounts on to the previous handler. The reason is captured by
  // reference, so assigning to it below changes the reply without a new handler.
  testServers->game.handlers["login"] = [&why, letIn = testServers->game.handlers["login"]](
                                            const Value& login, const Value& replies) -> Value {
    if (!(login["account"] == "guest9")) return letIn(login, replies);
    return {{"LOGIN_ACKC", {{"result", false}, {"msg", why}}}};
  };
  hall().showLogin();
  press("Button_guest");
  // A full server is no reason to give up the account, so the text is the reason alone, without an
  // offer.
  EXPECT_TRUE(waitForNode("Text_text", why));
  why = "账号或密码错误";
  loginManager().login("guest9", "mistyped", "GUEST");
  EXPECT_TRUE(waitForNode("Text_text", why))
      << "The player typed this password, so he can correct it.";
  auto& password = dynamic_cast<TextField&>(*findVisible("Tf_pwd"));
  password.focus();
  // Enter submits the password, and the server refuses each guess. Selecting everything first
  // makes the next guess replace the last one instead of extending it.
  for (const char* const guess : {"guess1", "guess2"}) {
    director().editText(TextEdit::SelectAll);
    director().typeText(guess);
    director().handleKey(Key::Enter);
    EXPECT_EQ(password.getText(), guess);
    EXPECT_TRUE(waitUntil([&] { return password.hasFocus(); }))
        << "The field must keep the focus for the next password.";
  }
  press("AccountView/Button_close");
  runFor(4);
  // An empty value sends no message at all, so the new account gets in, but its list of games
  // never comes.
  testServers->game.handlers["games"] = [](const Value&, const Value&) { return Value(); };
  // This time the saved password is used. The pattern expects more text after the reason: the
  // offer of a new account, which Button_sure accepts.
  press("Button_guest");
  ASSERT_TRUE(waitForNode("Text_text", "账号或密码错误\n*"));
  press("Button_sure");
  EXPECT_TRUE(waitForNode("Text_text", "网络较慢*", 15))
      << "The login has succeeded, but the next reply is missing.";
  EXPECT_EQ(data().login.getLoginData().size(), 2u) << "The old account must be kept.";
}

// Otherwise a false server could overwrite the password of a guest, who would lose his account.
TEST_F(LoginScreen, NewGuestNeverReplacesKnownAccount) {
  data().login.saveLoginData("GUEST", "guest9", "own");
  // The unknown account leads to the offer of a new one. The registration then returns guest9, a
  // name that is already saved, with another password, and this must count as a failed login.
  setReply("login", "LOGIN_ACKC", {{"result", false}, {"msg", "账号不存在"}});
  setReply("quick_register", "QUICK_REGISTER_ACKC",
           {{"result", true}, {"account", "guest9"}, {"pw", "foreign"}});
  hall().showLogin();
  press("Button_guest");
  ASSERT_TRUE(waitForNode("Text_text", "账号不存在\n*"));
  press("Button_sure");
  EXPECT_TRUE(waitForNode("Text_text", "登录失败"));
  EXPECT_EQ(data().login.getLastRecord()["pwd_"], "own");
}

// The login panel is already removed when the player cancels afterwards.
TEST_F(LoginScreen, CancelledEntryAllowsAnotherLogin) {
  constexpr int kItemOfPreviousPlayer = 7;
  // The only game in the list has no gameOpen, so the client goes straight to it and finds it
  // closed.
  setReply("games", "GAMES_ACKC", {{"games", Value::list({Value{{"gameId", 1}}})}});
  hall().showLogin();
  for (int attempt = 0; attempt < 2; ++attempt) {
    press("Button_vq");
    for (const char* field : {"Tf_user", "Tf_pwd"}) {
      ASSERT_TRUE(waitForNode(field));
      dynamic_cast<TextField&>(*findVisible(field)).setText("secret1");
    }
    press("Button_start");
    ASSERT_TRUE(waitForNode("GameUpdateView/Text_desc", "游戏暂未开启"));
    press("GameUpdateView/Button_close");
    // The first pass finds 0 in any case and then leaves 5 items behind. The second finds 0 only
    // if the new login has cleared the data of the previous player.
    EXPECT_EQ(data().player.count(kItemOfPreviousPlayer), 0);
    data().player.setGrow(kItemOfPreviousPlayer, 5);
  }
}

// If the login leads to a game with an update, this is downloaded on top of the login screen.
TEST_F(LoginScreen, DownloadContinuesAfterReconnection) {
  testServers->game.handlers["games"] = [this](const Value&, const Value&) {
    // gamePeople is the number of requests so far, so the list after the reconnection differs from
    // the first. Such a change must not end the download.
    const Value game{{"gameId", 901},
                     {"gameName", "cards"},
                     {"gameOpen", 1},
                     {"major", 1},
                     {"gamePeople", requestCount("games")}};
    return Value{{"GAMES_ACKC", {{"games", Value::list({game})}}}};
  };
  // The web server stops when the download begins.
  pollServers = [this] { requestCount("games") ? testServers->game.poll() : testServers->poll(); };
  hall().showLogin();
  press("Button_guest");
  // From the first request for games on, only the game server is polled. The download therefore
  // can't finish and is still running when the connection breaks.
  ASSERT_TRUE(waitForNode("GameUpdateView/Text_desc", "正在下载"));
  // A weak pointer doesn't keep the downloader alive, so it becomes empty if the reconnection
  // removes or replaces it.
  const Weak<const Object> download = hall().downloader;
  testServers->game.stop();
  ASSERT_TRUE(waitForNode("ReconnectView"));
  testServers->game.start();
  ASSERT_TRUE(waitUntil([] { return keepAlive().isLogin(); }));
  runFor(1);
  EXPECT_TRUE(download) << "It was cancelled.";
}

// The player may have lost the connection while the form was open.
TEST_F(LoginScreen, IdentityIsAskedForAfterEachLogin) {
  config().isIdentityCheckOn = true;
  // The test doesn't close the form of the first pass. open() has to succeed in the second one
  // too, so nothing left from the first may block it.
  for (int login = 1; login <= 2; ++login) {
    hall().showLogin();
    press("Button_guest");
    ASSERT_TRUE(waitForNode("HallView"));
    data().player.setPlayer({{"realNameState", RealName::Rejected}});
    EXPECT_TRUE(hall().open("showIndulge")) << login;
  }
}

// --- Channels of app stores ---

class LoginStore : public LoginScreen {
 protected:
  void SetUp() override {
    LoginScreen::SetUp();
    hall();
  }
  // Simulates a phone with the app of this store, and opens the login screen.
  void useStore(const std::string& band) {
    // The order matters: the phone and the channel file must be in place before the old channel
    // data are dropped and the login screen opens. A second call within a test changes to another
    // store.
    phone.emplace(band);
    const Value row{{"band", band}, {"appid", "A"}, {"loginPanel", 2}};
    files().writeJson("hall2/res/json/channels.json", {{"channels", Value{{"00000", row}}}});
    data().channelData = ChannelData();
    hall().showLogin();
  }
  // Logs in with the button whose name is given as type. The registration reply carries
  // guestAccount, and the tests rely on such a guest still having to be bound.
  void logInAsGuest(const char* account, const char* type) {
    setReply("quick_register", "QUICK_REGISTER_ACKC",
             {{"result", true}, {"account", "a"}, {"pw", "p"}, {"guestAccount", account}});
    setReply("login", "LOGIN_ACKC", {{"result", true}, {"playerInfo", {{"playerId", 1}}}});
    press(type);
    ASSERT_TRUE(waitForNode("HallView"));
  }
  // Empty until useStore(), because a phone is made for a certain store.
  std::optional<Phone> phone;
};

TEST_F(LoginStore, LogsInWithTheStore) {
  configure("game_send_config", true);
  useStore("oppo");
  setReply("login", "LOGIN_ACKC",
           {{"result", true},
            {"bandAccount", "b"},
            {"bandPw", "bp"},
            {"playerInfo", Value{{"reconnectionId", 5}}}});
  press("Button_guest");
  // The store's answer is one text. It is split at ||| and its parts, x and y, become the params
  // of thirdLogin.
  phone->sendResult("activity.oppo_login", "x|||y");
  ASSERT_TRUE(waitForNode("HallView"));
  const Value store = requests["login"]["thirdLogin"];
  EXPECT_EQ(store["band"], "oppo");
  EXPECT_EQ(store["params"], Value::list({"x", "y"}));
  EXPECT_EQ(testServers->downloadCounts["/ConfigServer/ConfigCheck"], 2);
  EXPECT_TRUE(loginManager().isHaveThirdLogin());
  EXPECT_FALSE(loginManager().isneedthird_bind());

  // No further answer of the store is simulated, so the client has to log in again by itself, with
  // the bandAccount and the reconnectionId from the first reply.
  testServers->game.stop();
  runFor(1);
  testServers->game.start();
  ASSERT_TRUE(waitUntil([] { return keepAlive().isLogin(); }));
  EXPECT_EQ(requests["login"]["account"], "b");
  EXPECT_EQ(requests["login"]["reconnectionId"], 5);
  hall().showLogin();
  ASSERT_TRUE(waitForNode("Button_guest"));
  EXPECT_FALSE(findVisible("Button_quick"))
      << "A player with an account must not be offered a guest login.";
}

TEST_F(LoginStore, BindsGuestToAccount) {
  useStore("oppo");
  logInAsGuest("guest_9", "Button_quick");
  ASSERT_TRUE(loginManager().isneedthird_bind());

  int paid = 0;
  // Leaves a callback behind. The next third_bind() passes none and must not keep this one, or the
  // success below would raise paid to 1.
  loginManager().third_bind([&] { ++paid; });  // the player cancels this one
  phone->calls.clear();
  // switchAccount makes the client add a question to the msg. After cancelling, the guest must
  // still count as unbound.
  setReply("bind_guest", "BIND_GUEST_ACKC",
           {{"result", false}, {"msg", "该账号已有角色"}, {"switchAccount", true}});
  loginManager().third_bind();
  phone->sendResult("activity.oppo_login", "x|||y");
  ASSERT_TRUE(waitForNode("Text_text", "该账号已有角色,是否用该账号重新登陆？"));
  press("Button_cancel");
  EXPECT_TRUE(loginManager().isneedthird_bind());

  setReply("bind_guest", "BIND_GUEST_ACKC",
           {{"result", true}, {"msg", "绑定成功"}, {"guestAccount", "guest_9"}});
  // The store answers once more without another third_bind(), and now the server agrees.
  phone->sendResult("activity.oppo_login", "x|||y");
  ASSERT_TRUE(waitForNode("Text_text", "绑定成功"));
  EXPECT_EQ(paid, 0) << "The callback of an earlier payment must not run.";
  EXPECT_FALSE(loginManager().isneedthird_bind());
}

TEST_F(LoginStore, WeChatLoginFetchesItsToken) {
  useStore("rome");
  // Directs the token request to the web server of the test, which serves the file below.
  config().externalServices.set("WX_LOGIN", "http://" + testServers->configServerAddress());
  testServers->servedFiles["/sns/oauth2/access_token"] = R"({"access_token": "t", "openid": "o"})";
  press("Button_wx");
  // The phone delivers only a code. The client must exchange it for access_token and openid, and
  // these two, t and o, go to the game server as params.
  phone->sendResult("WXLogin", "appid=wx1&secret=s&code=c");
  ASSERT_TRUE(waitUntil([&] { return requestCount("login") == 1; }));
  // setReply() wasn't used for this login, so the record is taken from the server.
  EXPECT_EQ(testServers->game.lastRequestRecord["thirdLogin"]["appId"], "wx1");
  EXPECT_EQ(testServers->game.lastRequestRecord["thirdLogin"]["params"], Value::list({"t", "o"}));

  useStore("vuwezi");
  logInAsGuest("guest_9", "Button_quick");
  loginManager().third_bind();
  phone->sendResult("WXLogin", "appid=wx1&secret=s&code=c");
  EXPECT_TRUE(waitUntil([&] { return requestCount("bind_guest") == 1; }))
      << "Guests of this store must be bound to their WeChat account.";

  // Starts a binding for player 1 and leaves it open while player 2 logs in. The late answer of
  // the phone must come to nothing, so the count stays at 1.
  loginManager().third_bind();
  hall().showLogin();
  setReply("login", "LOGIN_ACKC", {{"result", true}, {"playerInfo", {{"playerId", 2}}}});
  press("Button_quick");
  ASSERT_TRUE(waitForNode("HallView"));
  phone->sendResult("WXLogin", "appid=wx1&secret=s&code=c");
  runFor(1);
  EXPECT_EQ(requestCount("bind_guest"), 1) << "Another player's account must not be bound.";
}

}  // namespace
