// Paid goods arrive, and only once, whatever happens to the connection and the screen, and however
// often the player taps.
#include <filesystem>

#include "engine/core/Clock.h"
#include "engine/ui/Button.h"
#include "module/config/config.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/managers/ShowAwardData.h"
#include "module/sdk/pb/Ask.h"
#include "peer/lobby/Shop.h"
#include "test/BridgePhone.h"
#include "test/HallFixture.h"

namespace {

// Plays purchases, claims and balance changes against a test server, and checks what the app
// sends, shows and counts. Tests shape the server through handlers, setLag() and isSilent, let
// time pass with runFor(), and then compare requestCount() or the player's data. loseConnection()
// and restoreConnection() bracket whatever happens while the app is offline. SharedPhone adds a
// store that keeps receipts, and a login that can change between players.
class PurchaseSafety : public HallFixture {
 protected:
  // Waits until the app itself has noticed the loss. A request sent earlier would still count as
  // sent over the old connection. A failed ASSERT only leaves this helper, not the test that calls
  // it.
  void loseConnection() {
    testServers->game.stop();
    ASSERT_TRUE(waitUntil([] { return !keepAlive().isLogin(); }));
  }
  void restoreConnection() {
    testServers->game.start();
    ASSERT_TRUE(waitUntil([] { return keepAlive().isLogin(); }));
    // Requests kept while offline go out after the login. The callers check counts and screens
    // right away, so these need time to arrive and be answered.
    runFor(0.5);
  }
};

// The first reconnection must deliver what was kept, the second must not deliver it again.
TEST_F(PurchaseSafety, StoreResultsAreSentAfterReconnection) {
  const struct {
    const char* request;
    Value record;
  } kept[] = {
      {"charge_ios_verify_receipt", {{"orderId", "o1"}, {"receipt", "r1"}, {"shopId", 7}}},
      {"charge_huaw_order_verify_token", {{"inAppDataSignature", "s"}, {"inAppPurchaseData", "p"}}},
      {"bind_guest", {{"thirdLogin", Value{{"band", "vivo"}}}}},
  };
  setServerReply("bind_guest", "BIND_GUEST_ACKC", {{"result", true}});
  bool isBound = false;
  loseConnection();
  // The requests are made while offline. Their owner is the app and not a screen, so the callback
  // doesn't depend on any screen staying open.
  for (const auto& [request, record] : kept)
    cmd(request, record, &*app, [&](const Value&) { isBound = true; });
  cmd("charge_day_gift_info");  // isn't repeated: a screen can request it again
  restoreConnection();
  for (const auto& [request, record] : kept) EXPECT_EQ(requestCount(request), 1) << request;
  EXPECT_EQ(requestCount("charge_day_gift_info"), 0);
  EXPECT_TRUE(isBound) << "The callback must run, too.";
  // The counts must still be 1 after another login, because the server has answered these
  // requests.
  loseConnection();
  restoreConnection();
  for (const auto& [request, record] : kept) EXPECT_EQ(requestCount(request), 1) << request;
}

// The message about the purchase is lost with the connection. Only the next login reports it.
TEST_F(PurchaseSafety, OfferBoughtMeanwhileCloses) {
  for (const auto& [offer, shopId] : {std::pair("PayFirstView", 100),
                                      {"WeekCardView", 103},
                                      {"BatteryGiftView", 2301},
                                      {"PaySaleView", 201}}) {
    hall().addView(offer);
    ASSERT_TRUE(waitForNode(std::string(offer) + "/Button_buy"));
    loseConnection();
    // The goods are delivered on the server between loss and reconnection, so the app gets no
    // message for them. The offer can close only through what the next login tells.
    deliverGoods(testServers->game, data().player.getPlayerId(), shopId);
    restoreConnection();
    EXPECT_FALSE(view(offer)) << offer;
  }
  constexpr int kDoubledShopId = 402;
  hall().addView("ShopView", Value::record());
  runFor(0.5);
  // Without this check, the last one could also pass if the goods had never been doubled.
  EXPECT_TRUE(data().shop.checkFirstChargeDoubleGoods(kDoubledShopId));
  loseConnection();
  deliverGoods(testServers->game, data().player.getPlayerId(), kDoubledShopId);
  restoreConnection();
  EXPECT_FALSE(data().shop.checkFirstChargeDoubleGoods(kDoubledShopId))
      << "Only the first purchase is doubled.";
}

TEST_F(PurchaseSafety, LostConnectionDoesNotBlockNextPurchase) {
  hall().addView("ShopView", Value::record());
  runFor(0.5);
  // The lag of 3 seconds keeps the first purchase unanswered when the connection ends. It is
  // removed before the reconnection, so that the login and the second purchase are quick.
  testServers->game.setLag(3, 3);
  press("ShopView/Button_buy");
  loseConnection();
  testServers->game.setLag(0, 0);
  restoreConnection();
  press("ShopView/Button_buy");
  EXPECT_TRUE(waitForNode("PaySelectView"));
}

// Two players share a phone, and buy in the same store.
class SharedPhone : public PurchaseSafety {
 protected:
  // Saves each receipt for the player who is logged in, and reports it to all callers.
  struct AppStore : ScriptedHost {
    AppStore() : ScriptedHost({.platform = "ios", .channel = "99501"}) {}
    std::optional<Value> call(const std::string& operation, const Value& arguments,
                              const Object* owner, Callback callback) override {
      // The base class handles each call first. Its result is dropped, because this store returns
      // an empty value for all operations.
      ScriptedHost::call(operation, arguments, owner, callback);
      if (operation == "DeviceController.setUserId") player = arguments["_userId"].toText();
      // Confirming an order removes it for all buyers, since the store looks only at the order
      // here.
      if (operation == "DeviceController.iapComplate")
        for (auto& [buyer, receipts] : savedReceipts)
          receipts.erase(arguments["_orderId"].toText());
      // Writes the receipts of the given player to a file and hands over its path before the call
      // returns. A player without receipts gets an empty list.
      if (operation == "DeviceController.verfiyOrderLocalPath") {
        std::string list;
        for (const auto& [order, shopId] : savedReceipts[arguments["_userId"].toText()])
          list += "<dict><key>order</key><string>" + order + "</string><key>shopId</key><integer>" +
                  std::to_string(shopId) + "</integer></dict>";
        files().write("receipts.plist", list);
        callback(files().find("receipts.plist"));
      }
      return Value();
    }
    // Saves the receipt before reporting it, so it is still listed later if the app doesn't
    // confirm it. Selling the same order again replaces the entry but sends another report.
    void sell(const std::string& order, int shopId) {
      savedReceipts[player][order] = shopId;
      sendResult("DeviceController.iapHandler", {{"order", order}, {"shopId", shopId}});
    }
    // Set only when the app calls setUserId. It is separate from the fixture's player, who is the
    // one that the server logs in.
    std::string player;
    std::map<std::string, std::map<std::string, int>> savedReceipts;  // by player and order
  };

