// The mailbox, and with it the functions that all screens use to show items, claim rewards and
// explain refusals.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/MailData.h"
#include "test/HallFixture.h"

namespace {

class ScreensMail : public HallFixture {
 protected:
  // The end lies at twice the current time, so that no mail expires unless a test sets another
  // endTime. A reward is written as "id,count", several of them separated by semicolons.
  static Value mail(int id, int type, const char* title, const char* reward = "") {
    return {
        {"id", id},        {"kind", 0},       {"type", type},         {"state", 0},
        {"title1", title}, {"title2", title}, {"mailReward", reward}, {"endTime", kNowMillis * 2}};
  }
  // The handler keeps its own copy of the mails, since it is called after this function has
  // returned. Resetting the data drops the mails of an earlier call. A failed ASSERT leaves just
  // this function, and the calling test goes on.
  void open(const Value& mails) {
    testServers->game.handlers["mail_info"] = [mails](const Value&, const Value&) {
      return Value{{"MAIL_INFO_ACKC", {{"mails", mails}}}};
    };
    data().mail.resetData();
    hall().open("showMail");
    ASSERT_TRUE(waitForNode("Text_Subject"));
  }
};

TEST_F(ScreensMail, NewMailIsOnTopAndSelectedOneStays) {
  // The prize comes last in the reply, so it can't be on top unless the client sorts the mails.
  open(Value::list({mail(1, 0, "old"), mail(2, 1, "gift", "100001,500"), mail(3, 2, "prize")}));
  EXPECT_TRUE(waitForNode("Text_Subject", "prize"))
      << "The mail with the best reward must be first.";
  press("Panel_MailItem#2");
  EXPECT_TRUE(waitForNode("Text_Subject", "gift"));
  // One request is for the mail that was shown at once, the other for the one that was pressed.
  EXPECT_TRUE(waitUntil([&] { return requestCount("operation_mail") == 2; }, 3))
      << "Both mails must be marked as read.";
  // The new mail takes the first row, but the open letter is still the gift: the selection belongs
  // to the mail, not to its row.
  pushFromServer("NEW_MAIL_INFO_ACKC", {{"mails", Value::list({mail(4, 0, "new")})}});
  EXPECT_TRUE(waitForNode("Text_Item_Subject", "new"));
  EXPECT_TRUE(waitForNode("Text_Subject", "gift"));
  press("Button_mailNotice");
  EXPECT_TRUE(waitForNode("Text_Explain"));
}

TEST_F(ScreensMail, MailShowsItsRemainingTimeAndExpires) {
  constexpr int64_t kMillisPerMinute = 60'000;
  // The times are rounded, not cut off: 3 days, 23 hours and 55 minutes are shown as 4 days, and
  // the letter leaves out a zero number of hours. 30 minutes more than a day add no hour, but 30
  // minutes alone are shown as 1 hour, never as 0.
  const struct {
    int64_t millisLeft;
    const char *row, *letter;
  } cases[] = {
      {3 * kMillisPerDay + 5 * kMillisPerHour + kMillisPerMinute, "3天后过期", "有效期 3天5小时"},
      {4 * kMillisPerDay - 5 * kMillisPerMinute, "4天后过期", "有效期 4天"},
      {kMillisPerDay + 30 * kMillisPerMinute, "1天后过期", "有效期 1天"},
      {30 * kMillisPerMinute, "1小时后过期", "有效期 1小时"}};
  for (const auto& [millisLeft, row, letter] : cases) {
    Value news = mail(1, 0, "news");
    // Time goes on while the test waits, so the end is computed from the server's time anew for
    // every case.
    news.set("endTime", VQTimeUtil::getCurrentServerTime() + millisLeft);
    open(Value::list({news}));
    EXPECT_TRUE(waitForNode("Text_Timelimite", row));
    EXPECT_TRUE(waitForNode("Text_Timelimit", letter));
    hall().removeView("MailView");
  }
  // The last case left a mail with 30 minutes to live. It has to go after 31, even though the
  // mailbox is closed.
  runFor(31 * 60);
  EXPECT_EQ(data().mail.rednum(), 0) << "An expired mail must be removed.";

  // A mail may come without an end. The window must then not call its time unknown (未知).
  Value lasting = mail(1, 0, "news");
  lasting.erase("endTime");
  open(Value::list({lasting}));
  EXPECT_FALSE(waitForNode("MailView", "*未知*", 1));
}

TEST_F(ScreensMail, PrizeIsShownAfterWindowCloses) {
  // The reply names a frame, 62001, that the mail didn't mention. What is shown and equipped
  // therefore has to come from the reply.
  testServers->game.handlers["operation_mail"] = [](const Value& request, const Value&) {
    return Value{{"OPERATION_MAIL_ACKC",
                  {{"operation", request["operation"]},
                   {"mailId", request["mailId"]},
                   {"result", true},
                   {"rewards", "62001,1;100001,500"}}}};
  };
  open(Value::list({mail(2, 1, "gift", "100001,500")}));
  press("Button_Receive_Reward");
  // The window is gone before the prize appears, so handling the reply must not depend on it.
  hall().removeView("MailView");
  EXPECT_TRUE(waitUntil([&] { return view("CurrentAwardView") != nullptr; }));
  EXPECT_TRUE(waitUntil([&] { return data().player.count(Grow::FrameType) == 62001; }, 3))
      << "The won frame must be equipped.";
  EXPECT_EQ(data().mail.rednum(), 0);

  // The server answers with the same rewards as before, so the difference lies in the mail, whose
  // own reward contains 100201. The earlier award window is closed first, or the last check would
  // find that one.
  open(Value::list({mail(7, 1, "vip", "100201,5;100001,500")}));
  hall().removeView("CurrentAwardView");
  press("Button_Receive_Reward");
  runFor(1);
  EXPECT_FALSE(view("CurrentAwardView")) << "Another window shows this reward.";
}

TEST_F(ScreensMail, OpenMailboxIsRequestedAgainAfterLogin) {
  open(Value::list({mail(1, 0, "old")}));
  const int previousRequests = requestCount("mail_info");
  // A login asks for the mails again while the mailbox is open. Once it is closed, the second
  // login must add no request.
  loginManager().loggedInOrReconnected({});
  runFor(0.3);
  EXPECT_EQ(requestCount("mail_info"), previousRequests + 1);
  hall().removeView("MailView");
  loginManager().loggedInOrReconnected({});
  runFor(0.3);
  EXPECT_EQ(requestCount("mail_info"), previousRequests + 1);
}

TEST_F(ScreensMail, RefusalsAreExplained) {
  EXPECT_FALSE(checkReply("cdkey", {{"result", 3}}));
  EXPECT_TRUE(waitForTip("礼包码已过期"));
  // Texts given by the caller go before the usual text for the same result.
  EXPECT_FALSE(checkReply("cdkey", {{"result", 3}}, {{3, "too late"}}));
  EXPECT_TRUE(waitForTip("too late"));
  EXPECT_TRUE(checkReply("player_logo_update", {{"result", true}, {"msg", "done"}}));
  EXPECT_TRUE(waitForTip("done"));
  pushFromServer("FISH_USE_TORPEDO_FAIL_ACKC", {{"failId", 2}});
  EXPECT_TRUE(waitForTip("鱼雷数量不足")) << "This reply has another name than its request.";

  // Unlike the calls above, this goes the whole way: a request from the running scene, the
  // server's refusal, and then the tip.
  const auto refuse = [this](const char* request, const char* reply, const Value& record) {
    setServerReply(request, reply, record);
    askServer(*director().getRunningScene(), request);
  };
  refuse("hall_month_card_get", "HALL_MONTH_CARD_GET_ACKC", {{"result", false}});
  EXPECT_TRUE(waitForTip("请求失败，请稍后重试"))
      << "Neither the server nor the client has a text for this.";
  // failId 2 meant too few torpedoes above and means something else here, so the texts have to be
  // looked up by message as well as by number.
  refuse("fish_unlock_wing", "FISH_UNLOCK_WING_FAIL_ACKC", {{"failId", 2}});
  EXPECT_TRUE(waitForTip("羽皇石不够"));
}

}  // namespace
