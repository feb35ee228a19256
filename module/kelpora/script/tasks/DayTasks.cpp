// Counts what the player does in a room for his daily tasks, so that their list shows it
// immediately. The server counts as well, and its next list replaces these counts.
#include <functional>

#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/TaskData.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/room/Room.h"

namespace {

constexpr int kShoppingTaskType = 6, kTorpedoTaskType = 7;

// `addedProgressFor` returns how much a task advances, from its row in the table.
void addProgress(const std::function<int(const Value& tableRow)>& addedProgressFor) {
  TaskData& taskData = data().task;
  const Value tasks = taskData.getTaskDatas(Kelpora::kId);  // counting changes their order
  for (const Value& task : tasks) {
    if (task["isComplete"].toBool()) continue;
    const int id = int(task["taskId"].toInt());
    const Value& tableRow = data().csv.getGameTask(id);
    if (const int addedProgress = tableRow ? addedProgressFor(tableRow) : 0)
      taskData.updateFishTask(id, task["curProgress"].toInt() + addedProgress);
  }
}

class DayTask : public Node {
 public:
  explicit DayTask(Room& room) {
    room.fishCaught.connect(this, [](const Room::CaughtFish& caught) {
      if (caught.seat.isSelf && caught.countsForTasks) countCatch(caught.kind.id);
    });
  }

 private:
  static void countCatch(int kindId) {
    addProgress([kindId](const Value& tableRow) {
      constexpr int kAnyFish = 0;
      const int64_t taskType = tableRow["type"].toInt(),
                    subject = tableRow["subType"].toInt(kAnyFish);
      return taskType != kShoppingTaskType && taskType != kTorpedoTaskType &&
             (subject == kAnyFish || subject == kindId);
    });
  }
};
REGISTER_ROOM_PART(DayTask, RoomLayer::Hud);

const bool areHandlersAdded = Room::addHandlers({
    {"kvor_user_prop",
     [](Room&, SeatRecord& seat, const Value& notice) {
       if (seat.isSelf)
         addProgress(
             [&](const Value& tableRow) { return int(tableRow["subType"] == notice["propType"]); });
     }},
    {"fish_use_torpedo",
     [](Room&, SeatRecord& seat, const Value&) {
       if (seat.isSelf)
         addProgress(
             [](const Value& tableRow) { return int(tableRow["type"] == kTorpedoTaskType); });
     }},
});

}  // namespace
