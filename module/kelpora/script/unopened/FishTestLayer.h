// A menu of tests for developers in a room. To add a button, call this next to the code that it
// tests. The menu exists only in builds for developers.
//   const bool tests = FishTestLayer::addTests({{"全屏冰冻", [](Room& room) { … }}});
#pragma once

#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/ViewBase.h"

class FishTestLayer : public ViewBase {
 public:
  explicit FishTestLayer(Room& room);

  struct Test {
    std::string buttonText;
    std::function<void(Room& room)> run;
  };
  static bool addTests(std::initializer_list<Test> tests);

 private:
  void onCreate() override;
  void addFish();

  Room& room_;
  int64_t addedFishCount_ = 0;
};
