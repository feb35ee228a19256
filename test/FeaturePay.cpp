// Purchases for money, from the tap to the delivery: what the player sees, and what the phone and
// the server are asked.
#include "engine/ui/Button.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/hall2/script/managers/PayWayManager.h"
#include "module/hall2/script/managers/ShowAwardData.h"
#include "module/sdk/VQSDK.h"
#include "test/ServerFixture.h"

namespace {

// Logs in on a scripted Android phone. The server offers a single payment method at first, so a
// purchase goes on to the order without asking the player to choose.
class FeaturePay : public ServerFixture {
 protected:
  void SetUp() override {
    phone.results["getWXAPPID"] = "wx1";
    startWithAgreement();
    offer({"weixin"});
    logIn();
    hall().replaceScene("HallView");
    vqsdk().onGameMessage.connect(nullptr, [this](const Message& message) {
      if (message.name == "charge_notify") room.push_back(message.data["shopId"].toInt());
    });
    runFor(1);
  }

  // Sets the payment methods that the server offers.
  void offer(const std::vector<std::string>& labels) {
    // Copies the labels, because the handler is called long after offer() has returned.
    testServers->game.handlers["game_shop_search"] = [=](const Value& request, Value) {
      // Makes one method for each label, with the shop id of the request, since methods for other
      // goods are ignored. The price 650 is shown as 6.50.
      Value methods = Value::list();
      for (const std::string& label : labels)
        methods.push({{"label", label},
                      {"name", "金币"},
                      {"price", 650},
                      {"thirdId", "gold"},
                      {"shopId", request["shopId"]}});
      return Value{{"GAME_SHOP_SEARCH_ACKC", {{"result", true}, {"shops", methods}}}};
    };
  }
  bool awardIsShown() {
    return waitUntil([&] { return view("CurrentAwardView") != nullptr; }, 3);
  }
  std::string text(const char* path) {
    return director().getRunningScene()->child<Label>(path).getText();
  }

