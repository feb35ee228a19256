#include "module/hall2/script/MyApp.h"

#include "module/hall2/script/data/Data.h"
#include "module/public/script/core/MainController.h"

Hall::Hall() : AppBase({{"hall2.script.views"}, "LoginView", "hall2", 2}) {}

void Hall::showLogin() {
  mainController().disconnect();
  data().resetData();
  mainController().uninit();
  replaceScene("LoginView");
}
