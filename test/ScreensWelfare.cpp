// Daily rewards, the exchange mall, shipping, and gift codes.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/ExMallData.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/hall2/script/data/WelfareData.h"
#include "module/sdk/VQSDK.h"
#include "test/HallFixture.h"

namespace {

class ScreensWelfare : public HallFixture {
 protected:
  // Puts the text straight into the field, without a keyboard. The cast to a reference throws if
  // the node is no TextField.
  void type(const char* field, const std::string& text) {
    dynamic_cast<TextField&>(*findVisible(field)).setText(text);
  }
};

// --- Daily sign-in ---

TEST_F(ScreensWelfare, SignInOpensAfterLogin) {
  // Setting isFirst makes the lobby behave as on the first visit after a login, so this can be
  // repeated within one test.
  const auto enter = [] {
    data().welfare.isFirst = true;
    hall().replaceScene("HallView");
  };
  enter();
  ASSERT_TRUE(waitForNode("DaySignView"));
  press("DaySignView/Button_get");
  ASSERT_TRUE(waitForNode("CurrentAwardView/Text_count", "x2000"));
  hall().removeView("CurrentAwardView");
  EXPECT_TRUE(waitForNode("DaySignView/Button_get", "今日已签到"));
  EXPECT_FALSE(data().welfare.checkSign());

  data().welfare.setdaySign({{"isSign", false}});  // the record has no other fields
  // With a silent server the missing fields never arrive. The window exists meanwhile, which
  // getView shows, but stays invisible, and it has to give up within 6 seconds.
  testServers->game.isSilent = true;
  enter();
  runFor(1);
  EXPECT_TRUE(hall().getView("DaySignView"));
  EXPECT_FALSE(findVisible("DaySignView"));
  runFor(5);
  EXPECT_FALSE(hall().getView("DaySignView"))
      << "The window must close, so that the next offer can open.";
}

// Other offers wait until this window is closed, so it must open even without a reply.
TEST_F(ScreensWelfare, UpdateNewsDoNotWaitForTheirReward) {
  testServers->game.isSilent = true;
  hall().open("showUpdateTipsLayer", {{"award", true}});
  EXPECT_TRUE(waitForNode("UpdateTipsLayer/Panel_view", "*更新公告*", 2));
}

TEST_F(ScreensWelfare, FirstSignInLeadsIntoTheGame) {
  std::string messages;
  vqsdk().onGameMessage.connect(nullptr,
                                [&](const Message& message) { messages += message.name + " "; });
  data().player.setPlayer({{"firstLogin", 1}});
  // The first time, the player is led into the game, and onClose must not be emitted. The second
  // time the window closes as usual and whoever waits for it goes on.
  for (const int login : {1, 2}) {
    bool isFollowed = false;
    hall().open("showSign")->onClose.connect(nullptr, [&] { isFollowed = true; });
    press("DaySignView/Button_close");
    EXPECT_EQ(isFollowed, login == 2);
    runFor(0.4);  // an earlier tap at the same place would count as the second of a double tap
  }
  // The first and the last place are equal if the message was sent once, but also if it was never
  // sent, as both are npos then. The next check rules that out.
  EXPECT_EQ(messages.find("KVOR_FIRST_ENTER_GAME"), messages.rfind("KVOR_FIRST_ENTER_GAME"));
  EXPECT_NE(messages.find("KVOR_FIRST_ENTER_GAME"), messages.npos);
}

TEST_F(ScreensWelfare, ProgressBarShowsSignedDays) {
  hall().open("showSign");
  ASSERT_TRUE(waitForNode("DaySignView"));
  // The bar doesn't grow evenly: from day 5 to 6 it gains 7 percent, from 15 to 16 just 3, and 27
  // days fill it. The first pair is written with its type so that the others can be plain braces.
  for (const auto& [days, percent] :
       {std::pair(0, 0), {3, 21}, {5, 31}, {6, 38}, {15, 75}, {16, 78}, {27, 100}}) {
    // Changing one field of the current record leaves the rest as the server sent it, and the open
    // window has to follow.
    Value record = data().welfare.getdaySign();
    record.set("monthSignDays", days);
    data().welfare.setdaySign(record);
    EXPECT_EQ(dynamic_cast<LoadingBar&>(*findVisible("ProgressBar")).getPercent(), percent) << days;
  }
}

// --- The exchange mall ---

TEST_F(ScreensWelfare, ExchangeIsLimitedToWhatPlayerCanPay) {
  // The first four cases fail in one way each: coupons, daily limit, stock, VIP level. The others
  // show the largest number that can be chosen, the smallest of what the coupons pay for, the
  // stock, the daily limit and 100. 2000 coupons at 10 pay for 200, but a limit of 3 gives 3; 1500
  // pay for 150, which gives 100; 45 give 4. A limit of -1 is none, and a price of 0 must not be
  // divided by.
  const struct {
    int owned, price, exchanged, limit, stock, vip;
    const char *shown, *text;
  } cases[] = {
      {9, 10, 0, -1, 9, 0, "Text_text", "奖券数量不足，无法兑换。"},
      {10, 10, 3, 3, 9, 0, "Text_text", "兑换次数不足，无法兑换。"},
      {10, 10, 9, -1, 0, 0, "Text_text", "兑换物品不足"},
      {10, 10, 0, -1, 9, 12, "Text_text", "抱歉，您的会员等级不符合无法兑换"},
      {2000, 10, 0, 3, 50, 0, "Text_count", "1/3"},
      {1500, 10, 0, -1, 500, 0, "Text_count", "1/100"},
      {45, 10, 0, -1, 500, 0, "Text_count", "1/4"},
      {0, 0, 0, -1, 500, 0, "Text_count", "1/100"},
  };
  for (const auto& [owned, price, exchanged, limit, stock, vip, shown, text] : cases) {
    const auto listOf = [](const Value& value) { return Value::list({value}); };
    // The reply holds a list for each field, and the same position in all of them describes one
    // offer. Lists of one entry make a mall with a single offer.
    setServerReply("coupon_shop_info", "COUPON_SHOP_INFO_ACKC",
                   {{"exchangeIds", listOf(1)},
                    {"award", listOf("100001,5")},
                    {"consume", listOf(price)},
                    {"consumeType", listOf(Grow::COUPON)},
                    {"remain", listOf(stock)},
                    {"open", listOf(true)},
                    {"dailyAlreadyExchangeCount", listOf(exchanged)},
                    {"dailyExchangeCountLimit", listOf(limit)},
                    {"name", listOf("gold")},
                    {"type", listOf(0)},
                    {"vipLimit", listOf(vip)}});
    data().player.setGrow(Grow::COUPON, owned);
    // Drops the offer of the previous case, so that the mall starts from the reply set above.
    data().exchangeMall.resetData();
    hall().open("showPhoneCost");
    press("Button_Change");
    EXPECT_TRUE(waitForNode(shown, text)) << text;
    hall().replaceScene("HallView");
    runFor(0.4);  // otherwise the next tap would be a double tap
  }
}

TEST_F(ScreensWelfare, ChangedPriceCancelsExchange) {
  hall().open("showPhoneCost");
  press("Panel_Item=20钻石/Button_Change");
  ASSERT_TRUE(waitForNode("CountBox"));
  // The replies are taken by value, because the handler changes them. It is set after the box has
  // opened, so the box still has the old price while each new one is higher by 1.
  testServers->game.handlers["coupon_shop_info"] = [](const Value&, Value replies) {
    Value& prices = replies.at("COUPON_SHOP_INFO_ACKC").at("consume");
    for (size_t i = 0; i < prices.size(); ++i) prices.at(i) = prices[i].toInt() + 1;
    return replies;
  };
  // This message carries no prices. It makes the client ask for the offers again, and that reply
  // shows the change.
  pushFromServer("UPDATE_INFO_ACKC", {{"convert", true}});
  EXPECT_TRUE(waitForTip("价格已变动，请重新兑换"));
  EXPECT_FALSE(findVisible("CountBox"));
}

TEST_F(ScreensWelfare, RefusalWithoutCountsDoesNotSellOut) {
  hall().open("showPhoneCost");
  // The offers must have arrived before the refusal, or there would be no stock of 99 to lose.
  ASSERT_TRUE(waitUntil([] { return data().exchangeMall.MaterMsg(1) == 99; }));
  // The refusal says 0 remaining, but with a result of 2 that is no statement about the stock and
  // must not be stored.
  setServerReply(
      "coupon_exchange", "COUPON_EXCHANGE_ACKC",
      {{"result", 2}, {"exchangeId", 1}, {"remain", 0}, {"dailyAlreadyExchangeCount", 0}});
  request("coupon_exchange", {{"exchangeId", 1}, {"exchangeNum", 1}});
  runFor(0.5);
  EXPECT_EQ(data().exchangeMall.MaterMsg(1), 99);
}

TEST_F(ScreensWelfare, ParcelNeedsValidAddressAndIsSentOnce) {
  // The second row has both fields wrong and expects the tip about the name, which is checked
  // first. A phone number needs 11 digits: one has 10, and the last two have 11 characters, but
  // with a space or a plus among them, so counting characters is not enough.
  const struct {
    const char *name, *phone, *tip;
  } faults[] = {{"", "13800000000", "您输入的姓名有误,请检查后重新输入"},
                {"", "", "您输入的姓名有误,请检查后重新输入"},
                {"Ann", "1380000000", "您输入的手机有误,请检查后重新输入"},
                {"Ann", "1380000 000", "您输入的手机有误,请检查后重新输入"},
                {"Ann", "+3800000000", "您输入的手机有误,请检查后重新输入"}};
  hall().open("showMailShip", {{"exchangeId", 9}});
  for (const auto& [name, phone, tip] : faults) {
    type("TextField_Name", name);
    type("TextField_Phone", phone);
    press("Button_Confirm");
    EXPECT_TRUE(waitForTip(tip)) << phone;
    // Neighbouring rows expect the same tip, so the old one needs time to go, or it would be taken
    // for the new one.
    runFor(3);
  }
  // Opened for a mail instead of an exchange, the same form has to send another request. That
  // coupon_exchange_goods is still at 0 in the end also shows that none of the faulty entries
  // above was sent.
  hall().open("showMailShip", {{"mailId", 2}});
  // The handler refers to both variables, so changing reply later changes the next answer, and
  // sent holds the latest request.
  Value sent, reply{{"result", false}, {"msg", "no such street"}};
  testServers->game.handlers["fillin_realthing_mail_ship"] = [&](const Value& request,
                                                                 const Value&) {
    sent = request;
    return Value{{"FILLIN_REALTHING_MAIL_SHIP_ACKC", reply}};
  };
  type("TextField_Name", "Ann");
  type("TextField_Phone", "13800000000");
  const Node& button = *findVisible("Button_Confirm");
  // Two taps with no time between them, before a reply can arrive, must make one request.
  tap(button);
  tap(button);
  EXPECT_TRUE(waitForTip("no such street"));
  EXPECT_EQ(requestCount("fillin_realthing_mail_ship"), 1);
  EXPECT_EQ(sent["mailId"], 2);
  EXPECT_EQ(requestCount("coupon_exchange_goods"), 0);
  EXPECT_TRUE(waitForNode("TextField_Name", "Ann"))
      << "The form must stay open, so that the player can correct it.";
  // The form still holds what was typed, so pressing the button again is enough. Success closes
  // it.
  reply = {{"result", true}, {"mailId", 2}, {"state", 2}, {"msg", "on its way"}};
  press("Button_Confirm");
  EXPECT_TRUE(waitForTip("on its way"));
  EXPECT_FALSE(findVisible("ExchangeMallRegisterView"));
}

// --- Codes and friends ---

TEST_F(ScreensWelfare, OnlyValidCodesAreSent) {
  hall().open("showExchange");
  // 7 to 32 characters are allowed, and the cases stand on both sides of each end: 6 and 7, 32 and
  // 33. Letters, digits and hyphens are fine, underscores and spaces are not. The Chinese code has
  // 6 characters but 18 bytes in UTF-8, so a check of the byte length alone would let it pass.
  const std::pair<std::string, bool> codes[] = {{"", false},
                                                {"FISH12", false},
                                                {"FISH123", true},
                                                {"-------", true},
                                                {"FISH_123", false},
                                                {"FISH 123", false},
                                                {"礼包码礼包码", false},
                                                {std::string(32, 'a'), true},
                                                {std::string(33, 'a'), false}};
  for (const auto& [code, isSent] : codes) {
    const int previousRequests = requestCount("cdkey");
    type("TextField_input", code);
    press("ExchangeView/Button_confirm");
    runFor(0.5);
    // isSent counts as 1 or 0 here, so a valid code must be sent exactly once. The counter runs on
    // over all codes, hence the difference.
    EXPECT_EQ(requestCount("cdkey") - previousRequests, isSent) << code;
    hall().removeView("CurrentAwardView");
  }
}

TEST_F(ScreensWelfare, RefusedFriendRewardCanBeClaimedLater) {
  // State 1 makes the first reward claimable. As the handler stays in place, the server still
  // offers the reward after it has refused it.
  testServers->game.handlers["friend_invite_info"] = [](const Value&, Value replies) {
    Value& info = replies.at("FRIEND_INVITE_INFO_ACKC");
    info.at("friendTotalChargeAwards").at(0).set("state", 1);
    return replies;
  };
  hall().open("showFriendsShare");
  ASSERT_TRUE(waitForNode("invitationNum", "TS10086"));
  setServerReply("friend_invite_total_charge_award_get",
                 "FRIEND_INVITE_TOTAL_CHARGE_AWARD_GET_ACKC",
                 {{"result", false}, {"msg", "later"}});
  press("Button_check");
  // Counted after the page has been opened, so that an additional request can be put down to the
  // refused claim.
  const int previousRequests = requestCount("friend_invite_info");
  press("Button_get");
  EXPECT_TRUE(waitForTip("later"));
  runFor(0.5);
  EXPECT_GT(requestCount("friend_invite_info"), previousRequests);
  EXPECT_TRUE(findVisible("Button_get")) << "The reward must still be claimable.";

  EXPECT_TRUE(redManager().getRedStateWithKey("btnShareFriends"));
  // From here on the usual answer counts again, with friendStep 2 as the player's state, instead
  // of the one that always offers the reward. The red dot can go out only after this.
  testServers->game.handlers.erase("friend_invite_info");
  testServers->game.playerFacts.set("friendStep", 2);
  // growId and growValue belong together by position: this is 5 of 100001.
  setServerReply(
      "friend_invite_total_charge_award_get", "FRIEND_INVITE_TOTAL_CHARGE_AWARD_GET_ACKC",
      {{"result", true}, {"growId", Value::list({100001})}, {"growValue", Value::list({5})}});
  press("Button_get");
  EXPECT_TRUE(waitUntil([] { return !redManager().getRedStateWithKey("btnShareFriends"); }));
}

}  // namespace
