// The friends that the player has invited, and the rewards: the last FRIEND_INVITE_INFO_ACKC. See
// also checkFriendsInvitationAward().
#pragma once

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class InviteData : public Object {
 public:
  Signal<> changed;

  void setInfo(const Value& reply) {
    info_ = reply;
    changed();
  }
  const Value& getInfo() const { return info_; }

  void resetData() { info_ = {}; }

 private:
  Value info_;
};
