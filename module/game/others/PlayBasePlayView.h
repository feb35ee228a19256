// The play view of a game whose matches are played in bouts: what is said between them, and the
// player taking his hand back from the computer. A game brings the dialogs.
#pragma once

#include "module/game/data/match/MatchData.h"
#include "module/game/ui/dialog/ProgressDialog.h"
#include "module/game/ui/view/VQMatchView.h"

class PlayBasePlayView : public VQMatchView {
 public:
  using VQMatchView::VQMatchView;

  void showBoutStartPrompt(const Value& action) { say(getBoutStartPromptDlg(action)); }
  void showBoutEndPrompt(const Value& action) { say(getBoutEndPromptDlg(action)); }
  void closeBoutPrompt() { say(nullptr); }

  void onDoUnTrust(double timeout = 6);  // the server is asked to let him play
  void onDoUnTrustResult(bool ok);

  // He has come among those who win something. "rewards" are that many.
  static bool canShowRewardsRankTip(const MatchData& match, int rewards) {
    return match.getLeavePlayer() > 0 && match.getLeavePlayer() <= rewards;
  }

 protected:
  virtual Ref<VQDialogBase> getBoutStartPromptDlg(const Value&) { return {}; }
  virtual Ref<VQDialogBase> getBoutEndPromptDlg(const Value&) { return {}; }
  void onExit() override;

 private:
  void say(Ref<VQDialogBase> prompt);  // in place of the one before
  void endUnTrust();

  Ref<VQDialogBase> prompt_, waiting_;
  Ref<Action> timeout_;
};
