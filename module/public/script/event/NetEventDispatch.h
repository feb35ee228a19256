// What follows from the server's data and from the lobby's stores, by name.
//   netEventDispatch().addEventListener(NetEventName::CONTIUNE_GAME, [this](auto&) { … }, this);
// The names marked as messages go to the scene in front instead (pushMsgToSceneController).
#pragma once

#include "module/public/script/event/Event.h"

Event& netEventDispatch();

struct NetEventName {
  static constexpr const char* UPDATE_PLAYER_INFO = "UPDATE_PLAYER_INFO";  // {id, value}, {state}
  static constexpr const char* UPDATE_COM_BTN_STATE =
      "UPDATE_COM_BTN_STATE";  // {btnState, moduleKey}
  static constexpr const char* REFRESH_ACTIVE_TOPIC_VERSION = "REFRESH_ACTIVE_TOPIC_VERSION";
  static constexpr const char* REFRESH_TOPIC_SMALL_VERSION = "REFRESH_TOPIC_SMALL_VERSION";
  static constexpr const char* REFRESH_ELF_TOPIC_VERSION = "REFRESH_ELF_TOPIC_VERSION";
  static constexpr const char* CONTIUNE_GAME = "CONTIUNE_GAME";  // the player agreed: {STATE_AGREE}

  // Messages.
  static constexpr const char* KVOR_GOTO_CONCH = "KVOR_GOTO_CONCH";
  static constexpr const char* KVOR_UPDATE_CONCH_HALL = "KVOR_UPDATE_CONCH_HALL";
  static constexpr const char* KVOR_GOLD_FISH_CLEAR = "KVOR_GOLD_FISH_CLEAR";  // a new day began
  static constexpr const char* KVOR_FIRST_ENTER_GAME = "KVOR_FIRST_ENTER_GAME";
  static constexpr const char* MAIL_RED_POINT_STATE = "MAIL_RED_POINT_STATE";  // {redState}
  static constexpr const char* REFRESH_ACITIVES_RED_POINT = "REFRESH_ACITIVES_RED_POINT";
};
