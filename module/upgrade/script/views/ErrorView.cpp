// Shows an error message, if the settings enable this (SHOW_ERROR). A tap outside of the text
// closes it.
#include "engine/draw/Label.h"
#include "engine/ui/ScrollView.h"
#include "module/public/script/mvc/ViewBase.h"

namespace {

class ErrorView : public ViewBase {
 public:
  ErrorView() : ViewBase("upgrade/res/main/LayerErr.csb") {}

 protected:
  void onCreate() override {
    auto& view = part<ScrollView>("ScrollView_1");
    const Size room = view.getContentSize();
    auto& text = view.inner().child<Label>("Text_1");
    text.setBox({room.width - 20, 0});
    text.setText(arguments()["text"].toText());
    const float height = std::max(room.height, text.getContentSize().height + 20);
    view.setInnerSize({room.width, height});
    text.setPosition(10, height - 10);
    closeByMask("Image_mask");
  }
};

}  // namespace

REGISTER_VIEW(ErrorView);
