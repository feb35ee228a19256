// The lobby's main screen: the games, what is on offer, and the bars that lead to everything else.
#pragma once

#include "module/hall2/script/views/hall/GameItemView.h"
#include "module/public/script/mvc/ViewBase.h"

class HallView : public ViewBase {
 public:
  HallView() : ViewBase("hall2/res/main/LayerMain.csb") {}

  void enterGame(int gameId);  // as if its picture was tapped

 protected:
  void onCreate() override;
  void onEnter() override;

 private:
  void showBars();
  void showList();
  void showAd();
  void fillAd(const Value& adverts);
  void turnAd();

  std::vector<Weak<GameItemView>> games_;
};
