// Six cards that are turned over and shuffled. The arguments are their prizes, {kind, count} each.
// The game doesn't open it yet.
#include <algorithm>

#include "engine/action/Actions.h"
#include "module/kelpora/script/popup/PopupManager.h"

namespace {

struct GetLucky : ViewBase {
  GetLucky() : ViewBase("kelpora/res/popup/GetLucky.csb") {}

  static constexpr int kCards = 6;

  void onCreate() override {
    closeByMask();
    for (int i = 0; i < kCards; ++i) add(i, arguments()[size_t(i)]);
    click("Button_roll", [this] { roll(); });
  }

  static Vec2 place(int number) { return {204 + 173 * float(number), 360}; }

  void add(int number, const Value& prize) {
    constexpr const char* kIcons[] = {"", "Items/coin.png", "Items/diamond.png", "Items/buff.png"};
    Node& card = part("Text_title").getParent()->addChild(part("Panel_card").clone());
    card.setName("card" + std::to_string(number));
    card.setAnchorPoint({0.5f, 0.5f});
    card.setPosition(place(number));
    card.setVisible(true);
    const Row row(card, size_t(number));
    row.setPicture("Image_icon", kIcons[std::clamp<int64_t>(prize["kind"].toInt(1), 1, 3)]);
    row.setText("Text_count", prize.has("count") ? prize["count"].toText() : "000");
  }

  void roll() {
    constexpr double kShuffles = 1.5, kStep = 0.2;
    setShown("Text_title", false);
    setShown("Button_roll", false);
    for (int i = 0; i < kCards; ++i) {
      Node& card = part("card" + std::to_string(i));
      const float first = i < kCards / 2 ? 700 : 580, second = i < kCards / 2 ? 580 : 700;
      card.runAction(sequence(wait(kStep * (i + 1)), call([&card] { turnToBack(card); })));
      card.runAction(sequence(wait(kShuffles), moveTo(kStep, {first, 360}),
                              moveTo(kStep, {second, 360}), moveTo(kStep, {740, 360}),
                              moveTo(kStep, place(i))));
    }
  }

  static void turnToBack(Node& card) {
    const Parts parts(card);
    parts.setShown("Image_icon", false);
    parts.setText("Text_count", "");
    card.runAction(sequence(scaleTo(0.1, 0.7f, 1), scaleTo(0.1, 1.2f, 1), scaleTo(0.1, 1, 1)));
  }
};
REGISTER_POPUP("GetLucky", GetLucky);

}  // namespace
