// The base class of the play view for games whose matches have several bouts. It shows dialogs
// between the bouts, which the game creates. It also shows the wait when the player ends automatic
// play (托管) and takes over from the computer.
#pragma once

#include "module/game/others/MatchData.h"
#include "module/game/ui/dialog/ProgressDialog.h"
#include "module/game/ui/view/VQMatchView.h"

class PlayBasePlayView : public VQMatchView {
 public:
  using VQMatchView::VQMatchView;

  void showBoutStartPrompt(const Value& matchAction) {
    replaceBoutDialog(getBoutStartPromptDlg(matchAction));
  }
  void showBoutEndPrompt(const Value& matchAction) {
    replaceBoutDialog(getBoutEndPromptDlg(matchAction));
  }
  void closeBoutPrompt() { replaceBoutDialog(nullptr); }

  void onDoUnTrust(double timeout = 6);  // the request to end automatic play was sent
  void onDoUnTrustResult(bool isSuccess);

  // Whether the player already gets an award, since at most `rewardedPlayerCount` remain.
  static bool canShowRewardsRankTip(const MatchData& match, int rewardedPlayerCount) {
    return match.getLeavePlayer() > 0 && match.getLeavePlayer() <= rewardedPlayerCount;
  }

 protected:
  virtual Ref<VQDialogBase> getBoutStartPromptDlg(const Value&) { return {}; }
  virtual Ref<VQDialogBase> getBoutEndPromptDlg(const Value&) { return {}; }
  void onExit() override;

 private:
  void replaceBoutDialog(Ref<VQDialogBase> dialog);  // replaces the previous dialog; null closes it
  void closeWaitingDialog();

  Ref<VQDialogBase> boutDialog_, waitingDialog_;
  Ref<Action> timeoutAction_;
};
