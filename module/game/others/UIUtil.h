// Common dialogs for games: login, exit, and the upgrade of a guest account. To show only that
// something takes long, use a ProgressDialog.
#pragma once

#include "module/game/ui/dialog/AlertDialog.h"
#include "module/game/ui/dialog/ProgressDialog.h"

struct UIUtil {
  static Ref<ProgressDialog> showLoginDialog(Node& scene, std::function<void()> onDismiss = {});
  static void showLoginFailed(int code);  // shows the reason for this code of the game server

  static Ref<AlertDialog> showExitAppDialog(Node& scene, std::function<void()> onDismiss = {});

  // Offers a guest to create a permanent account.
  struct UpgradeDialogOptions {
    std::string_view prompt = "升级后即可享受保险箱、帐号管理等特权，帐号更安全！兑奖更便捷！";
    std::function<void()> onPostponed, onAccepted;  // if `onAccepted` is empty, it has no button
    std::function<void()> onDismiss;
    // `onPostponed` gets a button with `laterText` instead of the close button.
    bool hasLaterButton = false;
    std::string_view laterText = "以后再说";
  };
  static Ref<AlertDialog> showGuideToBindNoRegDialog(Node& scene, UpgradeDialogOptions options);
};
