// Rewards for the total of all payments during the activity, and boxes for payments on several
// days. A tap on a closed box shows its content.
#include <set>

#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/public/script/mvc/Copies.h"

namespace {

// The server's numbers begin with 2.
AwardState stateFromStatus(const Value& reward) { return AwardState(reward["status"].toInt() - 2); }
// An empty list gives false, so it causes no red dot.
bool isAnyRewardClaimable(const Value& rewards) {
  return std::ranges::any_of(rewards, [](const Value& reward) {
    return stateFromStatus(reward) == AwardState::Claimable;
  });
}

// The prefix names the kind of item. Kinds other than these three show just the name of the item.
std::string bubbleText(int growId) {
  const ItemKind kind = data().csv.getKind(growId);
  return (kind == ItemKind::Wing        ? "翅膀-"
          : kind == ItemKind::Cannon    ? "炮台-"
          : kind == ItemKind::HeadFrame ? "头像框-"
                                        : "") +
         data().csv.getItem(growId)["name"].toText();
}

// show() fills both parts of the page from one record: the tiers from `awardInfo` and the grid of
// boxes from `dayAwardInfo`. The two lists share the status numbers and the claim request, and
// RewardKind tells them apart. After a claim the new status is written into the matching list.
class LCFL : public ActivityPage {
 public:
  LCFL()
      : ActivityPage({.layout = "hall2/res/Activity/new/LCFL/LCFL.csb",
                      .request = "active_charge_continue_info",
                      .fieldsKeptIfMissing = {"chargeMoney", "awardInfo", "dayAwardInfo"}}) {}

 private:
  // The numbers are sent as `awardType` and compared with the one in the reply, so they are part
  // of the protocol: PaymentTotal is 1 and PaymentDays is 2.
  enum RewardKind { PaymentTotal = 1, PaymentDays };

  void show(const Value& info) override {
    showPeriod("Text_time");
    setText("Text_today", "今日已充值" + info["curDayChargeMoney"].toText("0") + "元");
    click("Button_rules", SoundCue::Open, [] { showActivityRules("chargeContinue"); });
    // showContent() shows this panel, and a tap on it hides it again.
    click("Panel_peek", SoundCue::None, [this] { setShown("Panel_peek", false); });
    showTiers(info["awardInfo"]);
    showBoxes(info["dayAwardInfo"]);
    setEntryRedDot(isAnyRewardClaimable(info["awardInfo"]) ||
                   isAnyRewardClaimable(info["dayAwardInfo"]));
  }

  // Sorts a separate vector, so the list in the record keeps the order of the server.
  void showTiers(const Value& tiers) {
    std::vector<Value> sortedTiers(tiers.begin(), tiers.end());
    // Tuples compare from left to right, and false comes before true. Claimable tiers are (false,
    // false), unreached ones (false, true) and claimed ones (true, true), and within a group the
    // lower goal comes first. With goals 10 claimed, 50 claimable and 100 unreached, the order is
    // 50, 100, 10.
    std::ranges::stable_sort(sortedTiers, {}, [](const Value& tier) {
      const AwardState state = stateFromStatus(tier);
      return std::tuple(state == AwardState::Claimed, state != AwardState::Claimable,
                        tier["targetMoney"].toInt());
    });
    fillList("ListView_tiers", "Panel_tier", sortedTiers,
             [this](const Row& row, const Value& tier) {
               const int64_t goal = tier["targetMoney"].toInt(),
                             paidTotal = currentInfo()["chargeMoney"].toInt();
               row.setText("Text_words", "累积充值" + fullCountText(goal) + "元可得:", 220);
               // The paid sum is cut at the goal: 80 paid for a goal of 50 shows 50/50, and 30
               // paid shows 30/50.
               row.setText("Text_progress",
                           fullCountText(std::min(paidTotal, goal)) + "/" + fullCountText(goal));
               row.fillPanel("Panel_items", "Panel_item", itemsOf(tier), showItem, 4);
               setClaimButton(row.part<Button>("Button_get"), stateFromStatus(tier),
                              [this, id = tier["id"]] { claimRewardById(id, PaymentTotal); },
                              {.notReached = "领取"});
             });
  }

