// The main screen of the lobby: the games, adverts, and the bars that open all other screens.
#pragma once

#include "module/hall2/script/views/hall/GameItemView.h"
#include "module/public/script/mvc/ViewBase.h"

class HallView : public ViewBase {
 public:
  HallView() : ViewBase("hall2/res/main/LayerMain.csb") {}

  void enterGame(int gameId);  // like a tap on its picture

 protected:
  void onCreate() override;
  void onEnter() override;

 private:
  void showBars();
  void showGames();
  void showAd();
  void fillAdvertPages(const Value& adverts);
  void turnAdvertPage();

  std::vector<Weak<GameItemView>> gameItems_;
};
