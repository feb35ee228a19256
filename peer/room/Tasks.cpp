// What there is to do in a room beside fishing.
#include "peer/room/RoomServer.h"

namespace {

using Seat = RoomServer::Seat;

// Builds one task. The single reward is wrapped in two lists, in which ids and counts match by
// position.
Value task(int id, int done, int growId, int count) {
  return {{"taskId", id},
          {"curProgress", done},
          {"growId", Value::list({growId})},
          {"growValue", Value::list({count})}};
}

const bool tasks = RoomServer::answers({
    {"task_info",
     [](RoomServer& room, Seat& seat, const Value&) {
       // The tasks and their progress are constants here: neither the room nor the seat affects
       // them, so fishing doesn't advance them.
       room.tell(seat, "TASK_INFO_ACKC",
                 {{"gameId", 100},
                  {"dayTasks", Value::list({task(10001, 12, idOf("GOLD"), 2000),
                                            task(10002, 1, idOf("KELPORA_GROW_LOCK"), 2),
                                            task(10003, 0, idOf("DIAMOND"), 5)})}});
     }},
});

}  // namespace
