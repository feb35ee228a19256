// The voyage tasks: five boards of tasks, chests for the activity points of the day, and a lottery
// that is paid with voyage points. The window opens over a room and over the room selection.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/component/RunningLight.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/SeaTaskData.h"
#include "module/kelpora/script/data/TableRows.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/room/ZoneEntry.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/sdk/VQSDK.h"

namespace {

// A view of data().seaTasks: the tabs only choose the board, and refresh() draws it again after
// each change of the data. Claims and draws are requests to the server, so the window doesn't
// change points or task states itself. The prizes are the exception to the redrawing: they come
// from a local table and are filled once.
class PopupMaritimeMission : public ViewBase {
 public:
  PopupMaritimeMission() : ViewBase("kelpora/res/tasks/Voyage.csb") {}

 private:
  void onCreate() override {
    observe(data().seaTasks.changed, [this] { refresh(); });
    setTabs({"Button_daily", "Button_day", "Button_week", "Button_achieved", "Button_master"},
            [this](size_t tab) {
              // Tabs count from 0 and boards from 1, so the last tab, 4, selects board 5.
              boardNumber_ = int(tab) + 1;
              refresh();
            });
    click("Button_all", SoundCue::Open, [this] { claimReward(kAllTasks); });
    click("Button_draw", SoundCue::Open, [this] { drawPrize(); });
    // Stays out of refresh() because each filled row appends to `lights_`. A second pass would add
    // every prize twice.
    fillPanel(
        "Panel_prizes", "Panel_prize", voyageTable_["prizes"],
        [this](const Row& row, const Value& prize) {
          showItem(row, prize);
          lights_.push_back({prize["id"], &row.part("Image_flash")});
        },
        12);
    loadFromServer(*this, "sea_task_info");
    observe(vqsdk().onGameMessage, [](const Message& message) {
      // After these messages the tasks may have changed, so they are requested again.
      constexpr std::string_view kTaskChangeMessages[] = {"sea_task_red_point", "charge_notify",
                                                          "push_vip_info"};
      if (std::ranges::count(kTaskChangeMessages, message.name)) cmd("sea_task_info");
    });
    // New tasks begin at midnight.
    performWithDelay([] { cmd("sea_task_info"); }, double(secondsToNextDay() + 1));
  }

  // --- Tasks ---
  void refresh() {
    const SeaTaskData& seaTasks = data().seaTasks;
    // The master board shows the draw in place of the chests; the other four boards show the
    // chests.
    const bool isMasterBoard = boardNumber_ == SeaTaskData::Master;
    fillList("ListView_tasks", "Panel_task", seaTasks.board(boardNumber_),
             [this](const Row& row, const Value& task) { fillTask(row, task); });
    setShown("Text_none", seaTasks.board(boardNumber_).empty());
    setShown("Panel_chests", !isMasterBoard);
    setShown("Panel_draw", isMasterBoard);
    setText("Text_points", "航海积分 " + amountText(seaTasks.voyagePoints));
    setText("Text_achievement", "成就点 " + amountText(seaTasks.achievementPoints));
    const Value& info = seaTasks.getMaritimeMissionInfo();
    setText("Text_activity", "今日活跃\n" + std::to_string(info["seaDayActivity"].toInt()));
    setText("Button_draw",
            "抽奖 " + std::to_string(info["lotteryAwardPlateCost"].toInt()) + "积分");
    fillPanel(
        "Panel_boxes", "Panel_box", info["activityBox"],
        [this](const Row& row, const Value& chest) { fillChest(row, chest); }, 26);
  }

  void fillTask(const Row& row, const Value& task) {
    const int id = int(task["taskId"].toInt());
    // The server sends only ids and progress for the texts here; the name, type and subtype come
    // from the local table. A task that is missing there gets an empty record and the general name
    // given below.
    const Value* tableRow = std::ranges::find(
        voyageTable_["tasks"], id, [](const Value& entry) { return int(entry["id"].toInt()); });
    const Value taskDetails = tableRow == voyageTable_["tasks"].end() ? Value() : *tableRow;
    fillClaimRow(row,
                 taskDetails["name"].toText("航海任务") + "\n" +
                     progressText(task["curProgress"].toInt(), task["totalProgress"].toInt()),
                 withState(task, task["isComplete"].toBool()), [this, id] { claimReward(id); });
    const int zoneId = tables().zones.zoneIdOfTask(int(taskDetails["type"].toInt()),
                                                   int(taskDetails["subtype"].toInt()));
    // Outside a room, the button of an unreached task leads into the game. Inside a room it stays
    // as fillClaimRow() has left it.
    if (taskState(task) != AwardState::NotReached || Room::current()) return;
    auto& button = row.part<Button>("Button_receive");
    button.setText("前往");
    button.setEnabled(true);
    setButtonColor(button, ButtonColor::Green);
    // A zone id of 0 means that the task has no particular zone, so the game picks the room
    // through quickEnterGame().
    row.click("Button_receive", SoundCue::Open,
              [this, zoneId] { zoneId ? enterZone(*this, zoneId) : quickEnterGame(*this); });
  }

