#include "module/hall2/script/MyApp.h"

#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/views/CurrentAwardView.h"
#include "module/public/script/core/MainController.h"

Hall::Hall() : AppBase({{"hall2.script.views"}, "LoginView", "hall2", 2}) {
  mainController().isSingle = [] { return data().games.isSingle(); };
  mainController().showHall = [this] {
    if (data().games.isSingle())
      showLogin();
    else
      replaceScene("HallView");
  };
}

void Hall::showLogin() {
  mainController().disconnect();
  data().resetData();
  mainController().uninit();
  replaceScene("LoginView");
}

void Hall::show_RewardList(const Value& items, std::function<void()> onClosed) {
  auto& view = addView("CurrentAwardView", {}, nullptr, 999);
  dynamic_cast<CurrentAwardView&>(view).init(items, std::move(onClosed));
}
