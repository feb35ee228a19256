// The daily tasks of the secret sea. They give wish coins, and there is another reward for each
// stage of coins.
#include "engine/ui/Button.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/data/TaskBoard.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/zones/ZoneWindow.h"
#include "module/kelpora/script/zones/nvwa/Beads.h"
#include "module/kelpora/script/zones/nvwa/SecretSea.h"
#include "module/public/script/mvc/Copies.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

constexpr const char* kTasksRequest = "nuwa_task_info";
// Holds null before the first reply, so applyClaim() tests for that. The page, the red dot and the
// claim checks read this one record.
const Value& storedTasks() { return data().zoneRecords.get(kTasksRequest); }

void storeTasks(Room&, const Value& reply) {
  Value tasks = reply;
  // Replaces the server's list by the ordered one before storing, so show() needs no sorting of
  // its own.
  tasks.set("taskInfo", orderedTasks(reply["taskInfo"]));
  data().zoneRecords.set(kTasksRequest, tasks);
}

// Stores what was claimed. The coins that a stage needs, its "wishSum", also identify it.
void applyClaim(Room&, const Value& reply) {
  // A failed claim changes nothing, and without stored tasks there is nothing to update.
  if (resultCode(reply) != 0 || storedTasks().isNull()) return;
  Value tasks = storedTasks();
  // Not each of the replies handled here has to carry the coins. Without this check, the known
  // number would be overwritten with nothing.
  if (reply.has("curWishCoin")) tasks.set("curWishCoin", reply["curWishCoin"]);
  // Changes the stored tasks directly, so a claim shows up without requesting the whole list
  // again.
  for (const Value& id : reply["taskIds"]) markTaskClaimed(tasks.at("taskInfo"), id);
  // The list works as a set: a stage already in it isn't pushed a second time.
  for (const Value& wishSum : reply["wishSums"])
    if (!tasks["receiveWishSum"].contains(wishSum)) tasks.at("receiveWishSum").push(wishSum);
  data().zoneRecords.set(kTasksRequest, tasks);
}

// Fusing beads is handled like a claim, because its reply can change the coins and tasks too. The
// message about a completed task only triggers a new request, whose reply then goes through
// storeTasks().
const bool areHandlersAdded =
    Room::addHandlers({{kTasksRequest, storeTasks},
                       {"nuwa_task_award", applyClaim},
                       {"nuwa_task_total_award", applyClaim},
                       {"nuwa_spirit_compound", applyClaim},
                       {"nuwa_task_complete", [](Room&, const Value&) { cmd(kTasksRequest); }}});

// Whether the player has enough coins for a stage that he hasn't claimed.
bool hasClaimableStage() {
  // Looks for one stage that is both paid for and unclaimed. With 80 coins, stages at 20, 50 and
  // 100 and both 20 and 50 claimed, there is none, although two are reached.
  return std::ranges::any_of(storedTasks()["taskTotalInfo"], [](const Value& stage) {
    return stage.has("wishSum") &&
           stage["wishSum"].toInt() <= storedTasks()["curWishCoin"].toInt() &&
           !storedTasks()["receiveWishSum"].contains(stage["wishSum"]);
  });
}

// How full the bar is, in percent. All stages have the same length on it, however many coins they
// need.
float filledPercent(const Value& stages, int64_t wishCoins) {
  // Finds the first stage that isn't reached and adds the part of it that is done. With stages at
  // 20, 50, 100 and 200 and 80 coins, two sections are full and the third is at 30 of 50, so the
  // result is 25 * 2.6 = 65. This needs stages in ascending order.
  int64_t previousNeededCoins = 0;
  for (size_t i = 0; i < stages.size(); ++i) {
    const int64_t neededCoins = stages[i]["wishSum"].toInt();
    // The coins have reached the previous stage and not this one, so the difference used as the
    // divisor below is above zero.
    if (wishCoins < neededCoins)
      return 100.f / float(stages.size()) *
             (float(i) +
              float(wishCoins - previousNeededCoins) / float(neededCoins - previousNeededCoins));
    previousNeededCoins = neededCoins;
  }
  // Tells a bar without stages, which is empty, from one whose stages are all reached.
  return stages.empty() ? 0 : 100;
}

