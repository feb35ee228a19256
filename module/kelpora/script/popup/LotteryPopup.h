// The lottery that the player gets for catching gold fish. He opens one of six eggs, and the server
// decides what is in it.
#pragma once

#include "module/public/script/mvc/ViewBase.h"
#include "module/public/script/utils/Purse.h"

class LotteryPopup : public ViewBase {
 public:
  LotteryPopup() : ViewBase("kelpora/res/popup/Lottery.csb") {}

  bool isWaiting() const { return chosenEgg_ >= 0 && !won_; }  // for the server's reply
  void reveal(const Value& reply, Hold prize);
  void fail();
  void removeSelf() override;  // first shows the prize, if there is one

 private:
  void onCreate() override;
  void refresh();
  void showGrade(int grade);
  void drawLots();
  void showEggs();
  void finish();
  void chooseEgg(int egg);
  void openEgg(int egg, const Value& item, bool isOwn);
  Value prizes(int grade) const;

  int drawGrade_ = 0, shownGrade_ = 0;  // the grade that can be drawn; the one that is displayed
  std::vector<Row> eggs_;
  int chosenEgg_ = -1, secondsLeft_ = 0;
  bool isGuided_ = false;
  Value won_;
  Hold prize_;
};
