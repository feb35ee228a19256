// A player's day in the lobby: signing in, mail, tasks, relief and exchanges, and the messages that
// the test server sends meanwhile.
#include "engine/core/Scheduler.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/walk/Visible.h"
#include "engine/walk/Walk.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/Requests.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ExMallData.h"
#include "module/hall2/script/data/MailData.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/hall2/script/data/TaskData.h"
#include "module/hall2/script/data/WelfareData.h"
#include "module/public/script/event/NetEventDispatch.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/pb/Ask.h"
#include "peer/lobby/Shop.h"
#include "test/ServerFixture.h"

namespace {

// Logs a player in with short reward tables and collects the messages that are passed on to the
// scene. The player starts with 20000 gold and VIP level 2, which the expected totals below build
// on.
class FeatureDay : public ServerFixture {
 protected:
  void SetUp() override {
    // The tables are written before the start and the login, so that whatever reads them from then
    // on finds the few rows below.
    files().writeJson("hall2/res/json/GameVip_config.json", Value{{"GameVipList", relief_}});
    files().writeJson("hall2/res/json/GameSign_config.json", Value{{"GameSignList", signs_}});
    files().writeJson("hall2/res/json/hall_tasks_config.json", Value{{"hall_tasksList", tasks_}});
    startWithAgreement();
    logIn();
    // Connected after the login, so toScene doesn't contain the messages that the login itself
    // causes.
    vqsdk().onGameMessage.connect(nullptr,
                                  [this](const Message& message) { toScene.push_back(message); });
  }
  static bool red(const char* key) { return redManager().getRedStateWithKey(key); }
  // Searches everything since SetUp() or the last toScene.clear(). A check that a message has not
  // come is therefore only useful before the first one of that name.
  bool sceneReceived(const char* name) const {
    return std::ranges::find(toScene, name, &Message::name) != toScene.end();
  }

  std::vector<Message> toScene;

