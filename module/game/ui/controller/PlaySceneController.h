// Behind a room: which of its views is shown, and the way out. A game derives from it and makes the
// views.
#pragma once

#include "module/game/data/game/GameData.h"
#include "module/game/ui/controller/VQGameSceneController.h"
#include "module/game/ui/view/VQMatchView.h"

class PlaySceneController : public VQGameSceneController {
 public:
  explicit PlaySceneController(const Value& params);  // {gameId, zoneId}

  const int gameId, zoneId;
  virtual GameData& getGameData() { return data_; }

  void onSceneEnter() override { recover(); }
  void onPause() override;
  void onDestory() override;
  void onBackPressed() override;
  void handleMsg(const Message& message) override;

  void recover() { transferView(getGameData().getMatchView()); }  // the view that fits the match
  // The play view is kept while another one is shown, and comes back as it was.
  void transferView(int viewId);
  bool isInPlayView() const { return view_ && viewId_ == MATCH_VIEW_PLAY; }

  // Asks the server. When it agrees the choice of a room follows, or else the lobby.
  virtual void exitMatch();

 protected:
  virtual Ref<VQMatchView> getMatchView(int viewId) = 0;

 private:
  static void exitMatchAck();

  GameData data_;
  int viewId_ = 0;
  Ref<VQMatchView> view_, playView_;
};
