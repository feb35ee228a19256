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

constexpr int kShoppingType = 6, kTorpedoType = 7;

// `progressOf` returns how much a task advances, from its row in the table.
void countProgress(const std::function<int(const Value& row)>& progressOf) {
  TaskData& taskData = data().task;
  const Value tasks = taskData.getTaskDatas(Kelpora::kId);  // counting changes their order
  for (const Value& task : tasks) {
    if (task["isComplete"].toBool()) continue;
    const int id = int(task["taskId"].toInt());
    const Value& row = data().csv.getGameTask(id);
    if (const int progress = row ? progressOf(row) : 0)
      taskData.updateFishTask(id, task["curProgress"].toInt() + progress);
  }
}

class DayTask : public Node {
 public:
  explicit DayTask(Room& room) {
    room.caught.connect(this, [](const Room::Caught& caught) {
      if (caught.seat.isSelf && caught.forTasks) catchFish(caught.kind.id);
    });
  }

 private:
  static void catchFish(int kind) {
    countProgress([kind](const Value& row) {
      constexpr int kAnyFish = 0;
      const int64_t type = row["type"].toInt(), subject = row["subType"].toInt(kAnyFish);
      return type != kShoppingType && type != kTorpedoType &&
             (subject == kAnyFish || subject == kind);
    });
  }
};
REGISTER_ROOM_PART(DayTask, RoomLayer::Hud);

const bool handlers = Room::addHandlers({
    {"kvor_user_prop",
     [](Room&, SeatRecord& seat, const Value& notice) {
       if (seat.isSelf)
         countProgress([&](const Value& row) { return int(row["subType"] == notice["propType"]); });
     }},
    {"fish_use_torpedo",
     [](Room&, SeatRecord& seat, const Value&) {
       if (seat.isSelf)
         countProgress([](const Value& row) { return int(row["type"] == kTorpedoType); });
     }},
});

}  // namespace