  ScriptedHost phone{HostFacts{
      .platform = "android", .channel = "99501", .packageVersion = "8.0", .appTitle = "Tessarin"}};
  std::vector<int64_t> room;  // the shop ids of purchases that were reported to the scene in front
};

TEST_F(FeaturePay, PurchaseIsShownAndThenReported) {
  std::vector<int> filed;
  itemDelivery().purchaseApplied.connect(nullptr, [&](int group) { filed.push_back(group); });
  payShopGoods(101);
  ASSERT_TRUE(awardIsShown());
  EXPECT_EQ(requestCount("charge_order_sigin"), 1);
  EXPECT_EQ(testServers->game.lastRequestRecord["appId"], "wx1");
  EXPECT_EQ(view("CurrentAwardView/root/Image_bg/Panel_items")->getChildren().size(), 1u + 2)
      << "Totals and credits must not be shown as items.";
  EXPECT_EQ(data().player.count(Grow::GOLD), 80000);
  // The reward window is still open here. It closes by itself within the 6 seconds below, and only
  // then does the first purchase count.
  EXPECT_FALSE(data().shop.isFristPay()) << "The player must see the items first.";
  EXPECT_EQ(room, std::vector<int64_t>{101});
  runFor(6);
  EXPECT_FALSE(view("CurrentAwardView"));
  EXPECT_TRUE(data().shop.isFristPay());
  EXPECT_EQ(requestCount("hall_month_card_search"), 1);
  EXPECT_EQ(filed, std::vector<int>{1});
}

TEST_F(FeaturePay, PlayerChoosesPaymentMethod) {
  phone.results["activity.isSuppprtPcredit"] = true;
  // Five labels must give three rows: the second "weixin" and the unknown label are left out.
  offer({"weixin", "ali", "weixin", "unheard of", "zhifubao"});
  payShopGoods(401);
  ASSERT_TRUE(waitUntil([&] { return view("PaySelectView") != nullptr; }, 3));
  // The first child is a template.
  const auto methods = view("PaySelectView/root/Panel_view/paylist")->getChildren();
  std::string names;
  for (size_t i = 1; i < methods.size(); ++i)
    names += methods[i]->child<Label>("PayWay/PayName").getText() + " ";
  EXPECT_EQ(names, "微信支付 支付宝支付 花呗 ");
  EXPECT_TRUE(text("PaySelectView/root/Panel_view/ShopName").ends_with("6.50元"));

  methods[1]->child<Button>("PayWay").click();
  methods[1]->child<Button>("PayWay").click();
  ASSERT_TRUE(awardIsShown());
  EXPECT_EQ(requestCount("charge_order_sigin"), 1) << "A second tap must not buy twice.";
  EXPECT_FALSE(view("PaySelectView"));
}

// The server reports a delivery only once, and not to a player who is disconnected.
TEST_F(FeaturePay, ReconnectDoesNotOfferPaymentAgain) {
  // Buys, reconnects once before and once after paying, and returns whether the second
  // reconnection has replaced the choice of methods by the question if the player has paid. Time
  // passes in between as if the player were in another app.
  const auto comesBack = [&] {
    offer({"weixin", "ali"});
    payShopGoods(401);
    EXPECT_TRUE(waitUntil([&] { return view("PaySelectView") != nullptr; }, 3));
    runFor(0.5);
    loginManager().loggedInOrReconnected({});
    EXPECT_TRUE(view("PaySelectView")) << "The player hasn't paid yet.";
    press("PayWay");
    runFor(200);  // the player is in the store's app
    loginManager().loggedInOrReconnected({});
    return !view("PaySelectView") && waitForNode("Text_text", "如果您已完成支付*", 2);
  };
  setServerReply("charge_order_sigin", "CHARGE_ORDER_SIGIN_ACKC", {{"failId", 2}});
  EXPECT_FALSE(comesBack()) << "The server has refused the order.";
  // After the refusal the choice has stayed open, so it must be closed before the next purchase.
  hall().removeView("PaySelectView");
  offer({"samsung"});
  setServerReply("third_order_create", "THIRD_ORDER_CREATE_ACKC", {{"result", false}});
  payShopGoods(401);
  ASSERT_TRUE(waitUntil([&] { return requestCount("third_order_create") == 1; }, 3));
  runFor(5);
  loginManager().loggedInOrReconnected({});
  EXPECT_FALSE(waitForNode("Text_text", "如果您已完成支付*", 2))
      << "The server has refused this order, too.";
  // Without a reply, the client can't know whether the order exists, so this time the player has
  // to be asked.
  testServers->game.handlers["charge_order_sigin"] = [](const Value&, const Value&) {
    return Value();
  };
  EXPECT_TRUE(comesBack());
  press("Button_sure");

  // The server refuses an order after the player has chosen another payment method.
  phone.results["doAliPay"] = {};
  setServerReply("charge_order_sigin", "CHARGE_ORDER_SIGIN_ACKC", {{"failId", 2}});
  payShopGoods(401);
  ASSERT_TRUE(waitForNode("PaySelectView"));
  // Replies are now so slow that the refusal of the first method arrives when the second has been
  // pressed, 2 seconds later. It must not cancel the order of the second.
  testServers->game.setLag(3, 3);
  for (const char* method : {"PayWay=微信支付", "PayWay=支付宝支付"}) {
    press(method);
    runFor(2);
  }
  runFor(5);
  loginManager().loggedInOrReconnected({});
  EXPECT_TRUE(waitForNode("Text_text", "如果您已完成支付*", 2));
}

TEST_F(FeaturePay, DesktopBuysFromTestServer) {
  // From here on this host answers instead of the phone. It names no platform, as on a desktop.
  const ScriptedHost desk{HostFacts{.channel = "99501"}};
  const Value store = testServers->config["desk_store_url"];
  testServers->config.erase("desk_store_url");
  // The client works with the settings it has fetched, so each change on the server must be
  // followed by this call.
  fetchConfig();
  offer({"weixin", "ali"});
  payShopGoods(401);
  press("PayWay");
  EXPECT_TRUE(waitForNode("Text_text", "暂不支持此平台")) << "A desktop has no app store.";
  testServers->config.set("desk_store_url", store);
  fetchConfig();
  payShopGoods(401);
  runFor(0.5);  // taps are blocked until the payment methods have arrived
  press("PayWay");
  ASSERT_TRUE(awardIsShown());
  EXPECT_EQ(data().player.count(Grow::GOLD), 20000 + 2 * 60000 + 6000)
      << "The first purchase is doubled, and there is an extra.";
  // The server itself must have recorded exactly one purchase, although the player tapped for it
  // twice.
  EXPECT_EQ(testServers->game.fillPlaceholders("$bought.401"), 1);
}

// Purchases on a desktop. Its store delivers when the test calls deliver().
class DeskPay : public FeaturePay {
 protected:
  void SetUp() override {
    FeaturePay::SetUp();
    // Replaces the poller of the base class, so it must also serve the game server. Without
    // store.poll(), no order would be received.
    pollServers = [this] {
      testServers->poll();
      store.poll();
    };
    testServers->config.set("desk_store_url", store.address());
    fetchConfig();
  }
  // The 3 seconds let an order get to the store. Since the number is a total, a purchase that was
  // held back shows as an unchanged number.
  int buy(int shopId) {  // returns how many orders the store has received in all
    payShopGoods(shopId);
    runFor(3);
    return orders;
  }
  void deliver(int shopId) {
    const Value ids = Value::list({Grow::GOLD}), values = Value::list({5});
    pushFromServer("CHARGE_NOTIFY_ACKC",
                   {{"shopId", shopId}, {"growId", ids}, {"growValue", values}});
  }
  bool isWarned() { return waitForNode("Text_text", "如果您已完成支付*", 2); }

