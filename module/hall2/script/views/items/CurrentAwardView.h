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

  struct Waiting {  // see Hall::show_RewardList
    AliveCheck owner;
    std::function<void()> onClosed, next;
  };
  // Another list joins the one on show, which has its time again; all callers hear when it closes.
  void init(const Value& items, Waiting waiting);
  void removeSelf() override;

 protected:
  void onCreate() override;
  void onExit() override;

 private:
  static void fill(const Row& row, const Value& item);
  void makeRoom();
  void close();
  void goOn(bool isTakenAway);

  Value items_;
  Size room_;            // for two lines of them
  bool isSeen_ = false;  // long enough for a tap beside it
  std::vector<Waiting> waiting_;
};

// When it has been there for so long, and not behind the wait for a lost line.
void onceSeen(Node& prizes, double seconds, std::function<void()> then);

// A panel with prizes appears, with a burst and the sound of a reward.
void playAwardEntrance(Node& panel);
