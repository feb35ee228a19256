// Accounts of the game's own servers: login, registration by mobile phone, and a new password. The
// window is hidden during a request. If that fails, it reappears with what the player has typed.
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "engine/node/Actions.h"
#include "engine/ui/Widgets.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/public/script/utils/DoubleTap.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/Validate.h"
#include "module/sdk/network/NetworkHelper.h"

namespace {

// What differs between the three uses of the window. Modes are told apart by address, not by
// content, so showMode must be given one of the constants below and never a copy.
struct Mode {
  const char *title, *buttonText;
  const char *accountLabel, *passwordLabel;  // labels of the fields
  const char *accountHint, *passwordHint;    // their placeholders
  bool needsSmsCode;                         // an SMS code proves the mobile number
};
constexpr Mode kLoginMode{
    "账号登录", "登录", "账号", "密码", "请输入您的账号或11位手机号", "请输入6-16位数字或字母",
    false};
constexpr Mode kRegisterMode{"注册账号",         "注册", "手机号", "密码", "请输入您的手机号",
                             "请输入您的新密码", true};
constexpr Mode kNewPasswordMode{"修改密码",         "确定", "手机号", "新密码", "请输入您的手机号",
                                "请输入您的新密码", true};

// One window for three tasks: showMode switches between them, and submit checks the fields and
// passes them to loginManager. Its signals decide what follows: a failure shows the hidden window
// again, a login removes it. The time of the next SMS code is kept in loginManager too, so it
// outlasts the window.
class AccountView : public ViewBase {
 public:
  AccountView() : ViewBase("hall2/res/login/LoginAccount.csb") {}

 protected:
  void onCreate() override {
    click("Button_register", [this] { showMode(kRegisterMode); });
    click("Button_forget", [this] { showMode(kNewPasswordMode); });
    click("Button_start", [this] { submit(); });
    pressOnEnterKey("Button_start");
    click("Button_get", [this] { requestSmsCode(); });
    click("Image_show", [this] { maskPassword(!isMasked_); });
    click("Image_more",
          ignoreDoubleTap([this] { setAccountListShown(!accountListPanel().isVisible()); }));
    // From the first change on, submit has to go by the fields and no longer by the saved account.
    accountField().onChange = passwordField().onChange = [this] { autofilledAccount_ = {}; };
    accountField().onEnterKey = [this] { passwordField().focus(); };
    observe(loginManager().failed, [this](const std::string&) { setVisible(true); });
    observe(loginManager().loggedInOrReconnected, [this](const Value&) { removeSelf(); });
    // A wait begun in an earlier window may still be running, so the button has to start in the
    // right state.
    showCodeCountdown();
    showMode(kLoginMode);
    // Must follow showMode, which fills in the last account itself. Only a name is given here, so
    // the password field becomes empty and submit goes by what is typed.
    if (arguments().has("account")) fillFields({{"name_", arguments()["account"]}});
  }

 private:
  TextField& accountField() const { return part<TextField>("Tf_user"); }
  TextField& passwordField() const { return part<TextField>("Tf_pwd"); }
  TextField& codeField() const { return part<TextField>("Tf_code"); }
  Node& accountListPanel() const { return part("Panel_users"); }

  // Sets up everything that depends on the mode and resets the rest: password masked, account list
  // closed, code empty. What was typed before is lost, since the fields are filled anew.
  void showMode(const Mode& mode) {
    mode_ = &mode;
    setText("Text_title", mode.title);
    setText("Button_start", mode.buttonText);
    setText("Panel_user/Text_name", mode.accountLabel);
    setText("Panel_pwd/Text_name", mode.passwordLabel);
    accountField().setPlaceholder(mode.accountHint);
    passwordField().setPlaceholder(mode.passwordHint);
    setShown("Panel_authcode", mode.needsSmsCode);
    setShown("Button_register", !mode.needsSmsCode);
    setShown("Button_forget", !mode.needsSmsCode);
    setShown("Image_more", &mode != &kRegisterMode);
    maskPassword(true);
    setAccountListShown(false);
    // An empty Value has no name_ or pwd_, so both fields are cleared for registration and for a
    // new password.
    fillFields(mode.needsSmsCode ? Value() : data().login.getLastRecord());
    codeField().setText("");
  }
  // Keeps the whole record beside the fields, because submit sends the password from the record
  // and not from the field. Keys that are missing give empty text.
  void fillFields(const Value& account) {
    autofilledAccount_ = account;
    accountField().setText(account["name_"].toText());
    passwordField().setText(account["pwd_"].toText());
    setAccountListShown(false);
  }
  void maskPassword(bool isMasked) {
    isMasked_ = isMasked;
    passwordField().setPassword(isMasked);
    setPicture("Image_show", isMasked ? "login/eyes2.png" : "login/eyes.png");
  }

