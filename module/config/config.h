// The settings of the deployment, from config.json next to this file. docs/deployment.md describes
// those that most deployments need. If the player's home folder contains config/config.json, that
// file is used instead.
#pragma once

#include <string>

#include "engine/core/Value.h"
#include "module/config/Paths.h"
#include "module/config/Version.h"

struct Config {
  Config();

  std::string configServerAddress;    // "host:port"
  std::string fallbackServerAddress;  // used if the first one doesn't answer; may be empty
  std::string publicUpdateKey;        // public key (PEM) from update_key.pem: see docs/updates.md
  bool isTestServer;                  // for tests: the fallback server is never used
  bool isUpdateCheckOn;
  bool canUpdate() const { return isUpdateCheckOn && !publicUpdateKey.empty(); }
  bool isServerChoiceOn;   // for developers: choose the server at the start
  Value developerServers;  // the servers to choose from: {name, host} each
  bool isDeveloperMode;  // for developers: shows errors on the screen, and a menu of tests in rooms
  // No other games: the login opens this one directly, without the lobby.
  bool isFishingOnlyEdition;
  bool isIdentityCheckOn;  // ask players to verify their identity
  int promoterId;
  Value externalServices;  // addresses, keys and application ids of external services, by name
};

Config& config();

// The version of the installed lobby, which is newer after an update.
Version hallVersion();
