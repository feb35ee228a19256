// The test servers inside the game's own process, for a build whose settings name no others. A walk
// can control them: see docs/walks.md.
#pragma once

#include "engine/core/Object.h"
#include "engine/walk/Walk.h"
#include "peer/TestServers.h"

class BuiltInServers : public Object {
 public:
  BuiltInServers();

  std::string configServerAddress() const { return servers_.configServerAddress(); }
  std::string updateKey() const { return servers_.signer.publicKey(); }
  void addServerSteps(Walk& walk, const std::string& recordFolder);

 private:
  TestServers servers_;
};
