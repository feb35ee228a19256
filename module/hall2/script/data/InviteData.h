// Whom the player has invited and what that brings, as the server told it last: see
// FRIEND_INVITE_INFO_ACKC and checkFriendsInvitationAward.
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