  // The accounts of this device, the one used last on top.
  void setAccountListShown(bool isShown) {
    constexpr size_t kMaxAccounts = 10, kMaxVisibleAccounts = 5;
    const Value& savedAccounts = data().login.getLoginData();
    // With no saved accounts the panel stays hidden, even when it is asked to open.
    accountListPanel().setVisible(isShown && !savedAccounts.empty());
    if (!accountListPanel().isVisible()) return;
    Value accounts = Value::list();
    // Walks from the newest record, at the end, to older ones. The test comes before the
    // decrement, so the unsigned index stops after 0 without wrapping. Of 12 accounts it takes
    // indices 11 down to 2.
    for (size_t i = savedAccounts.size(); i-- > 0 && accounts.size() < kMaxAccounts;)
      accounts.push(savedAccounts[i]);
    fillList("ListView_users", "Image_item", accounts, [this](Row row, const Value& account) {
      row.setText("Text_user", account["name_"]);
      row.click(SoundCue::None, [this, account] { fillFields(account); });
    });
    Node& list = accountListPanel().child("ListView_users");
    // The list's distance from the panel's lower edge counts as its border, doubled to leave the
    // same room above.
    const float width = list.getContentSize().width, bordersHeight = 2 * list.getPositionY();
    // Rows count as 50 high: three accounts give 150, while eight stop at the height of five, 250.
    const float height = 50 * float(std::min(accounts.size(), kMaxVisibleAccounts));
    list.setContentSize({width, height});
    accountListPanel().setContentSize({width, height + bordersHeight});
  }

  static void showError(const char* reason) { newTip(reason, 3); }
  void submit() {
    if (LoginManager::warnIfInMaintenance()) return;
    // A saved account that nobody has edited skips the checks below, which judge the text in the
    // fields. If the record has no password, the fields are used instead.
    if (mode_ == &kLoginMode && !autofilledAccount_["pwd_"].toText().empty())
      return login(autofilledAccount_["name_"].toText(), autofilledAccount_["pwd_"].toText());
    // Only the account name is trimmed: spaces in a password are left for isPwd to judge.
    const std::string accountName(trim(accountField().getText())),
        password = passwordField().getText();
    // The modes with an SMS code need a mobile number. Login accepts any account name that passes
    // the next check.
    if (mode_->needsSmsCode && !isMobileNumber(accountName))
      return showError("请输入正确的11位手机号");
    if (!mode_->needsSmsCode && !isAccountName(accountName))
      return showError("您输入的账号长度不正确，请输入6-16\n位的数字或字母。");
    if (!isPwd(password)) return showError("请输入6-16位的数字或者字母组成您的密码");
    if (mode_->needsSmsCode && !isVerifyCode(codeField().getText()))
      return showError("您输入的验证码不对，请重新输入");
    if (mode_ == &kLoginMode) return login(accountName, password);
    // Hidden only once every check has passed, so that after a wrong entry the player still sees
    // the fields. From here on, the failed signal brings the window back.
    setVisible(false);
    if (mode_ == &kRegisterMode)
      loginManager().registerAccount(accountName, password, codeField().getText());
    else
      loginManager().findPassword(accountName, password, codeField().getText());
  }
  void login(const std::string& accountName, const std::string& password) {
    setVisible(false);
    // The type follows from the form of the name: "VQ" for a mobile number, "GUEST" for anything
    // else.
    loginManager().login(accountName, password, isMobileNumber(accountName) ? "VQ" : "GUEST");
  }

  // --- The SMS code ---

  void requestSmsCode() {
    if (!isMobileNumber(accountField().getText())) return newTip("手机号码格式错误");
    // The wait starts before the request is sent, so the button is already disabled while the
    // reply is on its way. A failed reply ends the wait early.
    startCodeCountdown(60);
    // The reply may come after the window has closed. Then the time in loginManager is still
    // reset, but there is no countdown to redraw.
    const auto handleReply = [view = Weak<AccountView>(this)](const Value& reply) {
      if (reply["result"].toBool()) return newTip(reply["tip"].toText(), 3);
      newTip("获取验证码失败");
      loginManager().nextSmsCodeAt = 0;
      if (view) view->showCodeCountdown();
    };
    networkHelper().getMobileCode(accountField().getText(), &loginManager(), handleReply);
  }
  // Starts the wait for the next code. It continues if the player closes the window.
  void startCodeCountdown(int seconds) {
    // Stores the moment when the wait ends rather than a count, so any window can work out what is
    // left.
    loginManager().nextSmsCodeAt = steadySeconds() + seconds;
    showCodeCountdown();
  }
  void showCodeCountdown() {
    // Rounds up, so that 0.3 seconds left still shows 1 and the button is not enabled too early. A
    // time in the past gives zero or less, which means no wait.
    const int secondsLeft = int(std::ceil(loginManager().nextSmsCodeAt - steadySeconds()));
    auto& countdownLabel = part<Label>("Text_Time");
    // Drops the tick that is still pending. Otherwise each extra call, such as the one after a
    // failed reply, would start a second chain of ticks.
    countdownLabel.stopAllActions();
    countdownLabel.setText(secondsLeft > 0 ? "重发(" + std::to_string(secondsLeft) + "S)" : "");
    setEnabled("Button_get", secondsLeft <= 0);
    setText("Button_get", secondsLeft > 0 ? "" : "获取验证码");
    // Each tick reads the clock again, so a late one does not lengthen the wait.
    if (secondsLeft > 0) countdownLabel.performWithDelay([this] { showCodeCountdown(); }, 1);
  }

  // Points to one of the constants above and is never null.
  const Mode* mode_ = &kLoginMode;
  // The saved account in the fields, until the player types. Its password may be longer than the
  // field.
  Value autofilledAccount_;
  bool isMasked_ = true;
};

}  // namespace

REGISTER_VIEW(AccountView);
