// What a room shows at a time: that it loads, or the play itself. The play scene's controller makes
// these views, swaps them and passes on to them what it hears.
#pragma once

#include "module/sdk/message/Message.h"
#include "module/sdk/ui/VQViewGroup.h"

class VQMatchView : public VQViewGroup {
 public:
  using VQViewGroup::VQViewGroup;

  virtual void handleMsg(const Message&) {}
  virtual void onBackPressed() {}
  virtual void refreshView() {}  // shown again after another view
};
