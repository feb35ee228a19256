#include "src/BuiltInServers.h"

#include "engine/core/Scheduler.h"
#include "peer/Commands.h"

BuiltInServers::BuiltInServers() {
  scheduler().everyFrame(this, [this](double) { servers_.poll(); });
}

void BuiltInServers::addSteps(Walk& walk, const std::string& folder) {
  for (const std::string command : {"server", "catch"})
    walk.addStep(command, [=, this](const std::string& arguments) {
      return runCommand(servers_, command + " " + arguments, folder);
    });
  walk.addStep("unless", [this, &walk](const std::string& arguments) -> std::string {
    const size_t end = arguments.find(' ');
    return servers_.game.mood().is(arguments.substr(0, end)) ? ""
                                                             : walk.play(arguments.substr(end + 1));
  });
}
