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
  explicit App(std::string configServerAddress = {}, std::string publicUpdateKey = {});

  // Restarts the program in the next frame, for example after an update. Removes all screens and
  // services. Files are kept.
  void restart();

  // Shows a screen that the program can't do without. If this throws, the installed update may be
  // damaged: the update is deleted, and the program restarts.
  void showOrRestart(const std::function<void()>& showScreen);

  // These are kept when the program restarts.
  // Don't check for updates once: one was just installed or has failed.
  bool skipsNextUpdateCheck = false;
  // Signature of the update that was offered since the program started.
  std::string offeredUpdateSignature;
  bool hasAcceptedTerms = false;  // the player has agreed to the terms, so he isn't asked again

  static App& current();

 private:
  friend void keepService(std::shared_ptr<void> instance);

  void startProgram();
  void restartNow();
  void endProgram();
  bool deleteUpdate(const std::exception& error);

  const std::string configServerAddress_, publicUpdateKey_;
  std::vector<std::shared_ptr<void>> services_;  // each after those that its constructor uses

  // Sets current() and the error handler as long as the program runs. The destructor ends the
  // program, even if the constructor of App has failed. It has to be the last member, since
  // endProgram() needs the others.
  struct Lifetime {
    explicit Lifetime(App& app);
    ~Lifetime();
    App& app;
  } lifetime_{*this};
};

// Turns the screen back to landscape after a game that uses portrait.
void restoreLandscape();
