// The running program. Starts, restarts and ends it, and owns the services (see Service.h).
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Object.h"

class App : public Object {
 public:
  // If they aren't empty, these replace the settings: the address of the configuration server
  // ("host:port"), and the public key that its updates are checked with.
  explicit App(std::string configServer = {}, std::string updateKey = {});

  // Restarts the program in the next frame, for example after an update. Removes all screens and
  // services. Files are kept.
  void restart();

  // Shows a screen that the program can't do without. If this throws, the installed update may be
  // damaged: the update is deleted, and the program restarts.
  void show(const std::function<void()>& screen);

  // These are kept when the program restarts.
  bool skipUpdates = false;  // don't check for updates once: one was just installed or has failed
  std::string lastUpdate;    // signature of the update that was offered since the program started
  bool hasAgreed = false;    // the player has agreed to the terms, so he isn't asked again

  static App& current();

 private:
  friend void keepService(std::shared_ptr<void> instance);

  void begin();
  void restartNow();
  void end();
  bool deleteUpdate(const std::exception& error);

  const std::string configServer_, updateKey_;
  std::vector<std::shared_ptr<void>> services_;  // each after those that its constructor uses

  // Sets current() and the error handler. The destructor ends the program, even if the constructor
  // of App has failed. It has to be the last member, since end() needs the others.
  struct Presence {
    explicit Presence(App& app);
    ~Presence();
    App& app;
  } presence_{*this};
};

// Turns the screen back to landscape after a game that uses portrait.
void restoreLandscape();
