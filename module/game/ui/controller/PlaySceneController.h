// The controller of a room: loads it, and chooses which of its views is shown. First it shows the
// loading view while the resources load. Then it asks the server to confirm that the player is in
// the room, and shows the play view. After a reconnection it asks again, while the play view stays
// visible. If the server refuses or doesn't reply, the room selection is shown.
//
// A game derives from it and adds its play view. By default the hooks below do nothing.
#pragma once

#include <functional>
#include <vector>

#include "module/game/controller/RetryTimer.h"
#include "module/game/data/GameData.h"
#include "module/game/ui/controller/VQGameSceneController.h"
#include "module/game/ui/view/VQMatchView.h"

class PlaySceneController : public VQGameSceneController {
 public:
  explicit PlaySceneController(const Value& params);  // {gameId, zoneId}

  const int gameId, zoneId;
  virtual GameData& getGameData() { return defaultGameData_; }

  // Shows the view for the current state of the match.
  void showViewForState() { transferView(getGameData().getMatchViewId()); }
  // Shows another view. The play view is only hidden, and keeps its state.
  void transferView(int viewId);
  void renewPlayView();  // replaces the play view by a new one, if too much has changed
  VQMatchView* getCurrentView() const { return currentView_.get(); }
  bool isInPlayView() const { return currentView_ && currentViewId_ == MATCH_VIEW_PLAY; }

  // Asks the server to confirm that the player is in the room, unless such a request is pending.
  void requestEntryConfirmation(bool isReconnection);

  // Leaves the room, see RoomEntry::leave(). Then follows the room selection or the lobby.
  virtual void exitMatch();

  void onSceneEnter() override;
  void onPause() override;
  void onDestory() override;
  void onBackPressed() override;
  void handleMsg(const Message& message) override;  // passes it to the visible view

 protected:
  // --- Hooks for the game ---
  // Creates a view. The base creates those for loading and for a match that was ended.
  virtual Ref<VQMatchView> getMatchView(int viewId);
  // The steps that load the room. One runs per frame, and the loading view shows the progress.
  virtual std::vector<std::function<void()>> loadingSteps() { return {}; }
  // The server has confirmed the room, and the play view is visible. Messages about the match
  // arrive after this. `again` is true after a reconnection, or if another screen covered the room.
  virtual void onRoomEntered(bool /*again*/) {}
  // The client has reconnected while the play view was visible, so the state of the match is out of
  // date. After this, the server is asked to confirm the room.
  virtual void onReconnected() {}

 private:
  void runNextLoadingStep();
  void handleConfirmation(const Value& reply);

  GameData defaultGameData_;
  int currentViewId_ = 0;
  Ref<VQMatchView> currentView_, playView_;

  std::vector<std::function<void()>> loadingSteps_;
  size_t doneStepCount_ = 0;
  bool isLoaded_ = false, wasEntered_ = false;
  RetryTimer confirmationRetryTimer_;
};
