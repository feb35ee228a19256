/*
 * Builds each dialog with its texts and dismiss listener, adds its buttons, shows it at one fixed
 * z-order and returns it, so that the caller can go on using it. A failed login gets no dialog,
 * but a short tip whose text depends on the code.
 */
#include "module/game/others/UIUtil.h"

#include <map>

#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/util/VQInterface.h"

namespace {

// Returns the same type that it gets, so callers keep the methods of ProgressDialog or
// AlertDialog.
template <class Dialog>
Ref<Dialog> showOnTop(Ref<Dialog> dialog, Node& scene) {
  constexpr int kDialogZOrder = 999;
  dialog->show(scene, kDialogZOrder);
  return dialog;
}

}  // namespace

Ref<ProgressDialog> UIUtil::showLoginDialog(Node& scene, std::function<void()> onDismiss) {
  const auto dialog = make<ProgressDialog>(
      "正在登录，请稍候...",
      VQDialogBase::Params{.mask = false, .onDismissListener = std::move(onDismiss)});
  // A touch beside the dialog must not close it while the login is still running.
  dialog->setCanceledOnTouchOutside(false);
  return showOnTop(dialog, scene);
}

void UIUtil::showLoginFailed(int code) {
  constexpr int kNoNetworkCode = 99;  // the screen already shows this
  static const std::map<int, const char*> kReasonTexts{
      {1, "未知失败原因"},
      {2, "客户端版本号异常"},
      {3, "服务器跳转"},
      {4, "与服务器通讯失败"},
      {5, "用户ID已经登录"},
      {6, "用户名密码错误"},
      {8, "系统维护，用户不能登录"},
      {9, "获取账户信息失败"},
      {10, "获取积分信息失败"},
      {11, "同一台机器只能登一个用户"},
      {12, "帐号被封闭，不能使用服务"},
      {13, "您所在的IP登录验证多次失败，IP暂时被封闭，请稍后再试。"},
      {14, "登录名不存在"},
      {16, "验证码错误"},
      {17, "有价用户不允许在该设备登录"},
      {18, "验证码失效"},
      {19, "获取绑定手机失败"},
      {20, "您的帐号已变更，请使用VQ+数字的帐号重新登录"},
  };
  if (code == kNoNetworkCode) return;
  const auto reason = kReasonTexts.find(code);
  // Codes without an entry, such as 7 and 15, show the general text with their number: 未知失败原因(7).
  // Code 1 has its own entry, so its text has no number.
  newTip(reason == kReasonTexts.end() ? "未知失败原因(" + std::to_string(code) + ")"
                                      : reason->second);
}

Ref<AlertDialog> UIUtil::showExitAppDialog(Node& scene, std::function<void()> onDismiss) {
  const auto dialog = make<AlertDialog>(
      "提  示", "您确认要退出吗？",
      VQDialogBase::Params{.backKey = true, .onDismissListener = std::move(onDismiss)});
  dialog->setButton1("确认", [] { vqInterface().exitApp(); });
  dialog->setCloseButton();
  return showOnTop(dialog, scene);
}

Ref<AlertDialog> UIUtil::showGuideToBindNoRegDialog(Node& scene, UpgradeDialogOptions options) {
  const auto dialog =
      make<AlertDialog>("提  示", options.prompt,
                        VQDialogBase::Params{.onDismissListener = std::move(options.onDismiss)});
  // The callback moves into either the later button or the close button, so `options.onPostponed`
  // must not be used after this. The options are passed by value, so the caller's own copy isn't
  // affected.
  if (options.hasLaterButton)
    dialog->setButton1(options.laterText, std::move(options.onPostponed));
  else
    dialog->setCloseButton(std::move(options.onPostponed));
  if (options.onAccepted) dialog->setButton2("帐号升级", std::move(options.onAccepted));
  return showOnTop(dialog, scene);
}
