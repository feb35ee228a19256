// Asks whether to quit the program, after the back key on the login screen.
#include "module/public/script/mvc/ViewBase.h"
#include "module/sdk/util/VQInterface.h"

namespace {

class ExitLoginView : public ViewBase {
 public:
  ExitLoginView() : ViewBase("hall2/res/public/ExitLoginView.csb") {}

 protected:
  void onCreate() override {
    closeBy("bg/exit");
    pressOnEnterKey("bg/ok");
    click("bg/ok", [] {
      vqInterface().report("quit");
      vqInterface().exitApp();
    });
  }
};

}  // namespace

REGISTER_VIEW(ExitLoginView);
