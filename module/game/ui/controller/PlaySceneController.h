// Behind a room: which of its views is shown, and the way out. A game derives from it and makes the
// views.
#pragma once

#include "module/game/ui/controller/VQGameSceneController.h"
#include "module/game/ui/view/VQMatchView.h"

class PlaySceneController : public VQGameSceneController {
 public:
  explicit PlaySceneController(const Value& params);

  const int gameId, zoneId;

  void onSceneEnter() override { transferView(viewId_); }
  void onPause() override;
  void onDestory() override;
  void onBackPressed() override;
  void handleMsg(const Message& message) override;

  // The play view is kept while another one is shown, and comes back as it was.
  void transferView(int viewId);
  bool isInPlayView() const { return view_ && viewId_ == MATCH_VIEW_PLAY; }
  VQMatchView* getCurrentView() const { return view_.get(); }

  // Asks the server. When it agrees the choice of a room follows, or else the lobby.
  virtual void exitMatch();

 protected:
  virtual Ref<VQMatchView> getMatchView(int viewId) = 0;

 private:
  static void exitMatchAck();

  int viewId_ = MATCH_VIEW_ROUND_WAIT;
  Ref<VQMatchView> view_, playView_;
};
