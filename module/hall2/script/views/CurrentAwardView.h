// What the player has just received, over everything else: a row or two of items. It closes by its
// button, by a tap beside it or by itself, and then lets those who opened it go on. When its scene
// changes they go on at once, and the player sees the list in the next one.
#pragma once

#include <functional>
#include <vector>

#include "module/public/script/mvc/ViewBase.h"

class CurrentAwardView : public ViewBase {
 public:
  CurrentAwardView() : ViewBase("hall2/res/Current_GetView/newGetAwardLayer.csb") {}

  // Another list takes the place of the one on show; both callers hear when it closes.
  void init(const Value& items, const Object* owner, std::function<void()> onClosed);
  void removeSelf() override;

 protected:
  void onCreate() override;
  void onExit() override;

 private:
  void playEntrance();
  void goOn();

  Value items_;
  struct Next {
    Watch owner;
    std::function<void()> act;
  };
  std::vector<Next> onClosed_;
};
