// Players with a high VIP level get a minimum amount of gold each day. This window shows once what
// was added. Other players see which level they need.
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"

namespace {

// Chooses between two panels by the push flag in the player's replenishGoldInfo: one lists how
// today's gold was made up, the other names the level to reach. Both take the daily minimum from
// the member table through minDailyGold. The record is cleared once the panel is filled, so it
// serves for one opening only.
constexpr int kMaxVipLevel = 12;

// An amount of 0 or less means that the level has no daily minimum. showNeededVipLevel relies on
// this.
int64_t minDailyGold(int vipLevel) {
  return data().csv.getMember(vipLevel)["replenishGold"].toInt();
}

class PrivilegeGold : public ViewBase {
 public:
  PrivilegeGold() : ViewBase("hall2/res/privilegeGold/privilegeGoldLayer.csb") {}

 protected:
  void onCreate() override {
    const Value info = data().player.getPlayer()["replenishGoldInfo"];
    const bool wasGoldAdded = info["push"].toBool();
    setShown("Panel_canGet", wasGoldAdded);
    setShown("Panel_noGet", !wasGoldAdded);
    wasGoldAdded ? showAddedGold(info) : showNeededVipLevel();
    // Must stay after the panel is filled. If the window is opened again before a new record
    // comes, it takes the other branch.
    data().player.setPlayer({{"replenishGoldInfo", {}}});
    closeBy("But_get");
    click("But_rule", SoundCue::Open, [] { showRules(rules()); });
  }

 private:
  void showAddedGold(const Value& info) {
    const int vipLevel = data().player.getMemberInfo().level;
    setText("Text_words", textf("会员%d每日补足金币至", vipLevel) +
                              amountText(minDailyGold(vipLevel), kNoDecimalsAmountStyle));
    // The window shows the value of the kinds 1 and 2 separately.
    int64_t totalItemValue = 0, valueByKind[3] = {};
    // The two lists belong together by index. If their lengths differ, the surplus entries of the
    // longer one are ignored.
    for (size_t i = 0; i < info["propValue"].size() && i < info["propType"].size(); ++i) {
      const int64_t goldValue = info["propValue"][i].toInt(),
                    itemKind = info["propType"][i].toInt();
      totalItemValue += goldValue;
      // Other kinds count only towards the total. Values 100, 50 and 30 of kinds 1, 2 and 5 give a
      // total of 180 and the parts 100 + 50. The test also keeps the index inside the array.
      if (itemKind == 1 || itemKind == 2) valueByKind[itemKind] += goldValue;
    }
    // Only the row for the items has parts, and so only that row gets a button to show or hide
    // them.
    const Value rows = Value::list({{{"name", "昨日剩余金币"}, {"gold", info["originalGold"]}},
                                    {{"name", "道具价值"},
                                     {"gold", totalItemValue},
                                     {"parts", "其中 " + std::to_string(valueByKind[1]) + " + " +
                                                   std::to_string(valueByKind[2])}},
                                    {{"name", "今日补足"}, {"gold", info["replenishGold"]}},
                                    {{"name", "当前金币"}, {"gold", info["gold"]}}});
    fillPanel(
        "Panel_rows", "Panel_row", rows,
        [](const Row& row, const Value& record) {
          row.setText("Text_name", record["name"]);
          row.setText("Text_parts", record["parts"].toText());
          row.setShown("But_wenHao", record.has("parts"));
          row.click("But_wenHao", SoundCue::Open,
                    [row] { row.setShown("Text_parts", !row.part("Text_parts").isVisible()); });
          // A negative amount is shown as x0.
          row.setText("Text_gold",
                      "x" + std::to_string(std::max<int64_t>(0, record["gold"].toInt())));
        },
        8);
  }

  void showNeededVipLevel() {
    // Finds the lowest level with a daily minimum: if levels 1 to 3 have 0 and level 4 has
    // 500,000, it stops at 4. If no level has one, it stops at 13, which is never looked up
    // because the range is tested first.
    int neededVipLevel = 1;
    while (neededVipLevel <= kMaxVipLevel && minDailyGold(neededVipLevel) <= 0) ++neededVipLevel;
    const bool isLevelFound = neededVipLevel <= kMaxVipLevel;
    // If the table has no such level, shows level 4 and 500,000 gold.
    setText("Text_invitation",
            textf("您当前为会员%d\n升级至会员%d\n每日首次登录可补足金币至",
                  data().player.getMemberInfo().level, isLevelFound ? neededVipLevel : 4) +
                amountText(isLevelFound ? minDailyGold(neededVipLevel) : 500'000,
                           kNoDecimalsAmountStyle));
  }

  // These amounts are fixed text. They don't follow the member table, so a change there has to be
  // repeated here.
  static std::vector<std::string> rules() {
    return {
        "特权等级越高，每日补足额度越高。", "每日首次登录时，会进行特权补足。",
        "补足金币时，会先算入昨日的剩余金币和道具价值。",
        "特权补足金额度为:\n     (1)特权4：补足金50万\n     (2)特权5：补足金70万\n"
        "     (3)特权6：补足金100万\n     (4)特权7：补足金150万\n     (5)特权8：补足金300万\n"
        "     (6)特权9：补足金450万\n     (7)特权10：补足金700万\n     (8)特权11：补足金1000万\n"
        "     (9)特权12：补足金1500万"};
  }
};

}  // namespace

REGISTER_VIEW(PrivilegeGold);
