// A gift bag with several groups of items, of which the player chooses one.
#include "module/game/def/Grow.h"
#include "module/hall2/script/kit.h"

namespace {

struct Group {
  int bag, item, count;
  int endsAt = 0;  // the grow id with its end, if only one can be active at a time
};
constexpr int kSmall = Grow::OPTIONAL_CALL_SMALL_GIFT_ID, kBig = Grow::OPTIONAL_CALL_BIG_GIFT_ID,
              kBonus = Grow::OPTIONAL_BONUS_GIFT_ID;
constexpr Group kGroups[] = {
    {kSmall, Grow::KELPORA_GROW_CALL, 5},
    {kSmall, Grow::KVOR_CALL_CAPTAIN_ID, 4},
    {kSmall, Grow::KVOR_CALL_SEAMONSTER_ID, 3},
    {kSmall, Grow::KVOR_CALL_DRAGON_ID, 3},
    {kSmall, Grow::KVOR_CALL_GOD_MASTER_ID, 3},
    {kSmall, Grow::KVOR_CALL_MONKEY_ID, 2},
    {kSmall, Grow::KELPORA_GROW_CALL_CONCH, 3},
    {kSmall, Grow::KVOR_CALL_NW_MASTER_ID, 3},
    {kBig, Grow::KVOR_CALL_CAPTAIN_ID, 8},
    {kBig, Grow::KVOR_CALL_SEAMONSTER_ID, 6},
    {kBig, Grow::KVOR_CALL_DRAGON_ID, 6},
    {kBig, Grow::KVOR_CALL_GOD_MASTER_ID, 6},
    {kBig, Grow::KVOR_CALL_MONKEY_ID, 4},
    {kBig, Grow::KELPORA_GROW_CALL_CONCH, 6},
    {kBig, Grow::KVOR_CALL_NW_MASTER_ID, 6},
    {kBonus, Grow::KVOR_HIGH_DEMON_SCORE_BUFF_TIME_COUNT_ID, 1,
     Grow::KVOR_HIGH_DEMON_SCORE_BUFF_TIME_ID},
    {kBonus, Grow::KELPORA_GROW_CEBUFFHIGH, 1, Grow::KELPORA_GROW_CEBUFFHIGHTIME},
    {kBonus, 1001525, 1, Grow::KVOR_HIGH_GOD_SCORE_BUFF_TIME_ID},
    {kBonus, Grow::KVOR_HIGH_MONKEY_SCORE_BUFF_TIME_COUNT_ID, 1,
     Grow::KVOR_HIGH_MONKEY_SCORE_BUFF_TIME_ID},
    {kBonus, Grow::HIGH_ELIMINATE_BUFF_COUNT_ID, 1, Grow::HIGH_ELIMINATE_BUFF_TIME_ID},
    {kBonus, Grow::KVOR_HIGH_CONCH_SCORE_BUFF_TIME_COUNT_ID, 1,
     Grow::KVOR_HIGH_CONCH_SCORE_BUFF_TIME_ID},
    {kBonus, Grow::HIGH_PHOENIX_BUFF_COUNT_ID, 1, Grow::HIGH_PHOENIX_BUFF_TIME_ID}};

class GiftChoiceView : public ViewBase {
 public:
  GiftChoiceView() : ViewBase("hall2/res/Personal/GiftChoice.csb") {}

 protected:
  void onCreate() override {
    bag_ = int(arguments()["itemId"].toInt());
    click("Button_1", SoundCue::Open, [this] { take(1); });
    click("Button_10", SoundCue::Open, [this] { take(10); });
    if (bag_ == kBonus) part("Button_1").setPositionX(480);
    observe(data().player.changed, [this](int id) {
      if (id == bag_) data().player.grow(bag_) > 0 ? refresh() : removeSelf();
    });
    refresh();
  }

 private:
  void refresh() {
    const int64_t owned = data().player.grow(bag_);
    setText("Text_count", "拥有：" + std::to_string(owned));
    setShown("Button_10", bag_ != kBonus);
    setEnabled("Button_10", owned >= 10);
    Value groups = Value::list();
    for (const Group& group : kGroups)
      if (group.bag == bag_)
        groups.push({{"growId", group.item}, {"value", group.count}, {"endsAt", group.endsAt}});
    fillGrid("ListView_1", "Panel_choice", groups, [this](const Row& row, const Value& group) {
      const int ends = int(group["endsAt"].toInt());
      const bool isRunning = ends && data().player.grow(ends) > VQTimeUtil::getCurrentSecondInt();
      showItem(row, withoutTap(group));
      if (ends) row.setText("Text_count", isRunning ? "已生效" : "当天");
      row.setChosen(group["growId"] == chosen_);
      row.node.setGrey(isRunning);
      if (!isRunning)
        row.click(SoundCue::Open, [this, id = int(group["growId"].toInt())] {
          chosen_ = id;
          refresh();
        });
    });
  }

  void take(int count) {
    if (!chosen_) return newTip("选择其中一组道具", 2);
    claim(*this, "gift_bag_choice", {{"bagId", bag_}, {"num", count}, {"propId", chosen_}},
          [this](const Value&) {
            if (bag_ == kBonus) chosen_ = 0;
            refresh();
          });
  }

  int bag_ = 0, chosen_ = 0;
};

}  // namespace

REGISTER_VIEW(GiftChoiceView);
