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

constexpr int kShopping = 6, kTorpedo = 7;  // types

// `gain` returns how much a task advances, from its row in the table.
void count(const std::function<int(const Value& row)>& gain) {
  TaskData& store = data().task;
  const Value tasks = store.getTaskDatas(Kelpora::kId);  // counting changes their order
  for (const Value& task : tasks) {
    if (task["isComplete"].toBool()) continue;
    const int id = int(task["taskId"].toInt());
    const Value& row = data().csv.getGameTask(id);
    if (const int gained = row ? gain(row) : 0)
      store.updateFishTask(id, task["curProgress"].toInt() + gained);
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
    count([kind](const Value& row) {
      constexpr int kAnyFish = 0;
      const int64_t type = row["type"].toInt(), about = row["subType"].toInt(kAnyFish);
      return type != kShopping && type != kTorpedo && (about == kAnyFish || about == kind);
    });
  }
};
REGISTER_ROOM_PART(DayTask, RoomLayer::Hud);

const bool uses = Room::addHandlers({
    {"kvor_user_prop",
     [](Room&, SeatRecord& seat, const Value& used) {
       if (seat.isSelf)
         count([&](const Value& row) { return int(row["subType"] == used["propType"]); });
     }},
    {"fish_use_torpedo",
     [](Room&, SeatRecord& seat, const Value&) {
       if (seat.isSelf) count([](const Value& row) { return int(row["type"] == kTorpedo); });
     }},
});

}  // namespace
