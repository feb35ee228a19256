// The settings of the deployment, from config.json next to this file. docs/deployment.md describes
// them. If the player's home folder contains config/config.json, that file is used instead.
#pragma once

#include <string>

#include "engine/core/Value.h"
#include "module/config/Paths.h"
#include "module/config/Version.h"

struct Config {
  Config();

  std::string configServer;    // "host:port"
  std::string fallbackServer;  // used if the first one doesn't answer; may be empty
  std::string updateKey;       // public key (PEM) from update_key.pem: see docs/updates.md
  bool testServer;             // don't use the fallback server
  bool checkUpdates;
  bool canUpdate() const { return checkUpdates && !updateKey.empty(); }
  bool showSelectServer;   // for developers: choose the server at the start
  Value developerServers;  // the servers to choose from: {name, host} each
  bool showError;          // show errors on the screen, too, not only in the log
  bool onlyFishGame;       // the lobby opens the fishing game directly
  bool isIdentityCheckOn;  // ask players to verify their identity
  int promoterId;
  Value services;  // addresses, keys and application ids of external services, by name
};

Config& config();

// The version of the installed lobby, which is newer after an update.
Version hallVersion();
