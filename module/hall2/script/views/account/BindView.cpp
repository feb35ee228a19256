// Binds a mobile number and a password to the account, so that the player can log in on any device.
#include "engine/ui/TextField.h"
#include "module/game/controller/MainController.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/public/script/utils/Validate.h"
#include "module/sdk/network/NetworkHelper.h"

namespace {

// The player first asks for an SMS code, then sends it with the number and the new password. The
// window closes only when the server has accepted them; the new login is then saved on this
// device.
class BindView : public ViewBase {
 public:
  BindView() : ViewBase("hall2/res/Personal/BindLayer.csb") {}

 protected:
  void onCreate() override {
    setShown("Text_task", mainController().isHall());
    click("Button_get", SoundCue::Open, [this] { requestSmsCode(); });
    click("Button_bind", SoundCue::None, [this] { bindMobile(); });
    pressOnEnterKey("Button_bind");
  }

 private:
  std::string enteredText(const char* field) const { return part<TextField>(field).getText(); }

  void requestSmsCode() {
    constexpr int kCodeWaitSeconds = 60;
    if (!isMobileNumber(enteredText("TextField_tell"))) return newTip("手机号码格式错误");
    // Disables the button before the request goes out, so that a second tap cannot ask for another
    // code. A failed reply sets the count to 0, which enables it again.
    showCodeCountdown(kCodeWaitSeconds);
    networkHelper().getMobileCode(enteredText("TextField_tell"), this, [this](const Value& reply) {
      if (reply["result"].toBool()) return newTip(reply["tip"].toText(), 3);
      newTip("获取验证码失败");
      showCodeCountdown(0);
    });
  }
  // Shows one step and schedules the next with a second less: 60S, 59S and so on, until 0 brings
  // back the caption and the button. The remaining time exists only in this chain of calls.
  void showCodeCountdown(int seconds) {
    Node& button = part("Button_get");
    // Cancels the pending step. Without this, the reset to 0 after a failed request would be
    // overwritten a moment later by the old countdown.
    button.stopAllActions();
    setEnabled("Button_get", seconds <= 0);
    setText("Button_get", seconds > 0 ? std::to_string(seconds) + "S" : "获取验证码");
    if (seconds > 0)
      button.performWithDelay([this, seconds] { showCodeCountdown(seconds - 1); }, 1);
  }

  void bindMobile() {
    const std::string mobile = enteredText("TextField_tell"),
                      password = enteredText("TextField_password"),
                      code = enteredText("TextField_verification");
    // The checks run in the order number, password, code. The first that fails gives the only tip,
    // and nothing is sent.
    if (!isMobileNumber(mobile)) return newTip("请输入正确的11位手机号");
    if (!isPwd(password)) return newTip("请输入6-16位的数字或者字母组成您的密码");
    if (!isVerifyCode(code)) return newTip("您输入的验证码不对，请重新输入");
    // The reply comes after this function has returned, so the lambda holds its own copies of the
    // number and the password.
    askServer(*this, "bind_mobile", {{"mobile", mobile}, {"newPw", password}, {"code", code}},
              [=, this](const Value&) {
                // The type of the oldest account of this device.
                const std::string accountType =
                    data().login.getLoginData()[0]["type_"].toText("VQ");
                // Saved before the change is announced, so that whoever listens already finds the
                // new account.
                data().login.saveLoginData(accountType, mobile, password);
                data().player.changed(PlayerStore::kPlayerRecord);  // the last account has changed
                newTip("绑定成功！");
                removeSelf();
              });
  }
};

}  // namespace

REGISTER_VIEW(BindView);
