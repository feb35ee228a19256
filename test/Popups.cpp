// The popups of the fishing game, over a room: what they have in common, and a test of each.
#include "engine/core/Scheduler.h"
#include "engine/core/Text.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/guides/Guide.h"
#include "module/kelpora/script/hud/PopupPhoneChargeTip.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/kelpora/script/weapons/PopupNoFreeSkillWarning.h"
#include "module/kelpora/script/wins/Coins.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/VQSDK.h"
#include "peer/Commands.h"
#include "src/SampleArguments.h"
#include "test/Approved.h"
#include "test/HallFixture.h"

namespace {

// Two empty popups stand for kinds with special rules. The back key closes neither of them.
// closeAllPopup() closes the first but leaves the second, which goes away only when it is removed
// itself.
struct PlayPopup : ViewBase {};
REGISTER_POPUP("a play", PlayPopup, PopupKind::NoBackKey);
struct ResultPopup : ViewBase {};
REGISTER_POPUP("a result", ResultPopup, PopupKind::ClosedByButtonsOnly);

class Popups : public HallFixture {
 protected:
  void SetUp() override {
    testServers->game.playerFacts.set("guests", 0);
    HallFixture::SetUp();
    enterRoom();
  }
  void enterRoom() {
    // From the lobby the game has to be loaded first. If the player has just left a room, the game
    // is still running and this step is skipped.
    if (mainController().isHall()) {
      mainController().startGameByName("kelpora");
      ASSERT_TRUE(waitForNode("Button_play"));
    }
    roomEntry().enter({100, 1});
    ASSERT_TRUE(waitUntil([] { return Room::current(); }, 20)) << visibleTree();
    runFor(0.5);
  }
  void pressBack() {
    director().handleKey(Key::Back);
    runFor(0.1);
  }
  // Popups are direct children of the running scene, so an unchanged count means that nothing of
  // them is left.
  static size_t nodeCount() { return director().getRunningScene()->getChildren().size(); }
  static std::string openPopups() {  // the keys of all open popups, the newest last
    std::string keys;
    for (const auto& node : director().getRunningScene()->getChildren())
      if (findPopup(node->getName())) keys += node->getName() + "\n";
    return keys;
  }
};

TEST_F(Popups, SecondTapDoesNotCloseNewPopup) {
  const auto tapBeside = [this] {
    director().touchDown(1, {40, 300});
    director().touchUp(1, {40, 300});
    runFor(0.2);
  };
  showPopup("nofreeskillwarning");
  // The first tap comes 0.1 seconds after the popup has opened and must be ignored. The second
  // comes after 0.1 + 0.2 + 0.2 = 0.5 seconds and closes it.
  runFor(0.1);
  tapBeside();
  EXPECT_EQ(openPopups(), "nofreeskillwarning\n");
  runFor(0.2);
  tapBeside();
  EXPECT_EQ(openPopups(), "");
}

TEST_F(Popups, OpenOverOthersAndCloseInOrder) {
  ASSERT_TRUE(showPopup("Message", {{"index", 2}}));
  // A popup can be open once at a time. The second call is refused and must not change the text of
  // the open one.
  EXPECT_FALSE(showPopup("Message", {{"index", 3}}));
  EXPECT_TRUE(waitForNode("Text_desc", "您的钻石不足，是否立即购买？"));
  EXPECT_FALSE(showPopup("popuplackofdiamond"));
  EXPECT_TRUE(waitForTip("活动尚未开放"));

  bool refused = false;
  newDialog("…", [] {}, [&] { refused = true; });
  pressBack();
  EXPECT_TRUE(refused) << "A question is above everything, so it must get the back key.";
  EXPECT_EQ(openPopups(), "Message\n");

  showPopup("a play");
  // The back key goes to the newest popup, so this one closes first and uncovers the one that
  // ignores the key.
  showPopup("lackofgold");
  pressBack();
  EXPECT_EQ(openPopups(), "Message\na play\n");
  pressBack();
  EXPECT_EQ(openPopups(), "Message\na play\n") << "This popup must stay, and those below it, too.";
  // This leaves Message open, though the back key can close it, as the end of this test shows.
  closeAllPopup();
  EXPECT_EQ(openPopups(), "Message\n");
  showPopup("a result");
  closeAllPopup();
  pressBack();
  EXPECT_EQ(openPopups(), "Message\na result\n");
  // Removing it directly is the way out, since neither the key nor closeAllPopup() works.
  getPopup<ResultPopup>("a result")->removeSelf();

  // A window of the lobby closes first if it was opened last.
  hall().open("showSet");
  ASSERT_TRUE(waitForNode("SetView"));
  pressBack();
  EXPECT_FALSE(findVisible("SetView"));
  EXPECT_EQ(openPopups(), "Message\n");
  pressBack();
  EXPECT_EQ(openPopups(), "");

  HeldWeapons& weapons = *Room::current()->part<HeldWeapons>();
  weapons.startAiming({.kind = HeldWeapons::AimKind::Hook});
  pressBack();
  EXPECT_EQ(weapons.aimKind(), HeldWeapons::AimKind::Nothing);
  EXPECT_EQ(openPopups(), "") << "While the player aims, the back key only cancels that.";
  // With nothing left to cancel or close, the key asks whether to leave the game. Pressed again,
  // it closes that popup.
  pressBack();
  EXPECT_EQ(openPopups(), "leavegame\n");
  pressBack();
  EXPECT_EQ(openPopups(), "");
}

TEST_F(Popups, ButtonMayOpenItsPopupAgain) {
  // The progress is 49 of 50, so confirming leads to the offer of diamonds. That offer has the
  // same key, so the old popup must be closed before it can open. With 50 of 50 the button sends
  // the upgrade instead.
  const Value needs{{"index", 1}, {"progress", 49}, {"condition", 50}, {"data", 30}};
  showPopup("Message", needs);
  press("Message/Button_confirm");
  EXPECT_TRUE(waitForNode("Message/Text_desc", "您的钻石不足，是否立即购买？"));
  press("Message/Button_cancel");
  Value enough = needs;
  enough.set("progress", 50);
  showPopup("Message", enough);
  press("Message/Button_confirm");
  ASSERT_TRUE(waitUntil([&] { return requestCount("fish_cannon_upgrade") == 1; }));
  EXPECT_EQ(openPopups(), "");
}

TEST_F(Popups, DiamondsAreSpentOnlyIfPlayerAgrees) {
  int used = 0;
  // Asks for a payment, sets the check mark against further questions, and presses a button. The
  // press needs the popup, so the second call also shows that cancelling has not kept the mark.
  const auto tap = [&](const std::string& button) {
    askBeforeDiamondPayment([&] { ++used; });
    press("nofreeskillwarning/Text_never");
    press("nofreeskillwarning/" + button);
    EXPECT_EQ(openPopups(), "");
  };
  tap("Button_cancel");  // this also drops the check mark
  EXPECT_EQ(used, 0);
  tap("Button_confirm");
  EXPECT_EQ(used, 1);
  // The mark was confirmed, so the payment goes through without a question.
  askBeforeDiamondPayment([&] { ++used; });
  EXPECT_EQ(used, 2);
  EXPECT_EQ(openPopups(), "");
}

TEST_F(Popups, LotteryExplanationCanBeHiddenForADay) {
  openGoldFishLottery();
  press("popupChargeTip/Button_begin");
  // The explanation appears again, because the button was pressed without the check mark.
  openGoldFishLottery();
  press("popupChargeTip/Text_today");
  press("popupChargeTip/Button_begin");
  openGoldFishLottery();
  EXPECT_FALSE(findPopup("popupChargeTip"));
  // Exactly one day later the mark no longer counts.
  VQTimeUtil::setServerTime(kNowMillis + kMillisPerDay);
  openGoldFishLottery();
  EXPECT_TRUE(findPopup("popupChargeTip"));
}

TEST_F(Popups, OfferOpensOnceHoweverOftenItIsSent) {
  const auto sendOffer = [] {
    vqsdk().sendToGame(
        "fish_power_gift_info",
        {{"shopId", 2101}, {"price", 600}, {"endTime", kNowMillis + 60'000}, {"popWindow", true}});
  };
  // Two offers arrive before the popup is open and a third while it is. None of them may wait in a
  // queue and open it again after it has been closed.
  sendOffer();
  sendOffer();
  ASSERT_TRUE(waitUntil([] { return findPopup("luckgifts"); }));
  sendOffer();
  findPopup("luckgifts")->removeSelf();
  runFor(1);
  EXPECT_FALSE(findPopup("luckgifts"));
}

TEST_F(Popups, NewSkinOpensWardrobe) {
  constexpr int kSkin = 1000201;
  SeatRecord& own = *Room::current()->ownSeat();
  // In the first round the player already wears the skin, so the wardrobe stays closed. In the
  // second he wears another one, and it must open.
  for (const int worn : {kSkin, Grow::KELPORA_GROW_GUN1}) {
    own.skinId = worn;
    vqsdk().sendToGame("charge_notify",
                       {{"shopId", 101}, {"growId", Value::list({Grow::GOLD, kSkin})}});
    EXPECT_EQ(openPopups(), worn == kSkin ? "" : "skin\n");
    closeWindows();
    // The second way to get a skin is as a dropped item. It takes a while to arrive, hence the 3
    // seconds before the check.
    Room::current()->part<Coins>()->dropItems(
        FieldView::kMiddle, own.seatNumber,
        Value::list({{{"growId", kSkin}, {"value", kSecondsPerDay}}}));
    runFor(3);
    EXPECT_EQ(openPopups(), worn == kSkin ? "" : "skin\n");
  }
  EXPECT_TRUE(waitForNode("Text_state#2", "已拥有 *天*"));
}

// A question is above everything. The popup below it can close first, if the game was in the
// background.
TEST_F(Popups, QuestionOfClosedPopupDoesNothing) {
  data().player.setGrow(Grow::FEATHER_STONE_ID, 1'000'000);
  showPopup("skin", {{"page", "wing"}});
  press("Button_up");
  ASSERT_TRUE(waitForNode("Button_sure", "强化"));
  // The popup that asked is gone, but its question is still there and can be answered.
  closeAllPopup();
  press("Button_sure");
  EXPECT_EQ(requestCount("fish_wing_upgrade"), 0);
}

TEST_F(Popups, GiftSurvivesPhoneCall) {
  // A call puts the app into the background for a second. It comes while a popup of the chain is
  // open, and the chain from gift to award to first charge to guide must still go on.
  const auto phone = [&] {
    director().enterBackground();
    runFor(1);
    director().enterForeground();
    runFor(1);
  };
  showPopup("StartReward",
            {{"awardGrowId", Value::list({Grow::GOLD})}, {"awardGrowCnt", Value::list({500})}});
  phone();
  press("StartReward/Button_receive");
  EXPECT_TRUE(waitUntil([&] { return requestCount("fish_new_player_gift_bag_award") == 1; }));
  runFor(1.2);
  press("CurrentAwardView/But_ok");
  EXPECT_TRUE(waitUntil([] { return findPopup("popupFirstCharge"); }));
  phone();
  press("popupFirstCharge/Button_getJJ");
  EXPECT_TRUE(waitForNode("Guide"));
}

// During a guide the player can't shoot, and a tap in a window shows that he is there.
TEST_F(Popups, OnlyIdlePlayerLosesSeat) {
  frameSeconds = 0.5;
  ASSERT_TRUE(showGuide(KelporaDef::First_Enter));
  // The 190 seconds of the guide must not count as idle time.
  runFor(190);
  ASSERT_TRUE(Room::current());
  director().getRunningScene()->child("Guide").removeFromParent();
  showPopup("popupbaike");
  // The tap after 100 seconds starts the time anew. After another 100 the player still has his
  // seat, although 200 have passed since the guide. Without a further tap, 200 idle seconds cost
  // him the seat.
  runFor(100);
  tap(*findPopup("popupbaike"));
  runFor(100);
  EXPECT_TRUE(Room::current());
  runFor(100);
  EXPECT_FALSE(Room::current());
}

// A popup that opens by itself after a new cannon level waits until the player sees the room.
TEST_F(Popups, AutomaticPopupWaitsForOpenOne) {
  const int seat = Room::current()->ownSeat()->seatNumber;
  showPopup("a play");
  testServers->game.push("FISH_CANNON_UPGRADE_ACKC", {{"seat", seat}, {"level", 40}});
  runFor(3);
  // The count includes the open popup. Its removal takes one node away, so the same count later
  // means that the waiting popup has taken its place.
  const size_t previousCount = nodeCount();
  findPopup("a play")->removeSelf();
  runFor(1);
  EXPECT_EQ(nodeCount(), previousCount) << "One popup has closed, so another one must open.";
}

// --- Each popup ---

class EveryPopup : public Popups, public testing::WithParamInterface<std::string> {
 protected:
  void SetUp() override {
    // This must come first, because the setup below already runs frames.
    frameSeconds = 0.1;
    Popups::SetUp();
  }
  ViewBase* open() {
    // A button of the popup tested before may have led out of the room.
    if (!Room::current()) enterRoom();
    closeWindows();
    // Some popups need a certain state of the server. The sample arguments bring commands for
    // this, which run before the popup opens. An answer other than an empty text makes the test
    // fail.
    const Value arguments = sampleArgumentsOf(GetParam(), [this](const std::string& line) {
      if (line.starts_with("catch ")) return;  // tested by SpecialCatchesTest
      EXPECT_EQ(runCommand(*testServers, line), "");
      runFor(0.3);
    });
    showPopup(GetParam(), arguments);
    return findPopup(GetParam());
  }
};

TEST_P(EveryPopup, OpensHandlesButtonsAndCloses) {
  // Both counts are taken before the first popup opens and are compared after each of the two ways
  // to close it.
  const size_t timers = scheduler().timerCount(), previousCount = nodeCount();
  for (const bool byKey : {true, false}) {
    const Ref<ViewBase> popup(open());  // a late reply may close it
    runFor(2);
    byKey ? pressBack() : popup->removeSelf();
    // Popups that ignore the back key are still open here and have to be removed for the counts to
    // match.
    if (ViewBase* popupLeft = findPopup(GetParam())) popupLeft->removeSelf();
    runFor(0.5);
    EXPECT_EQ(nodeCount(), previousCount);
    // Fewer timers are fine, since some of the room may have ended in the meantime.
    EXPECT_LE(scheduler().timerCount(), timers) << "The closed popup has left timers running.";
  }
  EXPECT_EQ(takeErrors(), "");
  Approved approved(testServers->game);
  // The walker gets one function that opens the popup and one that finds it, because many buttons
  // close the popup they belong to.
  ButtonWalker buttons(
      [&] {
        open();
        runFor(2);  // some open with an animation
      },
      [] { return findPopup(GetParam()); });
  if (const ViewBase* popup = findPopup(GetParam())) approved.recordScreen(*popup);
  while (buttons.next()) {
    approved.preparePress();
    if (!buttons.press()) continue;
    if (findPopup(GetParam())) buttons.press();  // if it has closed, this would be a shot
    // Gives replies and animations some time before the result of the press is recorded.
    runFor(0.6);
    EXPECT_EQ(takeErrors(), "") << buttons.name();
    approved.recordPress(buttons.name());
  }
  approved.compareWithFile("EveryPopup", GetParam());
}

// Names of tests may not contain spaces, so "a play" becomes "a_play".
INSTANTIATE_TEST_SUITE_P(Room, EveryPopup, testing::ValuesIn(popupKeys()),
                         [](const auto& key) { return replaceAll(key.param, " ", "_"); });

}  // namespace
