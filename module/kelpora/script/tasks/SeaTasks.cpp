// The voyage tasks: five boards of tasks, chests for the activity points of the day, and a lottery
// that is paid with voyage points. The window opens over a room and over the room selection.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/component/RunningLight.h"
#include "module/hall2/script/data/SeaTaskData.h"
#include "module/hall2/script/kit.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/TableRows.h"
#include "module/kelpora/script/utils/ZoneEntry.h"
#include "module/sdk/VQSDK.h"

namespace {

constexpr int kVoyagePoints = 1001037;

class PopupMaritimeMission : public ViewBase {
 public:
  PopupMaritimeMission() : ViewBase("kelpora/res/tasks/Voyage.csb") {}

 private:
  void onCreate() override {
    observe(data().seaTasks.changed, [this] { refresh(); });
    setTabs({"Button_daily", "Button_day", "Button_week", "Button_achieved", "Button_master"},
            [this](size_t tab) {
              board_ = int(tab) + 1;
              refresh();
            });
    click("Button_all", SoundCue::Open, [this] { claimReward(kAllTasks); });
    click("Button_draw", SoundCue::Open, [this] { drawLots(); });
    fillPanel(
        "Panel_prizes", "Panel_prize", table_["prizes"],
        [this](const Row& row, const Value& prize) {
          showItem(row, prize);
          lights_.push_back({prize["id"], &row.part("Image_flash")});
        },
        12);
    load(*this, "sea_task_info");
    observe(vqsdk().gameMessage, [](const Message& message) {
      constexpr std::string_view kTaskMessages[] = {"sea_task_red_point", "charge_notify",
                                                    "push_vip_info"};
      if (std::ranges::count(kTaskMessages, message.name)) cmd("sea_task_info");
    });
    // New tasks begin at midnight.
    performWithDelay([] { cmd("sea_task_info"); }, double(secondsToNextDay() + 1));
  }

  // --- Tasks ---
  void refresh() {
    const SeaTaskData& sea = data().seaTasks;
    const bool isMaster = board_ == SeaTaskData::Master;
    fillList("ListView_tasks", "Panel_task", sea.board(board_),
             [this](const Row& row, const Value& task) { fill(row, task); });
    setShown("Text_none", sea.board(board_).empty());
    setShown("Panel_chests", !isMaster);
    setShown("Panel_draw", isMaster);
    setText("Text_points", "航海积分 " + amountText(sea.points));
    setText("Text_achievement", "成就点 " + amountText(sea.achievement));
    const Value& info = sea.getMaritimeMissionInfo();
    setText("Text_activity", "今日活跃\n" + std::to_string(info["seaDayActivity"].toInt()));
    setText("Button_draw",
            "抽奖 " + std::to_string(info["lotteryAwardPlateCost"].toInt()) + "积分");
    fillPanel(
        "Panel_boxes", "Panel_box", info["activityBox"],
        [this](const Row& row, const Value& box) { fillBox(row, box); }, 26);
  }

  void fill(const Row& row, const Value& task) {
    const int id = int(task["taskId"].toInt());
    const Value* found = std::ranges::find(
        table_["tasks"], id, [](const Value& entry) { return int(entry["id"].toInt()); });
    const Value details = found == table_["tasks"].end() ? Value() : *found;
    claimRow(row,
             details["name"].toText("航海任务") + "\n" +
                 progressText(task["curProgress"].toInt(), task["totalProgress"].toInt()),
             withState(task, task["isComplete"].toBool()), [this, id] { claimReward(id); });
    const int zone =
        tables().zones.ofTask(int(details["type"].toInt()), int(details["subtype"].toInt()));
    if (taskState(task) != AwardState::NotReached || !zone || Room::current()) return;
    auto& button = row.part<Button>("Button_receive");
    button.setText("前往");
    button.setEnabled(true);
    setButtonColor(button, ButtonColor::Green);
    row.click("Button_receive", SoundCue::Open, [this, zone] { enterZone(*this, zone); });
  }

  static constexpr int kAllTasks = -1;
  void claimReward(int id) {
    claim(*this, "sea_task_reward", {{"category", board_}, {"taskId", id}});
  }

  // --- Chests ---
  void fillBox(const Row& row, const Value& box) {
    const int64_t neededActivity = box["needSeaDayActivity"].toInt();
    const bool isClaimed = box["alreadyGetAward"].toBool();
    const bool isClaimable =
        !isClaimed &&
        neededActivity <= data().seaTasks.getMaritimeMissionInfo()["seaDayActivity"].toInt();
    row.setText("Text_need", isClaimed ? "已领取" : std::to_string(neededActivity));
    row.part("Node_chest").setGrey(!isClaimable);
    setRedDot(row.part("Button_box"), isClaimable);
    row.click("Button_box", SoundCue::Open, [=, this, id = box["boxId"]] {
      if (isClaimable) return claim(*this, "sea_task_activity_box_reward", {{"boxId", id}});
      newTip(isClaimed ? "奖励已领取" : "活跃度达到" + std::to_string(neededActivity) + "可领取");
    });
  }

  // --- The draw ---
  void drawLots() {
    if (!data().seaTasks.findMaritimeMissionTaskIsCanChou()) return newTip("航海积分不足");
    askForDraw(*this, {.request = "sea_task_lottery", .items = wonWithoutPoints},
               [this](const Value& reply, const HeldPrizes& won) {
                 setEnabled("Button_draw", false);
                 runLight(*this, {.lights = lights_,
                                  .won = reply["lotteryId"],
                                  .prizes = won,
                                  .ended = [this] { setEnabled("Button_draw", true); }});
               });
  }

  static Value wonWithoutPoints(const Value& reply) {
    Value won = Value::list();
    for (const Value& item : wonItems(reply))
      if (item["growId"] != kVoyagePoints) won.push(item);
    return won;
  }

  const Value table_ = readTable("voyage");
  std::vector<LightRun::Light> lights_;  // one for each prize
  int board_ = SeaTaskData::Daily;
};
REGISTER_POPUP("popupMaritimeMission", PopupMaritimeMission);

// --- A reminder of the items that are deleted at midnight ---

void remind(Room&, const Value& notice) {
  constexpr int kMidnightNotice = 1;
  constexpr double kTipSeconds = 5;
  if (notice["noticeId"] != kMidnightNotice) return;
  const auto owns = [](int growId) { return data().player.grow(growId) > 0; };
  const bool hasConches = owns(Grow::KVOR_CONCH_ID);
  const bool hasColours = owns(Grow::COLOR_CLUB_ID) || owns(Grow::COLOR_DIAMOND_ID) ||
                          owns(Grow::COLOR_HEART_ID) || owns(Grow::COLOR_SPIDER_ID) ||
                          owns(Grow::COLOR_CROWN_ID);
  if (hasConches || hasColours)
    newTip(std::string("您的") + (hasColours ? "花色" : "") +
               (hasColours && hasConches ? "/" : "") + (hasConches ? "海螺" : "") +
               "将在0点清空，请及时兑换！",
           kTipSeconds);
}
const bool reminder = Room::addHandlers({{"notice_boradcast", remind}});

}  // namespace
