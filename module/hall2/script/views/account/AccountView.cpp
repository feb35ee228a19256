// Accounts of the game's own servers: login, registration by mobile phone, and a new password. The
// window is hidden during a request. If that fails, it reappears with what the player has typed.
#include <cmath>

#include "engine/action/Actions.h"
#include "engine/core/Clock.h"
#include "engine/ui/Widgets.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/public/script/utils/DoubleTap.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/Validate.h"
#include "module/sdk/util/VQInterface.h"

namespace {

struct Mode {
  const char *title, *button;
  const char *account, *password;          // labels of the fields
  const char *accountHint, *passwordHint;  // their placeholders
  bool needsCode;                          // an SMS code proves the mobile number
};
constexpr Mode kLogin{
    "账号登录", "登录", "账号", "密码", "请输入您的账号或11位手机号", "请输入6-16位数字或字母",
    false};
constexpr Mode kRegister{"注册账号",         "注册", "手机号", "密码", "请输入您的手机号",
                         "请输入您的新密码", true};
constexpr Mode kForget{"修改密码",         "确定", "手机号", "新密码", "请输入您的手机号",
                       "请输入您的新密码", true};

class AccountView : public ViewBase {
 public:
  AccountView() : ViewBase("hall2/res/login/LoginAccount.csb") {}

 protected:
  void onCreate() override {
    click("Button_register", [this] { show(kRegister); });
    click("Button_forget", [this] { show(kForget); });
    click("Button_start", [this] { confirm(); });
    pressOnEnter("Button_start");
    click("Button_get", [this] { getCode(); });
    click("Image_show", [this] { maskPassword(!isMasked_); });
    click("Image_more", ignoreDoubleTap([this] { showAccounts(!users().isVisible()); }));
    account().onChange = password().onChange = [this] { saved_ = {}; };
    account().onReturn = [this] { password().focus(); };
    observe(loginManager().failed, [this](const std::string&) { setVisible(true); });
    observe(loginManager().loggedIn, [this](const Value&) { removeSelf(); });
    showWait();
    show(kLogin);
    if (arguments().has("account")) fill({{"name_", arguments()["account"]}});
  }

 private:
  TextField& account() const { return part<TextField>("Tf_user"); }
  TextField& password() const { return part<TextField>("Tf_pwd"); }
  TextField& code() const { return part<TextField>("Tf_code"); }
  Node& users() const { return part("Panel_users"); }

  void show(const Mode& mode) {
    mode_ = &mode;
    setText("Text_title", mode.title);
    setText("Button_start", mode.button);
    setText("Panel_user/Text_name", mode.account);
    setText("Panel_pwd/Text_name", mode.password);
    account().setPlaceholder(mode.accountHint);
    password().setPlaceholder(mode.passwordHint);
    setShown("Panel_authcode", mode.needsCode);
    setShown("Button_register", !mode.needsCode);
    setShown("Button_forget", !mode.needsCode);
    setShown("Image_more", &mode != &kRegister);
    maskPassword(true);
    showAccounts(false);
    fill(mode.needsCode ? Value() : data().login.getLastRecord());
    code().setText("");
  }
  void fill(const Value& saved) {
    saved_ = saved;
    account().setText(saved["name_"].toText());
    password().setText(saved["pwd_"].toText());
    showAccounts(false);
  }
  void maskPassword(bool masked) {
    isMasked_ = masked;
    password().setPassword(masked);
    setPicture("Image_show", masked ? "login/eyes2.png" : "login/eyes.png");
  }

  // The accounts of this device, the one used last on top.
  void showAccounts(bool shown) {
    constexpr size_t kMost = 10, kSeen = 5;
    const Value& known = data().login.getLoginData();
    users().setVisible(shown && !known.empty());
    if (!users().isVisible()) return;
    Value newest = Value::list();
    for (size_t i = known.size(); i-- > 0 && newest.size() < kMost;) newest.push(known[i]);
    fillList("ListView_users", "Image_item", newest, [this](Row row, const Value& one) {
      row.setText("Text_user", one["name_"]);
      row.click(SoundCue::None, [this, one] { fill(one); });
    });
    Node& list = users().child("ListView_users");
    const float width = list.getContentSize().width, border = 2 * list.getPositionY();
    const float height = 50 * float(std::min(newest.size(), kSeen));
    list.setContentSize({width, height});
    users().setContentSize({width, height + border});
  }

  static void refuse(const char* why) { newTip(why, 3); }
  void confirm() {
    if (LoginManager::isClosed()) return;
    if (mode_ == &kLogin && !saved_["pwd_"].toText().empty())
      return login(saved_["name_"].toText(), saved_["pwd_"].toText());
    const std::string name = account().getText(), secret = password().getText();
    if (mode_->needsCode && !isMobileNumber(name)) return refuse("请输入正确的11位手机号");
    if (!mode_->needsCode && !isPwd(name))
      return refuse("您输入的账号长度不正确，请输入6-16\n位的数字或字母。");
    if (!isPwd(secret)) return refuse("请输入6-16位的数字或者字母组成您的密码");
    if (mode_->needsCode && !isVerifyCode(code().getText()))
      return refuse("您输入的验证码不对，请重新输入");
    if (mode_ == &kLogin) return login(name, secret);
    setVisible(false);
    if (mode_ == &kRegister)
      loginManager().registerAccount(name, secret, code().getText());
    else
      loginManager().findPassword(name, secret, code().getText());
  }
  void login(const std::string& name, const std::string& secret) {
    setVisible(false);
    loginManager().login(name, secret, isMobileNumber(name) ? "VQ" : "GUEST");
  }

  // --- The SMS code ---

  void getCode() {
    if (!isMobileNumber(account().getText())) return newTip("手机号码格式错误");
    waitFor(60);
    const auto answered = [view = Weak<AccountView>(this)](const Value& answer) {
      if (answer["result"].toBool()) return newTip(answer["tip"].toText(), 3);
      newTip("获取验证码失败");
      loginManager().nextCode = 0;
      if (view) view->showWait();
    };
    vqInterface().getMobileCode(account().getText(), &loginManager(), answered);
  }
  // Starts the wait for the next code. It continues if the player closes the window.
  void waitFor(int seconds) {
    loginManager().nextCode = steadySeconds() + seconds;
    showWait();
  }
  void showWait() {
    const int seconds = int(std::ceil(loginManager().nextCode - steadySeconds()));
    auto& left = part<Label>("Text_Time");
    left.stopAllActions();
    left.setText(seconds > 0 ? "重发(" + std::to_string(seconds) + "S)" : "");
    setEnabled("Button_get", seconds <= 0);
    setText("Button_get", seconds > 0 ? "" : "获取验证码");
    if (seconds > 0) left.performWithDelay([this] { showWait(); }, 1);
  }

  const Mode* mode_ = &kLogin;
  // The saved account in the fields, until the player types. Its password may be longer than the
  // field.
  Value saved_;
  bool isMasked_ = true;
};

}  // namespace

REGISTER_VIEW(AccountView);
