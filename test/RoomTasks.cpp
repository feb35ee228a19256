// Tasks in a room. The client counts their progress before the server sends it.
#include "module/kelpora/script/catches/ArrivalBanners.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/guides/Guide.h"
#include "module/kelpora/script/tasks/NewcomerTasks.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "test/RoomVisitFixture.h"

namespace {

// Puts task lists into the room's task layer and checks how the client itself moves their progress
// when fish are caught, props are used or a cannon level is unlocked. Each list replaces the one
// before, so the cases within a test don't add up, and the outcome is read back from the layer.
// The last test uses the same room to see when a guide may show.
class RoomTasks : public RoomVisitFixture {
 protected:
  void SetUp() override {
    testServers->game.playerFacts.set("guests", 0);
    HallFixture::SetUp();
    mainController().startGameByName("kelpora");
    ASSERT_TRUE(waitForNode("Button_play"));
    enterZone(1);
    runFor(1);
  }
  static Room& room() { return *Room::current(); }
  static NewTaskUILayer& tasks() { return *room().part<NewTaskUILayer>(); }
  static Value task(int id, int type, int subtype, int progress, int goal) {
    return {{"taskId", id},
            {"taskType", type},
            {"subType", subtype},
            {"curProgress", progress},
            {"totalProgress", goal},
            {"isComplete", progress >= goal},
            {"alreadyGetAward", false}};
  }
  // Raises the room's own signal with a catch of 100 coins for the player's seat, so no server
  // message is involved.
  static void catchFish(std::initializer_list<int> kinds) {
    for (const int id : kinds)
      room().fishCaught({*room().ownSeat(), *tables().fish.getRecordById(id), 100});
  }
  static int64_t firstProgress() { return tasks().tasks()[0]["curProgress"].toInt(); }
};

TEST_F(RoomTasks, NewPlayerTasksCountOnlyWhatTheyRequire) {
  constexpr int kCatch = 4, kGoldOrProp = 5, kUnlock = 8, kGold = 26;
  // Three of the four fish are of kind 3, which would make 8 + 3 = 11 of 10.
  tasks().setTasks(Value::list({task(7, kCatch, 3, 8, 10)}));
  catchFish({3, 3, 5, 3});
  EXPECT_EQ(firstProgress(), 10) << "The progress must not exceed the goal.";

  tasks().setTasks(Value::list({task(1, kCatch, 0, 0, 10)}));
  catchFish({1, 3, 5});
  EXPECT_EQ(firstProgress(), 3) << "Any fish must count.";

  tasks().setTasks(Value::list({task(2, kGoldOrProp, 1, 0, 10)}));
  catchFish({1, kGold});
  EXPECT_EQ(firstProgress(), 1);
  // Here the subtype is a prop, so neither the gold fish nor the other prop counts: 1 of 2.
  tasks().setTasks(Value::list({task(3, kGoldOrProp, KelporaDef::Prop_Frozen, 0, 2)}));
  catchFish({kGold});
  tasks().countUsedProp(KelporaDef::Prop_Lock);
  tasks().countUsedProp(KelporaDef::Prop_Frozen);
  EXPECT_EQ(firstProgress(), 1);

  // The unlocked level becomes the progress instead of being added to it: 25, not 10 + 25. Level
  // 100 lies beyond the goal of 50, and the list is emptied.
  tasks().setTasks(Value::list({task(4, kUnlock, 0, 10, 50)}));
  tasks().handleCannonUnlock(25);
  EXPECT_EQ(firstProgress(), 25);
  tasks().handleCannonUnlock(100);
  EXPECT_TRUE(tasks().tasks().empty()) << "The player is no longer a new player.";
}

TEST_F(RoomTasks, ClaimableTasksComeFirst) {
  Value claimedIncomplete = task(2, 4, 0, 0, 5), claimed = task(9, 4, 0, 5, 5);
  claimedIncomplete.set("alreadyGetAward", true);
  claimed.set("alreadyGetAward", true);
  // Finished but unclaimed comes first (8), then the unfinished by their id (3, 7), then the
  // claimed (9). Task 2 is marked as claimed without being finished, and is dropped.
  tasks().setTasks(Value::list(
      {claimed, task(7, 4, 0, 0, 5), claimedIncomplete, task(3, 4, 0, 0, 5), task(8, 4, 0, 5, 5)}));
  std::string order;
  for (const Value& shownTask : tasks().tasks()) order += shownTask["taskId"].toText() + " ";
  EXPECT_EQ(order, "8 3 7 9 ");
  tasks().markClaimed(Value::list({8}));
  EXPECT_EQ(tasks().tasks()[0]["taskId"], 3);
}

TEST_F(RoomTasks, GuideWaitsUntilItsTargetCanBeTapped) {
  // The window covers the room. The guide is accepted all the same, and shows once the window is
  // gone.
  ViewBase* window = showPopup("NewTask");
  ASSERT_TRUE(window);
  EXPECT_TRUE(showGuide(KelporaDef::First_Enter));
  runFor(3);
  EXPECT_FALSE(findVisible("Guide"));
  window->removeSelf();
  runFor(0.1);
  EXPECT_TRUE(findVisible("Guide"));
  Room::current()->part<ArrivalBanners>()->announce(*tables().fish.getRecordByName("heidongyu"),
                                                    false);
  runFor(1);
  EXPECT_TRUE(findVisible("fishComes"));
  EXPECT_TRUE(findVisible("Guide")) << "The strip for special fish leaves the room visible.";
  EXPECT_FALSE(showGuide(KelporaDef::Captain_EnterStep)) << "This guide belongs to another zone.";
}

}  // namespace
