// The running program: its services and its way from start to end. A service is a class reached by
// a function of its name, mainController() or data(); it is made when it is first asked for, and
// all of them end with the run. Services.cpp lists them.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Object.h"

class App : public Object {
 public:
  // Other servers than those of the settings can be given: "host:port", and the key that signs
  // their updates.
  explicit App(std::string configServer = {}, std::string updateKey = {});
  ~App() override;

  // Begins again in the next frame, as after an update: every screen and every service goes, what
  // is stored in files stays.
  void restart();

  // Survives a restart: an update was applied, so the next start looks for no other.
  bool updateSucc = false;

  static App& current();

  template <class Service>
  static Service& service() {
    static std::weak_ptr<Service> only;
    if (const auto made = only.lock()) return *made;
    const auto made = std::make_shared<Service>();
    current().services_.push_back(made);
    only = made;
    return *made;
  }

 private:
  void begin();
  void end();

  const std::string configServer_, updateKey_;
  std::vector<std::shared_ptr<void>> services_;  // each after those that its making asked for
};

// 1280 x 720 points; a wider window shows less of the height, a narrower one gets empty bands.
void fitScreen();
