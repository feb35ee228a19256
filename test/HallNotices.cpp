// The strip with notices: their order, the queue, and repeated notices.
#include "engine/scene/Director.h"
#include "module/game/controller/MainController.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/ChatData.h"
#include "module/hall2/script/data/GamesData.h"
#include "test/StoreFixture.h"

namespace {

// Tests the strip on which notices pass by, together with the queue behind it. sendNotice hands a
// notice to data().chat, from where it reaches the strip or waits in unshownNotices, and track
// reads what is on the strip at the moment. The strip belongs to its scene, but the queue doesn't,
// so open can replace the screen without losing what still waits. Time passes only through runFor,
// and a lower level is more urgent.
class HallNotices : public StoreFixture {
 protected:
  void SetUp() override {
    hall();
    open();
  }
  void open() {
    director().replaceScene(make<Scene>());
    runFor(0.1);
    strip_ = hall().open("showBorn");
  }
  void sendNotice(const char* text, int level, Value more = Value::record()) {
    more.merge({{"text", text}, {"level", level}});
    data().chat.addMessagesAndNotices(Value::list({more}));
  }
  // The texts on the strip, from left to right.
  std::string track() {
    std::string texts;
    for (const auto& text : strip_->child("root/Panel_born/Panel_track").getChildren())
      texts += text->describeSelf() + " ";
    return texts;
  }
  bool isShown() { return strip_->child("root/Panel_born").isVisible(); }

 private:
  Weak<ViewBase> strip_;
};

TEST_F(HallNotices, UrgentNoticesComeFirst) {
  const auto sendAll = [this] {
    // The strip is empty, so this notice starts at once in spite of its level 9. The others wait
    // and are sorted by level and then by index, which puts "a" before "b".
    sendNotice("first", 9);
    sendNotice("b", 5, {{"index", 2}});
    sendNotice("urgent", 0);
    sendNotice("a", 5, {{"index", 1}});
  };
  sendAll();
  EXPECT_EQ(track(), "first ") << "The next notice must wait until the first one is fully visible.";
  runFor(6);
  EXPECT_EQ(track(), "first urgent a b ");
  runFor(12);
  EXPECT_EQ(track(), "");

  sendAll();
  open();  // another screen continues with the remaining notices
  runFor(5);
  EXPECT_EQ(track(), "urgent a b ");
}

TEST_F(HallNotices, NoticesAreDroppedAtLogout) {
  // Repeats without end after one second, so it would show up again within the three seconds below
  // if it had survived the logout.
  sendNotice("first", 1, {{"index", 7}, {"cycle", -1}, {"intervalTime", 1}});
  sendNotice("second", 1);
  hall().showLogin();
  runFor(0.1);
  setServerReply("login", "LOGIN_ACKC", {{"result", true}, {"playerInfo", Value::record()}});
  logIn();
  EXPECT_TRUE(data().chat.unshownNotices.empty());
  open();
  runFor(3);
  EXPECT_EQ(track(), "");
}

TEST_F(HallNotices, FullQueueKeepsMostUrgent) {
  sendNotice("first", 0);
  // Twelve notices compete for ten places: "less" finds no room, and "much" pushes out one
  // "little", which leaves "much" and nine of them.
  for (int i = 0; i < 10; ++i) sendNotice("little", 7);
  sendNotice("less", 8);
  sendNotice("much", 1);
  // The strip goes with its scene and no other is opened, so what is left can be looked at in the
  // queue.
  director().replaceScene(make<Scene>());
  runFor(0.1);
  const Value& waiting = data().chat.unshownNotices;
  ASSERT_EQ(waiting.size(), 10u);
  EXPECT_EQ(waiting[0]["text"], "much");
  EXPECT_EQ(waiting[9]["text"], "little");
}

TEST_F(HallNotices, NoticesCanBeRepeated) {
  sendNotice("again", 1, {{"index", 7}, {"cycle", -1}, {"intervalTime", 60}});
  runFor(50);
  EXPECT_EQ(track(), "");
  // 62 seconds in all, just after the interval of 60.
  runFor(12);
  EXPECT_EQ(track(), "again ");
}

TEST_F(HallNotices, StripIsVisibleInRoomOnlyWithNotices) {
  // Set before open, as the strip has to know from the start that it is in a room, where it hides
  // while it is empty.
  mainController().curZoneId = 4;
  open();
  EXPECT_FALSE(isShown());
  sendNotice("<b fontcolor=\"#ff0000\">gold</b>", 1);
  EXPECT_TRUE(isShown());
  EXPECT_EQ(track(), "gold ");
  runFor(10);
  EXPECT_FALSE(isShown());
  // From here on game 100 is the only one offered, so a notice for game 5 must be dropped.
  data().games.setGames({{"games", Value::list({{{"gameId", 100}}})}});
  sendNotice("of a game that is not offered", 1, {{"gameId", 5}});
  EXPECT_FALSE(isShown());
}

}  // namespace
