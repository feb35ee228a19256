#include "src/StandIns.h"

#include "engine/core/Scheduler.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"

StandIns::StandIns() {
  scheduler().everyFrame(this, [this](double) { peer_.poll(); });
}

void StandIns::addSteps(Walk& walk, const std::string& folder) {
  walk.addStep("server",
               [this, folder](const std::string& words) { return command(words, folder); });
}

std::string StandIns::command(const std::string& words, const std::string& folder) {
  if (words == "down") return peer_.goDown(), "";
  if (words == "up") return peer_.comeUp(), "";
  const auto parts = split(words, " ");
  const Value record = parts.size() == 2 ? files().readJson(folder + parts[1]) : Value();
  if (!record) return "not \"down\", \"up\" or a message and the file of its record";
  peer_.game.push(upper(parts[0]) + "_ACKC", record);
  return "";
}
