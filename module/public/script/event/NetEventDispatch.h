// The dispatcher for events that several screens handle, and the names of these events.
//   netEventDispatch().addEventListener(NetEventName::CONTIUNE_GAME, [this](auto&) { … }, this);
// The names marked as messages are not sent here, but to the open game: VQSDK::sendToGame().
#pragma once

#include "module/public/script/event/Event.h"

Event& netEventDispatch();

struct NetEventName {
  static constexpr const char* CONTIUNE_GAME = "CONTIUNE_GAME";  // the player agreed: {STATE_AGREE}

  // Messages.
  static constexpr const char* KVOR_UPDATE_CONCH_HALL = "KVOR_UPDATE_CONCH_HALL";
  static constexpr const char* KVOR_GOLD_FISH_CLEAR = "KVOR_GOLD_FISH_CLEAR";  // a new day began
  static constexpr const char* MAIL_RED_POINT_STATE = "MAIL_RED_POINT_STATE";  // {redState}
};
