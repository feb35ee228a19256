// Asks for the player's real name and identity number, as the law requires. With the identityTag 1
// the player may skip it, with 2 he may not. With hideClose he can't close the window before he has
// sent the form. The picture, if there is such a file, is shown behind it. See also Identity.h.
#include "engine/file/Files.h"
#include "engine/ui/TextField.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Ask.h"

namespace {

class CertificationLayer : public ViewBase {
 public:
  CertificationLayer() : ViewBase("hall2/res/CertificationLayer/CertificationLayer.csb") {}

  // With hideClose the back key doesn't close the window either.
  void removeSelf() override {
    if (!arguments()["hideClose"].toBool() || realNameState() >= RealName::InReview)
      ViewBase::removeSelf();
  }

 protected:
  void onCreate() override {
    const bool canSkip = arguments()["identityTag"] == RealName::Optional;
    setShown("Button_pass", canSkip);
    Node& confirmButton = part("Button_comfirm");
    if (!canSkip) confirmButton.setPositionX(confirmButton.getParent()->getContentSize().width / 2);
    setShown("Panel_view/Button_close", !arguments()["hideClose"].toBool());
    const std::string picture = arguments()["picture"].toText();
    if (files().exists(picture)) {
      setPicture("Image_bg", picture);
      setShown("Image_bg", true);
    }

    click("Button_comfirm", SoundCue::Open, [this] { submit(); });
    pressOnEnterKey("Button_comfirm");
    closeBy("Button_pass");
    for (const char* button : {"Panel_view/Image_rule", "Panel_view3/Image_rule"})
      click(button, SoundCue::Open, [this] { showPanel("Panel_view2"); });
    click("Panel_view2/Button_close", SoundCue::Close, [this] { showRealNameState(); });
    showRealNameState();
  }
  void onExit() override { data().player.setPlayer({{"realNameWindow", 0}}); }

 private:
  static int64_t realNameState() { return data().player.getPlayer()["realNameState"].toInt(); }

  // The panels are the form, the rules, and the state of a form that was sent.
  void showPanel(std::string_view shownPanel) {
    for (const char* panel : {"Panel_view", "Panel_view2", "Panel_view3"})
      setShown(panel, shownPanel == panel);
  }

  void showRealNameState() {
    showPanel(realNameState() >= RealName::InReview ? "Panel_view3" : "Panel_view");
    if (realNameState() == RealName::InReview) setText("Panel_view3/Text_info", "国家认证中");
    if (realNameState() != RealName::Rejected) return;
    setText("Panel_view/Text_info", "未通过国家认证，请重新提交");
    if (!data().player.getPlayer()["realNameAwardAlreadyGet"].toBool()) return;
    setText("Text_money", "新认证特权（3天）");
    setShown("Image_money", false);
  }

  void submit() {
    const std::string name = part<TextField>("Image_name/TextField_1").getText(),
                      identityNumber = part<TextField>("Image_number/TextField_1").getText();
    if (name.empty() || identityNumber.empty()) return newTip("格式错误");
    askServer(*this, "real_name", {{"realName", name}, {"identityCard", identityNumber}},
              [this](const Value&) { showRealNameState(); });
  }
};

}  // namespace

REGISTER_VIEW(CertificationLayer);