  // Replaces the inherited setup: restart() starts the app, and each test logs in its players
  // itself.
  void SetUp() override { restart(); }
  // Ends the app and starts it again, as if the player had closed it. A store made by the test
  // lives on with its receipts. The handlers are installed anew each time.
  void restart() {
    app.reset();
    startWithAgreement();
    // Reads the player when the login arrives, so changeTo() only has to set the number before it
    // logs in.
    testServers->game.handlers["login"] = [&](const Value&, Value replies) {
      replies.at("LOGIN_ACKC").at("playerInfo").set("playerId", player);
      return replies;
    };
    // Both kinds of receipts are logged in the same way, each with the field that identifies it.
    // That field name is copied into the handler, since the loop variable is gone when a request
    // arrives.
    for (const auto& [request, key] : {std::pair("charge_ios_verify_receipt", "orderId"),
                                       {"charge_huaw_order_verify_token", "inAppPurchaseData"}})
      testServers->game.handlers[request] = [&, key = key](const Value& record, Value replies) {
        // The receipt is noted even if no reply follows. An empty record means that the server
        // stays silent, so the app can't consider the receipt confirmed.
        receipts += std::to_string(player) + ":" + record[key].toText() + " ";
        return hasReplies ? replies : Value::record();
      };
  }
  // Logs out by showing the login screen, then logs in as the new player. The number has to be set
  // first, because the login handler reads it.
  void changeTo(int64_t newPlayer) {
    player = newPlayer;
    hall().showLogin();
    runFor(0.5);
    logIn();
    runFor(0.5);
  }
  void openStore(int64_t buyer, int shopId) {
    changeTo(buyer);
    const Value method{{"label", "apple"}, {"thirdId", "ware"}, {"shopId", shopId}};
    // Keeps successive payments apart, because a second one right after the first doesn't start,
    // see DoubleTapPaysOnce.
    runFor(2);
    EXPECT_TRUE(vqInterface().GamePay(1, {{"PayWay", Value::list({method})}}));
  }
  // Returns the receipts since the last call and empties the list. Each one ends with a space, so
  // "2:o1 " means exactly one receipt, o1, sent for player 2.
  std::string takeReceipts() {
    runFor(0.5);
    return std::exchange(receipts, "");
  }

