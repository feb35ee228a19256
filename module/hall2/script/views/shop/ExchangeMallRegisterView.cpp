// Asks for the address to which a prize is posted. Arguments: {exchangeId} for goods of the
// exchange mall, or {mailId} for the prize in a mail. The window closes only if the server accepts
// the address.
#include "module/hall2/script/component/kit.h"
#include "module/public/script/utils/Validate.h"

namespace {

bool isPhoneNumber(const std::string& text) { return text.size() == 11 && isOnlyNumber(text); }

class ExchangeMallRegisterView : public ViewBase {
 public:
  ExchangeMallRegisterView() : ViewBase("hall2/res/exchangemall/RegisterView.csb") {}

 protected:
  void onCreate() override {
    closeOnMaskTap();
    click("Button_Confirm", [this] { submitAddress(); });
    pressOnEnterKey("Button_Confirm");
  }

 private:
  const std::string& enteredText(const char* field) const {
    return part<TextField>(field).getText();
  }

  void submitAddress() {
    if (enteredText("TextField_Name").empty()) return newTip("您输入的姓名有误,请检查后重新输入");
    if (!isPhoneNumber(enteredText("TextField_Phone")))
      return newTip("您输入的手机有误,请检查后重新输入");
    Value requestFields = arguments();
    requestFields.merge({{"name", enteredText("TextField_Name")},
                         {"phone", enteredText("TextField_Phone")},
                         {"weChat", enteredText("TextField_Weixin")},
                         {"address", enteredText("TextField_Address")}});
    const bool isForMail = requestFields.has("mailId");
    askServer(*this, isForMail ? "fillin_realthing_mail_ship" : "coupon_exchange_goods",
              requestFields, [this](const Value&) { removeSelf(); });
  }
};

}  // namespace

REGISTER_VIEW(ExchangeMallRegisterView);
