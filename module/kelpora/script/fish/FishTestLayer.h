// What developers try in a room: one button each, beside the code that it calls. Only builds that
// show their errors have them.
//   const bool tests = FishTestLayer::has({{"全屏冰冻", [](Room& room) { … }}});
#pragma once

#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/ViewBase.h"

class FishTestLayer : public ViewBase {
 public:
  explicit FishTestLayer(Room& room);

  struct Test {
    std::string label;
    std::function<void(Room& room)> act;
  };
  static bool addTests(std::initializer_list<Test> tests);

 private:
  void onCreate() override;
  void spawn();

  Room& room_;
  int64_t spawned_ = 0;
};
