// What stands while the program begins again with what an update has brought.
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
