// What the base of games offers to all games: dialogs, sizes and texts.
#include "engine/walk/Visible.h"
#include "module/config/Paths.h"
#include "module/game/others/NewMatchDialog.h"
#include "module/game/others/UIUtil.h"
#include "module/game/others/VQDimens.h"
#include "module/game/others/VQGameUtil.h"
#include "test/WidgetFixture.h"

namespace {

// Tests dialogs, tips, size conversion and text helpers on a scene without a server. Dialogs are
// driven as a player would: a test shows one, lets time pass with step, taps a button by its name,
// and then checks that the dialog has gone. Their callbacks append words to the shared log, so its
// text proves which callbacks ran, how often and in which order. The remaining tests run tables of
// inputs through the conversions.
class GameBase : public WidgetFixture {
 protected:
  GameBase() { setSearchPaths(); }
  void press(const std::string& name) {
    // A failed ASSERT_TRUE leaves press but not the test that called it, so the checks after the
    // call still run.
    Node* node = findVisible(name);
    ASSERT_TRUE(node) << name << " is not in\n" << visibleTree();
    tap(node->convertToWorldSpace(boxOf(*node).center()));
  }
  // Needs a visible Text_prompt that is a Label, so call it while the dialog is shown.
  std::string prompt() { return dynamic_cast<Label&>(*findVisible("Text_prompt")).getText(); }