  int64_t player = 0;
  std::string receipts;  // those that the server received: player:order
  // While this is false, receipts arrive but stay unconfirmed, and the app has to send them again
  // at a later login.
  bool hasReplies = true;
};

TEST_F(SharedPhone, ReceiptIsSentOnlyForItsBuyer) {
  AppStore store;
  openStore(1, 7);  // but he doesn't buy
  openStore(2, 7);
  // Without a confirmation, o1 has to be sent again when player 2 returns.
  hasReplies = false;
  store.sell("o1", 7);
  store.sell("o1", 7);
  EXPECT_EQ(takeReceipts(), "2:o1 ") << "A repeated receipt must be sent only once.";

  // Player 1 opens the store for the same goods after o1 was sold. The receipt must still wait for
  // player 2, and none may be sent during the logins of player 1.
  openStore(1, 7);
  openStore(1, 8);
  changeTo(2);
  EXPECT_EQ(takeReceipts(), "2:o1 ");
  // Only player 1 has opened the store for 8, so the receipt is held back while player 2 is logged
  // in.
  store.sell("o2", 8);  // only now, player 1's parents have agreed
  EXPECT_EQ(takeReceipts(), "");

  // The new app has to know from saved data that o2 belongs to player 1, though player 2 was
  // logged in when it came.
  restart();
  hasReplies = true;
  changeTo(1);
  EXPECT_EQ(takeReceipts(), "1:o2 ");
  changeTo(2);
  EXPECT_EQ(takeReceipts(), "2:o1 ");
  changeTo(1);
  EXPECT_EQ(takeReceipts(), "") << "All receipts are confirmed.";

  // Both players have opened the store for 7, so the goods don't tell who bought. The receipt goes
  // to player 1, who is logged in or is the next to log in.
  for (const bool isLoggedIn : {true, false}) {
    openStore(1, 7);
    openStore(2, 7);  // but he doesn't buy
    changeTo(1);
    if (!isLoggedIn) hall().showLogin();
    store.sell("o3", 7);  // player 1's parents have agreed
    if (!isLoggedIn) changeTo(1);
    EXPECT_EQ(takeReceipts(), "1:o3 ") << isLoggedIn;
  }
  // Player 1 opened the store for 8 too, but o2 has settled that purchase. This leaves player 2 as
  // the buyer of o4, although player 1 is logged in when it arrives.
  openStore(2, 8);
  changeTo(1);
  store.sell("o4", 8);
  EXPECT_EQ(takeReceipts(), "") << "Player 1 has received these goods already.";
  changeTo(2);
  EXPECT_EQ(takeReceipts(), "2:o4 ");
}

TEST_F(SharedPhone, OldCancelledPurchaseDoesNotCount) {
  AppStore store;
  openStore(1, 9);  // but he doesn't buy
  // Both have opened the store for 9, as in the test before. Here the attempt of player 1 is 30
  // days old, so it loses against the recent one, even though he is logged in.
  setWallMillis(wallMillis() + 30 * kMillisPerDay);
  openStore(2, 9);  // buys; the store is slow
  changeTo(1);
  store.sell("o9", 9);
  EXPECT_EQ(takeReceipts(), "");
  changeTo(2);
  EXPECT_EQ(takeReceipts(), "2:o9 ");
}

// The store doesn't say who the buyer is. So the server has to confirm it.
TEST_F(SharedPhone, PurchaseReportedBeforeLoginIsSentUntilConfirmed) {
  // The purchase is reported before anyone logs in. Player 1 sends it without getting a
  // confirmation, so player 2 sends it again and gets one.
  hasReplies = false;
  cmd("charge_huaw_order_verify_token", {{"inAppDataSignature", "s"}, {"inAppPurchaseData", "p"}});
  changeTo(1);
  EXPECT_EQ(takeReceipts(), "1:p ");
  hasReplies = true;
  changeTo(2);
  changeTo(1);
  // Covers the logins of both players: after the confirmation for player 2, player 1 must not send
  // it any more.
  EXPECT_EQ(takeReceipts(), "2:p ");
}

TEST_F(PurchaseSafety, PurchaseIsReportedThoughSceneChanges) {
  int filed = 0;
  itemDelivery().purchaseApplied.connect(nullptr, [&](int) { ++filed; });
  pushFromServer("CHARGE_NOTIFY_ACKC", {{"shopId", 101},
                                        {"growId", Value::list({Grow::GOLD})},
                                        {"growValue", Value::list({60000})}});
  ASSERT_TRUE(view("CurrentAwardView"));
  // The scene changes while the award is on screen. The award has to move on to the new scene, and
  // later close by itself.
  hall().replaceScene("HallView");
  runFor(0.3);
  EXPECT_TRUE(data().shop.isFristPay());
  EXPECT_TRUE(view("CurrentAwardView")) << "The player must still see the items.";
  runFor(6);
  EXPECT_FALSE(view("CurrentAwardView"));
  // Checked at the end, so that a second report caused by the scene change would be counted, too.
  EXPECT_EQ(filed, 1);
}

// While the reply is pending, the shop fills its list again.
TEST_F(PurchaseSafety, RefusedPurchaseShowsReason) {
  constexpr int kPropsType = 6;
  mainController().curGameId = 100;
  hall().addView("ShopView", {{"goodsType", kPropsType}});
  runFor(0.5);
  // Changes only the server's count, without a push to the app, so that the refusal comes from the
  // server.
  serverInventory()[Grow::DIAMOND] = 0;
  testServers->game.setLag(0.5, 0.5);
  press("ShopView/Button_buy");
  // Makes the shop fill its list within the half second before the reply. The reason must appear
  // even if the pressed button is replaced by then.
  data().shop.changed();
  runFor(1);
  EXPECT_TRUE(waitForTip("购买货币不足"));
  mainController().curGameId = 0;
}

// Every message carries gold 7, but only a successful getMailReward may apply it. That case is
// last because it changes the 20000 that the others expect.
TEST_F(PurchaseSafety, ReadingMailDoesNotChangeGold) {
  const struct {
    const char* operation;
    bool result;
    int gold;
  } cases[] = {
      {"readMail", true, 20000}, {"getMailReward", false, 20000}, {"getMailReward", true, 7}};
  for (const auto& [operation, result, gold] : cases) {
    pushFromServer("OPERATION_MAIL_ACKC",
                   {{"operation", operation}, {"result", result}, {"gold", 7}});
    EXPECT_EQ(data().player.count(Grow::GOLD), gold) << operation << result;
  }
}

TEST_F(PurchaseSafety, GoldChangesOnlyForItsPlayer) {
  const int64_t player = data().player.getPlayerId();
  pushFromServer("UPDATE_PLAYER_GOLD_ACKC", {{"playerId", player + 1}, {"gold", 7}});
  // A missing gold field leaves the count as it is, while the explicit 0 below sets it to 0.
  pushFromServer("UPDATE_PLAYER_GOLD_ACKC", {{"playerId", player}});
  EXPECT_EQ(data().player.count(Grow::GOLD), 20000);
  pushFromServer("UPDATE_PLAYER_GOLD_ACKC", {{"playerId", player}, {"gold", 0}});
  EXPECT_EQ(data().player.count(Grow::GOLD), 0);
}

// No correct server sends such numbers. Adding to the largest 64-bit number would make the total
// negative.
TEST_F(PurchaseSafety, TotalsDoNotOverflow) {
  const int64_t player = data().player.getPlayerId();
  pushFromServer("PUSH_UPDATE_GROW_ACKC",
                 {{"playerId", player},
                  {"gold", INT64_MAX},
                  {"growList", Value::list({{{"growId", Grow::DIAMOND}, {"value", INT64_MAX}}})}});
  EXPECT_GT(data().player.count(Grow::DIAMOND), 1'000'000'000'000'000);
  // The relief fund adds to this count. The check below can only succeed if the first push left it
  // under the 64-bit maximum and the sum doesn't wrap around.
  const int64_t previousGold = data().player.count(Grow::GOLD);
  runFor(2);
  pushFromServer("GET_RELIEF_FUND_ACKC", {{"playerId", player}, {"addGold", INT64_MAX}});
  EXPECT_GT(data().player.count(Grow::GOLD), previousGold);
}

// Three cases: a list replaces the offers, an empty message keeps them, and a return to the login
// screen clears them.
TEST_F(PurchaseSafety, OffersStayUntilNewOnesArrive) {
  pushFromServer("ACTIVE_SHOP_INFO_ACKC",
                 {{"versionTime", 5}, {"firstChargeDouble", Value::list({403})}});
  ASSERT_TRUE(data().shop.checkFirstChargeDoubleGoods(403));
  pushFromServer("ACTIVE_SHOP_INFO_ACKC", Value::record());
  EXPECT_TRUE(data().shop.checkFirstChargeDoubleGoods(403))
      << "An empty message means that nothing has changed.";
  hall().showLogin();
  EXPECT_FALSE(data().shop.checkFirstChargeDoubleGoods(403)) << "The next player has other offers.";
}

TEST_F(PurchaseSafety, DoubleTapPaysOnce) {
  Phone phone;
  phone.results["activity.setKeyValue"] = {};
  const auto pay = [&](const char* label, const char* ware = "ware") {
    const Value method{
        {"label", label}, {"thirdId", ware}, {"price", 650}, {"shopId", 7}, {"name", "n"}};
    vqInterface().GamePay(1, {{"PayWay", Value::list({method})}});
  };
  // No time passes between the two taps, so the second must be refused at once. Each label leads
  // to one of the two operations counted here.
  for (const char* label : {"vivo", "zhifubao"}) {
    pay(label);
    pay(label);
    EXPECT_EQ(std::ranges::count_if(phone.calls,
                                    [](const auto& call) {
                                      return call.operation == "vivo_pay" ||
                                             call.operation == "doAliPay";
                                    }),
              1);
    phone.calls.clear();
    // Lets the block of the last payment end, and the calls are cleared so that the next label
    // starts at zero.
    runFor(3);
  }
  pay("zhifubao", "");
  EXPECT_EQ(phone.takeCalls(), "") << "Without an id, the payment must not start.";
  // Follows the refused payment without a pause, so it would fail if that one had started a block.
  pay("vivo");
  EXPECT_NE(phone.takeCalls(), "") << "A payment that didn't start must not block the next one.";
}

// The server is slow. Until it replies, no screen sends the claim again, unless there was a
// reconnection.
TEST_F(PurchaseSafety, ClaimIsSentOncePerConnection) {
  // The empty record is no reply, so the claim stays pending until the test pushes one itself.
  testServers->game.handlers["player_sign_get"] = [](const Value&, const Value&) {
    return Value::record();
  };
  const auto openAndClaim = [&] {
    hall().open("showSign");
    ASSERT_TRUE(waitForNode("DaySignView/Button_get", "签到"));
    // The reference keeps the button alive for the second tap, even if the first one closes its
    // view.
    const Ref<Node> button(findVisible("DaySignView/Button_get"));
    for (int finger = 0; finger < 2; ++finger) {
      tap(*button);
      runFor(0.2);
    }
    hall().replaceScene("HallView");
    runFor(0.3);
  };
  // Four taps on two screens lead to one request, so the pending claim has to be remembered
  // outside the screen.
  openAndClaim();
  openAndClaim();
  EXPECT_EQ(requestCount("player_sign_get"), 1);
  testServers->game.playerFacts = Value::record();  // there is more to claim
  // This late reply ends the first claim, so the next screen may send a second one. After the lost
  // connection a third is allowed, as the reply to the second can't come any more.
  pushFromServer(
      "PLAYER_SIGN_GET_ACKC",
      {{"result", true}, {"growId", Value::list({Grow::GOLD})}, {"growValue", Value::list({9})}});
  EXPECT_TRUE(waitForNode("CurrentAwardView"))
      << "The prize must be shown although both screens have closed.";
  press("But_ok");

  openAndClaim();
  loseConnection();
  restoreConnection();
  openAndClaim();
  EXPECT_EQ(requestCount("player_sign_get"), 3);
}

// The server is so slow that the player taps again before its reply. The late reply is still valid.
TEST_F(PurchaseSafety, PendingPurchaseIsNotSentAgain) {
  int bought = 0;
  const auto buy = [&](int id) {
    askServer(*director().getRunningScene(), "game_shop_buy", {{"id", id}, {"num", 1}}, {}, {},
              [&](const Value&) { ++bought; });
  };
  // The reply needs 25 seconds. After 11 the player taps again and gets only a tip. After 15 more
  // the reply has arrived, and its callback must have run once.
  testServers->game.setLag(25, 25);
  buy(1001);
  runFor(11);
  buy(1001);
  EXPECT_TRUE(waitForTip("网络较慢*"));
  runFor(15);
  EXPECT_EQ(bought, 1);
  EXPECT_EQ(requestCount("game_shop_buy"), 1);

  // From now on nothing is answered. The second request is for 1001, the third for 1002, which a
  // pending 1001 doesn't hold back.
  testServers->game.isSilent = true;
  buy(1001);
  runFor(11);
  buy(1002);
  runFor(0.5);
  EXPECT_EQ(requestCount("game_shop_buy"), 3) << "This is another item.";
  // Together with the 11 and 0.5 seconds before, more than 31 seconds have passed since the
  // request for 1001, so it may be sent again.
  runFor(20);
  buy(1001);
  runFor(0.5);
  EXPECT_EQ(requestCount("game_shop_buy"), 4) << "By now, no reply is expected any more.";
  runFor(10.5);  // the screen isn't blocked any more
  // The outcome of the open purchases is unknown when the connection ends, so the player is told
  // to look later.
  loseConnection();
  EXPECT_TRUE(waitForTip("*请稍后查看结果"));
}

// The first claim gets no reply, and the player continues with the next ones. Some replies contain
// the id of their claim, others don't.
TEST_F(PurchaseSafety, ReplyGoesToItsRequest) {
  for (const auto& [claim, field, isNamed] :
       {std::tuple("player_sign_total_reward_get", "id", true),
        {"vip_award_get", "index", false}}) {
    // The handler runs after the loop variables may have changed, so it keeps its own copies of
    // field and isNamed.
    testServers->game.handlers[claim] = [field = field, isNamed = isNamed](const Value& request,
                                                                           Value replies) -> Value {
      if (request[field] == 1) return Value::record();
      Value reply{{"result", true}};
      if (isNamed) reply.set(field, request[field]);
      // Takes the message name from the prepared replies, so one handler serves both claims.
      return {{replies.fields().front().name, reply}};
    };
    std::string claimedIds;
    for (int id = 1; id < 4; ++id) {
      askServer(*director().getRunningScene(), claim, {{field, id}},
                [&claimedIds, id](const Value&) { claimedIds += std::to_string(id); });
      // After 11 seconds the first claim no longer blocks the next one. The other two are answered
      // within the second.
      runFor(id == 1 ? 11 : 1);
    }
    // Each callback adds its own id. If the reply to claim 2 went to the unanswered claim 1, the
    // text would start with 1.
    EXPECT_EQ(claimedIds, "23") << claim;
  }
}

// The reply for a closed page must not go to the next page.
TEST_F(PurchaseSafety, ReplyForClosedPageIsIgnored) {
  // Returns the requested activity as the award count, so the number shown tells which request was
  // answered.
  testServers->game.handlers["active_diamond_lottery_info"] = [](const Value& request,
                                                                 Value replies) {
    replies.at("ACTIVE_DIAMOND_LOTTERY_INFO_ACKC")
        .set("lotteryBigAwardCount", request["activityId"]);
    return replies;
  };
  testServers->game.setLag(0.5, 0.5);
  int64_t shown = 0;
  for (const int id : {101, 202}) {
    // The page lives only for one pass of the loop. The first one is gone after 0.1 seconds, but
    // its reply takes 0.5, so it arrives while the second page waits.
    const Ref<Node> page = make<Node>();
    cmd("active_diamond_lottery_info", {{"activityId", id}, {"activityType", 29}}, page.get(),
        [&](const Value& reply) { shown = reply["lotteryBigAwardCount"].toInt(); });
    runFor(id == 101 ? 0.1 : 1);
  }
  EXPECT_EQ(shown, 202);
}

// If the next page sends the same request, it uses both replies: it doesn't wait in vain, and shows
// the latest one in the end.
TEST_F(PurchaseSafety, ReopenedPageUsesEachReply) {
  // With two replies, the second page ends with the later one. If the first request gets none, the
  // page must still receive the second.
  for (const bool isFirstAnswered : {true, false}) {
    int requests = 0;
    testServers->game.handlers["active_diamond_lottery_info"] = [&](const Value&,
                                                                    Value replies) -> Value {
      if (++requests == 1 && !isFirstAnswered) return Value::record();
      // Numbers the replies in the order of the requests, so 2 stands for the latest.
      replies.at("ACTIVE_DIAMOND_LOTTERY_INFO_ACKC").set("lotteryBigAwardCount", requests);
      return replies;
    };
    testServers->game.setLag(0.5, 0.5);
    int64_t shown = 0;
    for (const double seconds : {0.1, 1.5}) {
      const Ref<Node> page = make<Node>();
      cmd("active_diamond_lottery_info", {{"activityId", 101}, {"activityType", 29}}, page.get(),
          [&](const Value& reply) { shown = reply["lotteryBigAwardCount"].toInt(); });
      runFor(seconds);
    }
    EXPECT_EQ(shown, 2) << isFirstAnswered;
    // Lets the unanswered request run out, so that it doesn't affect what follows.
    runFor(11);
  }
}

// The server sends no totals here.
TEST_F(PurchaseSafety, PurchasesAndGiftsAreCounted) {
  testServers->game.setMood("totals-never");
  // Server and app start with the same counts: they are set here and pushed once. After that the
  // app has to add and subtract by itself.
  serverInventory()[Grow::DIAMOND] = 1000;
  serverInventory()[Grow::VIP] = 6;
  Value totals = Value::list();
  for (const int id : {Grow::DIAMOND, Grow::VIP})
    totals.push({{"growId", id}, {"value", serverInventory()[id]}});
  pushFromServer("PUSH_UPDATE_GROW_ACKC", {{"growList", totals}});
  for (const auto& [request, record] :
       {std::pair<const char*, Value>("charge_order_sigin",
                                      {{"shopId", 101}, {"label", "weixin"}, {"webAppId", "wx1"}}),
        {"game_shop_buy", {{"id", 1001}, {"num", 1}}},
        {"vip_shop_diamond_buy", {{"id", 1}}},
        {"version_update_award", Value::record()},
        {"bind_guest_award", Value::record()}}) {
    // A copy, because the request changes the server's inventory. If nothing changed, the
    // comparison of the counts below would prove nothing.
    const Inventory before = serverInventory();
    cmd(request, record);
    runFor(0.5);
    EXPECT_NE(serverInventory(), before) << request;
    // Compares all items of the server, so the price that was paid has to be subtracted as well as
    // the goods added.
    for (const auto& [id, count] : serverInventory())
      EXPECT_EQ(data().player.count(id), count) << request << " " << id;
  }
}

// A server that omits zeros sends no count in this case.
TEST_F(PurchaseSafety, LimitedOfferWithoutCountIsSoldOut) {
  // The offer has no count, which must be read as 0 left. It ends a day from now, so it isn't
  // hidden or disabled for having expired.
  const Value offer{{"shopId", 402},
                    {"growId", Value::list({Grow::GOLD})},
                    {"growValue", Value::list({120'000})},
                    {"endTime", kNowMillis + kMillisPerDay}};
  pushFromServer("ACTIVE_SHOP_INFO_ACKC",
                 {{"versionTime", 5}, {"chargeCountInfo", Value::list({offer})}});
  hall().addView("ShopView", Value::record());
  EXPECT_TRUE(waitForNode("Text_name", "* 剩余0次"));
  EXPECT_FALSE(dynamic_cast<Button&>(*findVisible("ShopView/Button_buy")).isBright());
}

TEST_F(PurchaseSafety, OrderHasThePriceThatWasShown) {
  Phone phone;
  // The order reply names the price 0, which must not replace the 650 from the payment method in
  // the call to the phone.
  setServerReply("third_order_create", "THIRD_ORDER_CREATE_ACKC",
                 {{"result", true}, {"params", Value::list({"p"})}, {"price", 0}});
  vqInterface().GamePay(1, {{"PayWay", Value::list({Value{{"label", "xiaodu"}, {"price", 650}}})}});
  ASSERT_TRUE(waitUntil([&] { return phone.calls.back().operation == "xiaodu_wappay"; }));
  EXPECT_EQ(phone.calls.back().arguments[1], 650);
}

// The replies of the test server must have the goods and prices of the shop's table.
TEST_F(PurchaseSafety, PacksHaveThePriceOfTheShop) {
  // Set for each file before its check, so that a failure can name the file.
  std::string file;
  // Goes through all lists and fields first, because offers can be nested at any depth, and only
  // then looks at the value itself. So a value without a shopId ends here without hiding the
  // offers inside it.
  const std::function<void(const Value&)> check = [&](const Value& offer) {
    for (const Value& entry : offer) check(entry);
    for (const Field& field : offer.fields()) check(field.value);
    const int64_t id = offer["shopId"].toInt();
    if (id <= 0) return;
    const Value& goods = data().csv.getGameShopByShopId(int(id));
    EXPECT_TRUE(goods) << file << " " << id;
    // A reply may leave out either price. Those that it has are both compared with the one price
    // in the shop's table.
    for (const char* price : {"price", "currentPrice"})
      EXPECT_TRUE(!offer[price].isNumber() || offer[price] == goods["price"]) << file << " " << id;
  };
  for (const auto& entry :
       std::filesystem::directory_iterator(testServers->game.dataFolder + "/answers"))
    check(files().readJson(file = entry.path()));
}

}  // namespace
