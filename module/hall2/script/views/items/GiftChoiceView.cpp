// A gift bag. The player chooses one of several items.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/kit.h"

namespace {

// One selectable row of a bag. The bags share a single table, and refresh() filters it by bagId,
// so a new option needs nothing but a new row.
struct BagChoice {
  int bagId, itemId, amount;
  int endTimeId = 0;  // the grow id with its end, if only one can be active at a time
};
constexpr int kSmallBag = Grow::OPTIONAL_CALL_SMALL_GIFT_ID,
              kBigBag = Grow::OPTIONAL_CALL_BIG_GIFT_ID, kBonusBag = Grow::OPTIONAL_BONUS_GIFT_ID;
// The order of the rows is the order in which refresh() passes them to the grid. The same item can
// appear under several bags with different amounts: KVOR_CALL_CAPTAIN_ID gives 4 from the small
// bag and 8 from the big one.
constexpr BagChoice kBagChoices[] = {
    {kSmallBag, Grow::KELPORA_GROW_CALL, 5},
    {kSmallBag, Grow::KVOR_CALL_CAPTAIN_ID, 4},
    {kSmallBag, Grow::KVOR_CALL_SEAMONSTER_ID, 3},
    {kSmallBag, Grow::KVOR_CALL_DRAGON_ID, 3},
    {kSmallBag, Grow::KVOR_CALL_GOD_MASTER_ID, 3},
    {kSmallBag, Grow::KVOR_CALL_MONKEY_ID, 2},
    {kSmallBag, Grow::KELPORA_GROW_CALL_CONCH, 3},
    {kSmallBag, Grow::KVOR_CALL_NW_MASTER_ID, 3},
    {kBigBag, Grow::KVOR_CALL_CAPTAIN_ID, 8},
    {kBigBag, Grow::KVOR_CALL_SEAMONSTER_ID, 6},
    {kBigBag, Grow::KVOR_CALL_DRAGON_ID, 6},
    {kBigBag, Grow::KVOR_CALL_GOD_MASTER_ID, 6},
    {kBigBag, Grow::KVOR_CALL_MONKEY_ID, 4},
    {kBigBag, Grow::KELPORA_GROW_CALL_CONCH, 6},
    {kBigBag, Grow::KVOR_CALL_NW_MASTER_ID, 6},
    {kBonusBag, Grow::KVOR_HIGH_DEMON_SCORE_BUFF_TIME_COUNT_ID, 1,
     Grow::KVOR_HIGH_DEMON_SCORE_BUFF_TIME_ID},
    {kBonusBag, Grow::KELPORA_GROW_CEBUFFHIGH, 1, Grow::KELPORA_GROW_CEBUFFHIGHTIME},
    {kBonusBag, 1001525, 1, Grow::KVOR_HIGH_GOD_SCORE_BUFF_TIME_ID},
    {kBonusBag, Grow::KVOR_HIGH_MONKEY_SCORE_BUFF_TIME_COUNT_ID, 1,
     Grow::KVOR_HIGH_MONKEY_SCORE_BUFF_TIME_ID},
    {kBonusBag, Grow::HIGH_ELIMINATE_BUFF_COUNT_ID, 1, Grow::HIGH_ELIMINATE_BUFF_TIME_ID},
    {kBonusBag, Grow::KVOR_HIGH_CONCH_SCORE_BUFF_TIME_COUNT_ID, 1,
     Grow::KVOR_HIGH_CONCH_SCORE_BUFF_TIME_ID},
    {kBonusBag, Grow::HIGH_PHOENIX_BUFF_COUNT_ID, 1, Grow::HIGH_PHOENIX_BUFF_TIME_ID}};

class GiftChoiceView : public ViewBase {
 public:
  GiftChoiceView() : ViewBase("hall2/res/Personal/GiftChoice.csb") {}

 protected:
  // bagId_ has to be set first, because the layout, the observer and refresh() all depend on it.
  void onCreate() override {
    bagId_ = int(arguments()["itemId"].toInt());
    click("Button_1", SoundCue::Open, [this] { claimChosen(1); });
    click("Button_10", SoundCue::Open, [this] { claimChosen(10); });
    // refresh() hides the button for ten in this bag, so the remaining button is moved.
    if (bagId_ == kBonusBag) part("Button_1").setPositionX(480);
    // Reacts to the count of this bag alone. While some are left the window is redrawn, and when
    // the count reaches 0 it closes itself.
    observe(data().player.changed, [this](int growId) {
      if (growId == bagId_) data().player.count(bagId_) > 0 ? refresh() : removeSelf();
    });
    refresh();
  }

 private:
  // Rebuilds the whole window from the player's current counts and chosenItemId_. It runs at the
  // start, after each choice, after a claim and when the number of bags changes.
  void refresh() {
    const int64_t ownedBags = data().player.count(bagId_);
    setText("Text_count", "拥有：" + std::to_string(ownedBags));
    setShown("Button_10", bagId_ != kBonusBag);
    // With 9 bags the button stays disabled, with 10 it can be tapped.
    setEnabled("Button_10", ownedBags >= 10);
    Value choices = Value::list();
    for (const BagChoice& choice : kBagChoices)
      if (choice.bagId == bagId_)
        choices.push(
            {{"growId", choice.itemId}, {"value", choice.amount}, {"endsAt", choice.endTimeId}});
    fillGrid("ListView_1", "Panel_choice", choices, [this](const Row& row, const Value& choice) {
      // 0 means that the item has no end time. It then can't be active and gets no status text.
      const int endTimeId = int(choice["endsAt"].toInt());
      // The end of a buff is stored as the player's count of its time id, in seconds. The buff is
      // active as long as that moment is still ahead.
      const bool isActive =
          endTimeId && data().player.count(endTimeId) > VQTimeUtil::getCurrentSecondInt();
      showItem(row, withUntappablePicture(choice));
      if (endTimeId) row.setText("Text_count", isActive ? "已生效" : "当天");
      // chosenItemId_ starts at 0, which matches no row, so nothing is marked until the player
      // taps.
      row.setChosen(choice["growId"] == chosenItemId_);
      row.node.setGrey(isActive);
      // An active item gets no tap handler here, so it can't be chosen again before its time is
      // over.
      if (!isActive)
        row.click(SoundCue::Open, [this, id = int(choice["growId"].toInt())] {
          // The choice is stored before the redraw, because refresh() derives the mark of each row
          // from it.
          chosenItemId_ = id;
          refresh();
        });
    });
  }

  // Opens bagCount bags with one and the same chosen item. Without a choice it shows a hint and
  // sends nothing.
  void claimChosen(int bagCount) {
    if (!chosenItemId_) return newTip("选择其中一组道具", 2);
    claim(*this, "gift_bag_choice",
          {{"bagId", bagId_}, {"num", bagCount}, {"propId", chosenItemId_}}, [this](const Value&) {
            // A bonus bag drops the choice, so the player has to choose again before the next
            // claim. The other bags keep it, and repeated taps claim the same item.
            if (bagId_ == kBonusBag) chosenItemId_ = 0;
            refresh();
          });
  }

  int bagId_ = 0, chosenItemId_ = 0;
};

}  // namespace

REGISTER_VIEW(GiftChoiceView);
