// A picture that covers the whole screen. Nothing opens this yet.
#include "module/public/script/mvc/ViewBase.h"

namespace {

class TransView : public ViewBase {
 public:
  TransView() : ViewBase("hall2/res/public/LayerTrans.csb") {}

 protected:
  void onCreate() override { setPicture("Image_bg", arguments()["picture"].toText()); }
};

}  // namespace

REGISTER_VIEW(TransView);
