// The screen that is shown while the program restarts after an update. It starts the restart.
#include "module/App.h"
#include "module/public/script/mvc/ViewBase.h"

namespace {

class UpgradeLockView : public ViewBase {
 public:
  UpgradeLockView() : ViewBase("upgradelock/res/LayerLock.csb") {}

 protected:
  void onCreate() override {
    performWithDelay([] { App::current().restart(); }, 0.5);
  }
};

}  // namespace

REGISTER_VIEW(UpgradeLockView);
