// The player's word to us.
#include "engine/draw/Label.h"
#include "engine/ui/TextField.h"
#include "module/hall2/script/utils/Contacts.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Ask.h"

namespace {

class FeedBackLayer : public ViewBase {
 public:
  FeedBackLayer() : ViewBase("hall2/res/FeedBackLayer/FeedBackLayer.csb") {}

 protected:
  void onCreate() override {
    const Value telephone = serviceContacts()["feedback"];
    setShown("Text_tel", bool(telephone));
    setText("Text_tel", "客服反馈：" + telephone.toText());

    // A field is a single line. What is typed there can be read in the label that lies over it.
    auto& field = part<TextField>("TextField_1");
    auto& words = part<Label>("Text_notice");
    field.onChange = [&field, &words, hint = words.getText()] {
      const bool isHint = field.getText().empty();
      words.setText(isHint ? hint : field.getText());
      words.setOpacity(isHint ? 130 : 255);
    };
    field.onChange();
    click("Button_comfirm", Cue::Open, [this, &field] {
      ask(*this, "feedback_submit", {{"content", field.getText()}},
          [this](const Value&) { removeSelf(); });
    });
  }
};

}  // namespace

REGISTER_VIEW(FeedBackLayer);
