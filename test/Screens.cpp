// Smaller screens of the lobby: rankings, identity check, playing time, settings, service.
#include <SDL2/SDL_mixer.h>

#include "engine/core/Text.h"
#include "engine/ui/TextField.h"
#include "module/config/config.h"
#include "module/game/sound/SoundManager.h"
#include "module/hall2/script/managers/Identity.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/Settings.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Cmd.h"
#include "test/BridgePhone.h"
#include "test/HallFixture.h"

namespace {

class Screens : public HallFixture {
 protected:
  void open(const char* view, const Value& arguments = {}) {
    // Removes a view left from before, so each call starts with a fresh one.
    hall().removeView(view);
    hall().addView(view, arguments);
    runFor(0.1);
  }
  void type(const char* field, const std::string& text) {
    // The cast throws std::bad_cast if the node of this name isn't a text field.
    dynamic_cast<TextField&>(*findVisible(field)).setText(text);
  }
};

// --- Before the first reply ---

TEST_F(Screens, WindowShowsLoadingSignUntilReply) {
  const struct {
    const char *opener, *contentNode;
  } cases[] = {{"showMonthCard", "Panel_card"},
               {"showRank", "ListView"},
               {"showMail", "ListView"},
               {"showDayGift", "Button_buy"},
               {"showFriendsShare", "Text_1"},
               {"showActivity", "Text_time"},
               {"showNewerTopicView", "Panel_task"}};
  // With this lag the checks come 0.3, 0.7 and 2.7 seconds after opening: before the sign appears,
  // while it stands in for the content, and after the reply.
  testServers->game.setLag(1, 1);
  for (const auto& [opener, contentNode] : cases) {
    ViewBase* view = hall().open(opener);
    // The path begins with the view, so a node of the same name in another view isn't taken for
    // this one.
    const std::string path = view->getName() + "/";
    runFor(0.3);
    EXPECT_FALSE(findVisible(path + "Image_wheel"))
        << opener << " must not show the loading sign immediately";
    runFor(0.4);
    EXPECT_TRUE(findVisible(path + "Image_wheel")) << opener;
    EXPECT_FALSE(findVisible(path + contentNode)) << opener;
    runFor(2);
    EXPECT_TRUE(findVisible(path + contentNode)) << opener << "\n" << visibleTree();
    EXPECT_FALSE(findVisible(path + "Image_wheel")) << opener;
    view->removeSelf();
  }
}

// --- Quick taps ---

// Only the first of three quick taps counts. The others must not press what was behind the window.
TEST_F(Screens, QuickTapsPressNothingBehind) {
  for (const auto& [screen, button] :
       {std::pair("", "Button_sure"),         // a message box
        {"FeedBackLayer", "Button_comfirm"},  // closes after the reply
        {"TalkingView", "talk_item#3"}}) {    // closes after a moment
    *screen ? open(screen) : newDialog("…", [] {});
    runFor(0.4);
    // Taken before the first tap, as the button may be gone when the later ones come down.
    const Vec2 pixel = middlePixel(*findVisible(button));
    for (const bool isFirst : {true, false, false}) {
      director().touchDown(0, pixel);
      // Only the first touch may be held by a node; the later ones must reach nothing, neither the
      // button nor what lies behind.
      EXPECT_EQ(director().touchHolders(0).empty(), !isFirst) << button;
      runFor(0.05);
      director().touchUp(0, pixel);
      runFor(0.05);
    }
    EXPECT_FALSE(findVisible(button)) << visibleTree();
  }
}

// --- Rankings ---

TEST_F(Screens, RankingIsRequestedOnceAndShownInItsTab) {
  std::vector<int64_t> requested;
  // Notes the requested type and passes on the normal replies.
  testServers->game.handlers["game_rank_seach"] = [&](const Value& request, Value replies) {
    requested.push_back(request["rankType"].toInt());
    return replies;
  };
  open("RankView");
  ASSERT_TRUE(waitForNode("ListView/Text_name", "海王"));
  press("Button_banker");
  ASSERT_TRUE(waitForNode("Text_info", "坐庄次数"));
  runFor(0.5);
  press("Button_burst");
  runFor(0.5);
  press("Button_wealth");
  press("Button_banker");
  runFor(0.5);
  // Opening asks for 1, the next two tabs for 3 and 2. Going back to tabs already seen must not
  // ask again.
  EXPECT_EQ(requested, (std::vector<int64_t>{1, 3, 2}));

  const auto board = [](int type, const char* name) {
    const Value second{{"rank", 2}, {"name", name}, {"playerId", 7}, {"score", 9999}};
    const Value first{{"rank", 1}, {"name", "first"}, {"playerId", 8}, {"score", 15000}};
    return Value{{"rankType", type}, {"ranks", Value::list({second, first})}};
  };
  // The tab of type 3 is open, so a board of type 4 must leave its list alone.
  pushFromServer("GAME_RANK_SEACH_ACKC", board(4, "of another board"));
  EXPECT_TRUE(waitForNode("ListView/Text_name", "海王"));
  pushFromServer("GAME_RANK_SEACH_ACKC", board(3, "second"));
  EXPECT_TRUE(waitForNode("ListView/Text_name", "first"));
  EXPECT_TRUE(waitForNode("ListView/Label_text", "1.50万"));
  // The player isn't among the ranks sent, so his own row shows 20+ in place of a rank.
  EXPECT_TRUE(waitForNode("my_item", "20+"));
  EXPECT_TRUE(waitForNode("my_item/Text_name", "小渔夫"));
  pushFromServer("GAME_RANK_SEACH_ACKC", {{"rankType", 3}});
  EXPECT_TRUE(waitForNode("Text_nolist"));
  EXPECT_FALSE(findVisible("my_item"));
}

// --- Identity ---

TEST_F(Screens, IdentityFormCanBeSkippedOnlyIfItIsOptional) {
  data().player.setPlayer({{"realNameState", 0}});
  for (const int tag : {1, 2}) {
    std::vector<bool> results;
    askIdentityIfRequested({{"identityTag", tag}}, &*app,
                           [&](bool goesOn) { results.push_back(goesOn); });
    ASSERT_TRUE(waitForNode("CertificationLayer"));
    EXPECT_TRUE(results.empty()) << "The callback must wait until the form is closed.";
    EXPECT_EQ(bool(findVisible("Button_pass")), tag == 1);
    press("CertificationLayer/Button_close");
    runFor(0.4);  // an earlier tap at the same place would count as the second of a double tap
    // The callback is called once, with true if the optional form was closed and false if the
    // required one was.
    EXPECT_EQ(results, std::vector{tag == 1});
  }
}

TEST_F(Screens, IdentityFormFollowsItsState) {
  data().player.setPlayer({{"realNameState", 1}, {"realNameAwardAlreadyGet", true}});
  open("CertificationLayer");
  EXPECT_TRUE(waitForNode("Panel_view/Text_info", "未通过国家认证，请重新提交"));
  EXPECT_TRUE(waitForNode("Text_money", "新认证特权（3天）"));
  press("Button_comfirm");
  EXPECT_TRUE(waitForTip("格式错误"));
  // Empty fields are refused on the spot, without a request.
  EXPECT_EQ(requestCount("real_name"), 0);
  type("Image_name/TextField_1", "王小明");
  type("Image_number/TextField_1", "110105201001011234");
  press("Button_comfirm");
  EXPECT_TRUE(waitForNode("Panel_view3/Text_info", "国家认证中"));
  EXPECT_TRUE(waitForNode("CurrentAwardView"));
  EXPECT_FALSE(findVisible("Text_text=认证中")) << "This text must not cover the reward.";
  EXPECT_EQ(data().player.getPlayer()["realNameState"], 2);
}

TEST_F(Screens, IdentityNeedsValidNameAndNumber) {
  // The server accepts whatever it is sent, so the refusals below come from the form itself.
  setServerReply("real_name", "REAL_NAME_ACKC", {{"resultId", 0}, {"realNameState", 3}});
  // Without hyphens the date reads as one number, year, month, day. Taking away 18'00'00 lowers
  // just the year by 18: born turns 18 today, and later, greater by one, is still too young.
  const int today = Value(replaceAll(VQTimeUtil::getCurrentServerDateString(), "-", "")).toInt();
  const std::string born = std::to_string(today - 18'00'00),
                    later = std::to_string(today - 18'00'00 + 1);
  // A number has 18 characters, here 6 + 8 + 4. The rows fail with 17, with an X before the last
  // place and with an h; an X at the end is allowed.
  const struct {
    std::string name, number, shown, text;
  } cases[] = {
      {"王", "110105" + born + "1234", "Text_text", "名字输入有误"},
      {"王a明", "110105" + born + "1234", "Text_text", "名字输入有误"},
      {"王小明", "110105" + born + "123", "Text_text", "身份证号码输入格式错误"},
      {"王小明", "11010X" + born + "1234", "Text_text", "身份证号码输入格式错误"},
      {"王小明", "110105" + born + "123h", "Text_text", "身份证号码输入格式错误"},
      {"王小明", "110105" + later + "123X", "Childground", "*"},
      {"王小明", "110105" + born + "123X", "Successground", "*"},
  };
  for (const auto& [name, number, shown, text] : cases) {
    open("IndulgeView");
    type("TextField_name", name);
    type("TextField_num", number);
    // The Ref keeps the button for the second tap, even if the first one removes its view.
    const Ref<Node> button(findVisible("IndulgeView/Button_confirm"));
    for (int finger = 0; finger < 2; ++finger) tap(*button);
    EXPECT_TRUE(waitForNode(shown, text)) << name << number;
    EXPECT_EQ(bool(findVisible("Childground")), shown == "Childground");
    runFor(3);
  }
  // The five rows with wrong input send nothing, the last two one request each.
  EXPECT_EQ(requestCount("real_name"), 2) << "A second tap must not send another request.";
}

// --- Limits of playing time ---

TEST_F(Screens, RemindersCountDown) {
  pushFromServer("ANTI_ADDICTION_GOLD_UPPER_ACKC", {{"winGold", -500}});
  EXPECT_TRUE(waitForNode("Text_prompt", "您当前输赢金币为：-500,已超过上限"));
  EXPECT_TRUE(waitForNode("Text_Count", "9秒", 0));
  runFor(5);
  // Restarts the countdown: 8.5 seconds later the view is still open, 13.5 after the first
  // message, and half a second after that it closes.
  pushFromServer("ANTI_ADDICTION_GOLD_UPPER_ACKC", {{"winGold", 900}});
  runFor(8.5);
  EXPECT_TRUE(waitForNode("LimitView", "*900*", 0));
  EXPECT_EQ(requestCount("exit_game"), 0);
  runFor(0.5);
  EXPECT_FALSE(findVisible("LimitView"));
  EXPECT_EQ(requestCount("exit_game"), 1);

  const Phone phone;
  // Hours are rounded down: a millisecond short of three still shows two. Only the last row has a
  // lock time and ends the program.
  const struct {
    int64_t online, locked;
    const char* text;
    bool ends;
  } cases[] = {
      {2 * kMillisPerHour, 0, "您已累计在线2小时，请注意休息", false},
      {3 * kMillisPerHour - 1, 0, "您已累计在线2小时，请注意休息", false},
      {3 * kMillisPerHour, 0, "您已累计在线3小时，请注意休息", false},
      {5 * kMillisPerHour, kMillisPerHour, "您已累计在线5小时，倒计时结束后将自动下线", true}};
  config().isFishingOnlyEdition =
      true;  // then the reminders open by themselves, even over an open one
  for (const auto& [online, locked, text, ends] : cases) {
    pushFromServer("ANTI_ADDICTION_ACKC", {{"onlineTime", online}, {"antiAddictionTime", locked}});
    EXPECT_TRUE(waitForNode("Text_remind", text));
    runFor(9.5);
    // The calls add up over the rows, so the one that ends the program has to be last.
    const bool ended = std::ranges::count(phone.calls, "exitApp", &ScriptedHost::Call::operation);
    EXPECT_EQ(ended, ends) << online;
  }
  // 5,459,999 ms are 1 hour, 30 minutes and 59.999 seconds; the seconds are dropped.
  pushFromServer("ANTI_ADDICTION_ACKC",
                 {{"onlineTime", 6 * kMillisPerHour}, {"antiAddictionTime", 5'459'999}});
  EXPECT_TRUE(waitForNode("Text_Time", "01小时30分后可以登陆游戏。"));
}

// --- Settings, service, feedback ---

TEST_F(Screens, MusicHasTheVolumeOfTheSetting) {
  audio().preload("public/res/audio/btn_sound_open.wav");  // opens the audio device
  Settings::musicVolume.set(0.25f);
  soundManager().playBg("audio/music_login.mp3");
  // An argument of -1 only asks for the volume. A quarter of 128 is 32.
  EXPECT_EQ(Mix_VolumeMusic(-1), MIX_MAX_VOLUME / 4);
}

TEST_F(Screens, SettingsAreSaved) {
  Settings::isMusicOn.set(false);
  open("SetView");
  EXPECT_TRUE(waitForNode("Image_sound", "off"));
  // Each press flips a switch: music was set to off and goes on, the other two go from on to off.
  for (const char* name : {"Image_sound", "Image_effect", "Image_voice"}) press(name);
  EXPECT_TRUE(Settings::isMusicOn.get());
  EXPECT_FALSE(Settings::areSoundEffectsOn.get() || Settings::areVoicesOn.get());
  press("Button_switch");
  EXPECT_TRUE(waitForNode("LoginView"));
}

TEST_F(Screens, ContactsDependOnChannel) {
  const struct {
    const char *channel, *shown, *hidden, *text;
  } cases[] = {{"99501", "Panel_wx", "Panel_serviceQQ", "客服QQ:*"},
               {"03501", "Panel_wx", "Panel_serviceQQ", "客服微信:*"},
               {"41801", "Image_qqNum", "Panel_wx", "*"},
               {"40501", "Image_telNum", "Image_qqNum", "*"}};
  for (const auto& [channel, shown, hidden, text] : cases) {
    // Must exist before the view opens, which chooses its contacts by channel, and lasts for one
    // row.
    const ScriptedHost shell({.platform = "android", .channel = channel});
    open("ServiceView");
    EXPECT_TRUE(waitForNode(shown, text)) << channel;
    EXPECT_FALSE(findVisible(hidden)) << channel;
  }
}

TEST_F(Screens, FeedbackStaysUntilServerAcceptsIt) {
  Value reply{{"result", false}, {"msg", "too long"}};
  // The handler reads reply by reference, so the assignment further down changes what the server
  // answers next.
  testServers->game.handlers["feedback_submit"] = [&](const Value&, const Value&) {
    return Value{{"FEEDBACK_SUBMIT_ACKC", reply}};
  };
  open("FeedBackLayer");
  type("TextField_1", "more fish");
  press("Button_comfirm");
  EXPECT_TRUE(waitForTip("too long"));
  EXPECT_EQ(dynamic_cast<TextField&>(*findVisible("TextField_1")).getText(), "more fish");
  reply = {{"result", true}};
  press("Button_comfirm");
  EXPECT_TRUE(waitForTip("反馈建议已寄出，感谢您的支持"));
  // Only an accepted message closes the view; the refused one left it open with its text.
  EXPECT_FALSE(findVisible("FeedBackLayer"));
}

}  // namespace