class WishTasks : public ZonePage {
 public:
  WishTasks() : ZonePage("kelpora/res/zones/nvwa/Tasks.csb", kTasksRequest) {}

 private:
  void build() override {
    click("Button_rule", SoundCue::Open, [] { showZoneRules("WishTasksRule"); });
    // Sends no ids: the server decides what is claimed, and its reply lists the tasks and stages
    // for applyClaim().
    click("But_yiJianGet", SoundCue::Open, [this] { trade({.request = "nuwa_task_total_award"}); });
  }

  void show() override {
    showBeads(*this);
    fillList("ListView_tasks", "Panel_taskItem", storedReply()["taskInfo"],
             [this](Row row, const Value& task) { showTask(row, task); });
    const int64_t wishCoins = storedReply()["curWishCoin"].toInt();
    setText("Text_word2", "许愿值：" + std::to_string(wishCoins), 170);
    const bool isVip = data().player.count(Grow::VIP) > 0;
    // The ratio from the server applies to members only; other players see a factor of 1.
    setText("Text_word3", "会员加成：x" + (isVip ? storedReply()["vipRatio"].toText("1") : "1"));
    const Value& stages = storedReply()["taskTotalInfo"];
    part<LoadingBar>("LoadingBar_1").setPercent(filledPercent(stages, wishCoins));
    const float width = part("Panel_base").getContentSize().width;
    fillAtPositions(
        *this, "Panel_base", "Panel_awardBase", stages, [&](Row row, const Value& stage) {
          const Value& neededCoins = stage["wishSum"];
          // The reward of stage i stands at (i + 1) / n of the width, the same point that
          // filledPercent() gives when its coins are reached. Changing one formula without the
          // other would shift the rewards against the bar.
          row.node.setPositionX(width / float(stages.size()) * float(row.index + 1));
          showItem(row, {{"growId", stage["growId"]}, {"value", stage["growVlaue"]}});
          row.setText("Text_word", neededCoins);
          row.setShown("Image_vip", stage["vipAddition"].toBool());
          // A reached stage that isn't claimed yet stays unmarked.
          row.setShown("Image_getOk", wishCoins >= neededCoins.toInt() &&
                                          storedReply()["receiveWishSum"].contains(neededCoins));
        });
    // Depends on the stages alone. A finished task is claimed with the button in its own row and
    // doesn't enable this one.
    setEnabled("But_yiJianGet", hasClaimableStage());
    setShown("Skeleton_ready", hasClaimableStage());
  }

  void showTask(const Row& row, const Value& task) {
    constexpr int kTimedTaskType = 6, kSecondsPerMinute = 60, kMaxItems = 4;
    // Tasks of the timed type report seconds, and both numbers are turned into whole minutes: 90
    // of 300 seconds read as 1 of 5, and the bar shows 20 percent.
    const int progressUnit = task["taskType"] == kTimedTaskType ? kSecondsPerMinute : 1;
    const int64_t progress = task["curProgress"].toInt() / progressUnit,
                  goal = task["totalProgress"].toInt() / progressUnit;
    row.setText("Text_desc", task["name"], 300);
    row.setText("Text_word", progressText(progress, goal), 280);
    // The division is reached only if progress is below the goal, so a goal of 0 can't get there.
    row.part<LoadingBar>("LoadingBar_2")
        .setPercent(progress >= goal ? 100 : 100 * float(progress) / float(goal));
    row.fillPanel("Panel_items", "Panel_item", firstFew(itemsOf(task), kMaxItems), showItem, 4);
    auto& button = row.part<Button>("Button_get");
    setClaimButton(button, taskState(task), [this, id = task["taskId"]] {
      trade({.request = "nuwa_task_award", .requestFields = {{"taskId", id}}});
    });
    button.setActsWhenPressed(true);
  }
};
const bool isPageAdded = addZonePage<WishTasks>(
    "popupNvWaSecretSea",
    {.order = 3, .title = "特权福利", .checkRedDot = canClaimTaskReward, .guideStep = 406});

}  // namespace

// Combines both kinds of rewards on the page, the single tasks and the stages of coins. It reads
// the stored record, so the zone's panel can ask while the window is closed.
bool canClaimTaskReward() {
  return hasClaimableTask(storedTasks()["taskInfo"]) || hasClaimableStage();
}
