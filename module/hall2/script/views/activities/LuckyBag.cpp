// Five lucky bags with a purchase limit each, and rewards for buying many of them.
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

constexpr int kFirstBagShopId = 3800;  // the shop id of the first bag; the others follow it
constexpr size_t kBagCount = 5;

bool isSoldOut(const Value& bag) {
  return bag["alreadyBuyCount"].toInt() >= bag["limitCount"].toInt();
}

struct JXFD : ActivityPage {
  JXFD() : ActivityPage({"hall2/res/Activity/new/JXFD/JXFD.csb", "active_lucky_bag_info"}) {}

  void show(const Value& info) override {
    showPeriod("Text_activeTime", PeriodFormat::MonthDay);
    setEntryRedDot(false);
    Value bags = Value::list();
    for (const Value& bag : info["shopInfo"])
      if (const int64_t bagIndex = bag["shopId"].toInt() - kFirstBagShopId;
          bagIndex >= 0 && bagIndex < int64_t(kBagCount))
        bags.push(bag);
    chosenBagIndex_ = std::min(chosenBagIndex_, bags.empty() ? 0 : bags.size() - 1);
    fillPanel(
        "Panel_bags", "Panel_bag", bags,
        [this](const Row& row, const Value& bag) {
          const int64_t bagNumber = bag["shopId"].toInt() - kFirstBagShopId + 1;
          row.setPicture("Image_bag", "Activity/new/JXFD/bag" + std::to_string(bagNumber) + ".png");
          row.setShown("Image_light", row.index == chosenBagIndex_);
          row.setShown("Text_soldout", isSoldOut(bag));
          row.click(SoundCue::Open, [this, index = row.index] {
            chosenBagIndex_ = index;
            animatesBag_ = true;
            show(currentInfo());
          });
          if (row.index == chosenBagIndex_ && std::exchange(animatesBag_, false) && !isSoldOut(bag))
            row.part("Image_bag")
                .runAction(sequence(scaleTo(0.12, 1.2f, 0.85f), scaleTo(0.12, 0.9f, 1.15f),
                                    scaleTo(0.15, 1)));
        },
        6);
    setShown("Panel_chosen", !bags.empty());
    if (const Value& bag = bags[chosenBagIndex_])
      showGoods(Row(part("Panel_chosen")), bag, {"元购买"});
    showSteps();
  }

  // Rewards for the number of purchases. They are claimed in order.
  void showSteps() {
    const Value& steps = currentInfo()["totalAwardInfo"];
    const int64_t purchaseCount = currentInfo()["totalBuyShopCount"].toInt();
    fillPanel("Panel_steps", "Panel_step", steps,
              [purchaseCount](const Row& row, const Value& step) {
                constexpr const char* kNumerals[] = {"一", "二", "三", "四", "五",
                                                     "六", "七", "八", "九", "十"};
                const size_t neededCount = size_t(step["buyTimes"].toInt());
                row.setText("Text_num", neededCount - 1 < std::size(kNumerals)
                                            ? kNumerals[neededCount - 1]
                                            : std::to_string(neededCount));
                row.setShown("Image_check", purchaseCount >= int64_t(neededCount));
              });
    if (steps.empty()) return;
    const size_t claimedCount = currentInfo()["alreadyReceiveIds"].size();
    const bool isAllClaimed = claimedCount >= steps.size();
    const Value& nextStep = steps[std::min(claimedCount, steps.size() - 1)];
    const bool isClaimable = !isAllClaimed && purchaseCount >= nextStep["buyTimes"].toInt();
    showItem(Row(part("Image_gift")), itemsOf(nextStep)[0]);
    setText("Text_next", isAllClaimed
                             ? "全部奖励已领取"
                             : "任购" + nextStep["buyTimes"].toText() + "个福袋，获得\n额外奖励");
    setShown("Text_next", !isClaimable);
    setShown("Button_get", isClaimable);
    click("Button_get", SoundCue::Open, [this, id = nextStep["id"]] {
      claimReward("active_lucky_bag_receive_award", {{"receiveId", id}},
                  [](Value& info, const Value& reply) {
                    info.set("alreadyReceiveIds", reply["alreadyReceiveIds"]);
                  });
    });
  }

  size_t chosenBagIndex_ = 0;
  bool animatesBag_ = false;  // animate the bag that was just tapped
};

}  // namespace

REGISTER_ACTIVITY(25, JXFD, "吉祥福袋");
