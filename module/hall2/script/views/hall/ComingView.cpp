// An empty window with a title, for screens that don't exist yet.
#include "module/public/script/mvc/ViewBase.h"

namespace {

class ComingView : public ViewBase {
 public:
  ComingView() : ViewBase("hall2/res/public/Coming.csb") {}

 protected:
  void onCreate() override {
    setText("Text_title", arguments()["title"]);
    closeOnMaskTap();
  }
};

}  // namespace

REGISTER_VIEW(ComingView);
