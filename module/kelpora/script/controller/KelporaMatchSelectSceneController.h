// Behind the choice of a room. It keeps which of its views is shown, so whoever leaves a room comes
// back to the list that led him there.
#pragma once

#include "module/game/ui/controller/MatchSelectSceneController.h"

enum class MatchView { Lobby, Classical, Pvp, Dragon, SpecialSelect };

class KelporaMatchSelectSceneController : public MatchSelectSceneController {
 public:
  explicit KelporaMatchSelectSceneController(const Value& params);

  void transferView(MatchView view);
  void showView();  // in a new scene, the one that was shown last

  void onBackPressed() override;
  void handleMsg(const Message& message) override;

 private:
  MatchView shown_ = MatchView::Lobby;
};

void transferView(MatchView view);  // of the choice that is in front
