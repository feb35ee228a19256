// The tasks for new players. Also counts what players do for all other tasks.
#include <algorithm>

#include "module/public/script/utils/Items.h"
#include "peer/lobby/Trades.h"
#include "peer/room/RoomServer.h"

namespace {

using Seat = RoomServer::Seat;

// The tasks for new players, with the player's progress.
Value newPlayerTasks(const RoomServer& room, const Seat& seat) {
  Value tasks =
      room.repliesFromFile("fish_novice_task_info")["FISH_NOVICE_TASK_INFO_ACKC"]["taskInfo"];
  for (size_t i = 0; i < tasks.size(); ++i) {
    // A reference, so that the changes below go into the list that is returned.
    Value& task = tasks.at(i);
    // Unlock tasks don't count actions. Their progress is the highest cannon level the player has.
    const int64_t goal = task["totalProgress"].toInt(),
                  progress = task["taskType"] == RoomServer::kUnlockTask
                                 ? seat.playerState["maxCannonLevel"].toInt()
                                 : task["curProgress"].toInt();
    // The shown progress never exceeds the goal: level 50 with a goal of 30 is shown as 30, and
    // the task is complete.
    task.set("curProgress", std::min(progress, goal));
    task.set("isComplete", progress >= goal);
  }
  return tasks;
}

// A fact holds the values of all tasks by id. The whole record is read and stored again, so that
// the other tasks keep theirs.
void setTaskFact(RoomServer& room, const char* factName, const Value& task, const Value& value) {
  Value valuesByTask = room.fact(factName);
  valuesByTask.set(task["taskId"].toText(), value);
  room.setFact(factName, valuesByTask);
}

// Pays the reward of one task, or of all completed ones if the id is -1.
void claimNewPlayerRewards(RoomServer& room, Seat& seat, const Value& request) {
  Value reply{{"resultId", 5}};  // if there is nothing to claim
  for (const Value& task : newPlayerTasks(room, seat)) {
    const bool isRequested = request["taskId"] == -1 || request["taskId"] == task["taskId"];
    // A task is paid only if it was asked for, is complete and isn't marked as paid yet.
    if (!isRequested || !task["isComplete"].toBool() || task["alreadyGetAward"].toBool()) continue;
    // The mark is set under the id of the task, separately from its progress. The code 0 then
    // replaces the refusal, and it stays even if other tasks are skipped.
    setTaskFact(room, "rewarded", task, true);
    reply.set("resultId", 0);
    reply.at("taskIds").push(task["taskId"]);
    // Each item goes into the inventory and into both lists, so that an id and its amount have the
    // same position.
    for (const Value& item : itemsOf(task)) {
      addItem(room.inventory(seat), int(item["growId"].toInt()), item["value"].toInt());
      reply.at("growId").push(item["growId"]);
      reply.at("growValue").push(item["value"]);
    }
  }
  room.sendWithTotals(seat, "FISH_NOVICE_TASK_AWARD_ACKC", reply);
}

const bool areHandlersRegistered = RoomServer::registerHandlers({
    {"fish_novice_task_info",
     [](RoomServer& room, Seat& seat, const Value&) {
       room.send(seat, "FISH_NOVICE_TASK_INFO_ACKC", {{"taskInfo", newPlayerTasks(room, seat)}});
     }},
    {"fish_novice_task_award", claimNewPlayerRewards},
});

}  // namespace

// Only the first task whose reward isn't claimed yet can advance.
void RoomServer::advanceNewPlayerTask(const Seat& seat, int type,
                                      std::initializer_list<int> subtypes) {
  constexpr int kHarbourZone = 1;
  // Called for players and simulated players in every zone, so it has to sort out the others
  // itself.
  if (zone != kHarbourZone || seat.isBot) return;
  // The list must live until the end of the method, because currentTask points into it.
  const Value tasks = newPlayerTasks(*this, seat);
  // A complete task whose reward isn't claimed is still the current one. It holds back the next
  // task until the player claims it.
  const Value* currentTask = std::ranges::find_if(
      tasks, [](const Value& task) { return !task["alreadyGetAward"].toBool(); });
  // The comparison with the end must come first, because the other conditions read the task.
  if (currentTask == tasks.end() || (*currentTask)["isComplete"].toBool() ||
      (*currentTask)["taskType"] != type ||
      std::ranges::find(subtypes, (*currentTask)["subType"].toInt()) == subtypes.end())
    return;
  Value updatedTask = *currentTask;
  // The counted progress is stored under the id of the task, even if the goal isn't reached yet.
  const int64_t progress = updatedTask["curProgress"].toInt() + 1;
  setTaskFact(*this, "newcomer", updatedTask, progress);
  // The client hears only about the last step. With a goal of 3, the first two actions are just
  // stored, and the third sends the message.
  if (progress < updatedTask["totalProgress"].toInt()) return;
  // The list was made before this step, so the copy gets the new values by hand.
  updatedTask.merge({{"curProgress", progress}, {"isComplete", true}});
  send(seat, "FISH_NOVICE_TASK_COMPLETE_ACKC", {{"taskInfo", Value::list({updatedTask})}});
}

// Adds the amount to three counters for each word: the total one, the one for today and the one
// for this week. Callers pass an amount if one event counts for more, such as the number of won
// conches.
void RoomServer::countForLobbyTasks(const Seat& seat, std::initializer_list<std::string> words,
                                    int64_t amount) {
  if (seat.isBot) return;
  for (const std::string& word : words) {
    countUp(gameServer_.playerFacts, "counts", word, amount);
    for (const char* period : {"today", "week"})
      countUp(gameServer_.playerFacts.at(period), "counts", word, amount);
  }
}