 private:
  // Level 2 has 3 reliefs a day and level 10 has 9; the tests expect these counts after a new day.
  // With relief left, 4000 gold shows no tip at level 2, whose row says 3000, but 4100 gold does
  // at level 10, whose row says 9000.
  const Value relief_ =
      Value::list({{{"id", 2}, {"level", 2}, {"gold", 3000}, {"goldnumber", 4000}, {"count", 3}},
                   {{"id", 10}, {"level", 10}, {"gold", 9000}, {"count", 9}}});
  // A reward is a list of "item,amount" pairs separated by semicolons; 100001 is gold and 100010
  // is diamonds. Before the player signs in, the next reward is that of row 1, and afterwards that
  // of row 2.
  const Value signs_ = Value::list(
      {{{"id", 1}, {"reward", "100001,1000"}}, {{"id", 2}, {"reward", "100001,2000;100010,1"}}});
  // Progress 3 completes either task, and the messages in the task test send just this number. The
  // 7 diamonds of task 205 come back there as its growValue.
  const Value tasks_ =
      Value::list({{{"id", 4}, {"totalProgress", 3}, {"reward", "100001,1000"}, {"jump_id", 8}},
                   {{"id", 205}, {"totalProgress", 3}, {"reward", "100010,7"}, {"jump_id", 1}}});
};

TEST_F(FeatureDay, SecondTapDoesNotSignInAgain) {
  request("player_sign_seach");
  EXPECT_TRUE(red("btnSign") && red("btnWelfare"));
  EXPECT_EQ(data().welfare.getNextDay()->rewardAmount, "1000");
  EXPECT_EQ(data().welfare.getNextDay()->hint, "今日奖励可领");

  // Both taps come without a frame between them, so the second one meets a request that is still
  // unanswered. A single reply must then be enough to close the waiting screen.
  for (int tap = 0; tap < 2; ++tap) askServer(*director().getRunningScene(), "player_sign_get");
  EXPECT_TRUE(waitUntil([&] { return !view("Wait"); }, 2));
  EXPECT_EQ(requestCount("player_sign_get"), 1);
  // 20000 from the start, 1000 from row 1 of signs_ and 1000 more for the VIP level.
  EXPECT_EQ(data().player.count(Grow::GOLD), 22000)
      << "The reward of the day, and that for VIP players.";

  request("player_sign_seach");
  EXPECT_FALSE(red("btnSign"));
  EXPECT_EQ(data().welfare.getNextDay()->rewardAmount, "2000");
  EXPECT_EQ(data().welfare.getNextDay()->hint, "明日登陆可领");
}

TEST_F(FeatureDay, MailCanBeReadClaimedAndShipped) {
  EXPECT_TRUE(red("btnMail")) << "The login reply reports unread mail.";
  request("mail_info");
  auto& mail = data().mail;
  EXPECT_EQ(mail.getMails().size(), 2);
  // The badge counts mails 1 and 2 and notice 3. The notice counts until it is read, mail 1 until
  // its reward is claimed, and mail 2 until the name and phone number for the shipment are sent.
  // So the number goes from 3 to 2, stays there when mail 1 is read, and ends at 0.
  EXPECT_EQ(mail.rednum(), 3);

  const auto ids = [](int id) { return Value{{"mailId", Value::list({id})}}; };
  EXPECT_EQ(request("read_mail", ids(3))["operation"], "readMail");
  EXPECT_EQ(mail.getMailNotice()[0]["state"], 1)
      << "A notice must be found, whatever is displayed.";
  request("read_mail", ids(1));
  EXPECT_EQ(mail.rednum(), 2) << "This mail still has a reward.";
  EXPECT_EQ(request("get_mail", ids(1))["rewards"], "100001,5000;100010,10");
  EXPECT_EQ(data().player.count(Grow::GOLD), 25000);
  // State 1 means read, as for the notice above, and state 2 means that the reward has been
  // claimed.
  EXPECT_EQ(mail.getMail(1)["state"], 2);
  request("fillin_realthing_mail_ship", {{"mailId", 2}, {"name", "李"}, {"phone", "13800000000"}});
  EXPECT_EQ(mail.rednum(), 0);
  EXPECT_FALSE(red("btnMail"));

  // Mail 4 ends 60 seconds after the server's present time. Mail 5 ended long ago, so it must
  // neither count nor be stored.
  pushFromServer("NEW_MAIL_INFO_ACKC",
                 {{"mails", Value::list({{{"id", 4}, {"endTime", kNowMillis + 60'000}},
                                         {{"id", 5}, {"kind", 1}, {"endTime", 1}}})}});
  EXPECT_EQ(mail.rednum(), 1) << "The other mail has expired.";
  EXPECT_TRUE(red("btnMail"));
  EXPECT_EQ(toScene.back().name, NetEventName::MAIL_RED_POINT_STATE);
  EXPECT_TRUE(mail.getMail(5).isNull());
  // One second more than mail 4 has left. checkMails() must then drop it without a message from
  // the server.
  runFor(61);
  mail.checkMails();
  EXPECT_TRUE(mail.getMail(4).isNull());

  // The request names no mail, and the server must receive it as an order to delete all.
  request("del_mail");
  EXPECT_EQ(testServers->game.lastRequestRecord["operation"], "deleteAll");
}

TEST_F(FeatureDay, TasksCanBeClaimedSinglyOrTogether) {
  auto& task = data().task;
  // Lists the ids of the lobby's tasks in the order in which they are displayed. 0 stands for the
  // lobby; other numbers are games.
  const auto order = [&] {
    std::string ids;
    for (const Value& row : task.getTaskDatas(0)) ids += row["taskId"].toText() + " ";
    return ids;
  };
  // The first call finds nothing and sends the request. The wait below repeats the call in every
  // frame until the reply is there, which must not send more requests.
  EXPECT_TRUE(task.getTaskDatas(0).isNull());
  ASSERT_TRUE(waitUntil([&] { return !task.getTaskDatas(0).isNull(); }, 2));
  EXPECT_EQ(requestCount("task_info"), 1)
      << "Reading the tasks again must not send another request.";
  pushFromServer("TASK_INFO_ACKC",
                 {{"gameId", 100}, {"dayTasks", Value::list({{{"taskId", 10001}}})}});
  EXPECT_EQ(order(), "3 2 4 ") << "The new tasks belong to a game that the player has left.";
  EXPECT_FALSE(task.isArriveActivity(1));

  // The claim removes the task from the list and also raises the activity, so that the first step,
  // not reached before, is now reached.
  request("task_receive_award", {{"taskId", 2}});
  EXPECT_EQ(order(), "3 4 ");
  EXPECT_TRUE(task.isArriveActivity(1));
  // This is 3 of 3, so the task can be claimed from now on.
  pushFromServer("TASK_INFO_PUSH_ACKC", {{"taskId", 4}, {"curProgress", 3}});
  EXPECT_EQ(order(), "3 4 ")
      << "A task must not move when it can be claimed: the player may be pressing it.";

  // The server sends one new task for two that were claimed.
  testServers->game.handlers["task_akey_receive_award"] = [](const Value&, Value replies) {
    // The handler gets the server's usual replies and changes just these fields. Tasks 4 and 3 are
    // gone, and 205 takes their place with 3 of 3, so there is a reward to claim at once.
    replies.at("TASK_AKEY_RECEIVE_AWARD_ACKC")
        .merge({{"awardTaskIds", Value::list({4, 3})}, {"nextId", 205}, {"curProgress", 3}});
    return replies;
  };
  request("task_akey_receive_award", {{"gameId", 0}});
  EXPECT_EQ(order(), "205 ");
  EXPECT_EQ(task.getTaskDatas(0)[0]["growValue"][0], 7);
  EXPECT_TRUE(task.checkDayTasksIsHaveAward());

  // A refusal must show the server's text and leave the task in the list, since nothing was
  // claimed.
  setServerReply("task_receive_award", "TASK_RECEIVE_AWARD_ACKC",
                 {{"result", false}, {"msg", "任务未完成"}});
  Scene& scene = *director().getRunningScene();
  askServer(scene, "task_receive_award", {{"taskId", 205}}, {});
  EXPECT_TRUE(waitUntil([&] { return showsText(scene, "任务未完成"); }, 2));
  EXPECT_EQ(order(), "205 ");

  // This refusal has a message name of its own instead of a result field. It must end the wait
  // like a reply, but must not run the callback, which is for success.
  setServerReply("dig_gold_start_game", "DIG_GOLD_START_GAME_FAIL_ACKC", Value::record());
  askServer(scene, "dig_gold_start_game", {},
            [](const Value&) { ADD_FAILURE() << "The server has refused the request."; });
  EXPECT_TRUE(waitUntil([&] { return !view("Wait"); }, 2)) << "The refusal is a separate message.";

  // A list without a gameId is for the lobby and replaces the old one, so 205 disappears.
  pushFromServer(
      "TASK_INFO_ACKC",
      {{"hallTasks", Value::list({{{"taskId", 4}}, {{"taskId", 2}, {"alreadyGetAward", true}}})}});
  EXPECT_EQ(order(), "4 ") << "A claimed task must not appear again.";

  // Asking for the tasks of game 100 makes it the current one. The same message that was ignored
  // above is now accepted, and the lobby's list that follows must not push it out.
  task.getTaskDatas(100);
  pushFromServer("TASK_INFO_ACKC",
                 {{"gameId", 100}, {"dayTasks", Value::list({{{"taskId", 10001}}})}});
  pushFromServer("TASK_INFO_ACKC", {{"hallTasks", Value::list({{{"taskId", 4}}})}});
  EXPECT_EQ(task.getTaskDatas(100)[0]["taskId"], 10001)
      << "A late reply for the lobby must not replace the game's tasks.";
}

TEST_F(FeatureDay, UnfinishedTaskOpensItsScreen) {
  hall().replaceScene("HallView");
  runFor(1);
  const std::pair<int, const char*> jumps[] = {{5, "BindView"}, {6, "VipView"}, {8, "PaySaleView"}};
  for (const auto& [jumpId, viewName] : jumps) {
    hall().showTaskJump(jumpId);
    EXPECT_TRUE(view(viewName)) << jumpId;
  }
  // Counting the children of the scene reveals a new screen whatever its name is. The three
  // screens from above are still open and belong to the number.
  const size_t open = director().getRunningScene()->getChildren().size();
  for (const int nowhere : {0, 11, 16}) hall().showTaskJump(nowhere);
  EXPECT_EQ(director().getRunningScene()->getChildren().size(), open);
}

TEST_F(FeatureDay, NewDayRefreshesOffersAndLimits) {
  setWallMillis(wallMillis() + 7 * kMillisPerHour);  // to 13:13, for the timed gift
  // Signing in and taking the timed gift first puts out their red dots. Otherwise the checks after
  // the new day would prove nothing.
  request("player_sign_get");
  request("hall_dategift_get");
  request("hall_dategift_seach");
  EXPECT_FALSE(red("btnTimeAward"));
  // These are leftovers of the old day: the two items must fall to 0, and the used-up relief must
  // return to the 3 of level 2.
  data().player.setGrow(1001022, 5);
  data().player.setGrow(Grow::KVOR_CONCH_ID, 5);
  data().player.setGrow(Grow::RELIEF_CNT, 0);

  // The server now knows of one exchange. The single record that is expected below can only come
  // from a new request, not from what the client had stored.
  testServers->game.playerFacts = {{"exchanged", Value::list({{{"exchangeId", 1}}})}};
  // Emptied so that the checks of toScene[0] and toScene[1] start with the messages of this
  // update. The scene must hear that the fish are cleared before it hears of the update itself.
  toScene.clear();
  for (const char* offer : {"btnMonth", "btnVipShop"}) redManager().markSeen(offer);
  pushFromServer("UPDATE_INFO_ACKC", {{"sign", true},
                                      {"task", true},
                                      {"convert", true},
                                      {"timeGift", true},
                                      {"monthCard", true},
                                      {"newDay", true}});
  EXPECT_TRUE(red("btnSign") && red("btnTimeAward") && red("btnMonth") && red("btnVipShop"));
  EXPECT_EQ(data().exchangeMall.getshopMsg().size(), 13);
  EXPECT_EQ(data().exchangeMall.getMaterRecord().size(), 1);
  EXPECT_FALSE(data().task.getTaskDatas(0).empty());
  EXPECT_EQ(data().player.count(1001022) + data().player.count(Grow::KVOR_CONCH_ID), 0);
  EXPECT_EQ(data().player.count(Grow::RELIEF_CNT), 3);
  ASSERT_GE(toScene.size(), 2);
  EXPECT_EQ(toScene[0].name, NetEventName::KVOR_GOLD_FISH_CLEAR);
  EXPECT_EQ(toScene[1].name, "update_info");

  // Without a row for the level, the number of reliefs must stay as it is instead of becoming 0.
  data().player.setGrow(Grow::VIP, 11);  // in no table
  pushFromServer("UPDATE_INFO_ACKC", {{"newDay", true}});
  EXPECT_EQ(data().player.count(Grow::RELIEF_CNT), 3);

  // Puts out the dot again. The second that runs after stop() lets the client notice the lost
  // connection before the date changes; the test sends no update afterwards, so the dot must come
  // back through the reconnection.
  data().welfare.setdaySign({{"isSign", true}});
  testServers->game.stop();
  runFor(1);
  setWallMillis(wallMillis() + kMillisPerDay);
  testServers->game.start();
  EXPECT_TRUE(waitUntil([] { return red("btnSign"); }))
      << "A day that begins without a connection must be noticed, too.";
}

TEST_F(FeatureDay, TestServersDeliverWhatTheyOffer) {
  constexpr int kPack = 1601;
  const int64_t player = data().player.getPlayerId();
  request("player_sign_get");
  // Delivers the pack directly on the server and measures the gold in its own inventory, so the
  // client plays no part. The first purchase of a day brings 2000 more than the second.
  const auto boughtGold = [&] {
    const int64_t previousGold = serverInventory()[Grow::GOLD];
    deliverGoods(testServers->game, player, kPack);
    return serverInventory()[Grow::GOLD] - previousGold;
  };
  EXPECT_EQ(boughtGold(), 12000);
  EXPECT_EQ(boughtGold(), 10000) << "This is the second purchase of the day.";
  request("get_relief_fund");
  EXPECT_EQ(serverInventory()[Grow::RELIEF_CNT], 2)
      << "The server must keep this for the next login.";
  serverInventory()[Grow::VIP] = 10;
  setWallMillis(wallMillis() + kMillisPerDay);
  // The server learns of the new day when a request arrives after midnight. It then resets the
  // daily values and sends the update.
  request("heart");
  EXPECT_TRUE(sceneReceived("update_info"));
  EXPECT_EQ(serverInventory()[Grow::RELIEF_CNT], 9) << "The VIP level decides the number.";
  EXPECT_EQ(boughtGold(), 12000) << "This is the first purchase of another day.";
  EXPECT_FALSE(request("player_sign_seach")["isSign"].toBool());

  request("coupon_exchange", {{"exchangeId", 4}, {"exchangeNum", 2}});
  // Exchanged goods come by mail, and the newest mail is the last. The 2 exchanges together bring
  // 40 diamonds.
  const Value mails = request("mail_info")["mails"], mail = mails[mails.size() - 1];
  EXPECT_EQ(mail["mailReward"], "100010,40");
  const int64_t diamonds = serverInventory()[Grow::DIAMOND];
  // Claims the same mail twice; the diamonds must grow by 40, not by 80.
  for (int time = 0; time < 2; ++time) request("get_mail", {{"mailId", Value::list({mail["id"]})}});
  EXPECT_EQ(serverInventory()[Grow::DIAMOND] - diamonds, 40);
}

// Pages of activities promise more than the goods of a pack.
TEST_F(FeatureDay, TestServersDeliverExtrasOfPacks) {
  GameServer& game = testServers->game;
  // The time is in seconds and lies a minute ahead, so the luck of pack 6131 hasn't run out when
  // it is bought.
  const int64_t player = data().player.getPlayerId(), inAMinute = wallMillis() / 1000 + 60;
  // Each case has the facts that the server keeps about the player, the pack to buy, and the item
  // with the amount by which it must grow. For pack 5811, rate 5 makes 5 * 60000 = 300000 gold.
  const struct {
    Value facts;
    int shopId, growId;
    int64_t amount;
  } cases[] = {
      {{{"today", {{"parvenuRate", 5}}}}, 5811, Grow::GOLD, 5 * 60'000},
      {{{"today", {{"mazeRate", 3}}}}, 5831, Grow::GOLD, 3 * 60'000},
      {{{"extraChoice", {{"5781", 3}}}}, 5781, Grow::KELPORA_GROW_FURY, 30},
      {{{"enjoy", 2}}, 5772, Grow::DIAMOND, 300},
      {{{"star", {{"1", {{"drawn", 6131}, {"luck", inAMinute}}}}}}, 6131, Grow::DIAMOND, 20},
      {{{"bought", {{"6162", 1}}}}, 6162, Grow::DIAMOND, 40},
      {Value::record(), 6162, Grow::DIAMOND, 0}};
  for (const auto& [facts, shopId, growId, amount] : cases) {
    // Replaces all facts, so no case inherits purchases from the one before. The last two cases
    // need this: pack 6162 brings 40 diamonds if an earlier purchase is on record, and none
    // otherwise.
    game.playerFacts = facts;
    const int64_t previousAmount = serverInventory()[growId];
    deliverGoods(game, player, shopId);
    EXPECT_EQ(serverInventory()[growId] - previousAmount, amount) << shopId;
  }
}

TEST_F(FeatureDay, TestServersPayEachRewardOnce) {
  // Sets the total and the number of today together, but not that of the week, which the weekly
  // task below needs.
  const auto setCaughtFish = [&](int count) {
    Value& facts = testServers->game.playerFacts;
    facts.set("counts", {{"fish", count}});
    facts.at("today").set("counts", {{"fish", count}});
  };
  // Returns how much gold the request has added on the server. 0 means that it paid nothing, be it
  // too early or claimed already.
  const auto claimedGold = [&](const char* name, const Value& record = Value::record()) {
    const int64_t previousGold = serverInventory()[Grow::GOLD];
    request(name, record);
    return serverInventory()[Grow::GOLD] - previousGold;
  };
  setCaughtFish(10);
  EXPECT_EQ(claimedGold("active_tiddler_award"), 20000);
  EXPECT_EQ(claimedGold("active_tiddler_award"), 0);
  setCaughtFish(50);
  EXPECT_EQ(claimedGold("active_tiddler_award"), 40000) << "The next step has been reached.";

  const auto claimedDragonGold = [&](int drawCount) {  // the first gift needs 10 draws
    testServers->game.playerFacts.at("drawn").set("active_dragon_treasure_lottery", drawCount);
    return claimedGold("active_dragon_treasure_accumulate", {{"id", 1}});
  };
  // 9 draws are one too few, 10 are just enough, and a repeated claim pays nothing.
  EXPECT_EQ(claimedDragonGold(9), 0);
  EXPECT_EQ(claimedDragonGold(10), 50000);
  EXPECT_EQ(claimedDragonGold(10), 0);

  const Value dailyTask{{"category", 2}, {"taskId", 4311}};
  request("active_flower_sign_task_info");  // the server must have offered the task
  EXPECT_EQ(claimedGold("active_flower_sign_task_award", dailyTask), 5000);
  EXPECT_EQ(claimedGold("active_flower_sign_task_award", dailyTask), 0);
  // Midnight resets both the claim and the fish of today. So the task pays nothing at first,
  // although it is a new day, and pays 5000 again once 50 fish are entered.
  setWallMillis(wallMillis() + kMillisPerDay);
  request("heart");
  EXPECT_EQ(claimedGold("active_flower_sign_task_award", dailyTask), 0);
  setCaughtFish(50);
  EXPECT_EQ(claimedGold("active_flower_sign_task_award", dailyTask), 5000);

  const Value thirdDay{{"dayId", 3}};
  serverInventory()[Grow::KVOR_PLAYER_LV] = 2;
  EXPECT_EQ(claimedGold("active_novice_sign_award", thirdDay), 0) << "It needs level 3.";
  serverInventory()[Grow::KVOR_PLAYER_LV] = 3;
  EXPECT_GT(claimedGold("active_novice_sign_award", thirdDay), 0);
  EXPECT_EQ(claimedGold("active_novice_sign_award", thirdDay), 0);

  EXPECT_EQ(claimedGold("hall_dategift_get"), 0) << "It is 6 o'clock.";
  // It was 6:13, so this leads to 12:13, in the first period. The 7 hours further down lead to
  // 19:13, in the second.
  setWallMillis(wallMillis() + 6 * kMillisPerHour);
  EXPECT_EQ(claimedGold("hall_dategift_get"), 2000);
  EXPECT_EQ(claimedGold("hall_dategift_get"), 0);
  setWallMillis(wallMillis() + 7 * kMillisPerHour);
  EXPECT_EQ(claimedGold("hall_dategift_get"), 2000) << "The second period has begun.";

  const auto claimWeeklyTask = [&] {
    constexpr int kVoyagePoints = 1001037;
    const int64_t previousPoints = serverInventory()[kVoyagePoints];
    request("sea_task_reward", {{"category", 3}, {"taskId", 301}});
    return serverInventory()[kVoyagePoints] - previousPoints;
  };
  // The first claim works with the facts that the test server starts with. A week later the count
  // of the week is empty, and the task has to be earned again.
  request("sea_task_info");
  EXPECT_EQ(claimWeeklyTask(), 100);
  setWallMillis(wallMillis() + 7 * kMillisPerDay);
  request("heart");
  EXPECT_EQ(claimWeeklyTask(), 0) << "No fish has been caught this week.";
  testServers->game.playerFacts.at("week").set("counts", {{"fish", 1000}});
  EXPECT_EQ(claimWeeklyTask(), 100);
}

TEST_F(FeatureDay, TestServersRenewDailyLimitsAtMidnight) {
  // Each row names the request that reports a limit, the field with the limit, and the request
  // that uses it up by one step, with its arguments if it needs some.
  const struct {
    const char *info, *limitField, *use;
    Value useRecord = Value::record();
  } limits[] = {{"fish_conch_zone_info",
                 "exchangeCount",
                 "conch_exchange_torpedo",
                 {{"exchangeId", 1}, {"num", 1}}},
                {"active_turntablelottery_seach_main", "count", "active_turntablelottery_roll"},
                {"active_big_carnival", "times", "active_big_carnival_roll"},
                {"active_parvenu", "lotteryCount", "active_parvenu_lottery"},
                {"active_gem_maze", "lotteryCount", "active_gem_maze_lottery"},
                {"active_noob", "lotteryCount", "active_noob_lottery"}};
  serverInventory()[Grow::KVOR_CONCH_ID] = 1000;
  serverInventory()[Grow::CONCH_TIMES_STONE_ID] = 1;
  for (const auto& [info, limitField, use, useRecord] : limits) {
    // Limits are compared as text. The use must change the value, and the first report of the next
    // day must give the old one again. Each row moves the clock on by a day, so the next row
    // starts on a fresh one.
    const std::string limit = describe(request(info)[limitField]);
    request(use, useRecord);
    EXPECT_NE(describe(request(info)[limitField]), limit) << use;
    setWallMillis(wallMillis() + kMillisPerDay);
    EXPECT_EQ(describe(request(info)[limitField]), limit) << use;
  }
}

TEST_F(FeatureDay, DailyVoyageTasksOpenAllChests) {
  // The counts stand for a day on which the player has done everything. The activity starts at 0
  // and the claimed tasks are forgotten, so all of the activity must come from the request below.
  testServers->game.playerFacts.at("today").merge(
      {{"seaActivity", 0},
       {"counts",
        {{"fish", 50}, {"haidaochuanzhang", 1}, {"KELPORA_GROW_LOCK", 5}, {"coinRace", 1}}}});
  testServers->game.playerFacts.erase("tasks");
  // This one request has to claim the finished daily tasks together: afterwards the activity must
  // suffice for each chest.
  request("sea_task_reward", {{"category", 1}, {"taskId", -1}});
  const Value info = request("sea_task_info");
  for (const Value& chest : info["activityBox"])
    EXPECT_GE(info["seaDayActivity"].toInt(), chest["needSeaDayActivity"].toInt());
}

TEST_F(FeatureDay, BonusFromBagLastsUntilMidnight) {
  constexpr int kBagId = Grow::OPTIONAL_BONUS_GIFT_ID,
                kBonusId = Grow::KVOR_HIGH_DEMON_SCORE_BUFF_TIME_COUNT_ID;
  // The end of the bonus is in seconds, unlike wallMillis().
  const auto bonusEnd = [] {
    return data().player.count(Grow::KVOR_HIGH_DEMON_SCORE_BUFF_TIME_ID);
  };
  serverInventory()[kBagId] = 2;
  // Each day uses one of the 2 bags. The second round shows that a bonus can start again after the
  // first has expired.
  for (const int day : {1, 2}) {
    request("gift_bag_choice", {{"bagId", kBagId}, {"num", 1}, {"propId", kBonusId}});
    runFor(0.3);
    EXPECT_EQ(data().player.count(kBonusId), 1) << "The backpack shows this number. Day " << day;
    EXPECT_GT(bonusEnd(), wallMillis() / 1000);
    setWallMillis(wallMillis() + kMillisPerDay);
    // Any request would do here: it makes the server notice that midnight has passed and take the
    // bonus back.
    request("task_info");
    EXPECT_EQ(data().player.count(kBonusId), 0);
    EXPECT_LT(bonusEnd(), wallMillis() / 1000);
  }
}

TEST_F(FeatureDay, CountdownsFollowServerTime) {
  int redrawn = 0;
  // Counts the changes with id 0, which stand for no single item but make everything redraw.
  data().player.changed.connect(nullptr, [&](int id) { redrawn += id == 0; });
  // The first reply agrees with the clock, the second is a day ahead, and the third repeats this
  // difference. Only the second is news, hence one redraw.
  for (const int days : {0, 1, 1}) {
    setServerReply("heart", "HEART_ACKC", {{"systemTime", wallMillis() + days * kMillisPerDay}});
    request("heart");
  }
  EXPECT_EQ(redrawn, 1);
}

TEST_F(FeatureDay, HigherVipLevelIsReported) {
  pushFromServer("PUSH_VIP_INFO_ACKC", {{"level", 2}});
  EXPECT_FALSE(sceneReceived("push_vip_info")) << "The level is the same.";
  pushFromServer("PUSH_VIP_INFO_ACKC", {{"level", 3}});
  EXPECT_EQ(data().player.count(Grow::VIP), 3);
  EXPECT_TRUE(red("btnVipRight"));
  EXPECT_TRUE(sceneReceived("push_vip_info"));
}

TEST_F(FeatureDay, ChangesAreStoredBeforeListenersAreCalled) {
  std::string log;
  // Logs the gold and diamonds as a listener sees them at the moment of its call.
  const auto note = [&](const std::string& source) {
    const auto& player = data().player;
    log += source + std::to_string(player.count(Grow::GOLD)) + "/" +
           std::to_string(player.count(Grow::DIAMOND)) + " ";
  };
  data().player.changed.connect(nullptr, [&](int) { note("store "); });
  vqsdk().onGameMessage.connect(nullptr, [&](const Message& message) {
    if (message.name == "push_update_grow") note("game ");
  });

  const Value diamonds = Value::list({{{"growId", 100010}, {"value", 7}}});
  // Two values change, so the store calls twice, and both calls must already see 500/7. If each
  // value were announced as soon as it was stored, the first call would show one old number.
  pushFromServer("PUSH_UPDATE_GROW_ACKC", {{"growList", diamonds}, {"gold", 500}});
  EXPECT_EQ(log, "store 500/7 store 500/7 game 500/7 ");
  log.clear();
  pushFromServer("PUSH_UPDATE_GROW_ACKC", {{"growList", diamonds}, {"gold", 9}, {"playerId", 77}});
  EXPECT_EQ(log, "game 500/7 ") << "These are the items of another player in the room.";
  log.clear();
  pushFromServer("GET_RELIEF_FUND_ACKC", {{"playerId", 77}, {"reliefCnt", 1}, {"gold", 9}});
  EXPECT_EQ(log, "game 500/7 ");
}

TEST_F(FeatureDay, LobbyShowsChanges) {
  // Without mails the dot is off, so the script can see it appear.
  data().mail.setMails({});
  hall().replaceScene("HallView");
  // Polled from the scheduler, so that the server is served in whatever frames the walk runs.
  scheduler().everyFrame(&loginManager(), [this](double) { testServers->poll(); });
  // The lines before "day" check the lobby as it is after the login. Those after it wait for the
  // results of the three messages that this step sends.
  Walk walk(R"(
    expect btn_month/red_dot
    gone btn_mail/red_dot
    expect lb_money 20000
    day
    expect btn_mail/red_dot
    expect lb_money 500
    expect GetVipRewardView 恭喜升级会员
  )",
            "day", "");
  walk.addStep("day", [this](const std::string&) {
    testServers->game.push("NEW_MAIL_INFO_ACKC", {{"mails", Value::list({{{"id", 4}}})}});
    testServers->game.push("PUSH_UPDATE_GROW_ACKC", {{"gold", 500}});
    testServers->game.push("PUSH_VIP_INFO_ACKC", {{"level", 3}});
    return "";
  });
  EXPECT_EQ(walk.run().failure, "");
}

TEST_F(FeatureDay, BrokePlayerGetsRelief) {
  // The server and the client keep their own numbers, so both must be set to 0: the server pays
  // the relief, and the client shows the tip.
  serverInventory()[Grow::GOLD] = 0;
  data().player.setGrows(
      Value::list({{{"growId", 100001}, {"value", 0}}, {{"growId", 100020}, {"value", 1}}}));
  EXPECT_TRUE(red("btnBrokeTip") && red("btnWelfare"));
  request("get_relief_fund");
  EXPECT_EQ(data().player.count(Grow::GOLD), 4000);
  EXPECT_EQ(data().player.count(Grow::RELIEF_CNT), 2);
  EXPECT_FALSE(red("btnBrokeTip"));
  runFor(2);  // a total that has just arrived may already include it
  pushFromServer("GET_RELIEF_FUND_ACKC", {{"reliefCnt", 1}, {"addGold", 50}, {"gold", 0}});
  EXPECT_EQ(data().player.count(Grow::GOLD), 4050)
      << "The message had no total, only the added gold.";
  // This reply has no total at all. The 50 must be added exactly once, from 4050 to 4100.
  setServerReply("get_relief_fund", "GET_RELIEF_FUND_ACKC", {{"reliefCnt", 1}, {"addGold", 50}});
  claim(*director().getRunningScene(), "get_relief_fund");
  runFor(1);
  EXPECT_EQ(data().player.count(Grow::GOLD), 4100);
  data().player.setGrow(Grow::VIP, 12);  // counts as 10
  EXPECT_TRUE(red("btnBrokeTip"));
}

TEST_F(FeatureDay, MallUpdatesItsStock) {
  request("coupon_shop_info");
  auto& mall = data().exchangeMall;
  EXPECT_EQ(mall.MaterMsg(1), 99);
  EXPECT_EQ(mall.getshopMsg()[0]["award"]["value"], 100000);
  request("coupon_exchange", {{"exchangeId", 1}, {"exchangeNum", 1}});
  EXPECT_EQ(mall.MaterMsg(1), 98);
  EXPECT_EQ(mall.getshopMsg()[0]["dailyAlreadyExchangeCount"], 1);
  // Unlike the reply to the player's own request, this message comes unasked. Its remainder is
  // taken over, but it doesn't count as an exchange by the player.
  pushFromServer("COUPON_EXCHANGE_ACKC", {{"result", 0}, {"exchangeId", 1}, {"remain", 97}});
  EXPECT_EQ(mall.MaterMsg(1), 97);
  EXPECT_EQ(mall.getshopMsg()[0]["dailyAlreadyExchangeCount"], 1) << "This must not change.";
  EXPECT_EQ(mall.MaterMsg(99), 0);
}

// The test server replies to every request of these modules, and each reply can be decoded and
// handled.
TEST_F(FeatureDay, EveryRequestGetsReply) {
  // Collects the names instead of stopping at the first, so a failure lists every request without
  // a reply.
  std::string unanswered;
  for (const char* module : {"Mail", "Task", "Eca", "Hall"}) {
    const MessageTable messages("hall2/res/pb/PB" + std::string(module) + ".pb");
    for (const auto& [id, name] : messages.nameById()) {
      // Cuts off the last part of the name and lowers the rest: "READ_MAIL_REQC" becomes
      // "read_mail".
      const std::string requestName = lower(name.substr(0, name.rfind('_')));
      const bool hasReply = requestName != "share_task" && requestName != "operation_mail";
      if (!name.ends_with("_REQC") || !hasReply) continue;
      if (request(requestName.c_str()).isNull()) unanswered += requestName + " ";
    }
  }
  EXPECT_EQ(unanswered, "");
}

}  // namespace
