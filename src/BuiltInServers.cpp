#include "src/BuiltInServers.h"

#include "engine/core/Scheduler.h"
#include "peer/Commands.h"

BuiltInServers::BuiltInServers() {
  scheduler().everyFrame(this, [this](double) { peer_.poll(); });
}

void BuiltInServers::addSteps(Walk& walk, const std::string& folder) {
  for (const std::string word : {"server", "catch"})
    walk.addStep(word, [=, this](const std::string& words) {
      return runCommand(peer_, word + " " + words, folder);
    });
  walk.addStep("unless", [this, &walk](const std::string& words) -> std::string {
    const size_t end = words.find(' ');
    return peer_.game.mood().is(words.substr(0, end)) ? "" : walk.play(words.substr(end + 1));
  });
}
