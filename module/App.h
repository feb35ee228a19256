// The running program: its way from start to end, and the services that live as long.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Object.h"

class App : public Object {
 public:
  // Other servers than those of the settings can be given: "host:port", and the key that signs
  // their updates.
  explicit App(std::string configServer = {}, std::string updateKey = {});

  // Begins again in the next frame, as after an update: every screen and every service goes, what
  // is stored in files stays.
  void restart();

  // A screen without which there is no playing: if it can't come up, an update may be damaged, and
  // the program begins anew without it.
  void show(const std::function<void()>& screen);

  // Survives a restart: an update was applied, or none works, so the next start looks for no other.
  bool skipUpdates = false;
  std::string lastUpdate;  // the signature of the one that came since the program started

  // The player has agreed to the terms. Also survives the restart, so that he is asked only once.
  bool hasAgreed = false;

  static App& current();

 private:
  friend void keepService(std::shared_ptr<void> made);

  void begin();
  void beginAnew();
  void end();
  bool dropUpdate(const std::exception& error);

  const std::string configServer_, updateKey_;
  std::vector<std::shared_ptr<void>> services_;  // each after those that its making asked for

  // The program can be reached and hears of errors until it has ended, also by a failed start. The
  // last member, since the end needs the others.
  struct Presence {
    explicit Presence(App& app);
    ~Presence();
    App& app;
  } presence_{*this};
};

// A game may have had the device turned upright. Everything else lies on its side.
void restoreLandscape();
