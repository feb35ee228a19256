// The lottery that the player gets for catching gold fish. He opens one of six eggs, and the server
// decides what is in it.
#pragma once

#include <optional>

#include "module/kelpora/script/wins/Winnings.h"
#include "module/public/script/mvc/ViewBase.h"

class LotteryPopup : public ViewBase {
 public:
  LotteryPopup() : ViewBase("kelpora/res/popup/Lottery.csb") {}

  // True after the player has chosen an egg, until the server replies.
  bool awaitsReply() const { return chosenEggIndex_ >= 0 && !winnings_; }
  void revealPrize(Winnings winnings, const Value& prizeId);
  void handleFailure();

 private:
  void onCreate() override;
  void refresh();
  void showGrade(int grade);
  void startDraw();
  void showEggs();
  void finishDraw();
  void chooseEgg(int eggIndex);
  void openEgg(int eggIndex, const Value& item, bool isChosen);
  Value prizes(int grade) const;

  int drawGrade_ = 0, shownGrade_ = 0;  // the grade that can be drawn; the one that is displayed
  std::vector<Row> eggs_;
  int chosenEggIndex_ = -1, secondsLeft_ = 0;
  bool isGuided_ = false;             // whether a guide explains this draw
  std::optional<Winnings> winnings_;  // a list shows them when this closes
};
