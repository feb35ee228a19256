// Dialogs that any game may need, ready-made. What only turns a wheel is a ProgressDialog.
#pragma once

#include "module/game/ui/dialog/AlertDialog.h"
#include "module/game/ui/dialog/ProgressDialog.h"

struct UIUtil {
  static Ref<ProgressDialog> showLoginDialog(Node& scene, std::function<void()> onDismiss = {});
  static void showLoginFailed(int code);  // says why; the game server's number

  static Ref<AlertDialog> showExitAppDialog(Node& scene, std::function<void()> onDismiss = {});

  // A guest may want an account of his own.
  struct Upgrade {
    std::string_view prompt = "升级后即可享受保险箱、帐号管理等特权，帐号更安全！兑奖更便捷！";
    std::function<void()> later, now;  // the second has a button only if there is something to do
    std::function<void()> onDismiss;
    bool isExit = false;  // "later" is a button, not the cross in the corner
    std::string_view laterText = "以后再说";
  };
  static Ref<AlertDialog> showGuideToBindNoRegDialog(Node& scene, Upgrade upgrade);
};
