// Rewards for the total of all payments during the activity, and boxes for payments on several
// days. A tap on a closed box shows its content.
#include <set>

#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

// The server's numbers begin with 2.
AwardState tierState(const Value& tier) { return AwardState(tier["status"].toInt() - 2); }
bool hasClaimableAward(const Value& tiers) {
  return std::ranges::any_of(
      tiers, [](const Value& tier) { return tierState(tier) == AwardState::Claimable; });
}

std::string bubbleText(int growId) {
  const ItemKind kind = data().csv.getKind(growId);
  return (kind == ItemKind::Wing        ? "翅膀-"
          : kind == ItemKind::Cannon    ? "炮台-"
          : kind == ItemKind::HeadFrame ? "头像框-"
                                        : "") +
         data().csv.getItem(growId)["name"].toText();
}

class LCFL : public ActivityPage {
 public:
  LCFL()
      : ActivityPage({.layout = "hall2/res/Activity/new/LCFL/LCFL.csb",
                      .request = "active_charge_continue_info",
                      .keptIfMissing = {"chargeMoney", "awardInfo", "dayAwardInfo"}}) {}

 private:
  enum Kind { Whole = 1, Daily };

  void show(const Value& info) override {
    showPeriod("Text_time");
    setText("Text_today", "今日已充值" + info["curDayChargeMoney"].toText("0") + "元");
    click("Button_rules", SoundCue::Open, [] { showActivityRules("chargeContinue"); });
    click("Panel_peek", SoundCue::None, [this] { setShown("Panel_peek", false); });
    showTiers(info["awardInfo"]);
    showBoxes(info["dayAwardInfo"]);
    setEntryRedDot(hasClaimableAward(info["awardInfo"]) || hasClaimableAward(info["dayAwardInfo"]));
  }

  void showTiers(const Value& tiers) {
    std::vector<Value> sorted(tiers.begin(), tiers.end());
    std::ranges::stable_sort(sorted, {}, [](const Value& tier) {
      const AwardState state = tierState(tier);
      return std::tuple(state == AwardState::Claimed, state != AwardState::Claimable,
                        tier["targetMoney"].toInt());
    });
    fillList("ListView_tiers", "Panel_tier", sorted, [this](const Row& row, const Value& tier) {
      const int64_t goal = tier["targetMoney"].toInt(), charged = info()["chargeMoney"].toInt();
      row.setText("Text_words", "累积充值" + allDigits(goal) + "元可得:", 220);
      row.setText("Text_progress", allDigits(std::min(charged, goal)) + "/" + allDigits(goal));
      row.fillPanel("Panel_items", "Panel_item", itemsOf(tier), showItem, 4);
      setClaimButton(row.part<Button>("Button_get"), tierState(tier),
                     [this, id = tier["id"]] { claimTier(id, Whole); }, {.notReached = "领取"});
    });
  }

  // One row for each amount, and one column for each number of days.
  void showBoxes(const Value& boxes) {
    std::set<int64_t> amounts, days;
    for (const Value& box : boxes) {
      amounts.insert(box["targetMoney"].toInt());
      days.insert(box["targetDay"].toInt());
    }
    // If there are more than three columns, they are scaled down to fit.
    constexpr float kColumnWidth = 126;
    const float scale = std::min(1.f, 3 / float(days.size()));
    fillPanel(
        "Panel_titles", "Text_title", listOf(days),
        [](const Row& row, const Value& day) {
          if (auto* title = dynamic_cast<Label*>(&row.node); title && row.index < 3)
            title->setText("累计" + day.toText() + "天");
        },
        kColumnWidth * (scale - 1));
    fillList("ListView_boxes", "Panel_line", listOf(amounts),
             [&](const Row& row, const Value& amount) {
               const auto reachedDays = std::ranges::count_if(
                   info()["everyDayChargeMoney"],
                   [&](const Value& day) { return day.toInt() >= amount.toInt(); });
               Value rowBoxes = Value::list();
               for (const int64_t day : days) {
                 const Value* box = std::ranges::find_if(boxes, [&](const Value& candidate) {
                   return candidate["targetMoney"] == amount && candidate["targetDay"] == day;
                 });
                 rowBoxes.push(box == boxes.end() ? Value() : *box);
               }
               row.setText("Text_money", amount.toText() + "元");
               row.setText("Text_days", "已累计" + allDigits(reachedDays) + "天");
               row.part("Panel_box").setScale(scale);
               row.fillPanel(
                   "Panel_boxes", "Panel_box", rowBoxes,
                   [this](const Row& cell, const Value& box) { fillBox(cell, box); }, 0);
             });
  }
  static Value listOf(const std::set<int64_t>& numbers) {
    Value list = Value::list();
    for (const int64_t number : numbers) list.push(number);
    return list;
  }

  void fillBox(const Row& cell, const Value& box) {
    const AwardState state = tierState(box);
    const int shownItemId = int(box["showId"].toInt());
    cell.node.setVisible(bool(box));
    cell.setShown("Image_rays", state == AwardState::Claimable);
    cell.setShown("Image_taken", state == AwardState::Claimed);
    cell.setShown("Panel_bubble", shownItemId > 0);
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
      bubble.runAction(repeatForever(sequence(spawn(scaleTo(0.5, 1.1f), fadeIn(0.5)),
                                              scaleTo(0.2, 0.85f), scaleTo(0.15, 1), wait(5),
                                              spawn(scaleTo(0.5, 0.01f), fadeOut(0.5)), wait(2))));
    }
    cell.click([this, box, state, &node = cell.node] {
      if (state == AwardState::Claimable) return claimTier(box["id"], Daily);
      showContent(node, itemsOf(box));
    });
  }

  void showContent(const Node& box, const Value& items) {
    Node& popup = part("Panel_inside");
    const Vec2 position = popup.getParent()->convertToNodeSpace(
        box.convertToWorldSpace({box.getContentSize().width / 2, box.getContentSize().height}));
    const Size size = popup.getContentSize(), parentSize = popup.getParent()->getContentSize();
    popup.setPosition(std::clamp(position.x, size.width / 2, parentSize.width - size.width / 2),
                      std::min(position.y + size.height / 2, parentSize.height - size.height / 2));
    fillPanel("Panel_inside", "Panel_item", items, showItem, 6);
    setShown("Panel_peek", true);
  }

  void claimTier(const Value& id, Kind kind) {
    claimReward("active_charge_continue_award", {{"awardId", id}, {"awardType", int(kind)}},
                [](Value& info, const Value& reply) {
                  setFieldById(
                      info.at(reply["awardType"] == int(Whole) ? "awardInfo" : "dayAwardInfo"),
                      {"id", reply["awardId"]}, {"status", reply["status"]});
                });
  }
};

}  // namespace

REGISTER_ACTIVITY(54, LCFL, "连续充值");
