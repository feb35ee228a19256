// The app stores whose SDKs are in the packages: how a store's reply becomes a login record, and
// what each store is told about its players.
#include "engine/core/Text.h"
#include "module/config/config.h"
#include "module/hall2/script/data/ChannelData.h"
#include "test/BridgePhone.h"
#include "test/ServerFixture.h"

namespace {

// GoogleTest builds this fixture anew for each test, so the app is started again each time. The
// tests create their Phone after that, one for each store, and the newest phone is the one that
// receives the calls.
struct BridgeStores : ServerFixture {
  BridgeStores() { startApp(); }
};

// Returns a login record as "band appId param param ... loginType".
std::string describeLogin(const Value& thirdLogin, int loginType) {
  // Params are joined by single spaces, so an empty param shows as two spaces in a row. The params
  // "a" and "" of leba give "leba own a  1", while a lone "a" would give "leba own a 1".
  std::string text = thirdLogin["band"].toText() + " " + thirdLogin["appId"].toText();
  for (const Value& param : thirdLogin["params"]) text += " " + param.toText();
  return text + " " + std::to_string(loginType);
}

// Pins where each store's reply is split and which app id goes into the record. With the reply
// "a|b", oasis_login yields the params a and b, but baidu_login keeps "a|b" as a single param.
// Separators differ too: huaw splits at "||", and amigo at "|||".
TEST_F(BridgeStores, StoreReplyBecomesLoginRecord) {
  const struct {
    // Rows with four strings leave "bound" null, because aggregate initialisation zeroes the
    // remaining members. Null means that binding has to give the same record as the login.
    const char *band, *calls, *storeReply, *login, *bound;
  } cases[] = {
      {"huawei", "activity.huawei_login 'huawei'", "a|b", "huawei A a b 1"},
      {"huaw", "huawei_login 'huawei'", "a|b||c", "huaw A a|b c 1"},
      {"amigo", "getLocalIPAddress ''\namigo_login ''", "a||b|||c", "amigo own a||b c 1"},
      {"vivo", "vivo_login 'vivo'", "a|b", "vivo A a|b 1"},
      {"oppo", "activity.oppo_login 'oppo'", "a|||b", "oppo A a b 1"},
      {"qihu", "qihoo_login ''", "a|b", "qihu own a b 1"},
      {"baidu", "baidu_login ''", "a|b", "baidu own a|b 1"},
      {"xiaomi", "xiaomi_login ''", "a|b", "xiaomi A a b 1"},
      {"wangyi", "wangyi_login ''", "a|b", "wyyy own a b 1"},
      {"zhuoyi", "zhuoyi_login ''", "a|b", "droi own a b 1"},
      {"sogou", "sogou_login ''", "a|b", "sogou own a b 1"},
      {"ali", "ali_login ''", "a|b", "alijy A a b 1"},
      {"quick", "quick_login ''", "a|b|2", "quick A a b 2"},
      {"iapppay", "iapppay_login ''", "a|b", "yongdao own a|b 1", "yongdao own a b 1"},
      {"hegu", "hegu_login ''", "a|b", "hegu own a|b 1", "hegu own a b 1"},
      {"hero", "usdk_login ''", "a|b", "hero own a b 1"},
      {"huosu", "huounion_login ''", "a|b", "huosu A a b 1"},
      {"meta", "meta_login ''", "a|b", "meta own a b 1"},
      {"ostrel", "ostrel_login ''", "a|b", "ostrel own a b 1"},
      {"samsung", "samsung_login ''", "a|b", "samsung A a|b 1"},
      {"newsamsung", "newsamsung_login ''", "a|b", "newsamsung A a|b 1"},
      {"huoshu", "huoshu_login ''", "a|b", "huoshu own a b 1"},
      {"duoyou", "duoyou_login ''", "a|b", "duoyou own a b 1"},
      {"vuveviysdk", "vuveviysdk_login ''", "a|b", "vuveviysdk A a b 1"},
      {"xiantu", "xiantu_login ''", "a|b", "xiantu own a b 1"},
      {"wanyou", "wanyou_login ''", "a|b", "wanyou own a b 1"},
      {"jinjun", "oasis_login ''", "a|b", "jinjun own a b 1"},
      {"aGame", "agame_login ''", "a|b", "aGame own a b 1"},
      {"shunwang", "swgame_login ''", "a|b", "shunwang own a|b 1"},
      {"lexin", "lexin_login ''", "a|b", "lexin own a b 1"},
      {"yueyou", "yueyou_login ''", "a|b", "yueyou own a|b 1"},
      {"vuzazoz", "vuzazoz_login ''", "", "vuzazoz own  1"},
      {"zhitui", "zt_login ''", "a", "zhitui own a 1"},
      {"leba", "leba_login ''", "a|", "leba own a  1"},
  };
  for (const auto& [band, calls, storeReply, login, bound] : cases) {
    Phone phone(band);
    // The id is stored under the band of the expected record, which can differ from the channel's
    // band: the channel "wangyi" logs in as "wyyy". It is set for every row, so a row that expects
    // A also proves that this store takes the channel's appid although "own" is available.
    config().externalServices.at("STORE_IDS").set(split(login, " ")[0], "own");
    std::string received;
    const auto listener = [&](const Value& record, int type) {
      received = describeLogin(record, type);
    };
    // This first login only serves to compare the calls. takeCalls() empties the list, so a second
    // login is needed before there is a call to answer.
    EXPECT_TRUE(vqInterface().login("", &*app, listener));
    EXPECT_EQ(phone.takeCalls(), calls);

    EXPECT_TRUE(vqInterface().login("", &*app, listener));
    // The reply goes to the latest call, because a login can make others first: amigo asks for the
    // local IP address before amigo_login. The record must have arrived when sendResult() returns,
    // as no time passes before the check.
    phone.sendResult(phone.calls.back().operation, storeReply);
    EXPECT_EQ(received, login);
    // Both leftovers of the login have to go. Otherwise the check of bind() could pass with the
    // old record, or the reply could go to the old call.
    phone.calls.clear();
    received = "";
    EXPECT_TRUE(vqInterface().bind(&*app, listener));
    phone.sendResult(phone.calls.back().operation, storeReply);
    // Unlike the login, binding may deliver its record a little later, so the app gets 0.3 seconds
    // to do so.
    runFor(0.3);
    EXPECT_EQ(received, bound ? bound : login);
  }
}

// Here the kind selects the login. For yyb, QQ takes its app id from "qqappid" (Q) and WX from
// "wxappid" (W). Without a kind, yyb has no login, just as the bands rome and VQ have none.
TEST_F(BridgeStores, SomeStoresHaveTwoLoginsAndSomeNone) {
  const struct {
    const char *band, *kind, *calls, *login;
  } cases[] = {{"yyb", "QQ", "yyb_qqLogin ''", "yybqq Q a b 1"},
               {"yyb", "WX", "yyb_wxLogin ''", "yybwx W a b 1"},
               {"vuveviysdk", "QQ", "vuveviysdk_login 'QQ'", "vuveviysdk A a b 1"},
               {"yyb", "", "", ""},
               {"rome", "", "", ""},
               {"VQ", "", "", ""}};
  for (const auto& [band, kind, calls, login] : cases) {
    Phone phone(band);
    std::string received;
    const auto listener = [&](const Value& record, int type) {
      received = describeLogin(record, type);
    };
    // An empty "calls" starts with the terminating zero, so login() has to return false for that
    // row, and the listener must not be called.
    EXPECT_EQ(vqInterface().login(kind, &*app, listener), *calls != 0) << band;
    // The reply has to come before takeCalls(), which empties the list. Without any call there is
    // nothing to answer, and back() on an empty list would be undefined.
    if (*calls) phone.sendResult(phone.calls.back().operation, "a|b");
    EXPECT_EQ(phone.takeCalls(), calls);
    EXPECT_EQ(received, login);
  }
}

// The numbers come from the constructor of Phone. The register time of 1700000000500 ms reaches
// the stores in three forms: as it is, as "1700000000.5" seconds, or cut to 1700000000. Quotes
// mark text arguments, so a row also pins whether a store gets '15' or 15.
TEST_F(BridgeStores, StoresGetPlayerInfo) {
  // The first login carries the user id "u", which qihu passes on. For duoyou the two records
  // differ in the last argument, and for huosu the first login adds a second call that ends in 2.
  const Value firstLogin{{"firstLogin", 1}, {"thirdUId", "u"}}, laterLogin{{"firstLogin", 0}};
  const struct {
    const char *band, *event;
    Value info;
    const char* calls;
  } cases[] = {
      {"vivo", "login", firstLogin, "setRoleInfo '1001' 'Ann' '2'"},
      {"vivo", "reply", firstLogin, ""},
      {"oppo", "login", laterLogin, "oppo_setRoleInfo '1001' 'Ann' '2'"},
      {"qihu", "login", firstLogin, "qihoo_reportRoleInfo 'u' '5000' 'enterGame' '1001' 'Ann' '2'"},
      {"qihu", "bound", firstLogin, "qihoo_guestBind 'u'"},
      {"yyb", "login", firstLogin,
       "yyb_register\nreyun_regist '1001'\numeng_SignIn '1001'\nreyun_login '1001'\n"
       "yyb_reportRoleInfo '1001' 'Ann' 15 1700000000"},
      {"quick", "login", firstLogin,
       "quick_setGameRoleInfo 'Ann' '1001' '5000' '2' '15' '1700000000500'"},
      {"hero", "login", firstLogin,
       "usdk_createNewRole '1001' 'Ann' '15' '2' '1700000000.5' 30 5000 70\n"
       "usdk_enterGame '1001' 'Ann' '15' '2' '1700000000.5' 30 5000 70"},
      {"hero", "levelUp", {}, "usdk_roleLevelUp '1001' 'Ann' '15' '2' '1700000000.5' 30 5000 350"},
      {"huosu", "reply", firstLogin,
       "huounion_submitRoleInfo '1001' 'Ann' 15 2 1700000000 1\n"
       "huounion_submitRoleInfo '1001' 'Ann' 15 2 1700000000 2"},
      {"huosu", "reply", laterLogin, "huounion_submitRoleInfo '1001' 'Ann' 15 2 1700000000 1"},
      {"duoyou", "login", firstLogin, "duoyou_submitRoleInfo 'Ann' '1001' 2 15 5000 1"},
      {"duoyou", "login", laterLogin, "duoyou_submitRoleInfo 'Ann' '1001' 2 15 5000 2"},
      {"aGame",
       "levelUp",
       {},
       "agame_submitRoleInfo '1001' 'Ann' '2' '15' '5000' '1700000000.5' '2'"},
      {"yueyou", "login", firstLogin,
       "yueyou_report 'Ann' '1001' '15' '2' 5000 1700000000 1\n"
       "yueyou_report 'Ann' '1001' '15' '2' 5000 1700000000 0"},
      {"iqiyi", "reply", firstLogin,
       "qiLinReportRoleInfo 'Ann' '1001' 'QL_REGISTER'\nqiLinReportRoleInfo 'Ann' '1001' "
       "'QL_LOGIN'"},
      {"iqiyi", "purchase", {{"price", 650}}, "qiLinReportPurchase 650"},
      {"xiaomi", "agreed", {}, "xiaomi_userAgreed"},
      {"VQ", "login", firstLogin, ""},
  };
  for (const auto& [band, event, info, calls] : cases) {
    Phone phone(band);
    vqInterface().report(event, info);
    EXPECT_EQ(phone.takeCalls(), calls) << band << " " << event;
  }

  Phone measured("huosu");  // a channel with analytics reports nothing to its store
  // The file is read and extended rather than written afresh, as the entry of channel "00000" with
  // its band must remain.
  Value channels = files().readJson("hall2/res/json/channels.json");
  channels.set("reyun_reportRegister", Value::list({"00000"}));
  files().writeJson("hall2/res/json/channels.json", channels);
  // The data is created anew after the file has changed, in the same order as in Phone. The old
  // object may still hold the channels without the new list.
  data().channelData = ChannelData();
  vqInterface().report("reply", firstLogin);
  EXPECT_EQ(measured.takeCalls(), "yyb_register\nreyun_regist '1001'\nreyun_login '1001'");

  Phone older("vuveviysdk");
  // Phone records a call even if it is unsupported, so both attempts show up: first with four
  // arguments, then once more without the last one, 2.
  older.unsupportedCalls = {"vuveviysdk_reportCharacter"};
  vqInterface().report("login", laterLogin);
  EXPECT_EQ(
      older.takeCalls(),
      "vuveviysdk_reportCharacter '1001' 'Ann' 15 2\nvuveviysdk_reportCharacter '1001' 'Ann' 15");
}

TEST_F(BridgeStores, StoresHandleBackKeyIfTheyCan) {
  Phone oppo("oppo");
  EXPECT_TRUE(vqInterface().exitThroughStore());
  // Now the host gives no result for oppo_exit. Before, Phone answered it with an empty value, and
  // that was enough to count as handled.
  oppo.unsupportedCalls = {"oppo_exit"};
  EXPECT_FALSE(vqInterface().exitThroughStore());
  Phone game("aGame");
  EXPECT_FALSE(vqInterface().exitThroughStore());
  // Until now the question agame_hasExitBox got an empty value, which counts as no. An entry in
  // "results" also removes the question from takeCalls(), even where it was asked earlier, so only
  // agame_exit remains. That it occurs once shows that the first attempt did not exit.
  game.results["agame_hasExitBox"] = true;
  EXPECT_TRUE(vqInterface().exitThroughStore());
  EXPECT_EQ(game.takeCalls(), "agame_exit");
  Phone huawei("huawei");
  EXPECT_FALSE(vqInterface().exitThroughStore());
}

}  // namespace
