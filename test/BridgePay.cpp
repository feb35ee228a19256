// Every payment method: the calls to the host application and the requests to the server.
#include "engine/core/Text.h"
#include "module/config/config.h"
#include "module/sdk/pb/KeepAlive.h"
#include "test/BridgePhone.h"
#include "test/ServerFixture.h"

namespace {

// Each test passes an offer to GamePay and compares the calls that arrive at a simulated phone
// with the expected text. Some methods go straight to the host. Others first need an order from
// the game server, for which the host may have to supply data, and Weixin also needs a reply from
// its own web service. Those tests connect first, script the server's replies and let time pass
// until the payment call appears. Replies can be late or come twice, so the tests also check that
// a tap leads to one payment at most and that a logout ends it.
constexpr int kSoldShopId = 101;  // the test server sells this, too

// Prices are in hundredths of a yuan: 650 is 6.5 yuan. The texts differ from each other, so that
// swapped arguments show up in the expected calls. The discount is there for all methods, but only
// some calls take it into account.
Value paymentMethod(const char* label, int shopId = 7) {
  return {{"label", label},   {"thirdId", "ware"}, {"name", "coins"},     {"price", 650},
          {"shopId", shopId}, {"url", "u"},        {"discountPrice", 100}};
}

class BridgePay : public ServerFixture {
 protected:
  void SetUp() override { startWithAgreement(); }