  ScriptedHost desk{HostFacts{.channel = "99501"}};
  int orders = 0;
  // What the store replies to the next order. It and the counter are declared before the store,
  // whose handler uses them, so they are destroyed after it.
  HttpServer::Response answer;
  HttpServer store{[this](const auto&) {
    ++orders;
    return answer;
  }};
};

TEST_F(DeskPay, NextOrderWaitsForDelivery) {
  EXPECT_EQ(buy(101), 1);
  payShopGoods(101);
  EXPECT_TRUE(waitForNode("Text_text", "订单处理中，请稍候"));
  // A delivery closes just the order for the same goods, so the one for 101 still blocks the next.
  deliver(401);
  EXPECT_EQ(buy(101), 1) << "Other goods were delivered.";
  deliver(101);
  loginManager().loggedInOrReconnected({});
  EXPECT_FALSE(isWarned()) << "The goods have been delivered.";
  EXPECT_EQ(buy(101), 2) << "The player may buy the same again.";
  deliver(0);
  EXPECT_EQ(buy(101), 3) << "Some deliveries don't name the goods.";
  // After this time a tap no longer gets the notice that the order is in progress. It gets the
  // warning instead, and no order is sent until the player confirms.
  runFor(200);
  EXPECT_EQ(buy(101), 3) << "The goods may never arrive, so the player must be warned first.";
  EXPECT_TRUE(isWarned());
  press("Button_sure");
  EXPECT_EQ(buy(101), 4) << "The player has confirmed the warning.";
  // Ends the app and starts it anew. The fourth order has not been delivered, so it has to survive
  // this.
  app.reset();
  startWithAgreement();
  logIn();
  EXPECT_TRUE(isWarned()) << "The game must remember the order after a restart.";
}

TEST_F(DeskPay, SettingClockBackDoesNotBlockOrders) {
  EXPECT_EQ(buy(101), 1);
  // The order now seems to lie an hour in the future. If its negative age counted as recent,
  // purchases would be blocked until the clock caught up; it must lead to the warning instead.
  setWallMillis(wallMillis() - kMillisPerHour);
  EXPECT_EQ(buy(101), 1);
  EXPECT_TRUE(isWarned());
  press("Button_sure");
  EXPECT_EQ(buy(101), 2);
}

TEST_F(DeskPay, PlayerWithOpenOrderIsWarnedOnce) {
  const int64_t firstPlayer = data().player.getPlayerId();
  // Changes the player in the client alone and then acts as after a login. This hides the logIn()
  // of the fixture.
  const auto logIn = [](int64_t player) {
    data().player.setPlayer({{"playerId", player}});
    loginManager().loggedInOrReconnected({});
  };
  EXPECT_EQ(buy(101), 1);
  logIn(5);
  EXPECT_FALSE(isWarned()) << "This player has paid nothing.";
  EXPECT_EQ(buy(101), 2) << "This player has no open order.";
  // Closes the order of player 5, who is logged in; that of the first player must stay open. The 8
  // seconds let the reward window close.
  deliver(101);
  runFor(8);
  logIn(firstPlayer);
  // The second login must not add a second warning: below, a single press has to remove it for
  // good.
  logIn(firstPlayer);
  EXPECT_TRUE(isWarned()) << "The delivered goods belong to the other player.";
  hall().replaceScene("HallView");
  runFor(0.2);
  EXPECT_TRUE(isWarned())
      << "The warning must also appear on the next screen: the player could not read it.";
  press("Button_sure");
  EXPECT_FALSE(isWarned()) << "The player has confirmed the warning already.";
  EXPECT_EQ(buy(101), 3) << "The goods may have arrived while the player was logged out.";
}

TEST_F(DeskPay, OrderStaysOpenIfStoreMayHaveReceivedIt) {
  // Orders once with this status and then again. If the total doesn't grow, the first order is
  // still open. The delivery and the loop then clear orders and windows away, so that each status
  // starts afresh.
  const auto isOpenAfter = [&](int status) {
    answer.status = status;
    const int previousOrders = buy(101);
    const bool isOpen = buy(101) == previousOrders;
    deliver(101);
    runFor(8);
    while (findVisible("Button_sure")) {
      press("Button_sure");
      runFor(0.5);
    }
    return isOpen;
  };
  for (const int status : {200, 202, 302, 408, 429, 500, 504})
    EXPECT_TRUE(isOpenAfter(status)) << status;
  // These replies are clear refusals, so the player may order again at once. After the others,
  // even an error or a redirect, the store may have the order, and a second one might be paid
  // twice.
  for (const int status : {400, 403}) EXPECT_FALSE(isOpenAfter(status)) << status;

  // Here the connection itself fails, so the store can't have received anything. The order must be
  // released, and the next one gets through.
  const int previousOrders = orders;
  testServers->config.set("desk_store_url", "http://127.0.0.1:1");  // nothing listens there
  fetchConfig();
  payShopGoods(101);
  EXPECT_TRUE(waitForNode("Text_text", "请求失败，请稍后重试"));
  EXPECT_FALSE(waitForNode("Text_text", "订单处理中*", 2));
  testServers->config.set("desk_store_url", store.address());
  fetchConfig();
  EXPECT_EQ(buy(101), previousOrders + 1);
}

TEST_F(DeskPay, SilentStoreGetsOnlyOneOrder) {
  // Longer than the test runs, so the store receives each order but its reply never arrives.
  answer.delay = 1000;
  EXPECT_EQ(buy(101), 1);
  EXPECT_EQ(buy(101), 1) << "The player can't see that the first order is pending.";
  EXPECT_TRUE(waitForNode("Text_text", "商店没有确认订单*", 20));
  EXPECT_EQ(buy(101), 1);
  deliver(101);
  EXPECT_TRUE(awardIsShown()) << "A late delivery must be shown, too.";
  runFor(8);
  press("Button_sure");
  EXPECT_EQ(buy(101), 2);
  // The last order is unanswered, too, and its message would be due within the next 20 seconds.
  // Logging out must suppress it.
  hall().showLogin();
  EXPECT_FALSE(waitForNode("Text_text", "商店没有确认订单*", 20))
      << "The player who has ordered is logged out.";
}

TEST_F(FeaturePay, GuestIsBoundBeforePaying) {
  ScriptedHost store{HostFacts{.platform = "android", .channel = "00401"}};
  // Made anew because the channel has changed with the host.
  data().channelData = ChannelData();
  for (const char* able : {"vivo_login", "vivo_pay"}) store.results[able] = true;
  // True for exactly one call, so the last check fails if the second tap leads to a second
  // payment.
  const auto called = [&](const char* operation) {
    return std::ranges::count(store.calls, operation, &ScriptedHost::Call::operation) == 1;
  };
  setServerReply("bind_guest", "BIND_GUEST_ACKC", {{"result", true}});
  offer({"vivo"});
  payShopGoods(101);
  ASSERT_TRUE(waitUntil([&] { return called("vivo_login"); }, 3));
  runFor(1);
  EXPECT_FALSE(called("vivo_pay"));
  // Binding the guest now takes longer than the 3 seconds until the next tap, which therefore
  // comes while the first purchase still waits for it.
  testServers->game.setLag(4, 4);
  store.sendResult("vivo_login", "token");
  runFor(3);
  payShopGoods(101);  // the server is slow, so he taps again
  runFor(10);
  EXPECT_TRUE(called("vivo_pay"));
}

TEST_F(FeaturePay, OrderWithoutReplyCanBeRepeatedLater) {
  testServers->game.isSilent = true;
  const auto tap = [&] {
    cmd("charge_order_sigin", {{"label", "weixin"}, {"shopId", 101}});
    runFor(10);
  };
  // The taps come about 10 seconds apart. Those after 10 and 20 seconds are still held back by the
  // first request; the one after 30 seconds is sent.
  for (int i = 0; i < 3; ++i) tap();
  EXPECT_EQ(requestCount("charge_order_sigin"), 1);
  tap();
  EXPECT_EQ(requestCount("charge_order_sigin"), 2);
}

TEST_F(FeaturePay, PaymentMethodsForOtherGoodsAreIgnored) {
  // Sends payment methods that the client may not have asked for. As there is just one method,
  // accepting it leads to an order at once, which the tests count.
  const auto sendMethods = [&](int shopId) {
    const Value method{{"label", "weixin"}, {"price", 600}, {"shopId", shopId}};
    pushFromServer("GAME_SHOP_SEARCH_ACKC", {{"result", true}, {"shops", Value::list({method})}});
  };
  sendMethods(101);
  EXPECT_EQ(requestCount("charge_order_sigin"), 0) << "The player isn't buying anything.";
  // The server stays silent, so the test decides which reply comes first. The second purchase
  // replaces the first: methods for 101 are out of date, and those for 401 count once.
  testServers->game.isSilent = true;
  payShopGoods(101);
  payShopGoods(401);
  runFor(0.5);
  testServers->game.isSilent = false;
  sendMethods(101);
  EXPECT_EQ(requestCount("charge_order_sigin"), 0);
  sendMethods(401);
  sendMethods(401);
  EXPECT_EQ(requestCount("charge_order_sigin"), 1);
  testServers->game.handlers["game_shop_search"] = [](const Value&, const Value&) {
    return Value();
  };
  payShopGoods(101);
  EXPECT_TRUE(waitForNode("Text_text", "请求失败，请稍后重试", 12));
  sendMethods(101);
  EXPECT_EQ(requestCount("charge_order_sigin"), 1)
      << "The reply is too late: the player does something else by now.";
  payShopGoods(101);
  // The delivery ends the purchase that still waits for its methods, so these must not start an
  // order any more.
  pushFromServer("CHARGE_NOTIFY_ACKC", {{"shopId", 101}});
  sendMethods(101);
  EXPECT_EQ(requestCount("charge_order_sigin"), 1) << "The goods have just been delivered.";
}

// The goods are late, so the player taps again.
TEST_F(FeaturePay, DeliveryCancelsPaymentForSameGoods) {
  phone.results["samsung_pay"] = phone.results["activity.setKeyValue"] = {};
  offer({"samsung"});
  // The server doesn't reply, so that the test can send the delivery before the reply to the
  // order.
  testServers->game.handlers["third_order_create"] = [](const Value&, const Value&) {
    return Value();
  };
  // A delivery of 401 cancels the payment for 401, and one of 101 doesn't. The calls add up over
  // both rounds, which is harmless as the first adds none.
  for (const auto& [deliveredShopId, payments] : {std::pair(401, 0), {101, 1}}) {
    payShopGoods(401);
    runFor(3);
    pushFromServer("CHARGE_NOTIFY_ACKC", {{"shopId", deliveredShopId}});
    pushFromServer("THIRD_ORDER_CREATE_ACKC", {{"result", true}, {"params", Value::list({"p"})}});
    EXPECT_EQ(std::ranges::count(phone.calls, "samsung_pay", &ScriptedHost::Call::operation),
              payments)
        << deliveredShopId;
  }
}

TEST_F(FeaturePay, IdentityIsRequestedBeforeRefusalIsShown) {
  // One reply calls for two windows. The refusal has to wait until the player has closed the one
  // for the identity.
  ServerFixture::setServerReply("game_shop_search", "GAME_SHOP_SEARCH_ACKC",
                                {{"result", false}, {"msg", "今天已买满"}, {"identityTag", 1}});
  payShopGoods(101);
  ASSERT_TRUE(waitForNode("CertificationLayer"));
  EXPECT_FALSE(waitForNode("Text_text", "今天已买满", 1));
  press("CertificationLayer/Button_close");
  EXPECT_TRUE(waitForNode("Text_text", "今天已买满"));
}

TEST_F(FeaturePay, DeliveriesAreShownWhereTheyBelong) {
  const Value ids = Value::list({Grow::GOLD}), values = Value::list({5});
  const auto notice = [&](int shopId) {
    return Value{{"shopId", shopId}, {"growId", ids}, {"growValue", values}};
  };
  // The same goods go two ways: without tickets they appear in the reward window, and with tickets
  // they are reported to the scene and no window opens.
  Value tickets = notice(2501);
  pushFromServer("CHARGE_NOTIFY_ACKC", tickets);
  EXPECT_TRUE(view("CurrentAwardView")) << "Without tickets, this must be shown like other goods.";
  EXPECT_TRUE(room.empty());
  hall().removeView("CurrentAwardView");
  tickets.set("fishTickets", Value::list({7}));
  pushFromServer("CHARGE_NOTIFY_ACKC", tickets);
  EXPECT_FALSE(view("CurrentAwardView"));
  EXPECT_EQ(room, std::vector<int64_t>{2501});

  pushFromServer("CHARGE_NOTIFY_ACKC", notice(5901));
  EXPECT_FALSE(data().switches.isOn("btnMakeGift"));
  EXPECT_EQ(room.back(), 5901);

  EXPECT_TRUE(data().shop.isCheckPaySale());
  pushFromServer("CHARGE_NOTIFY_ACKC", notice(201));
  runFor(6);
  EXPECT_FALSE(data().shop.isCheckPaySale()) << "The only pack has been bought.";

  const int previousRequests = requestCount("hall_month_card_search");
  pushFromServer("CHARGE_NOTIFY_ACKC", {{"shopId", 302}, {"monthCardEndTime", 1}});
  EXPECT_EQ(requestCount("hall_month_card_search"), previousRequests + 1)
      << "The card must be requested even if it comes without items.";
}

TEST_F(FeaturePay, StorePurchaseIsForwardedUnchanged) {
  // Only the first "||" separates the signature from the data. The data contains another one,
  // which must reach the server untouched.
  phone.sendResult("G_HuaweiConsumePurchase", "signature||{\"a\":\"x||y\"}");
  ASSERT_TRUE(waitUntil([&] { return requestCount("charge_huaw_order_verify_token") == 1; }, 3));
  EXPECT_EQ(testServers->game.lastRequestRecord["inAppDataSignature"], "signature");
  EXPECT_EQ(testServers->game.lastRequestRecord["inAppPurchaseData"], "{\"a\":\"x||y\"}");
  runFor(1);
  // The phone is told to consume the purchase after the server has received it.
  EXPECT_EQ(phone.calls.back().operation, "huawei_consumePurchase");
}

TEST_F(FeaturePay, RewardWindowRunsAllCallbacks) {
  std::string closed;
  const auto items = [](size_t count) {
    Value list = Value::list();
    while (list.size() < count) list.push({{"growId", 100001}, {"value", 1}});
    return list;
  };
  const auto tapOutside = [] {
    // The point is in design coordinates, but touches are expected in those of the frame.
    const Vec2 corner = director().designToFrame().apply(Vec2{20, 20});
    director().touchDown(0, corner);
    director().touchUp(0, corner);
  };
  hall().show_RewardList(items(2), nullptr, [&] { closed += "a"; });
  // The window is already open, so these 7 items join the first 2, and both callbacks wait for the
  // same closing.
  hall().show_RewardList(items(7), nullptr, [&] {
    closed += "b";
    hall().show_RewardList(items(1), nullptr, [&] { closed += "c"; });
  });
  const auto cells = view("CurrentAwardView/root/Image_bg/Panel_items")->getChildren();
  EXPECT_EQ(cells.size(), 1u + 9) << "both lists, and the template";
  runFor(0.5);
  tapOutside();
  EXPECT_EQ(closed, "") << "The first tap was meant for the game.";
  // The window has been open for 4.5 seconds when 5 more items arrive. Another 4 seconds later it
  // must still be there, which shows that its time runs from the last items.
  runFor(4);
  hall().show_RewardList(items(5));
  runFor(4);
  EXPECT_EQ(closed, "") << "The new items must restart its time.";
  tapOutside();
  runFor(0.2);
  EXPECT_EQ(closed, "ab");
  EXPECT_TRUE(view("CurrentAwardView")) << "The next list must open.";
  // The list that callback "b" has opened closes by itself in this time, without a tap.
  runFor(5);
  EXPECT_EQ(closed, "abc");

  // The letter is copied, as it is a parameter that ends with this call, while the log is shared
  // by reference.
  const auto appender = [&](const char* letter) { return [&closed, letter] { closed += letter; }; };
  hall().show_RewardList(items(1), nullptr, appender("d"), appender("e"));
  runFor(0.5);
  press("But_ok");
  runFor(0.1);
  // This list is removed without a press of its button. Its first callback adds "f", but the
  // second, unlike "e" after But_ok, adds nothing, so the expected text has no "g".
  hall().show_RewardList(items(1), nullptr, appender("f"), appender("g"));
  hall().removeView("CurrentAwardView");
  EXPECT_EQ(closed, "abcdef") << "All callbacks must run if the window is removed.";
}

}  // namespace
