// Enters and leaves rooms, for all screens. It handles double taps, late replies, refusals and lost
// connections. In the end the player is always in the room, in the room selection, or on the screen
// that he has opened meanwhile.
//
// When the room has loaded, it asks the server for a confirmation: see PlaySceneController.
#pragma once

#include <string>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"
#include "module/game/controller/RetryTimer.h"

class Node;

struct GameRoom {
  int gameId = 0, zoneId = 0;  // 0: none

  explicit operator bool() const { return zoneId != 0; }
  bool operator==(const GameRoom&) const = default;
};

// For replies to a player who is already in a room: whether the server refuses. A reply without a
// reason is no refusal.
bool isRefused(const Value& reply);

class RoomEntry : public Object {
 public:
  static constexpr const char* kBusyText = "服务器未准备好,请稍候重试";  // the server doesn't reply

  void enter(GameRoom room);  // from the lobby, the room selection or another room
  void leave();               // when the server agrees, or doesn't reply
  // Leaves at once, without waiting for the server, and shows the room selection. A toast says why.
  void leaveNow(const std::string& reason);

  // The player has asked to enter or leave, and waits for the server.
  bool isWaiting() const { return wantedRoom_ || exitRetryTimer_.isRunning(); }
  bool isInRoom() const { return isInRoom_; }  // in a room, and the connection wasn't lost since
  Signal<> onReturnedToRoom;                   // after a reconnect, into the same room
  // Before the player gives up his seat: the last chance to send something.
  Signal<> onBeforeLeaving;

  // --- Called after a login, at the end of a game, and after a logout ---
  void resumeAfterLogin();  // enters the room again, or repeats the request that had no reply
  void giveUpSeat();        // leaves the room, or gives up the seat that was requested
  void reset();

  // --- Replies of the server ---
  // To enter_game, if the player must first answer a question.
  void stopRetryingToEnter() { enterRetryTimer_.stop(); }
  void onEnterReply(const Value& reply);  // to enter_game
  void onExitReply(const Value& reply);   // to exit_game

 private:
  void requestRoom();
  void showSpinner();
  void openRoom(GameRoom room);
  void handleRefusal(const std::string& reason);
  void markRoomAsLeft();
  void requestExit();
  static void showRoomSelection();

  GameRoom wantedRoom_, requestedRoom_;  // what the player wants, and what was requested last
  bool isInRoom_ = false;
  RetryTimer enterRetryTimer_, exitRetryTimer_;
  TimerId toastTimer_ = 0;
  Weak<Node> spinner_;  // shows that the player waits
};

RoomEntry& roomEntry();
