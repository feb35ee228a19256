// What a room shows at a time: that it loads, the play itself, or why the match is over. The play
// scene's controller makes these views, swaps them and passes on to them what it hears.
#pragma once

#include "module/sdk/message/Message.h"
#include "module/sdk/ui/VQViewGroup.h"

class PlaySceneController;

class VQMatchView : public VQViewGroup {
 public:
  explicit VQMatchView(PlaySceneController& controller);

  virtual void handleMsg(const Message&) {}
  virtual void onBackPressed() {}
  virtual void refreshView() {}                  // shown again after another view
  virtual void showProgress(int /*percent*/) {}  // of what the room loads

 protected:
  template <class Controller = PlaySceneController>
  Controller& controller() const {
    return dynamic_cast<Controller&>(controller_);
  }

 private:
  PlaySceneController& controller_;  // its scene holds it for as long as this view is there
};
