// The day's tasks bring wish coins, and enough of them bring more: a stage after the other.
#include "engine/ui/Button.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/zones/ZoneWindow.h"
#include "module/kelpora/script/zones/nvwa/Beads.h"

namespace {

void takeClaim(Room&, const Value& reply) {
  if (codeOf(reply) == 0) data().zones.changeNWMHTQFLTaskInfo(reply);
}

const bool news =
    Room::hears({{"nuwa_task_award", takeClaim},
                 {"nuwa_task_total_award", takeClaim},
                 {"nuwa_spirit_compound", takeClaim},
                 {"nuwa_task_complete", [](Room&, const Value&) { cmd("nuwa_task_info"); }}});

bool canClaim() { return data().zones.hasWishTask() || data().zones.hasWishStage(); }

// Each stage has the same part of the bar, however many coins it takes.
float reached(const Value& stages, int64_t coins) {
  int64_t before = 0;
  for (size_t i = 0; i < stages.size(); ++i) {
    const int64_t sum = stages[i]["wishSum"].toInt();
    if (coins < sum)
      return 100.f / float(stages.size()) *
             (float(i) + float(coins - before) / float(sum - before));
    before = sum;
  }
  return stages.empty() ? 0 : 100;
}

class WishTasks : public ZonePage {
 public:
  WishTasks() : ZonePage("kelpora/res/zones/nvwa/Tasks.csb") {}

 private:
  static const Value& info() { return data().zones.getNWMHTQFLInfoMsg(); }

  void build() override {
    load(*this, "nuwa_task_info");
    click("Button_rule", Cue::Open, [] {
      showRules({"完成许愿任务后可获得许愿值，根据许愿值可领取各档奖励。", "许愿值每日0:00清空。",
                 "许愿任务的进度每日0:00会进行重置。",
                 "会员奖励加成如下：会员1-2奖励加成x1.2、会员3-4奖励加成x1.4、会员5-6将加成x1.6、"
                 "会员7-12奖励加成x2。"});
    });
    click("But_yiJianGet", Cue::Open, [this] { deal({.request = "nuwa_task_total_award"}); });
  }

  void show() override {
    showBeads(*this);
    fillList("ListView_tasks", "Panel_taskItem", info()["taskInfo"],
             [this](Row row, const Value& task) { showTask(row, task); });
    const int64_t coins = info()["curWishCoin"].toInt();
    setText("Text_word2", "许愿值：" + std::to_string(coins), 170);
    const bool isMember = data().player.grow(Grow::VIP) > 0;
    setText("Text_word3", "会员加成：x" + (isMember ? info()["vipRatio"].toText("1") : "1"));
    const Value& stages = info()["taskTotalInfo"];
    part<LoadingBar>("LoadingBar_1").setPercent(reached(stages, coins));
    const float width = part("Panel_base").getContentSize().width;
    fillPanel("Panel_base", "Panel_awardBase", stages, [&](Row row, const Value& stage) {
      const Value& sum = stage["wishSum"];
      row.node.setPositionX(width / float(stages.size()) * float(row.index + 1));
      showItem(row, {{"growId", stage["growId"]}, {"value", stage["growVlaue"]}});
      row.setText("Text_word", sum);
      row.setShown("Image_vip", stage["vipAddition"].toBool());
      row.setShown("Image_getOk", coins >= sum.toInt() && info()["receiveWishSum"].contains(sum));
    });
    setEnabled("But_yiJianGet", data().zones.hasWishStage());
    setShown("Skeleton_ready", data().zones.hasWishStage());
  }

  void showTask(const Row& row, const Value& task) {
    constexpr int kTimed = 6, kMinute = 60, kMost = 4;
    const int unit = task["taskType"] == kTimed ? kMinute : 1;
    const int64_t done = task["curProgress"].toInt() / unit,
                  goal = task["totalProgress"].toInt() / unit;
    row.setText("Text_desc", task["name"], 300);
    row.setText("Text_word", progressText(done, goal), 280);
    row.part<LoadingBar>("LoadingBar_2")
        .setPercent(done >= goal ? 100 : 100 * float(done) / float(goal));
    row.fillPanel("Panel_items", "Panel_item", firstFew(itemsOf(task), kMost), showItem, 4);
    auto& button = row.part<Button>("Button_get");
    claimButton(button, taskState(task), [this, id = task["taskId"]] {
      deal({.request = "nuwa_task_award", .record = {{"taskId", id}}});
    });
    button.setActsWhenPressed(true);
  }
};
const bool tasks = addZonePage<WishTasks>("popupNvWaSecretSea", {3, "特权福利", canClaim, "", 406});

}  // namespace
