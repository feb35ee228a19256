// Shows an error message, if the settings enable this (SHOW_ERROR). A tap outside of the text
// closes it.
#include "engine/node/Label.h"
#include "engine/ui/ScrollView.h"
#include "module/public/script/mvc/ViewBase.h"

namespace {

class ErrorView : public ViewBase {
 public:
  ErrorView() : ViewBase("upgrade/res/main/LayerErr.csb") {}

 protected:
  void onCreate() override {
    auto& scrollView = part<ScrollView>("ScrollView_1");
    const Size visibleSize = scrollView.getContentSize();
    auto& label = scrollView.innerNode().child<Label>("Text_1");
    label.setTextArea({visibleSize.width - 20, 0});
    label.setText(arguments()["text"].toText());
    const float height = std::max(visibleSize.height, label.getContentSize().height + 20);
    scrollView.setMinInnerSize({visibleSize.width, height});
    label.setPosition(10, height - 10);
    closeOnMaskTap(SoundCue::None, "Image_mask");
  }
};

}  // namespace

REGISTER_VIEW(ErrorView);
