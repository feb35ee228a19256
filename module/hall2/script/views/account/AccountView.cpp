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
  const char *title, *buttonText;
  const char *accountLabel, *passwordLabel;  // labels of the fields
  const char *accountHint, *passwordHint;    // their placeholders
  bool needsCode;                            // an SMS code proves the mobile number
};
constexpr Mode kLoginMode{
    "账号登录", "登录", "账号", "密码", "请输入您的账号或11位手机号", "请输入6-16位数字或字母",
    false};
constexpr Mode kRegisterMode{"注册账号",         "注册", "手机号", "密码", "请输入您的手机号",
                             "请输入您的新密码", true};
constexpr Mode kNewPasswordMode{"修改密码",         "确定", "手机号", "新密码", "请输入您的手机号",
                                "请输入您的新密码", true};

class AccountView : public ViewBase {
 public:
  AccountView() : ViewBase("hall2/res/login/LoginAccount.csb") {}

 protected:
  void onCreate() override {
    click("Button_register", [this] { showMode(kRegisterMode); });
    click("Button_forget", [this] { showMode(kNewPasswordMode); });
    click("Button_start", [this] { confirm(); });
    pressOnEnter("Button_start");
    click("Button_get", [this] { requestCode(); });
    click("Image_show", [this] { maskPassword(!isMasked_); });
    click("Image_more", ignoreDoubleTap([this] { showAccounts(!usersPanel().isVisible()); }));
    accountField().onChange = passwordField().onChange = [this] { savedAccount_ = {}; };
    accountField().onReturn = [this] { passwordField().focus(); };
    observe(loginManager().failed, [this](const std::string&) { setVisible(true); });
    observe(loginManager().loggedIn, [this](const Value&) { removeSelf(); });
    showWait();
    showMode(kLoginMode);
    if (arguments().has("account")) fillFields({{"name_", arguments()["account"]}});
  }

 private:
  TextField& accountField() const { return part<TextField>("Tf_user"); }
  TextField& passwordField() const { return part<TextField>("Tf_pwd"); }
  TextField& codeField() const { return part<TextField>("Tf_code"); }
  Node& usersPanel() const { return part("Panel_users"); }

  void showMode(const Mode& mode) {
    mode_ = &mode;
    setText("Text_title", mode.title);
    setText("Button_start", mode.buttonText);
    setText("Panel_user/Text_name", mode.accountLabel);
    setText("Panel_pwd/Text_name", mode.passwordLabel);
    accountField().setPlaceholder(mode.accountHint);
    passwordField().setPlaceholder(mode.passwordHint);
    setShown("Panel_authcode", mode.needsCode);
    setShown("Button_register", !mode.needsCode);
    setShown("Button_forget", !mode.needsCode);
    setShown("Image_more", &mode != &kRegisterMode);
    maskPassword(true);
    showAccounts(false);
    fillFields(mode.needsCode ? Value() : data().login.getLastRecord());
    codeField().setText("");
  }
  void fillFields(const Value& account) {
    savedAccount_ = account;
    accountField().setText(account["name_"].toText());
    passwordField().setText(account["pwd_"].toText());
    showAccounts(false);
  }
  void maskPassword(bool isMasked) {
    isMasked_ = isMasked;
    passwordField().setPassword(isMasked);
    setPicture("Image_show", isMasked ? "login/eyes2.png" : "login/eyes.png");
  }

  // The accounts of this device, the one used last on top.
  void showAccounts(bool isShown) {
    constexpr size_t kMaxAccounts = 10, kVisibleAccounts = 5;
    const Value& savedAccounts = data().login.getLoginData();
    usersPanel().setVisible(isShown && !savedAccounts.empty());
    if (!usersPanel().isVisible()) return;
    Value accounts = Value::list();
    for (size_t i = savedAccounts.size(); i-- > 0 && accounts.size() < kMaxAccounts;)
      accounts.push(savedAccounts[i]);
    fillList("ListView_users", "Image_item", accounts, [this](Row row, const Value& account) {
      row.setText("Text_user", account["name_"]);
      row.click(SoundCue::None, [this, account] { fillFields(account); });
    });
    Node& list = usersPanel().child("ListView_users");
    const float width = list.getContentSize().width, border = 2 * list.getPositionY();
    const float height = 50 * float(std::min(accounts.size(), kVisibleAccounts));
    list.setContentSize({width, height});
    usersPanel().setContentSize({width, height + border});
  }

  static void showError(const char* reason) { newTip(reason, 3); }
  void confirm() {
    if (LoginManager::isClosed()) return;
    if (mode_ == &kLoginMode && !savedAccount_["pwd_"].toText().empty())
      return login(savedAccount_["name_"].toText(), savedAccount_["pwd_"].toText());
    const std::string name = accountField().getText(), password = passwordField().getText();
    if (mode_->needsCode && !isMobileNumber(name)) return showError("请输入正确的11位手机号");
    if (!mode_->needsCode && !isPwd(name))
      return showError("您输入的账号长度不正确，请输入6-16\n位的数字或字母。");
    if (!isPwd(password)) return showError("请输入6-16位的数字或者字母组成您的密码");
    if (mode_->needsCode && !isVerifyCode(codeField().getText()))
      return showError("您输入的验证码不对，请重新输入");
    if (mode_ == &kLoginMode) return login(name, password);
    setVisible(false);
    if (mode_ == &kRegisterMode)
      loginManager().registerAccount(name, password, codeField().getText());
    else
      loginManager().findPassword(name, password, codeField().getText());
  }
  void login(const std::string& name, const std::string& password) {
    setVisible(false);
    loginManager().login(name, password, isMobileNumber(name) ? "VQ" : "GUEST");
  }

  // --- The SMS code ---

  void requestCode() {
    if (!isMobileNumber(accountField().getText())) return newTip("手机号码格式错误");
    startWait(60);
    const auto handleReply = [view = Weak<AccountView>(this)](const Value& reply) {
      if (reply["result"].toBool()) return newTip(reply["tip"].toText(), 3);
      newTip("获取验证码失败");
      loginManager().nextCodeAt = 0;
      if (view) view->showWait();
    };
    vqInterface().getMobileCode(accountField().getText(), &loginManager(), handleReply);
  }
  // Starts the wait for the next code. It continues if the player closes the window.
  void startWait(int seconds) {
    loginManager().nextCodeAt = steadySeconds() + seconds;
    showWait();
  }
  void showWait() {
    const int seconds = int(std::ceil(loginManager().nextCodeAt - steadySeconds()));
    auto& waitLabel = part<Label>("Text_Time");
    waitLabel.stopAllActions();
    waitLabel.setText(seconds > 0 ? "重发(" + std::to_string(seconds) + "S)" : "");
    setEnabled("Button_get", seconds <= 0);
    setText("Button_get", seconds > 0 ? "" : "获取验证码");
    if (seconds > 0) waitLabel.performWithDelay([this] { showWait(); }, 1);
  }

  const Mode* mode_ = &kLoginMode;
  // The saved account in the fields, until the player types. Its password may be longer than the
  // field.
  Value savedAccount_;
  bool isMasked_ = true;
};

}  // namespace

REGISTER_VIEW(AccountView);