  static constexpr int kAllTasks = -1;
  void claimReward(int taskId) {
    // The board is read at the time of the click and sent as the category, so claiming all tasks
    // refers to the board that is open.
    claim(*this, "sea_task_reward", {{"category", boardNumber_}, {"taskId", taskId}});
  }

  // --- Chests ---
  void fillChest(const Row& row, const Value& chest) {
    const int64_t neededActivity = chest["needSeaDayActivity"].toInt();
    const bool isClaimed = chest["alreadyGetAward"].toBool();
    // Reaching the exact number is enough: with a need of 60, an activity of 60 opens the chest
    // and 59 doesn't.
    const bool isClaimable =
        !isClaimed &&
        neededActivity <= data().seaTasks.getMaritimeMissionInfo()["seaDayActivity"].toInt();
    row.setText("Text_need", isClaimed ? "已领取" : std::to_string(neededActivity));
    // Grey stands for both a claimed chest and one that isn't reached yet; the text above tells
    // them apart.
    row.part("Node_chest").setGrey(!isClaimable);
    setRedDot(row.part("Button_box"), isClaimable);
    // The values are copied, because the click comes long after fillChest() has returned. They
    // describe the state at the last refresh(), which sets new ones. A chest that can't be claimed
    // answers with a tip that gives the reason.
    row.click("Button_box", SoundCue::Open, [=, this, id = chest["boxId"]] {
      if (isClaimable) return claim(*this, "sea_task_activity_box_reward", {{"boxId", id}});
      newTip(isClaimed ? "奖励已领取" : "活跃度达到" + std::to_string(neededActivity) + "可领取");
    });
  }

  // --- The draw ---
  void drawPrize() {
    // Checked here first, so that without enough points only a tip appears and no request is sent.
    if (!data().seaTasks.findMaritimeMissionTaskIsCanChou()) return newTip("航海积分不足");
    askForDraw(*this, {.request = "sea_task_lottery", .getWonItems = prizesWithoutPoints},
               [this](const Value& reply, const HeldBackPrizes& heldBackPrizes) {
                 // Disabled until the light has stopped, since a second run would use the same
                 // `lights_`.
                 setEnabled("Button_draw", false);
                 runLight(*this, {.lights = lights_,
                                  .wonPrizeIds = reply["lotteryId"],
                                  .heldBackPrizes = heldBackPrizes,
                                  .onEnded = [this] { setEnabled("Button_draw", true); }});
               });
  }

  // Leaves the voyage points out of the won items. If a draw wins nothing else, the result is an
  // empty list.
  static Value prizesWithoutPoints(const Value& reply) {
    Value prizes = Value::list();
    for (const Value& item : wonItems(reply))
      if (item["growId"] != Grow::VOYAGE_POINTS_ID) prizes.push(item);
    return prizes;
  }

  const Value voyageTable_ = readTable("voyage");
  // The nodes belong to the rows of the prize panel, so these pointers are valid only as long as
  // those rows exist.
  std::vector<LightRun::Light> lights_;  // one for each prize
  int boardNumber_ = SeaTaskData::Daily;
};
REGISTER_POPUP("popupMaritimeMission", PopupMaritimeMission);

// --- A reminder of the items that are deleted at midnight ---

void remindOfDeletedItems(Room&, const Value& notice) {
  constexpr int kMidnightNoticeId = 1;
  constexpr double kTipSeconds = 5;
  // The same message carries other notices too; they are ignored here.
  if (notice["noticeId"] != kMidnightNoticeId) return;
  const auto owns = [](int growId) { return data().player.count(growId) > 0; };
  const bool hasConches = owns(Grow::KVOR_CONCH_ID);
  // One suit of the five is enough, and the tip names them together.
  const bool hasCardSuits = owns(Grow::COLOR_CLUB_ID) || owns(Grow::COLOR_DIAMOND_ID) ||
                            owns(Grow::COLOR_HEART_ID) || owns(Grow::COLOR_SPIDER_ID) ||
                            owns(Grow::COLOR_CROWN_ID);
  // With both kinds the tip begins "您的花色/海螺", with conches alone "您的海螺"; the slash appears only
  // between two names. If he owns neither, there is no tip. The first part has to be a
  // std::string, since two string literals can't be joined with +.
  if (hasConches || hasCardSuits)
    newTip(std::string("您的") + (hasCardSuits ? "花色" : "") +
               (hasCardSuits && hasConches ? "/" : "") + (hasConches ? "海螺" : "") +
               "将在0点清空，请及时兑换！",
           kTipSeconds);
}
const bool areHandlersAdded = Room::addHandlers({{"notice_boradcast", remindOfDeletedItems}});

}  // namespace
