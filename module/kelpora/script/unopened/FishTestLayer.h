// A menu of tests for developers in a room. To add a button, add a row to FishTestLayer.cpp:
//   {"全屏冰冻", [](Room& room) { … }},
// The menu exists only in builds for developers.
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
