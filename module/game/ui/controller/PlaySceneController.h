// Behind a room: which of its views is shown, and its part of the way in. First the loading view
// stands there while the room gets what it needs, then the server confirms that the player is in,
// and the play view appears. After a lost line it asks again, and the play view stays meanwhile.
// Refused, or left without an answer, the player finds himself before the choice of rooms.
//
// A game derives from it and brings its play view; the hooks below have nothing to do by
// themselves.
#pragma once

#include <functional>
#include <vector>

#include "module/game/controller/RetryTimer.h"
#include "module/game/data/game/GameData.h"
#include "module/game/ui/controller/VQGameSceneController.h"
#include "module/game/ui/view/VQMatchView.h"

class PlaySceneController : public VQGameSceneController {
 public:
  explicit PlaySceneController(const Value& params);  // {gameId, zoneId}

  const int gameId, zoneId;
  virtual GameData& getGameData() { return data_; }

  void recover() { transferView(getGameData().getMatchView()); }  // the view that fits the match
  // The play view is kept while another one is shown, and comes back as it was.
  void transferView(int viewId);
  void renewPlayView();  // a new one takes its place: too much has changed for the old one
  VQMatchView* getCurrentView() const { return view_.get(); }
  bool isInPlayView() const { return view_ && viewId_ == MATCH_VIEW_PLAY; }

  // Asks the server to confirm the player's place, unless it is still asked.
  void verify(bool reconnection);

  // Asks the server. When it agrees the choice of a room follows, or else the lobby.
  virtual void exitMatch();

  void onSceneEnter() override;
  void onPause() override;
  void onDestory() override;
  void onBackPressed() override;
  void handleMsg(const Message& message) override;  // to the view that is shown

 protected:
  // --- What a game brings ---
  // The base knows the views for loading and for a match that is over.
  virtual Ref<VQMatchView> getMatchView(int viewId);
  // What to do before the room can be shown: one step a frame, and the loading view tells how far
  // it is.
  virtual std::vector<std::function<void()>> load() { return {}; }
  // The server has confirmed the room, and the play view is shown. What it says of the match comes
  // after this. Again: the line was lost, or another screen covered the room.
  virtual void onRoomEntered(bool /*again*/) {}
  // The line was lost over the play view and is back: what was known of the match no longer holds.
  // The server is asked to confirm the room next.
  virtual void onReconnected() {}

 private:
  void loadNext();
  void verified(const Value& reply);

  GameData data_;
  int viewId_ = 0;
  Ref<VQMatchView> view_, playView_;

  std::vector<std::function<void()>> steps_;
  size_t done_ = 0;
  bool isLoaded_ = false, wasIn_ = false;
  RetryTimer patience_;
};
