// Stands for every screen that is not there yet: an empty window with its title.
#include "module/public/script/mvc/ViewBase.h"

namespace {

class ComingView : public ViewBase {
 public:
  ComingView() : ViewBase("hall2/res/public/Coming.csb") {}

 protected:
  void onCreate() override {
    setText("Text_title", arguments()["title"]);
    closeByMask();
  }
};

}  // namespace

REGISTER_VIEW(ComingView);
