// The way in: as a guest, or with an account.
#include "engine/draw/Label.h"
#include "engine/file/UserDefault.h"
#include "engine/ui/TextField.h"
#include "host/Host.h"
#include "module/hall2/script/MyApp.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/upgrade/script/views/Sea.h"

namespace {

// Both ways in only start a request. How it ends comes back through the signals of loginManager:
// succeeded replaces the scene, failed shows a tip and leaves the screen as it is for another try.
class LoginView : public ViewBase {
 public:
  LoginView() : ViewBase("hall2/res/login/LayerLogin.csb") {}

 protected:
  void onCreate() override {
    addChild(makeSea(), -1);
    part<Label>("Text_title").setText(host().facts.appTitle);
    userDefault().set("STATE_AGREE", "ok");
    click("Button_guest", [] { loginManager().loginGuest(); });
    click("Button_login", [this] {
      const std::string account = part<TextField>("TextField_account").getText();
      const std::string password = part<TextField>("TextField_password").getText();
      // Returns before the request, so an empty account or password is never sent from here.
      if (account.empty() || password.empty()) return newTip("账号密码不可为空");
      loginManager().login(account, password);
    });
    observe(loginManager().succeeded, [](const Value&) { hall().replaceScene("HallView"); });
    observe(loginManager().failed, [](const std::string& reason) {
      // A failure without a reason is reported as a network problem, so the tip is never blank.
      newTip(reason.empty() ? "网络连接失败，请检查您的网络" : reason);
    });
  }
};

}  // namespace

REGISTER_VIEW(LoginView);
