// Shows items that the player has just received, on top of all other views. Open it with
// Hall::show_RewardList(). It closes by its button, by a tap outside of it, or by itself, and then
// calls the callers' functions. If the scene changes, they are called immediately, and the next
// scene shows the list again.
#pragma once

#include <functional>
#include <vector>

#include "module/public/script/mvc/ViewBase.h"

class CurrentAwardView : public ViewBase {
 public:
  CurrentAwardView() : ViewBase("hall2/res/Current_GetView/newGetAwardLayer.csb") {}

  struct CallerCallbacks {  // see Hall::show_RewardList
    AliveCheck owner;
    std::function<void()> onClosed, openNext;
  };
  // If a list is already open, the new items are added to it, and its time starts again. When it
  // closes, the functions of all callers are called.
  void addItems(const Value& items, CallerCallbacks newCallbacks);
  void removeSelf() override;

 protected:
  void onCreate() override;
  void onExit() override;

 private:
  static void fillCell(const Row& row, const Value& item);
  void fitPanel();
  void close();
  void runCallbacks(bool wasInterrupted);

  Value items_;
  Size panelSize_;                     // of the layout: for two rows of items
  bool wasVisibleLongEnough_ = false;  // then a tap outside closes it
  std::vector<CallerCallbacks> callbacksOfCallers_;
};

// Calls `done` when the view was visible for so many seconds. `done` must close the view. The time
// of a reconnection doesn't count, because that covers the view.
void whenVisibleFor(Node& view, double seconds, std::function<void()> done);

// Shows a panel with prizes, with an animation and the sound of a reward.
void playAwardEntrance(Node& panel);
