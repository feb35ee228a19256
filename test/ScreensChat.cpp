// The chat: what players send to each other, and how it is displayed.
#include "engine/core/Text.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Progress.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ThrownItem.h"
#include "module/hall2/script/data/ChatData.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/public/script/utils/Settings.h"
#include "test/HallFixture.h"

namespace {

// Collects the faceId of the chat_face requests that reach the server, in the order of their
// arrival. A message that the client itself holds back leaves no entry, so the tests can tell a
// refusal in the client from one by the server.
class ScreensChat : public HallFixture {
 protected:
  void SetUp() override {
    HallFixture::SetUp();
    // The handler reads answer when a request arrives, so a test can set it at any time. As long
    // as it is empty, the usual replies go through unchanged.
    testServers->game.handlers["chat_face"] = [this](const Value& request, const Value& replies) {
      faceIds.push_back(request["faceId"].toInt());
      return answer ? answer : replies;
    };
  }
  std::vector<int64_t> faceIds;
  Value answer;
};

TEST_F(ScreensChat, PlayerCanChatEveryFiveSeconds) {
  // A message that is sent closes the window and a refused one leaves it open, so the window is
  // opened here just when it isn't visible. The half second leaves time for the reply to arrive.
  const auto sendMessage = [&](const char* tab, const char* node) {
    if (!findVisible("TalkingView")) hall().open("showTalking");
    press(tab);
    press(node);
    runFor(0.5);
  };
  sendMessage("Button_l1", "talk_item#2");
  EXPECT_FALSE(findVisible("TalkingView"));
  EXPECT_EQ(data().chat.getTextData().size(), 1u);
  // Another tab and another kind of message, but the same waiting time: the pause counts for all
  // that a player sends, not for a tab.
  sendMessage("Button_l2", "Panel_eitem");
  EXPECT_TRUE(waitForTip("您说话太快了，请休息下在发送"));
  EXPECT_TRUE(findVisible("TalkingView"))
      << "The window must stay open, so that the expression can be sent again.";
  runFor(5);
  sendMessage("Button_l2", "Panel_eitem");
  // Three attempts, two ids: the second attempt must not have reached the server at all.
  EXPECT_EQ(faceIds, (std::vector<int64_t>{202, 301}));
}

TEST_F(ScreensChat, HistoryIsShownInItsTab) {
  hall().open("showTalking");
  press("Button_l3");
  // One broadcast mixes both kinds. The entry with a text and level 4 belongs to the system tab,
  // which is shown first, and the one with a faceId and a playerId is a message of a player and
  // has to turn up in the other tab.
  pushFromServer(
      "BROADCAST_ACKC",
      {{"broadcastList", Value::list({{{"text", "hello"}, {"level", 4}},
                                      {{"faceId", 203}, {"name", "Eve"}, {"playerId", 6}}})}});
  EXPECT_TRUE(waitForNode("history_scroll", "充值: hello"));
  pushFromServer("CHAT_FACE_ACKC",
                 {{"result", true}, {"faceId", 202}, {"name", "Ann"}, {"playerId", 5}});
  // With a time of 0 this looks just once, while the system tab is still open. Ann's message must
  // not be mixed into it.
  EXPECT_FALSE(waitForNode("history_scroll", "Ann*", 0));
  press("Button_talk");
  EXPECT_TRUE(waitForNode("history_scroll", "Ann: 不要崇拜姐，姐只是个传说"));
  EXPECT_TRUE(waitForNode("history_scroll", "Eve: *"));
  // Ids 202 and 203 are messages of players, while 450 brings its own text and belongs to the
  // system tab. 500 must not be counted either, so Eve's and Ann's remain the two messages.
  pushFromServer("CHAT_FACE_ACKC", {{"result", true}, {"faceId", 450}, {"text", "maintenance"}});
  pushFromServer("CHAT_FACE_ACKC", {{"result", true}, {"faceId", 500}, {"name", "Bob"}});
  EXPECT_EQ(data().chat.getTextData().size(), 2u) << "Neither of these is a message of a player.";
  press("Button_system");
  EXPECT_TRUE(waitForNode("history_scroll", "*: maintenance"));
  // A broadcast with index 1 replaces the notice at position 0 of the login data, instead of being
  // added as a new line.
  pushFromServer("BROADCAST_ACKC",
                 {{"broadcastList", Value::list({{{"text", "changed"}, {"index", 1}}})}});
  EXPECT_EQ(data().login.GetSysNotice()[0]["text"], "changed")
      << "The lobby must not show the old text again when it opens the next time.";

  // Twenty lines make the list longer than its window; otherwise there would be nothing to scroll.
  // At the end (100) it follows new lines, but at the top (0) it has to stay where it is when one
  // more arrives.
  const Value lines(std::vector<Value>(20, {{"text", "old"}, {"level", 4}}));
  pushFromServer("BROADCAST_ACKC", {{"broadcastList", lines}});
  auto& list = dynamic_cast<ListView&>(*findVisible("history_scroll"));
  EXPECT_EQ(list.getPercent(), 100);
  list.jumpToPercent(0);
  pushFromServer("BROADCAST_ACKC",
                 {{"broadcastList", Value::list({{{"text", "new"}, {"level", 4}}})}});
  EXPECT_EQ(list.getPercent(), 0)
      << "The list must not scroll while the player reads older messages.";
}

TEST_F(ScreensChat, ColoursAreForVipPlayers) {
  hall().open("showTalking");
  press("Button_l4");
  data().player.setGrow(Grow::VIP, 0);
  press("dumaku_list/Panel_item");
  EXPECT_TRUE(waitForTip("亲，您还不是会员哟！"));
  data().player.setGrow(Grow::VIP, 1);
  // The stored index counts from 0, so the third colour is 2.
  press("dumaku_list/Panel_item#3");
  EXPECT_EQ(Settings::vipChatColorIndex.get(), 2);
}

TEST_F(ScreensChat, ThingsCanBeThrownAtOthers) {
  // Any window of an earlier throw is removed first, because the target is handed over when the
  // window opens.
  const auto throwItem = [&](int64_t target, const char* node) {
    hall().removeView("ExpressionView");
    hall().addView("ExpressionView", {{"toPlayerId", target}});
    runFor(0.4);  // otherwise this would be the second tap of a double tap
    press(node);
  };
  // The player aims at himself in both attempts. Without VIP he is told about the privilege, with
  // VIP about the target, so the privilege is checked first. Neither attempt may send a request.
  const int64_t ownPlayer = data().player.getPlayerId();
  data().player.setGrow(Grow::VIP, 0);
  throwItem(ownPlayer, "ExpressionView/Image_bg#5");  // the last one is for VIP players
  EXPECT_TRUE(waitForTip("你还未拥有此特权"));
  data().player.setGrow(Grow::VIP, 2);
  throwItem(ownPlayer, "ExpressionView/Image_bg#5");
  EXPECT_TRUE(waitForTip("不能对自己发送魔法表情哦~"));
  EXPECT_EQ(faceIds.size(), 0u);

  mainController().curZoneId = 4;
  // The price is pinned from both sides: 1599 gold leads to the recharge window, 1600 is enough.
  data().player.setGrow(Grow::GOLD, 1599);
  throwItem(5, "ExpressionView/Image_bg#5");
  EXPECT_TRUE(waitForNode("RemindRechargeView", "金币不足"));
  hall().removeView("RemindRechargeView");
  data().player.setGrow(Grow::GOLD, 1600);
  answer = {{"CHAT_FACE_ACKC", Value{{"result", true},
                                     {"faceId", 104},
                                     {"playerId", ownPlayer},
                                     {"toPlayerId", 5},
                                     {"gold", 0}}}};
  throwItem(5, "ExpressionView/Image_bg#5");
  runFor(0.5);
  EXPECT_FALSE(findVisible("ExpressionView"));
  EXPECT_EQ(faceIds, std::vector<int64_t>{104});
  EXPECT_EQ(data().player.count(Grow::GOLD), 0);

  // Two seconds have passed since the throw, 0.5 and 1.5. Of a pause of 5 seconds 3 are left,
  // which is 60 percent. After 3.5 more the pause is over, and the things can be touched again.
  runFor(1.5);
  hall().addView("ExpressionView");
  const Node& clock = *findVisible("Radial_cd");
  EXPECT_NEAR(dynamic_cast<const RadialProgress&>(clock).getPercent(), 60, 4);
  EXPECT_FALSE(findVisible("ExpressionView/Image_bg")->isTouchEnabled());
  runFor(3.5);
  EXPECT_FALSE(findVisible("Radial_cd"));
  EXPECT_TRUE(findVisible("ExpressionView/Image_bg")->isTouchEnabled());

  data().player.setGrow(Grow::GOLD, 1600);
  // The record says 0 gold just as the one for the thrown thing did, but 202 is a text, so the
  // player's gold must not be changed by it.
  pushFromServer("CHAT_FACE_ACKC",
                 {{"result", true}, {"faceId", 202}, {"playerId", ownPlayer}, {"gold", 0}});
  EXPECT_EQ(data().player.count(Grow::GOLD), 1600) << "A text must cost nothing.";

  // The flight goes from x = 100 to x = 700, so 400 is halfway, expected after 0.6 seconds. At 1.8
  // seconds the picture has to be gone.
  showThrownItem({100, 100}, {700, 400}, {{"faceId", 103}});
  runFor(0.6);
  ASSERT_TRUE(findVisible("Image_thrown"));
  EXPECT_NEAR(findVisible("Image_thrown")->getPositionX(), 400, 30);
  runFor(1.2);
  EXPECT_FALSE(findVisible("Image_thrown"));
  for (const auto& [faceId, row] : data().csv.table("expression"))
    EXPECT_NE(files().find(textf("audio/expression_audio/chatface_%d.wav", int(faceId))), "")
        << "The sound of this thing is missing.";
}

TEST_F(ScreensChat, MessagesWaitForAFreeTrack) {
  // Notices left over from the login would fly, too, and spoil the counts below.
  data().chat.unshownNotices = Value::list();
  data().login.lastLoginReply = {};
  const ViewBase& view = hall().addView("BarrageView");
  // One digit a track, the number of messages on it: "211" is two on the first and one on each of
  // the others.
  const auto flying = [&] {
    std::string counts;
    for (const char* track : {"Panel_track1", "Panel_track2", "Panel_track3"})
      counts += std::to_string(findVisible(track)->getChildren().size());
    return counts;
  };
  // Four messages for three tracks: one flies on each, and the fourth has to wait.
  for (int i = 0; i < 4; ++i) data().chat.addPlayerMessage({{"faceId", 201 + i}, {"name", "Ann"}});
  EXPECT_EQ(flying(), "111");
  data().chat.addMessagesAndNotices(Value::list({{{"text", "urgent"}}}));
  EXPECT_EQ(flying(), "211") << "A notice must not wait.";
  runFor(9);
  EXPECT_EQ(flying(), "311") << "The waiting message must be displayed now.";
  // Switching the setting off starts nothing new. Within 30 seconds the messages on their way have
  // left, and the view itself stays in place, empty.
  Settings::isChatBarrageOn.set(false);
  runFor(30);
  EXPECT_EQ(flying(), "000");
  data().chat.addPlayerMessage({{"faceId", 201}, {"name", "Ann"}});
  EXPECT_EQ(flying(), "000");
  EXPECT_TRUE(view.getParent());
}

}  // namespace
