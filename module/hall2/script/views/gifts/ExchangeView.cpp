// Exchanges a gift code.
#include "module/hall2/script/component/kit.h"

namespace {

// Turns away an empty or malformed gift code with a tip, sends any other to the server through
// claim(), and clears the input field in the callback.
bool isGiftCode(const std::string& code) {
  return code.size() >= 7 && code.size() <= 32 && std::ranges::all_of(code, [](unsigned char c) {
           // The test for c < 128 keeps out the bytes of UTF-8 text, which std::isalnum could
           // accept in some locales.
           return c < 128 && (std::isalnum(c) || c == '-');
         });
}

class ExchangeView : public ViewBase {
 public:
  ExchangeView() : ViewBase("hall2/res/exchangemall/ExchangeView.csb") {}

 protected:
  void onCreate() override {
    closeOnMaskTap();
    auto& field = part<TextField>("TextField_input");
    click("Button_confirm", [this, &field] {
      const std::string& code = field.getText();
      if (code.empty()) return newTip("礼包码不能为空");
      if (!isGiftCode(code)) return newTip("输入礼包码错误");
      claim(*this, "cdkey", {{"cdkeyId", code}}, [&field](const Value&) { field.setText(""); });
    });
    pressOnEnterKey("Button_confirm");
  }
};

}  // namespace

REGISTER_VIEW(ExchangeView);
