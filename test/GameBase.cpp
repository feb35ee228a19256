// What the base of games has ready for any of them.
#include "engine/walk/Visible.h"
#include "module/config/Paths.h"
#include "module/game/ui/dialog/NewMatchDialog.h"
#include "module/game/util/VQGameUtil.h"
#include "test/WidgetStage.h"

namespace {

class GameBase : public WidgetStage {
 protected:
  GameBase() { setSearchPaths(); }
  void press(const std::string& name) {
    Node* node = findVisible(name);
    ASSERT_TRUE(node) << name << " is not in\n" << visibleTree();
    tap(node->convertToWorldSpace(boxOf(*node).center()));
  }
  std::string says() { return dynamic_cast<Label&>(*findVisible("Text_prompt")).getText(); }

  std::string log;
};

TEST_F(GameBase, ANewMatchWaitsForAnAnswerOnlySoLong) {
  for (const char* answer : {"Button_1", "Button_2", ""}) {
    const auto dialog = make<NewMatchDialog>(
        "", [this] { log += "go "; }, [this] { log += "stay "; }, 3);
    dialog->show(*scene);
    step(11);
    director().keyReleased(Key::Back);
    EXPECT_EQ(says(), "新比赛开始了，是否进入？(2)");
    if (*answer) press(answer);
    step(25);
    EXPECT_FALSE(dialog->isShowing());
  }
  EXPECT_EQ(log, "stay go stay ");
}

TEST_F(GameBase, RanksAndNames) {
  const struct {
    int64_t number;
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
    int length;
  } names[] = {
      {"", false, 0}, {"ab海", false, 4}, {"a b", true, 3}, {"海，", true, 4}, {"🐟", true, 4}};
  for (const auto& [text, special, length] : names) {
    EXPECT_EQ(VQGameUtil::containSpecChar(text), special) << text;
    EXPECT_EQ(VQGameUtil::getStingGBKLength(text), length) << text;
  }
}

}  // namespace
