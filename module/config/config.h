// The settings of a build and its deployment, from config.json beside this file; a copy in
// config/ below the player's folder goes before it.
#pragma once

#include <string>

#include "engine/core/Value.h"
#include "module/config/Paths.h"
#include "module/config/Version.h"

struct Config {
  Config();

  std::string configServer;    // "host:port"
  std::string fallbackServer;  // asked when that one does not answer; may be empty
  std::string updateKey;       // public, as PEM, from update_key.pem: see docs/updates.md
  bool testServer;             // a failed start-up configuration is asked for nowhere else
  bool checkUpdates;
  bool takesArchives() const { return checkUpdates && !updateKey.empty(); }
  bool showSelectServer;   // a developer chooses the server at the start
  Value developerServers;  // from these, {name, host} each
  bool showError;          // on the screen, not only in the log
  bool onlyFishGame;       // the lobby leads straight into the fishing game
  bool indulgeShow;        // players without a verified identity are asked for it
  int promoterId;
  Value services;  // addresses, keys and application ids of services outside, by name
};

Config& config();

// Of the lobby; an update brings its own.
Version hallVersion();
