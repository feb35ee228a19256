// Covers the screen during a login.
#include "engine/node/Actions.h"
#include "module/public/script/mvc/ViewBase.h"

namespace {

// Shows a picture that turns without end, and replaces the layout's text only if the caller passes
// one.
class ConnView : public ViewBase {
 public:
  ConnView() : ViewBase("hall2/res/login/LayerConn.csb") {}

 protected:
  void onCreate() override {
    part("Panel_bg/Image_ing").runAction(repeatForever(rotateBy(1, 360)));
    if (arguments().has("text")) setText("Panel_bg/Text_word", arguments()["text"]);
  }
};

}  // namespace

REGISTER_VIEW(ConnView);