  // Needed before any method for which the server creates an order. If the connection fails,
  // ASSERT_TRUE leaves only this function, and the test itself goes on.
  void connect() {
    bool connected = false;
    keepAlive().startConnect([&] { connected = true; }, [] {});
    ASSERT_TRUE(waitUntil([&] { return connected; }));
    cmd("heart");  // the first request creates the message managers
  }
  // A list with a single method is paid at once, without a choice by the player. The two seconds
  // keep this tap apart from the previous one. Pass true for immediately to imitate a second tap
  // right after the first.
  void pay(const Value& method, bool immediately = false) {
    if (!immediately) runFor(2);
    vqInterface().GamePay(1, {{"PayWay", Value::list({method})}}, &*app,
                          [this] { ++callbackCount; });
  }
  // How often GamePay has reported a payment as done. A test that checks it has to reset it for
  // each case.
  int callbackCount = 0;
};

TEST_F(BridgePay, EachMethodHasItsCall) {
  // Order, type and unit of the arguments are fixed by the host, so they differ between methods:
  // 650 is passed as a number, as the text '650', as '6.5' yuan or, for lexin and yueyou, as 6
  // with the fraction dropped. The discount of 100 changes none of these calls. For "apple"
  // nothing is expected on this phone. AppStoreReceiptsAreSentUntilServerConfirms covers it on
  // ios.
  const std::pair<const char*, const char*> cases[] = {
      {"huawei", "huawei_pay 'ware' '1001_ware_7_' 'u' 'coins' '650'"},
      {"huaw", "huawei_pay 'ware' '7'"},
      {"vivo", "vivo_pay '1001' 'coins' '650' 'ware' '7' 'u'"},
      {"amigo", "amigo_pay '1001' '6.5' '7' 'ware' 'u' 'coins'"},
      {"oppo", "oppo_pay '650' 'coins' 'coins' 'u' '1001' 'ware' '7'"},
      {"qihu", "qihoo_pay 'ware' '650' 'coins' '7' 'u' 'Ann' '1001'"},
      {"midas", "yyb_pay 'ware' '7' 'coins' 'midas' '650' '1001'"},
      {"baidu", "baidu_pay 'ware' '7' 'coins' '1001' 650"},
      {"xiaomi", "xiaomi_pay 'ware' '7' 'coins' 'Ann' '1001' 650"},
      {"droi", "zhuoyi_pay 'coins' 'ware' '7' '1001' 650"},
      {"sogou", "sogou_pay 'ware' '7' 'coins' '1001' 650"},
      {"alijy", "ali_pay 'ware' '7' 'coins' 'u' '1001' 650"},
      {"quick", "quick_pay 'ware' '7' 'coins' 'Ann' '1001' '5000' 650"},
      {"hegu", "hegu_pay '7' 'coins' 'ware' '1001' 650"},
      {"vuvevi", "vuvevi_pay '7' 'coins' 'ware' '1001' 650"},
      {"hero", "usdk_pay 'ware' '7' 'coins' '1001' 'Ann' '2' 650 30 5000"},
      {"huosu", "huounion_pay 'ware' '7' 'coins' '1001' 650"},
      {"ostrel", "ostrel_pay 'ware' '7' 'coins' '1001' 650"},
      {"newsamsung", "newsamsung_pay 'ware' '7' '1001' 650"},
      {"huoshu", "huoshu_pay 'ware' '7' 'coins' '1001' 'Ann' 2 5000 650"},
      {"duoyou", "duoyou_pay 'ware' '7' 'coins' '1001' 'Ann' 2 650"},
      {"vuveviysdk", "vuveviysdk_pay '7' 'coins' 'ware' '1001' 650"},
      {"xiantu", "xiantu_pay 'ware' '7' 'coins' '1001' 'Ann' 650"},
      {"wanyou", "wanyou_pay 'ware' '7' 'coins' '1001' 'Ann' 'u' 2 5000 650"},
      {"jinjun", "oasis_pay '7' 'coins' 'ware' '1001' 'Ann' 650"},
      {"aGame", "agame_pay 'ware' '7' 'coins' 'u' '1001' 650"},
      {"qtt", "qtt_pay '7' 'coins' 'ware' '1001' 'u' 650"},
      {"shunwang", "swgame_pay 'ware' '7' 'coins' '1001' 650"},
      {"rome", "rome_pay 'ware' '7' 'coins' 'Ann' '1001' '1' '6.5'"},
      {"lexin", "lexin_pay 'ware' '7' 'coins' '1001' 'Ann' 6"},
      {"yueyou", "yueyou_pay 'ware' '7' 'coins' 'Ann' '1001' '2' 'u' 5000 6"},
      {"vuzazoz", "vuzazoz_pay 'ware' '7' 'coins' 'Ann' '1001' 650"},
      {"zhitui", "zt_pay 'ware' '7' 'coins' '1001' 650"},
      {"leba", "leba_pay 'ware' '7' 'coins' 'Ann' '1001' 650"},
      {"apple", ""},
  };
  Phone phone;
  // An operation with a scripted result is left out of takeCalls(), even if the result is empty.
  // This keeps the setKeyValue calls, which accompany many payments, out of the expected texts.
  phone.results["activity.setKeyValue"] = {};
  for (const auto& [label, calls] : cases) {
    pay(paymentMethod(label));
    EXPECT_EQ(phone.takeCalls(), calls);
  }
  // With 2 instead of 1 as the first argument, the host must not be called. Neither an owner nor a
  // callback is needed.
  vqInterface().GamePay(2, {{"PayWay", Value::list({paymentMethod("vivo")})}});
  EXPECT_EQ(phone.takeCalls(), "");
}

TEST_F(BridgePay, ServerCreatesOrdersForSomeMethods) {
  connect();
  // The params are distinct letters, so that the expected calls show which of them a method uses.
  // "meta", for instance, leaves out "p" and takes the other three.
  setServerReply("third_order_create", "THIRD_ORDER_CREATE_ACKC",
                 {{"result", true},
                  {"params", Value::list({"p", "q", "r", "s"})},
                  {"thirdId", "T"},
                  {"shopName", "N"}});
  // Where hostReply is set, the host is asked for order data first, and its answer is split at "|"
  // into the params of the request. The other methods send fixed params or, like xiaodu, none at
  // all.
  const struct {
    const char *label, *hostReply, *params, *paid;
  } cases[] = {
      {"wyyy", "a|b|c", R"(["a", "b", "c"])", "wangyi_pay 'p' 'q'"},
      {"meta", "a", R"(["a"])", "meta_pay 'T' 'N' 'q' 'r' 's' 650"},
      {"yongdao", nullptr, R"(["u"])", "iapppay_pay 'p'"},
      {"samsung", nullptr, R"(["u"])", "samsung_pay 'p'"},
      {"bfbali", nullptr, R"(["u", "1"])", "bfb_wappay 'p' 'bfbali'"},
      {"bfbweixin", nullptr, R"(["u", "1", "0", "Tessarin"])", "bfb_wappay 'p' 'bfbweixin'"},
      {"xiaodu", nullptr, "null", "xiaodu_wappay 'p' 650"},
  };
  Phone phone;
  phone.results["activity.setKeyValue"] = {};
  // Both bfb methods find their ID under this common prefix. The remaining methods send an empty
  // appId.
  config().externalServices.at("ORDER_IDS").set("bfb", "shared");
  for (const auto& [label, hostReply, params, paid] : cases) {
    pay(paymentMethod(label, kSoldShopId));
    if (hostReply) phone.sendResult(phone.calls.back().operation, hostReply);
    phone.takeCalls();
    // A second tap while the order is under way. It must not create another order, which the count
    // at the end of the test verifies.
    pay(paymentMethod(label, kSoldShopId), true);
    ASSERT_TRUE(waitUntil(
        [&] { return !phone.calls.empty() && phone.calls.back().operation.ends_with("pay"); }, 5))
        << label;
    EXPECT_EQ(describe(testServers->game.lastRequestRecord["params"]), params);
    EXPECT_EQ(testServers->game.lastRequestRecord["appId"],
              std::string(label).starts_with("bfb") ? "shared" : "");
    // Searches for the payment only, because the second tap may have added other calls to the
    // record.
    EXPECT_NE(phone.takeCalls().find(paid), std::string::npos) << label;
  }
  EXPECT_EQ(requestCount("third_order_create"), int(std::size(cases)));
}

TEST_F(BridgePay, AlipayGetsPriceInYuan) {
  config().externalServices.set("ALI_ID", "ali");
  // On Android the discount is subtracted: 600 - 100 = 500, which is '5' yuan, and a price of 1
  // becomes '0.01'. On ios the same offer keeps its full price, with two decimals. The ID at the
  // end comes from the host on Android ("host") and from the configuration on ios ("ali"). An
  // empty text means that the method doesn't exist on that platform.
  const struct {
    const char *platform, *label;
    int price, discount;
    const char* calls;
  } cases[] = {
      {"android", "zhifubao", 600, 100,
       "getPrice 500\n"
       "doAliPay 'coins' '5' '00000-s1_1001_ware_7_NOW' '00000-s1_1001_ware_7_host' 'u'"},
      {"android", "huabei", 1, 0,
       "activity.setKeyValue 'channel' '00000'\n"
       "activity.setKeyValue 'specified_channel' 'pcredit'\ngetPrice 1\n"
       "doAliPay 'coins' '0.01' '00000-s1_1001_ware_7_NOW' '00000-s1_1001_ware_7_host' 'u'"},
      {"ios", "zhifubao", 600, 100,
       "DeviceController.xbaoHandler _wareId=ware _price=6.00 _tradeNo=1001_ware_7_NOW "
       "_tranferdata=00000_1001_ware_7_ali _notifyurl=u"},
      {"ios", "huabei", 600, 0, ""},
      {"windows", "zhifubao", 600, 0, ""},
  };
  for (const auto& [platform, label, price, discount, calls] : cases) {
    Phone phone("VQ", platform);
    phone.results["activity.getSubChannelInfo"] = "s1";
    phone.results["getAliID"] = "host";
    // Only huabei has its setKeyValue calls in the expected text, since it selects its channel
    // with them.
    if (*label == 'z') phone.results["activity.setKeyValue"] = {};
    Value offer = paymentMethod(label);
    offer.set("price", price);
    offer.set("discountPrice", discount);
    callbackCount = 0;
    pay(offer);
    // The trade number contains the current second. It is read after pay(), which lets two seconds
    // pass before it builds the number.
    const std::string seconds = std::to_string(wallMillis() / 1000);
    // Both platforms' answers are sent. The one for an operation that wasn't called has no effect.
    phone.sendResult("doAliPay", "9000");
    phone.sendResult("DeviceController.xbaoHandler", "");
    // Exactly one callback if there was a payment, otherwise none.
    EXPECT_EQ(callbackCount, *calls != 0);
    EXPECT_EQ(phone.takeCalls(), replaceAll(calls, "NOW", seconds)) << platform << " " << label;
  }
}

TEST_F(BridgePay, WeixinGetsOrderSignedByServer) {
  connect();
  std::string ordered, reply;
  HttpServer weixin([&](const HttpServer::Request& request) {
    ordered = request.path + request.body;
    return HttpServer::Response{.body = reply};
  });
  config().externalServices.set("WX_PAY", weixin.address());
  config().externalServices.set("WX_APP_ID", "own");
  std::string type;
  // Runs for each case and reads the current type. The two lists belong together by position:
  // wxTradeType gets the type and wxAttach gets "at". failId 1 goes with an order that continues,
  // in spite of its name. The characters < and & in the shop name have a meaning in XML, in which
  // the order is written.
  testServers->game.handlers["charge_order_sigin"] = [&](const Value& request, const Value&) {
    return Value{{"CHARGE_ORDER_SIGIN_ACKC",
                  Value{{"failId", 1},
                        {"appId", request["appId"]},
                        {"shopName", "a<b&c"},
                        {"fee", 650},
                        {"sign", "S"},
                        {"keyName", Value::list({"wxTradeType", "other", "wxAttach"})},
                        {"keyValue", Value::list({type, "?", "at"})}}}};
  };
  // The prepay_id has an unescaped &, which is allowed inside CDATA and must arrive at the host as
  // it is.
  const std::string validReply =
      "<xml><return_code><![CDATA[SUCCESS]]></return_code><prepay_id><![CDATA[p&1]]></prepay_id>"
      "<mweb_url><![CDATA[https://pay]]></mweb_url></xml>";
  // The trade type decides which part of the reply is used: APP passes prepay_id to the host, MWEB
  // opens mweb_url. If the reply reports a failure or breaks off, the payment ends after getPrice
  // and the host isn't asked to pay.
  const struct {
    const char *platform, *type;
    std::string reply;
    const char* calls;
  } cases[] = {
      {"android", "APP", validReply, "getPrice 650\nWXPay 'p&1'"},
      {"android", "MWEB", validReply, "getPrice 650\nWXWPay 'https://pay'"},
      {"ios", "MWEB", validReply, "DeviceController.postToUrl _weburl=https://pay"},
      {"android", "APP", replaceAll(validReply, "SUCCESS", "FAIL"), "getPrice 650"},
      {"android", "APP", "<xml><prepay_id>", "getPrice 650"},
      {"windows", "APP", validReply, ""},
  };
  for (const auto& [platform, tradeType, givenReply, calls] : cases) {
    Phone phone("VQ", platform);
    phone.results["activity.setKeyValue"] = {};
    phone.results["getWXAPPID"] = "host";
    type = tradeType;
    reply = givenReply;
    ordered = "";
    pay(paymentMethod("weixin", kSoldShopId));
    // Two seconds in small steps, because the app and the web service take turns in the same
    // thread.
    for (int i = 0; i < 20; ++i) {
      weixin.poll();
      runFor(0.1);
    }
    EXPECT_EQ(phone.takeCalls(), calls) << platform << " " << tradeType << " " << givenReply;
    EXPECT_EQ(ordered.empty(), *calls == 0);
  }
  // On Windows the server isn't even asked for an order, hence one request fewer than cases.
  EXPECT_EQ(requestCount("charge_order_sigin"), int(std::size(cases)) - 1);
}

// The server is slow, so the player chooses something else. The replies don't say what was ordered.
TEST_F(BridgePay, OnlyOnePaymentContinues) {
  connect();
  testServers->game.handlers["third_order_create"] = [](const Value& request, const Value&) {
    if (request["label"] == "yongdao") return Value::record();  // never answered
    // The order is named after method and shop, such as "samsung101", so that the expected call
    // tells which of two choices was paid.
    const std::string order = request["label"].toText() + request["shopId"].toText();
    return Value{
        {"THIRD_ORDER_CREATE_ACKC", {{"result", true}, {"params", Value::list({order, "q"})}}}};
  };
  HttpServer weixin([](const HttpServer::Request&) {
    return HttpServer::Response{
        .body = "<xml><return_code>SUCCESS</return_code><prepay_id>p</prepay_id></xml>"};
  });
  config().externalServices.set("WX_PAY", weixin.address());
  setServerReply("charge_order_sigin", "CHARGE_ORDER_SIGIN_ACKC", {{"failId", 1}});
  Phone phone;
  phone.results["activity.setKeyValue"] = phone.results["getPrice"] = {};
  phone.results["getWXAPPID"] = "wx";
  // Lets app and web service run for this time, then returns the calls since the last takeCalls()
  // and clears them.
  const auto callsWithin = [&](double seconds) {
    for (double time = 0; time < seconds; time += 0.1) {
      weixin.poll();
      runFor(0.1);
    }
    return phone.takeCalls();
  };
  // Weixin, or a switch to a method without a server order such as huaw, lets the new choice win,
  // and the older reply is dropped. If both choices need a third_order_create, the reply couldn't
  // be assigned to one of them. So the second is refused with a tip and the first goes on: samsung
  // for 101, then for 102, pays 'samsung101'. An unavailable method doesn't end the first payment
  // either. In the last row no reply comes at all, so nothing is paid.
  const struct {
    const char *firstMethod, *nextMethod;
    int nextShopId;
    const char *tip, *calls;
  } cases[] = {
      {"weixin", "weixin", kSoldShopId, "", "WXPay 'p'"},
      {"weixin", "huaw", kSoldShopId, "", "huawei_pay 'ware' '101'"},
      {"weixin", "samsung", kSoldShopId, "", "samsung_pay 'samsung101'"},
      {"samsung", "huaw", kSoldShopId, "", "huawei_pay 'ware' '101'"},
      {"samsung", "xiaodu", kSoldShopId, "网络较慢*", "samsung_pay 'samsung101'"},
      {"samsung", "samsung", 102, "网络较慢*", "samsung_pay 'samsung101'"},
      {"samsung", "wyyy", kSoldShopId, "网络较慢*", "samsung_pay 'samsung101'"},
      {"wyyy", "wyyy", kSoldShopId, "网络较慢*", "send_orderInfo\nwangyi_pay 'wyyy101' 'q'"},
      {"samsung", "unavailable", kSoldShopId, "暂不支持*", "samsung_pay 'samsung101'"},
      {"yongdao", "samsung", kSoldShopId, "网络较慢*", ""},
  };
  // Longer than the two seconds between the taps, so the second choice is always made while the
  // first reply is still missing.
  testServers->game.setLag(11, 11);
  for (const auto& [firstMethod, nextMethod, nextShopId, tip, calls] : cases) {
    for (const auto& method :
         {paymentMethod(firstMethod, kSoldShopId), paymentMethod(nextMethod, nextShopId)}) {
      pay(method);
      phone.sendResult("send_orderInfo", textf("%f|b", steadySeconds()));  // never the same
    }
    EXPECT_TRUE(!*tip || waitForNode("Text_text", tip, 1)) << firstMethod << " " << nextMethod;
    // Long enough for the replies to both choices, so that a second payment would be noticed. The
    // unanswered order of the last row has to be given up by then, or the payment below would be
    // refused.
    EXPECT_EQ(callsWithin(30), calls) << firstMethod << " " << nextMethod;
  }

  testServers->game.setLag(3, 3);
  pay(paymentMethod("wyyy", kSoldShopId));
  // The host answers the same question twice. Four seconds exceed the lag of three, so the first
  // payment is finished when the second answer comes, and this must not order again.
  for (int answer = 0; answer < 2; ++answer) {
    phone.sendResult("send_orderInfo", "a|b");
    runFor(4);
  }
  EXPECT_EQ(phone.takeCalls(), "send_orderInfo\nwangyi_pay 'wyyy101' 'q'") << "One tap pays once.";

  pay(paymentMethod("wyyy", kSoldShopId));
  // The host still owes its answer at this point. When it comes after the new login, it belongs to
  // a payment that no longer exists, so no order may follow within five seconds.
  loginManager().init();  // the player has logged out
  connect();
  phone.sendResult("send_orderInfo", "a|b");
  EXPECT_EQ(callsWithin(5), "send_orderInfo");
}

TEST_F(BridgePay, AppStoreReceiptsAreSentUntilServerConfirms) {
  logIn();
  Phone phone("VQ", "ios");
  std::string receipts;
  // Confirms each receipt by its order ID. The app then calls iapComplate for this order. All
  // requests are collected, so a receipt that is sent twice would show up in the final comparison.
  testServers->game.handlers["charge_ios_verify_receipt"] = [&](const Value& request,
                                                                const Value&) {
    receipts += describe(request);
    return Value{{"CHARGE_IOS_VERIFY_RECEIPT_DELETE_ACKC", Value{{"orderId", request["orderId"]}}}};
  };
  pay(paymentMethod("apple"));
  phone.sendResult("DeviceController.iapHandler",
                   {{"order", "o1"}, {"receipt", "r1"}, {"shopId", 7}});
  runFor(0.5);
  EXPECT_EQ(phone.takeCalls(),
            "DeviceController.iapHandler _wareId=ware _shopId=7\nDeviceController.iapComplate "
            "_orderId=o1");

  // Receipts that the host has kept in a file. The keys come in a different order in the second
  // one, and its shopId is a string instead of an integer. Both must result in the same kind of
  // request, with a number.
  const std::string list =
      "<plist><array>"
      "<dict><key>order</key><string>o2</string><key>receipt_key</key><string>r2</string>"
      "<key>shopId</key><integer>8</integer></dict>"
      "<dict><key>shopId</key><string>9</string><key>order</key><string>o3</string>"
      "<key>receipt_key</key><string>r3</string></dict></array></plist>";
  files().write("receipts.plist", list);
  vqInterface().verfiyReceiptAgain();
  phone.sendResult("DeviceController.verfiyOrderLocalPath", files().find("receipts.plist"));
  // An empty path means that there is no file, so it must not cause a request.
  phone.sendResult("DeviceController.verfiyOrderLocalPath", "");
  runFor(0.5);
  // The confirmed receipt "o1" isn't sent again together with those from the file.
  EXPECT_EQ(receipts,
            R"({orderId: "o1", receipt: "r1", shopId: 7}{orderId: "o2", receipt: "r2", shopId: 8})"
            R"({orderId: "o3", receipt: "r3", shopId: 9})");
}

}  // namespace
