// Six cards that are turned over and shuffled. The arguments are their prizes, {kind, count} each.
// The game doesn't open it yet.
#include <algorithm>

#include "engine/node/Actions.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

// Cards are clones of one panel in the layout and are found again by the names addCard() gives
// them. shuffle() only moves them about: each card ends where it started, and no result is chosen
// or sent.
struct GetLucky : ViewBase {
  GetLucky() : ViewBase("kelpora/res/popup/GetLucky.csb") {}

  static constexpr int kCardCount = 6;

  void onCreate() override {
    closeOnMaskTap();
    for (int i = 0; i < kCardCount; ++i) addCard(i, arguments()[size_t(i)]);
    click("Button_roll", [this] { shuffle(); });
  }

  // The centres run from x 204 for card 0 to 204 + 173 * 5 = 1069 for card 5.
  static Vec2 cardPosition(int index) { return {204 + 173 * float(index), 360}; }

  void addCard(int index, const Value& prize) {
    constexpr const char* kIcons[] = {"", "Items/coin.png", "Items/diamond.png", "Items/buff.png"};
    Node& card = part("Text_title").getParent()->addChild(part("Panel_card").clone());
    // shuffle() looks the card up by this name.
    card.setName("card" + std::to_string(index));
    card.setAnchorPoint({0.5f, 0.5f});
    card.setPosition(cardPosition(index));
    card.setVisible(true);
    const Row row(card, size_t(index));
    // A missing kind counts as 1, and others are limited to 1 to 3: kind 7 shows the third
    // picture. The empty first entry is never used.
    row.setPicture("Image_icon", kIcons[std::clamp<int64_t>(prize["kind"].toInt(1), 1, 3)]);
    row.setText("Text_count", prize.has("count") ? prize["count"].toText() : "000");
  }

  void shuffle() {
    constexpr double kShuffleDelay = 1.5, kMoveSeconds = 0.2;
    setShown("Text_title", false);
    // Without its button the shuffle can't be started a second time while cards move.
    setShown("Button_roll", false);
    for (int i = 0; i < kCardCount; ++i) {
      Node& card = part("card" + std::to_string(i));
      const float firstX = i < kCardCount / 2 ? 700 : 580, secondX = i < kCardCount / 2 ? 580 : 700;
      // Two sequences run on the card side by side. Card i turns after 0.2 * (i + 1) seconds; the
      // last starts at 1.2 and needs 0.3, so all backs show when the moves begin at 1.5.
      card.runAction(sequence(wait(kMoveSeconds * (i + 1)), call([&card] { turnToBack(card); })));
      // The left three and the right three cross between 700 and 580, meet at 740 and spread out
      // again.
      card.runAction(sequence(wait(kShuffleDelay), moveTo(kMoveSeconds, {firstX, 360}),
                              moveTo(kMoveSeconds, {secondX, 360}),
                              moveTo(kMoveSeconds, {740, 360}),
                              moveTo(kMoveSeconds, cardPosition(i))));
    }
  }

  static void turnToBack(Node& card) {
    const Parts parts(card);
    parts.setShown("Image_back", true);
    parts.setShown("Image_icon", false);
    parts.setText("Text_count", "");
    // Only the width changes, to 0.7, then 1.2, then back to 1.
    card.runAction(sequence(scaleTo(0.1, 0.7f, 1), scaleTo(0.1, 1.2f, 1), scaleTo(0.1, 1, 1)));
  }
};
REGISTER_POPUP("GetLucky", GetLucky);

}  // namespace
