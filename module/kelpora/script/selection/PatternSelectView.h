// The home view of the fishing game, where the player chooses a mode or goes directly into a room.
// It also has the buttons of the lobby. It has three styles with a layout each, see KelporaUI. If
// the fishing game is the only game, this view replaces the lobby and shows the news after a login.
#pragma once

#include "module/kelpora/script/selection/SelectView.h"

class PatternSelectView : public SelectView {
 public:
  PatternSelectView();

  void back() override;       // to the lobby
  void showFirstEnterFish();  // takes a new player to his first room

 private:
  void onCreate() override;
  void fillModes();
  void refreshModes();
  void fillLeftBar();
  void fillRightBar();
  void fillMoreMenu();
  void onClickUnlessDownloading(const Parts& parts, std::string_view button,
                                std::function<void()> act) const;
  void enterBestRoom();

  // The bars at the sides of the screen.
  Parts leftBar_{static_cast<Node&>(*this)}, rightBar_ = leftBar_;
  Ref<Action> autoEnterAction_;  // takes a new player to his first room after some seconds
};
