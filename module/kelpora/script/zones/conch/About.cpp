// Explains the dragon's treasure: a story for the first visit, the rules, and the gods that carry
// conches.
#include "module/hall2/script/component/kit.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/fish/FishBody.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

// The dragon's daughter appears, and the story is written letter by letter. A tap shows all of it,
// the next tap closes the view.
class DragonFirstEnterView : public ViewBase {
 public:
  DragonFirstEnterView() : ViewBase("kelpora/res/zones/conch/Story.csb") {}

 private:
  // The pedestal takes 0.4 seconds, then the daughter and the button start together. The writing
  // begins when the button has arrived, after 0.4 + 0.4 + 0.2 = 1 second. A tap before that
  // already shows the whole story.
  void onCreate() override {
    story_ = part<Label>("Text_msg").getText();
    setText("Text_all", story_);  // faint, so that the box isn't empty at first
    // Empties the label. This must come after its text has been read into story_.
    showStory(0);
    click("Panel_mask", SoundCue::None,
          [this] { isComplete() ? removeSelf() : showStory(story_.size()); });
    Node &pedestal = part("Image_dizou"), &daughter = part("Image_longnv"),
         &closeButton = part("Button_close");
    for (Node* node : {&pedestal, &daughter, &closeButton}) node->setOpacity(0);
    // Puts the node back by the offset at once and returns the action that brings it forward
    // again, so it ends where the layout has it. The daughter waits at her starting point, 300 to
    // the left, but is still transparent there.
    const auto slideIn = [](Node& node, double seconds, Vec2 offset, float easeExponent) {
      node.setPosition(node.getPosition() - offset);
      return together(fadeIn(seconds), ease(Ease::In, moveBy(seconds, offset), easeExponent));
    };
    pedestal.runAction(slideIn(pedestal, 0.4, {0, pedestal.getContentSize().height}, 0.4f));
    daughter.runAction(sequence(wait(0.4), slideIn(daughter, 0.3, {300, 0}, 0.5f)));
    // The button rises by 85 and sinks by 5, so it rests 80 above its place in the layout. The
    // endless movement after that goes 5 up and 5 down and so doesn't drift.
    closeButton.runAction(
        sequence(wait(0.4), together(moveBy(0.4, {0, 85}), scaleTo(0.4, 1.06f), fadeIn(0.4)),
                 together(moveBy(0.2, {0, -5}), scaleTo(0.2, 1)), call([this, &closeButton] {
                   closeButton.runAction(
                       repeatForever(sequence(together(moveBy(0.8, {0, 5}), scaleTo(0.8, 1.03f)),
                                              together(moveBy(0.7, {0, -5}), scaleTo(0.7, 1)))));
                   // At 60 frames per second each frame adds about 0.56 bytes. That is why
                   // shownBytes_ is a double: as an integer it would never grow.
                   scheduleUpdate([this](double seconds) {
                     showStory(shownBytes_ + seconds / kSecondsPerByte);
                   });
                 })));
  }

  bool isComplete() const { return shownBytes_ >= double(story_.size()); }

  void showStory(double byteCount) {
    // Once the story is complete, the update that continues in each frame stops here and leaves
    // the label alone.
    if (isComplete()) return;
    shownBytes_ = std::min(byteCount, double(story_.size()));
    // In UTF-8 the bytes after the first one of a character have the form 10xxxxxx. With four
    // bytes of two Chinese characters, the cut would be inside the second one, so the end goes
    // back to 3.
    size_t end = size_t(shownBytes_);
    while (end < story_.size() && (story_[end] & 0xC0) == 0x80) --end;  // no incomplete characters
    setText("Text_msg", story_.substr(0, end));
  }

  // So a Chinese character appears every 0.09 seconds.
  static constexpr double kSecondsPerByte = 0.03;  // a Chinese character has three
  std::string story_;
  double shownBytes_ = 0;
};
REGISTER_POPUP("popupdragonfirst", DragonFirstEnterView);

struct God {
  std::string_view fishName;
  const char* locationText;
  const char* bonusGameName = "";  // the bonus game of its catch; "" if it only drops conches
};
constexpr God kGods[] = {{"sgcl", "仅在内殿出现。", "上古星珠"},
                         {"longwang", "在外殿和内殿出现，内殿中玩法升级。", "龙王献礼"},
                         {"longtaizi", "仅在内殿出现。", "蛟龙腾飞"},
                         {"longnv", "在外殿和内殿出现。", "幸运女神"},
                         {"xiejiang", "在外殿和内殿出现。"},
                         {"xiafujiang", "在外殿和内殿出现。"},
                         {"shuiniu", "仅在外殿出现。"}};

// The range is written as "2-5" for 2 and 5, but as "5" if both ends are 5. The formula for the
// conches is added only for gods without a bonus game.
std::string godDescription(const God& god, const FishKind& fish) {
  const auto [minConches, maxConches] = fish.conchRange;
  const bool hasBonusGame = *god.bonusGameName;
  return std::string(god.locationText) +
         (hasBonusGame ? "捕获后开启" + std::string(god.bonusGameName) + "玩法"
                       : "捕获后掉落海螺") +
         "，海螺掉落倍数：" + std::to_string(minConches) +
         (maxConches > minConches ? "-" + std::to_string(maxConches) : "") + "。" +
         (hasBonusGame ? "" : "\n获得海螺=掉落倍数×捕获炮倍/100");
}

struct DragonRulsView : ViewBase {
  DragonRulsView() : ViewBase("kelpora/res/zones/conch/Rules.csb") {}

  void onCreate() override {
    // The values are empty and only give the list its length; each row finds its god by its index.
    fillList("ListView_hstj", "Img_item", std::vector<Value>(std::size(kGods)),
             [](Row row, const Value&) {
               const God& god = kGods[row.index];
               showFish(row.part("Node_god"), god.fishName, {136, 108});
               // A name that isn't in the table gives a row without texts.
               const FishKind* fish = tables().fish.getRecordByName(god.fishName);
               row.setText("Text_title", fish ? fish->chinesename : "");
               row.setText("Text_info", fish ? godDescription(god, *fish) : "");
             });
    // The buttons and kPageLists must have the same order, since the tab's index selects the list.
    setTabs({"Button_ycjs", "Button_ycgz", "Button_hstj"}, [this](size_t tab) {
      constexpr const char* kPageLists[] = {"ListView_ycjs", "ListView_ycgz", "ListView_hstj"};
      // This compares pointers, not texts, which works because both sides come from the same
      // array.
      for (const char* pageList : kPageLists) setShown(pageList, pageList == kPageLists[tab]);
      part<ListView>(kPageLists[tab]).jumpToPercent(0);
    });
  }
};
REGISTER_POPUP("popupdragonruls", DragonRulsView);

}  // namespace
