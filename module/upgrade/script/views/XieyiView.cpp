// The agreement before the first start goes on. Who does not agree leaves the program.
#include "engine/scene/Director.h"
#include "module/upgrade/script/views/AgreementView.h"

namespace {

class XieyiView : public AgreementView {
 protected:
  void onCreate() override {
    AgreementView::onCreate();
    click("Button_ju", [] { director().quit(); });
  }
};

}  // namespace

REGISTER_VIEW(XieyiView);
