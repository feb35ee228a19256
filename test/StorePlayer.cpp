// The player's data, the offers for him, and what he sees of them.
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/data/IndulgeData.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/hall2/script/data/OfferData.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/hall2/script/data/SeaTaskData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/TopicData.h"
#include "module/hall2/script/data/TreasureHuntData.h"
#include "test/StoreFixture.h"

namespace {

// Adds a helper for offers to the fixture. Its times are milliseconds after kNowMillis, the same
// scale as setClocks, so a test can compare both directly.
struct Store : StoreFixture {
  static Value window(int64_t from, int64_t to) {
    return {{"startTime", kNowMillis + from}, {"endTime", kNowMillis + to}};
  }
};

TEST_F(Store, LoginReplyFillsAllStores) {
  auto& game = data().player;
  // These are the values before any login. The tag must return to 1 when a later reply omits it.
  EXPECT_EQ(game.getPlayer()["identiryTag"].toInt(), 1);
  EXPECT_EQ(game.getPlayer()["realNameState"].toInt(), -1);

  // growId and growValue are paired by position. There are two ids but three values, so 25 belongs
  // to the second id and the 9 at the end has no id and must do no harm.
  applyLoginReply(
      {{"playerId", 7},
       {"nick", "小渔夫"},
       {"gold", 20000},
       {"vipInfo", {{"level", 2}, {"vipAward", "1"}}},
       {"growId", Value::list({100010, 1000100})},
       {"growValue", Value::list({188, 25, 9})},
       {"identiryTag", 0},
       {"channelHideChargeMappers", Value::list({1000})},
       {"gunGiftbag", Value::list({{{"currentPrice", 600}}})},
       {"activeTopicBaseInfo", {{"topicActiveVersion", "2.15"}, {"topicActiveGroup", 3}}}},
      {{"bindMobile", true},
       {"functions", Value::list({1, 0, 2})},
       {"broadcastList", Value::list({{{"text", "欢迎"}}})},
       {"redPacket", {{"redPacketMoney", 250}, {"expiredDay", 5}}}});
  EXPECT_EQ(game.getPlayerId(), 7);
  EXPECT_EQ(game.count(Grow::GOLD), 20000);
  // The VIP level and the red packet are not in growId: they come from vipInfo and redPacket, but
  // are counted like other items.
  EXPECT_EQ(game.count(Grow::VIP), 2);
  EXPECT_EQ(game.count(Grow::KVOR_GUN_LV), 25);
  EXPECT_EQ(game.count(Grow::RED_PACKET), 250);
  // An item that was not sent is absent, which hasGrow tells apart from a count of 0.
  EXPECT_FALSE(game.hasGrow(Grow::COUPON));
  EXPECT_EQ(game.getPlayer()["identiryTag"].toInt(), 0);
  EXPECT_TRUE(game.getPlayer()["gunGiftbag"]);
  EXPECT_TRUE(data().switches.isOn("btnVipRight"));
  EXPECT_FALSE(data().switches.isOn("btnOneCharge"));
  EXPECT_TRUE(data().switches.isOn("btnRed"));
  EXPECT_TRUE(data().channelData.isHideGoods());
  EXPECT_FALSE(data().channelData.isHideShowOneYuan());
  // The player has level 2 but has only taken the gift of level 1, so the VIP button gets its red
  // dot. The bound phone number needs none.
  EXPECT_TRUE(redManager().getRedStateWithKey("btnVipRight"));
  EXPECT_TRUE(redManager().getRedStateWithKey("btnMonth"));
  EXPECT_FALSE(redManager().getRedStateWithKey("btnPhoneBind"));
  // The notice was sent with nothing but its text, so its type has to be filled in on arrival.
  EXPECT_EQ(data().login.GetSysNotice()[0]["types"].toInt(), 1);
  // The version "2.15" is split into major 2 and minor 15, and group 3 becomes the ending of the
  // name.
  EXPECT_EQ(describe(data().eventTopics.getVersionInfo(EventTopic::Main)),
            R"({gameId: 1000, gameName: "activetopic_3", gameType: 0, gameOpen: true, )"
            R"(gamePeople: 0, tag: 0, major: 2, minor: 15})");

  // After a reconnection, the server omits what has ended, what is 0, and what hasn't changed.
  applyLoginReply({{"playerId", 7}});
  EXPECT_EQ(game.count(Grow::GOLD), 0);
  EXPECT_EQ(game.getPlayer()["nick"].toText(), "小渔夫");
  EXPECT_FALSE(game.getPlayer()["gunGiftbag"]);
  EXPECT_EQ(game.getPlayer()["identiryTag"].toInt(), 1);

  data().resetData();
  EXPECT_EQ(game.getPlayerId(), 0);
  EXPECT_FALSE(game.hasGrow(Grow::GOLD));
  // Without a group, the folder name has no ending. The item tables, checked next, don't belong to
  // a player and must stay loaded.
  EXPECT_EQ(data().eventTopics.getFolderName(EventTopic::Main), "activetopic");
  EXPECT_FALSE(data().csv.getItem(100001).isNull());
}

// Puts a visible value into each of these stores and expects resetData to remove it. A new store
// with data of the player needs a line in both halves of this test.
TEST_F(Store, NextPlayerFindsNoDataOfTheLastOne) {
  data().seaTasks.setMaritimeMissionInfoMsg({{"taskInfo", Value::list({{{"category", 1}}})},
                                             {"seaGrowId", Value::list({1001037})},
                                             {"seaGrowValue", Value::list({30})}});
  data().fishRooms.setDragonTreasureInfo({{"myRank", 3}});
  data().fishRooms.scoreRace.matchInfo = {{"score", 900}};
  data().treasureHunt.setTreasureHuntCampRankMsg({{"rank", 2}});
  data().shop.setDayGiftState(Value::list({{{"shopId", 1}}}));
  data().resetData();
  EXPECT_EQ(data().seaTasks.voyagePoints, 0);
  EXPECT_TRUE(data().seaTasks.board(SeaTaskData::Daily).empty());
  EXPECT_TRUE(data().fishRooms.getDragonTreasureInfo().isNull());
  EXPECT_TRUE(data().fishRooms.scoreRace.matchInfo.isNull());
  EXPECT_TRUE(data().treasureHunt.scoreRewards().isNull());
  EXPECT_TRUE(data().shop.getDayGifts().isNull());
}

TEST_F(Store, WinIsDisplayedWhenItsAnimationRevealsIt) {
  auto& game = data().player;
  std::vector<int64_t> displayedGold;
  const auto listener = make<Node>();
  game.changed.connect(listener.get(), [&](int id) {
    // A signal for another item would add a 0 to the list and make the comparison below fail.
    displayedGold.push_back(id == Grow::GOLD ? game.displayedCount(id) : 0);
  });
  game.setGrow(Grow::GOLD, 5000);
  HeldBackWin win = game.holdBack(Grow::GOLD, 3000);
  {
    HeldBackWin nextWin = game.holdBack(Grow::GOLD, 500);
    // The assignment first releases the 3000 that win still held, then takes over the 500. The
    // emptied nextWin must release nothing at the end of its block.
    win = std::move(nextWin);  // the next animation interrupts the first one
  }
  game.addGrow(Grow::GOLD, 100);
  EXPECT_EQ(game.count(Grow::GOLD), 5100);
  win.releaseAll();
  win.releaseAll();
  // 5000 is set, holding back 3000 shows 2000, and holding back 500 more shows 1500. The
  // assignment releases 3000, which gives 4500, the added 100 gives 4600, and the last 500 give
  // 5100. The second releaseAll adds no entry, because nothing is held any more.
  EXPECT_EQ(displayedGold, (std::vector<int64_t>{5000, 2000, 1500, 4500, 4600, 5100}));

  // The total becomes 5600. The two holds of 300 and 200 must add up, since one replacing the
  // other would show too much.
  game.addItems(itemsOf(Value::list({Grow::GOLD, Grow::GOLD}), Value::list({300, 200})));
  {
    const HeldBackWin first = game.holdBack(Grow::GOLD, 300),
                      second = game.holdBack(Grow::GOLD, 200);
    EXPECT_EQ(game.displayedCount(Grow::GOLD), 5100) << "A draw can win the same item twice.";
  }

  win = game.holdBack(Grow::GOLD, 1);
  restartApp();  // the animation lives longer than the store
  win.releaseAll();
  // The variable game refers to the store from before the restart, so the new one is fetched here.
  // It has no gold, and the late release must not change that.
  EXPECT_EQ(data().player.displayedCount(Grow::GOLD), 0);
}

// The message about a change arrives after the total that includes it, before it, or without any.
// Other totals arrive all the time.
TEST_F(Store, ChangeCountsOnceWhateverTotalsArrive) {
  // A recent rise counts towards a win. After 1200, only 300 of the 500 are still missing, so the
  // result is 1500 and not 1700. After 1500 and 1400 the win is already included, and 1400 stays.
  // A total that moved the other way includes nothing: 0 becomes 500, and 1500 with a price of 200
  // becomes 1300.
  const struct {
    const char* description;
    std::vector<int64_t> totals;  // received within the last second, after 1000
    int64_t change, counted;
  } cases[] = {{"no total", {}, 500, 1500},
               {"that of the win", {1500}, 500, 1500},
               {"that of the win, then of a shot", {1500, 1400}, 500, 1400},
               {"that of the last shot", {0}, 500, 500},
               {"that of a smaller win", {1200}, 500, 1500},
               {"that of the price", {800}, -200, 800},
               {"that of a win beside a price", {1500}, -200, 1300}};
  auto& game = data().player;
  for (const auto& [description, totals, change, counted] : cases) {
    game.setGold(1000);
    // Waits longer than the second in which totals count as recent. Otherwise the step to 1000, or
    // totals of the previous row, could be taken for part of this change.
    runFor(1.5);
    for (const int64_t total : totals) game.setGold(total);
    game.addGrow(Grow::GOLD, change);
    EXPECT_EQ(game.count(Grow::GOLD), counted) << description;
  }
}

TEST_F(Store, VipProgressAndGiftsAreCorrect) {
  // The missing credits are those up to the next level: with 350 of 500, 150 are needed. A gift
  // waits as long as a level the player has reached is not in the taken list, so level 9 with
  // "1,2,3" has one and level 2 with "1,2" has none.
  const struct {
    int level, credits;
    const char* taken;
    int64_t needed;
    const char *text, *raw;
    bool gift;
  } cases[] = {
      {0, 4, "", 6, "4/10", "4/10", false},
      {2, 350, "", 150, "350/500", "350/500", true},
      {2, 350, "1,2", 150, "350/500", "350/500", false},
      {9, 70'000, "1,2,3", 30'000, "70000/10万", "70000/100000", true},
      {12, 600'000, "1", 0, "最高等级特权", "最高等级特权", true},
      {15, 600'000, "1,2,3,4,5,6,7,8,9,10,11,12,13,14,15", 0, "最高等级特权", "最高等级特权",
       false},
  };
  auto& game = data().player;
  for (const auto& c : cases) {
    game.setPlayer({{"vipInfo", {{"level", c.level}, {"vipAward", c.taken}}}});
    game.setGrow(Grow::VIP_CREDITS, c.credits);
    const auto member = game.getMemberInfo();
    // Levels above 12 are reported as 12, the highest one, for which no credits are missing.
    EXPECT_EQ(member.level, std::min(c.level, 12));
    EXPECT_EQ(member.missingCredits, c.needed);
    EXPECT_EQ(member.creditsText, c.text);
    // With true, the text has the plain number, 100000, instead of the short form 10万.
    EXPECT_EQ(game.getMemberInfo(true).creditsText, c.raw);
    EXPECT_EQ(redManager().getRedStateWithKey("btnVipRight"), c.gift) << c.level << c.taken;
    EXPECT_GT(data().offers.getCouponZoneLeftTime(), 0);
  }
  // Still the state of the last row, level 15: 360 minutes are 21,600,000 milliseconds.
  EXPECT_EQ(data().offers.getCouponZoneLeftTime(), 360 * 60'000);
}

TEST_F(Store, ServerAndClientCanBothSwitchOff) {
  auto& switches = data().switches;
  // Sends a list in which the position, counted from 1, has the given value and all earlier ones
  // are 1. server(7, 0) sends six ones and a 0, so it also switches on whatever stands before the
  // seventh place.
  const auto server = [&](size_t position, int value) {
    Value functions = Value::list();
    for (size_t i = 1; i < position; ++i) functions.push(1);
    functions.push(value);
    switches.setFuncs(functions);
  };
  EXPECT_TRUE(switches.isOn("btnMall"));
  EXPECT_TRUE(switches.isOn("btnPhoneBind"));
  // The name is misspelt on purpose: an unknown switch counts as on, but reports an error that
  // names it.
  EXPECT_TRUE(switches.isOn("btnMal"));
  EXPECT_EQ(takeErrors(),
            "switches.json has no switch btnMal, so this feature is on: add it there\n");

  server(7, 0);  // btnMall
  // The client can't switch on what the server has switched off. The feature is on only if both
  // agree.
  switches.updateStateByKey("btnMall", true);
  EXPECT_FALSE(switches.isOn("btnMall"));
  server(7, 1);
  EXPECT_TRUE(switches.isOn("btnMall"));
  switches.updateStateByKey("btnMall", false);
  EXPECT_FALSE(switches.isOn("btnMall"));

  server(43, 0);  // btnTimeBuy, an event that only the client decides on
  switches.updateStateByKey("btnTimeBuy", true);
  EXPECT_TRUE(switches.isOn("btnTimeBuy"));

  // While the server sends 0, a value set by the client has no effect. After a 1 from the server,
  // the client's 2 is returned.
  server(36, 0);  // torpenotreasure, whose value the treasure hunt itself changes
  switches.changeFuncsValue("torpenotreasure", 2);
  EXPECT_EQ(switches.getFuncsValue("torpenotreasure"), 0);
  server(36, 1);
  switches.changeFuncsValue("torpenotreasure", 2);
  EXPECT_EQ(switches.getFuncsValue("torpenotreasure"), 2);
}

TEST_F(Store, OffersEndInTime) {
  EXPECT_EQ(data().offers.getLimitTime(), OfferData::NoOffer);
  applyLoginReply({{"limitTimeBuyInfo", window(1000, 5000)},
                   {"customGift", window(1000, 5000)},
                   {"chargeBaseInfo", window(1000, 5000)}});
  // The offers run from 1000 to 5000. At 999 the limited offer has not begun, while the gift
  // already counts down 5000 - 999 = 4001. The end itself still belongs to the offer: 5000 gives
  // 0, and only 5001 gives Over. The tip is in whole seconds, so 4000 milliseconds are 4.
  const struct {
    int64_t time, limit, gift, tip;
  } cases[] = {{999, OfferData::NotBegun, 4001, 0},
               {1000, 4000, 4000, 4},
               {5000, 0, 0, 0},
               {5001, OfferData::Over, OfferData::Over, 0}};
  for (const auto& c : cases) {
    setClocks(c.time);
    EXPECT_EQ(data().offers.getLimitTime(), c.limit) << c.time;
    EXPECT_EQ(data().offers.getMakeGiftTime(), c.gift) << c.time;
    EXPECT_EQ(data().offers.getShopTipSecondsLeft(), c.tip) << c.time;
  }
  // The clock still stands at 5001 from the last row, so an end at 6001 leaves 1000.
  data().offers.reschedule("limitTimeBuyInfo", window(0, 6001));
  data().offers.reschedule("sailingBaseInfo", window(0, 6001));  // the login had no such offer
  EXPECT_EQ(data().offers.getLimitTime(), 1000);
  EXPECT_EQ(data().offers.getSeekDroganTime(), 1000);
}

TEST_F(Store, CouponsAreAddedAndExpire) {
  // Coupons expire at a time in seconds, unlike the offers above, whose times are in milliseconds.
  const int64_t now = kNowMillis / 1000;
  EXPECT_EQ(data().offers.secondsToNextCouponExpiry(), std::nullopt);
  applyLoginReply(
      {{"limitPlusCouponInfo", Value::list({{{"couponId", 5}, {"expiredTime", now}}})}});
  // A coupon whose time is exactly now has expired already and is not counted.
  EXPECT_EQ(data().offers.secondsToNextCouponExpiry(), std::nullopt);
  // State 1 adds a coupon and state 2 removes it: coupons 1 and 2 come, then 1 goes again. The
  // fourth state has no coupon id and must be ignored.
  data().offers.addOrLowAddGiveVolume({{"updateState", Value::list({1, 1, 2, 1})},
                                       {"couponId", Value::list({1, 2, 1})},
                                       {"expiredTime", Value::list({now + 9, now + 30, 0})}});
  // Coupon 1 would have expired after 9 seconds, but it is gone, so coupon 2 with its 30 seconds
  // is next.
  EXPECT_EQ(data().offers.secondsToNextCouponExpiry(), 30);
  const Value& coupons = data().player.getPlayer()["limitPlusCouponInfo"];
  // Coupon 5 stays in the list although it has expired. Only the search for the next expiry skips
  // it.
  ASSERT_EQ(coupons.size(), 2u);
  EXPECT_EQ(coupons[0]["couponId"].toInt(), 2);
  EXPECT_EQ(coupons[1]["couponId"].toInt(), 5);
}

TEST_F(Store, TwoRoomsShareOneEntryInTheGameList) {
  const auto game = [](int id, const char* name, int tag) {
    return Value{{"gameId", id}, {"gameName", name}, {"tag", tag}};
  };
  // The tag of the room that comes first is shown, unless it is 4 and the other room has a
  // different one. With 0 and 2 the order decides, but 4 and 1 give 1 in either order.
  const struct {
    int wrnn, brnn;
    bool brnnFirst;
    int shownTag;
  } cases[] = {
      {0, 2, true, 2}, {0, 2, false, 0}, {4, 1, false, 1}, {4, 4, true, 4}, {1, 4, true, 1}};
  for (const auto& c : cases) {
    Value games = Value::list({game(9, "wrnn", c.wrnn)});
    games = c.brnnFirst ? Value::list({game(8, "brnn", c.brnn), games[0]})
                        : Value::list({games[0], game(8, "brnn", c.brnn)});
    data().games.setGames(receivedRecord("GAMES_ACKC", {{"games", games}}));
    ASSERT_TRUE(data().games.isSingle());
    EXPECT_EQ(data().games.getGames()[0]["tag"].toInt(), c.shownTag);
  }
  data().games.setGames({{"games", Value::list({game(111, "cards", 0)})}});
  // The list contains only game 111, and asking for 102 has to find it.
  EXPECT_EQ(data().games.getGameInfoyId(102)["gameId"].toInt(), 111);
}

TEST_F(Store, LongPlayingTimeShowsReminder) {
  // Times are in milliseconds, and the limit itself counts: one less than two hours shows nothing.
  // Ten seconds after five hours, the second value decides: with 1 the view changes to
  // AlsoTimeView, with 0 there is none.
  const struct {
    int64_t online, locked;
    const char* view;
  } cases[] = {{2 * kMillisPerHour - 1, 0, ""},
               {2 * kMillisPerHour, 0, "TimeRemindView"},
               {5 * kMillisPerHour + 5000, 1, "TimeRemindView"},
               {5 * kMillisPerHour + 10'000, 1, "AlsoTimeView"},
               {5 * kMillisPerHour + 10'000, 0, ""}};
  for (const auto& c : cases) {
    data().playTime.setonlineTime({{"onlineTime", c.online}, {"antiAddictionTime", c.locked}});
    EXPECT_EQ(data().playTime.reminderViewName(), c.view) << c.online;
  }
}

}  // namespace
