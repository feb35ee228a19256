#include "module/game/others/UIUtil.h"

#include <map>

#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/util/VQInterface.h"

namespace {

template <class Dialog>
Ref<Dialog> showOnTop(Ref<Dialog> dialog, Node& scene) {
  constexpr int kDialogOrder = 999;
  dialog->show(scene, kDialogOrder);
  return dialog;
}

}  // namespace

Ref<ProgressDialog> UIUtil::showLoginDialog(Node& scene, std::function<void()> onDismiss) {
  const auto dialog = make<ProgressDialog>(
      "正在登录，请稍候...",
      VQDialogBase::Params{.mask = false, .onDismissListener = std::move(onDismiss)});
  dialog->setCanceledOnTouchOutside(false);
  return showOnTop(dialog, scene);
}

void UIUtil::showLoginFailed(int code) {
  constexpr int kNoNetwork = 99;  // the screen already shows this
  static const std::map<int, const char*> kReasons{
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
  if (code == kNoNetwork) return;
  const auto reason = kReasons.find(code);
  newTip(reason == kReasons.end() ? "未知失败原因(" + std::to_string(code) + ")" : reason->second);
}

Ref<AlertDialog> UIUtil::showExitAppDialog(Node& scene, std::function<void()> onDismiss) {
  const auto dialog = make<AlertDialog>(
      "提  示", "您确认要退出吗？",
      VQDialogBase::Params{.backKey = true, .onDismissListener = std::move(onDismiss)});
  dialog->setButton1("确认", [] { vqInterface().exitApp(); });
  dialog->setCloseButton();
  return showOnTop(dialog, scene);
}

Ref<AlertDialog> UIUtil::showGuideToBindNoRegDialog(Node& scene, Upgrade upgrade) {
  const auto dialog =
      make<AlertDialog>("提  示", upgrade.prompt,
                        VQDialogBase::Params{.onDismissListener = std::move(upgrade.onDismiss)});
  if (upgrade.isExit)
    dialog->setButton1(upgrade.laterText, std::move(upgrade.postponed));
  else
    dialog->setCloseButton(std::move(upgrade.postponed));
  if (upgrade.accepted) dialog->setButton2("帐号升级", std::move(upgrade.accepted));
  return showOnTop(dialog, scene);
}
