// The daily tasks of the secret sea. They give wish coins, and there is another reward for each
// stage of coins.
#include "engine/ui/Button.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/data/TaskBoard.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/hall2/script/utils/Awards.h"
#include "module/kelpora/script/zones/ZoneWindow.h"
#include "module/kelpora/script/zones/nvwa/Beads.h"
#include "module/kelpora/script/zones/nvwa/SecretSea.h"
#include "module/public/script/mvc/Copies.h"

namespace {

constexpr const char* kTasks = "nuwa_task_info";
// Null until the first reply is stored, which takeClaim() checks before it changes anything.
const Value& known() { return data().zones.get(kTasks); }

// Stores the tasks, and requests the new ones after midnight.
void keepTasks(Room& room, const Value& reply) {
  // Tags the timer, so that the next reply can find and stop it.
  constexpr int kNextDay = 7306;
  Value tasks = reply;
  // The tasks are put in order once, when they are stored, and the page lists them as they stand.
  tasks.set("taskInfo", orderedTasks(reply["taskInfo"]));
  data().zones.set(kTasks, tasks);
  // Each reply starts a timer of its own. Without this stop, several would run at once, and each
  // would send a request at midnight.
  room.stopActionByTag(kNextDay);
  // The extra second puts the request after midnight and not right on it: ten seconds before the
  // new day, the wait is eleven. The reply to that request comes back here and starts the timer
  // for the following day.
  room.runAction(sequence(wait(double(secondsToNextDay() + 1)), call([] { cmd(kTasks); })),
                 kNextDay);
}

// Serves three different replies, so it takes over only the parts that a reply has.
void takeClaim(Room&, const Value& reply) {
  if (resultCode(reply) != 0 || known().isNull()) return;
  Value tasks = known();
  if (reply.has("curWishCoin")) tasks.set("curWishCoin", reply["curWishCoin"]);
  for (const Value& id : reply["taskIds"]) finishTask(tasks.at("taskInfo"), id);
  // A sum is added only if it isn't in the list yet, so a repeated reply leaves no duplicates.
  for (const Value& sum : reply["wishSums"])
    if (!tasks["receiveWishSum"].contains(sum)) tasks.at("receiveWishSum").push(sum);
  data().zones.set(kTasks, tasks);
}

// A completed task brings no new list along here; it only makes the client request the tasks
// again.
const bool handlers =
    Room::addHandlers({{kTasks, keepTasks},
                       {"nuwa_task_award", takeClaim},
                       {"nuwa_task_total_award", takeClaim},
                       {"nuwa_spirit_compound", takeClaim},
                       {"nuwa_task_complete", [](Room&, const Value&) { cmd(kTasks); }}});

// Whether the player has enough coins for a stage that he hasn't claimed.
bool hasStage() {
  // With 120 coins, stages at 50, 100 and 200 and only 50 claimed, the stage at 100 makes this
  // true. A stage without "wishSum" is skipped.
  return std::ranges::any_of(known()["taskTotalInfo"], [](const Value& stage) {
    return stage.has("wishSum") && stage["wishSum"].toInt() <= known()["curWishCoin"].toInt() &&
           !known()["receiveWishSum"].contains(stage["wishSum"]);
  });
}

// How full the bar is, in percent. All stages have the same length on it, however many coins they
// need.
float reached(const Value& stages, int64_t coins) {
  // With stages at 100, 300 and 600 and 200 coins, the first stage is full and the second is half
  // full, which gives 100 / 3 * 1.5 = 50. The stages must come in ascending order, because the
  // search ends at the first one that isn't reached.
  int64_t before = 0;
  for (size_t i = 0; i < stages.size(); ++i) {
    const int64_t sum = stages[i]["wishSum"].toInt();
    if (coins < sum)
      return 100.f / float(stages.size()) *
             (float(i) + float(coins - before) / float(sum - before));
    before = sum;
  }
  // Here the coins reach the last stage, or there is no stage at all, and then the bar stays
  // empty.
  return stages.empty() ? 0 : 100;
}

class WishTasks : public ZonePage {
 public:
  WishTasks() : ZonePage("kelpora/res/zones/nvwa/Tasks.csb", kTasks) {}

 private:
  void build() override {
    click("Button_rule", SoundCue::Open, [] { showZoneRules("WishTasksRule"); });
    click("But_yiJianGet", SoundCue::Open, [this] { trade({.request = "nuwa_task_total_award"}); });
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
    fillPlaced(*this, "Panel_base", "Panel_awardBase", stages, [&](Row row, const Value& stage) {
      const Value& sum = stage["wishSum"];
      // Puts each reward at the end of its section, where reached() has the bar arrive: a width of
      // 600 and three stages give 200, 400 and 600.
      row.node.setPositionX(width / float(stages.size()) * float(row.index + 1));
      showItem(row, {{"growId", stage["growId"]}, {"value", stage["growVlaue"]}});
      row.setText("Text_word", sum);
      row.setShown("Image_vip", stage["vipAddition"].toBool());
      // The mark needs both enough coins and the claimed sum in the list.
      row.setShown("Image_getOk", coins >= sum.toInt() && info()["receiveWishSum"].contains(sum));
    });
    setEnabled("But_yiJianGet", hasStage());
    setShown("Skeleton_ready", hasStage());
  }

  void showTask(const Row& row, const Value& task) {
    constexpr int kTimed = 6, kMinute = 60, kMost = 4;
    // Timed tasks count seconds but are shown in minutes, rounded down: 150 of 600 seconds become
    // 2 of 10.
    const int unit = task["taskType"] == kTimed ? kMinute : 1;
    const int64_t done = task["curProgress"].toInt() / unit,
                  goal = task["totalProgress"].toInt() / unit;
    row.setText("Text_desc", task["name"], 300);
    row.setText("Text_word", progressText(done, goal), 280);
    // Comparing first also covers a goal of 0, which gives a full bar and no division by zero.
    row.part<LoadingBar>("LoadingBar_2")
        .setPercent(done >= goal ? 100 : 100 * float(done) / float(goal));
    row.fillPanel("Panel_items", "Panel_item", firstFew(itemsOf(task), kMost), showItem, 4);
    auto& button = row.part<Button>("Button_get");
    // The id is captured by value, since the button is pressed after `task` has gone out of scope.
    claimButton(button, taskState(task), [this, id = task["taskId"]] {
      trade({.request = "nuwa_task_award", .record = {{"taskId", id}}});
    });
    button.setActsWhenPressed(true);
  }
};
const bool tasks =
    addZonePage<WishTasks>("popupNvWaSecretSea", {3, "特权福利", canClaimWishes, "", 406});

}  // namespace

bool canClaimWishes() { return hasClaimable(known()["taskInfo"]) || hasStage(); }
