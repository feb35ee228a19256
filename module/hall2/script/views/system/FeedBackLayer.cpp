// Sends the player's feedback to the customer service.
#include "engine/ui/TextField.h"
#include "module/hall2/script/component/Contacts.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Ask.h"

namespace {

// Shows the telephone number for feedback if the contacts have one, and submits the text of the
// input field, closing itself in the callback for the server's reply.
class FeedBackLayer : public ViewBase {
 public:
  FeedBackLayer() : ViewBase("hall2/res/FeedBackLayer/FeedBackLayer.csb") {}

 protected:
  void onCreate() override {
    const Value telephone = serviceContacts()["feedback"];
    setShown("Text_tel", bool(telephone));
    setText("Text_tel", "客服反馈：" + telephone.toText());

    click("Button_comfirm", SoundCue::Open, [this] {
      // The field is read at the tap, so the latest text is sent.
      askServer(*this, "feedback_submit", {{"content", part<TextField>("TextField_1").getText()}},
                [this](const Value&) { removeSelf(); });
    });
  }
};

}  // namespace

REGISTER_VIEW(FeedBackLayer);
