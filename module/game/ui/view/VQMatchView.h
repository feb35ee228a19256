// The base class for the views of a room: the loading view, the play view, and the view for a match
// that was ended. PlaySceneController creates them, shows one at a time, and passes messages to it.
#pragma once

#include "module/sdk/Message.h"
#include "module/sdk/ui/VQViewGroup.h"

class PlaySceneController;

class VQMatchView : public VQViewGroup {
 public:
  explicit VQMatchView(PlaySceneController& controller);

  virtual void handleMsg(const Message&) {}
  virtual void onBackPressed() {}
  virtual void refreshView() {}                  // the view is shown again
  virtual void showProgress(int /*percent*/) {}  // while the room loads

 protected:
  template <class Controller = PlaySceneController>
  Controller& controller() const {
    return dynamic_cast<Controller&>(controller_);
  }

 private:
  PlaySceneController& controller_;  // the scene keeps it alive as long as this view exists
};
