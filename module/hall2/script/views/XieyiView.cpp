// The agreement again, from the login screen and from settings: to agree at last, or to look it up.
#include "module/upgrade/script/views/AgreementView.h"

namespace {

class XieyiView : public AgreementView {
 protected:
  void onCreate() override {
    AgreementView::onCreate();
    const bool agreed = isAccepted();
    setShown("Button_agree", !agreed);
    setShown("Button_ju", !agreed);
    setShown("Button_sure", agreed);
    closeBy("Button_ju", "Image_mask");
    closeBy("Button_sure");
  }
};

}  // namespace

REGISTER_VIEW(XieyiView);