  std::string log;
};

TEST_F(GameBase, NewMatchDialogReturnsChoiceOrTimesOut) {
  for (const char* answer : {"Button_1", "Button_2", ""}) {
    const auto dialog =
        make<NewMatchDialog>("", [this] { log += "go "; }, [this] { log += "stay "; }, 3);
    dialog->show(*scene);
    // After these steps the count that began at 3 shows 2. The back key that follows must neither
    // close the dialog nor change its prompt.
    step(11);
    director().handleKey(Key::Back);
    EXPECT_EQ(prompt(), "新比赛开始了，是否进入？(2)");
    if (*answer) press(answer);
    // For the last answer nothing is pressed, so these steps let the count run out, which has to
    // act like Button_1 and log "stay".
    step(25);
    EXPECT_FALSE(dialog->isShowing());
  }
  EXPECT_EQ(log, "stay go stay ");
}

TEST_F(GameBase, GuestIsOfferedAccount) {
  const struct {
    bool isExit, canRise;
    const char* press;
    const char* expected;
  } cases[] = {{false, true, "Button_close", "later closed "},
               {false, true, "Button_2", "now closed "},
               {true, true, "Button_1", "later closed "},
               {true, false, "Button_1", "later closed "}};
  for (const auto& [isExit, canRise, button, expected] : cases) {
    log.clear();
    UIUtil::UpgradeDialogOptions upgrade{.prompt = "升级后帐号更安全！",
                                         .onPostponed = [this] { log += "later "; },
                                         .onDismiss = [this] { log += "closed "; },
                                         .hasLaterButton = isExit};
    // Without onAccepted the dialog has no Button_2, which the check of canRise below relies on.
    // Whatever is pressed, the callback of the choice comes before onDismiss, hence "now closed".
    if (canRise) upgrade.onAccepted = [this] { log += "now "; };
    const auto dialog = UIUtil::showGuideToBindNoRegDialog(*scene, upgrade);
    EXPECT_EQ(bool(findVisible("Button_1")), isExit);
    EXPECT_EQ(bool(findVisible("Button_close")), !isExit);
    EXPECT_EQ(bool(findVisible("Button_2")), canRise);
    press(button);
    EXPECT_FALSE(dialog->isShowing());
    EXPECT_EQ(log, expected);
  }
}

TEST_F(GameBase, FailedLoginShowsReason) {
  const std::pair<int, const char*> cases[] = {
      {6, "用户名密码错误"}, {7, "未知失败原因(7)"}, {99, nullptr}};
  for (const auto& [code, text] : cases) {
    UIUtil::showLoginFailed(code);
    Node* label = findVisible("Text_text");
    ASSERT_EQ(bool(label), bool(text)) << code;
    if (label) {
      EXPECT_EQ(dynamic_cast<Label&>(*label).getText(), text);
    }
    // Lets the text of this code disappear before the next one is looked up. Otherwise code 99,
    // which must show nothing, would find the label of code 7.
    step(100);
  }
}

TEST_F(GameBase, SizesAreConvertedForOtherDesigns) {
  const struct {
    Size screen, design;
    const char* resolution;
    // x and y are screen divided by design, with the design turned if the screen is upright: 720 /
    // 1080 and 1280 / 1920 are both 2/3. hd is the smaller scale against 1280x720, so 1280x640
    // gives 640 / 720 = 8/9.
    float x, y, hd;  // the results for 1 unit
    // The area in the middle that is covered: on 1280x960 a height of 720 leaves 240, thus 120
    // below it. One unit more than the design, as in 721, is covered completely.
    Rect match;
  } cases[] = {{{1280, 720}, {1280, 720}, "720", 1, 1, 1, {0, 0, 1280, 720}},
               {{1280, 640}, {1280, 720}, "720", 1, 8 / 9.f, 8 / 9.f, {0, 0, 1280, 640}},
               {{1280, 721}, {1280, 720}, "720", 1, 721 / 720.f, 1, {0, 0, 1280, 721}},
               {{1280, 960}, {1280, 720}, "720", 1, 4 / 3.f, 1, {0, 120, 1280, 720}},
               {{720, 1280}, {1920, 1080}, "1080", 2 / 3.f, 2 / 3.f, 1, {0, 0, 720, 1280}},
               {{1280, 720}, {800, 600}, "user", 1.6f, 1.2f, 1, {0, 0, 1280, 720}},
               {{480, 854}, {480, 854}, "480", 1, 1, 2 / 3.f, {0, 0, 480, 854}}};
  const Value sizes{{"480", 20}, {"720", 30}};
  for (const auto& [screen, design, resolution, x, y, hd, match] : cases) {
    // VQDimens is given only the design, so the screen has to be set in the director first.
    director().setDesignResolution(screen, FitPolicy::ShowAll);
    const VQDimens dimens(design);
    EXPECT_EQ(dimens.resolution, resolution);
    EXPECT_NEAR(dimens.getXDimens(1), x, 1e-4) << resolution;
    EXPECT_NEAR(dimens.getYDimens(1), y, 1e-4) << resolution;
    EXPECT_NEAR(dimens.getDimensHD(1), hd, 1e-4) << resolution;
    EXPECT_NEAR(dimens.coveredArea().y, match.y, 1e-3) << resolution;
    EXPECT_NEAR(dimens.coveredArea().height, match.height, 1e-3) << resolution;
    // The table sizes has no entry for "1080" and "user", and a missing entry counts as 0.
    const float size = dimens.resolution == "720" ? 30.f : dimens.resolution == "480" ? 20.f : 0.f;
    EXPECT_EQ(dimens.getOriginalById(sizes), size);
    // The 30 is kept for "720" and becomes 20 for the others before x is applied: "user" gives 20
    // * 1.6 = 32, "1080" gives 20 * 2/3 = 13.33.
    EXPECT_NEAR(dimens.getDimensByDynAdapt(30), (size == 30 ? 30 : 20) * x, 1e-3);
  }
}

TEST_F(GameBase, RanksAreFormattedAndNamesChecked) {
  const struct {
    int64_t number;
    // rank rounds to the nearest decimal and up rounds upwards, so 12'345 gives 1.2万 and 1.3万, yet
    // the tiny excess of 10'001 is ignored. count equals up until it loses its decimal, as in 12万
    // for 123'456.
    const char *rank, *up, *count;
  } numbers[] = {{9999, "9999", "9999", "9999"},      {10'001, "1万", "1万", "1万"},
                 {11'500, "1.2万", "1.2万", "1.2万"}, {12'345, "1.2万", "1.3万", "1.3万"},
                 {19'999, "2万", "2万", "2万"},       {123'456, "12.3万", "12.4万", "12万"},
                 {199'999, "20万", "20万", "20万"}};
  for (const auto& [number, rank, up, count] : numbers) {
    EXPECT_EQ(VQGameUtil::formatMatchRank(number), rank);
    EXPECT_EQ(VQGameUtil::formatMatchRank(number, true), up);
    EXPECT_EQ(VQGameUtil::formatMatchCount(number), count);
  }
  const struct {
    const char* text;
    bool special;
    // A Chinese character counts as 2 and a letter as 1, so "ab海" is 4 long.
    int length;
  } names[] = {
      {"", false, 0}, {"ab海", false, 4}, {"a b", true, 3}, {"海，", true, 4}, {"🐟", true, 4}};
  for (const auto& [text, special, length] : names) {
    EXPECT_EQ(VQGameUtil::containSpecChar(text), special) << text;
    EXPECT_EQ(VQGameUtil::getStingGBKLength(text), length) << text;
  }
}

}  // namespace
