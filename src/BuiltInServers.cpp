/*
 * Drives the test servers from the game's own frame loop and gives walks steps that command them.
 */
#include "src/BuiltInServers.h"

#include "engine/core/Scheduler.h"
#include "peer/Commands.h"

BuiltInServers::BuiltInServers() {
  scheduler().everyFrame(this, [this](double) { servers_.poll(); });
}

void BuiltInServers::addServerSteps(Walk& walk, const std::string& recordFolder) {
  for (const std::string command : {"server", "catch"})
    walk.addStep(command, [=, this](const std::string& arguments) {
      // The walk passes only the words after the step's name, so the name is put back: "48"
      // becomes "catch 48" again.
      return runCommand(servers_, command + " " + arguments, recordFolder);
    });
  // "unless rich tap But_ok" plays the step "tap But_ok", except in the mood "rich".
  walk.addStep("unless", [this, &walk](const std::string& arguments) -> std::string {
    const size_t moodEnd = arguments.find(' ');
    return servers_.game.mood().is(arguments.substr(0, moodEnd))
               ? ""
               : walk.playStep(arguments.substr(moodEnd + 1));
  });
}