  // One row for each amount, and one column for each number of days.
  void showBoxes(const Value& boxes) {
    // The sets drop duplicates and sort upwards, which fixes the order of the rows and columns
    // whatever order the boxes come in.
    std::set<int64_t> amounts, dayCounts;
    for (const Value& box : boxes) {
      amounts.insert(box["targetMoney"].toInt());
      dayCounts.insert(box["targetDay"].toInt());
    }
    // If there are more than three columns, they are narrower, and only the first three have a
    // title.
    constexpr float kColumnWidth = 116;
    // Up to three columns keep the full size. Four give a scale of 0.75 and a width of 87, and six
    // give 0.5 and 58. Without boxes the float division by zero gives infinity, and std::min keeps
    // the scale at 1.
    const float columnScale = std::min(1.f, 3 / float(dayCounts.size())),
                columnWidth = kColumnWidth * columnScale;
    fillAtPositions(
        *this, "Panel_titles", "Panel_title", firstFew(listOf(dayCounts), 3),
        [&](const Row& row, const Value& dayCount) {
          // Counts from the middle of all columns, even those without a title. Three columns give
          // -1, 0 and 1, so the shifts are -116, 0 and 116. Four give -1.5, -0.5 and 0.5 for the
          // three titles, so the shifts are -130.5, -43.5 and 43.5.
          const float columnsFromMiddle = float(row.index) - float(dayCounts.size() - 1) / 2;
          row.node.setPositionX(row.node.getPositionX() + columnWidth * columnsFromMiddle);
          row.setText("Text_title", "累计" + dayCount.toText() + "天", columnWidth - 6);
        });
    fillList("ListView_boxes", "Panel_line", listOf(amounts),
             [&](const Row& row, const Value& amount) {
               // Counts the days on which at least the amount of this row was paid. With 10, 60
               // and 30 paid on three days, the row for 30 shows 2.
               const auto reachedDayCount = std::ranges::count_if(
                   currentInfo()["everyDayChargeMoney"],
                   [&](const Value& paidAmount) { return paidAmount.toInt() >= amount.toInt(); });
               Value rowBoxes = Value::list();
               for (const int64_t dayCount : dayCounts) {
                 // A combination without a box gets an empty Value, so that the boxes after it
                 // stay in their columns. If the row has a box for 7 days but none for 3, its
                 // first cell is empty and the second holds the box.
                 const Value* box = std::ranges::find_if(boxes, [&](const Value& candidate) {
                   return candidate["targetMoney"] == amount && candidate["targetDay"] == dayCount;
                 });
                 rowBoxes.push(box == boxes.end() ? Value() : *box);
               }
               row.setText("Text_money", amount.toText() + "元");
               row.setText("Text_days", "已累计" + fullCountText(reachedDayCount) + "天");
               // Uses the same scale as the column width, so that the boxes fit under the shifted
               // titles.
               row.part("Panel_box").setScale(columnScale);
               row.fillPanel(
                   "Panel_boxes", "Panel_box", rowBoxes,
                   [this](const Row& cell, const Value& box) { fillBox(cell, box); }, 0);
             });
  }
  // Keeps the ascending order of the set, on which the columns of showBoxes() depend.
  static Value listOf(const std::set<int64_t>& numbers) {
    Value list = Value::list();
    for (const int64_t number : numbers) list.push(number);
    return list;
  }

  void fillBox(const Row& cell, const Value& box) {
    const AwardState state = stateFromStatus(box);
    const int shownItemId = int(box["showId"].toInt());
    // An empty Value from showBoxes() hides the cell, which still takes up its column.
    cell.node.setVisible(bool(box));
    cell.setShown("Image_rays", state == AwardState::Claimable);
    cell.setShown("Image_taken", state == AwardState::Claimed);
    cell.setShown("Panel_bubble", shownItemId > 0);
    // The three turns of the box add up to 0 degrees, so it stands straight again before the pause
    // and doesn't drift from round to round.
    if (state == AwardState::Claimable) {
      cell.part("Image_rays").runAction(repeatForever(rotateBy(8, 360)));
      cell.part("Image_box")
          .runAction(repeatForever(
              sequence(rotateBy(0.1, 6), rotateBy(0.2, -12), rotateBy(0.1, 6), wait(1.2))));
    }
    if (shownItemId > 0) {
      cell.setText("Text_bubble", bubbleText(shownItemId), 106);
      Node& bubble = cell.part("Panel_bubble");
      bubble.setScale(0.1f);
      // One round takes 8.35 seconds: the bubble grows past its size to 1.1, settles at 1 after
      // 0.85 seconds, stays for 5, shrinks in 0.5 and stays away for 2.
      bubble.runAction(repeatForever(
          sequence(together(scaleTo(0.5, 1.1f), fadeIn(0.5)), scaleTo(0.2, 0.85f), scaleTo(0.15, 1),
                   wait(5), together(scaleTo(0.5, 0.01f), fadeOut(0.5)), wait(2))));
    }
    // A claimable box is claimed by the tap, and in another state the tap shows the content. The
    // lambda keeps the node instead of the Row, since showContent() needs the position of the box
    // at the time of the tap.
    cell.click([this, box, state, &node = cell.node] {
      if (state == AwardState::Claimable) return claimRewardById(box["id"], PaymentDays);
      showContent(node, itemsOf(box));
    });
  }

  // Converts the middle of the top edge of the box through world space into the space of the
  // popup's parent, because the two nodes lie in different parts of the tree.
  void showContent(const Node& boxNode, const Value& items) {
    Node& popup = part("Panel_inside");
    const Vec2 boxTopPosition = popup.getParent()->convertToNodeSpace(boxNode.convertToWorldSpace(
        {boxNode.getContentSize().width / 2, boxNode.getContentSize().height}));
    const Size popupSize = popup.getContentSize(), parentSize = popup.getParent()->getContentSize();
    // Keeps the popup inside its parent. With a width of 200 in a parent of 600, the middle stays
    // between 100 and 500. std::clamp needs a popup that isn't wider than its parent. Vertically
    // the popup sits above the box unless its top edge would leave the parent.
    popup.setPosition(
        std::clamp(boxTopPosition.x, popupSize.width / 2, parentSize.width - popupSize.width / 2),
        std::min(boxTopPosition.y + popupSize.height / 2,
                 parentSize.height - popupSize.height / 2));
    fillPanel("Panel_inside", "Panel_item", items, showItem, 6);
    setShown("Panel_peek", true);
  }

  void claimRewardById(const Value& rewardId, RewardKind rewardKind) {
    claimReward(
        "active_charge_continue_award", {{"awardId", rewardId}, {"awardType", int(rewardKind)}},
        [](Value& info, const Value& reply) {
          // The reply names the list, the reward and the new status, so the change doesn't depend
          // on what the page shows by then. stateFromStatus() later turns that status into the
          // state.
          setFieldById(
              info.at(reply["awardType"] == int(PaymentTotal) ? "awardInfo" : "dayAwardInfo"),
              {"id", reply["awardId"]}, {"status", reply["status"]});
        });
  }
};

}  // namespace

REGISTER_ACTIVITY(54, LCFL, "连续充值");
