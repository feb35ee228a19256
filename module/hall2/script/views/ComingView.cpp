// Stands for every screen that is not there yet: an empty window with its title.
#include "module/public/script/mvc/ViewBase.h"

namespace {

class ComingView : public ViewBase {
 public:
  ComingView() : ViewBase("hall2/res/public/Coming.csb") {}

 protected:
  void onCreate() override {
    setText("Panel_view/Text_title", arguments()["title"]);
    closeBy("Panel_view/Button_close", "Panel_mask");
  }
};

}  // namespace

REGISTER_VIEW(ComingView);
