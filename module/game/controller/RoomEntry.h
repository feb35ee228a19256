// The player's way into a room and out of it, the same from every screen. It can be asked for
// twice, answered late, refused, cut with the line and left behind; it always ends in the room,
// before the choice of rooms, or where the player went meanwhile. The room itself confirms that it
// is ready, see PlaySceneController.
#pragma once

#include <string>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"
#include "module/game/controller/Patience.h"

class Node;

struct GameRoom {
  int gameId = 0, zoneId = 0;  // 0: none

  explicit operator bool() const { return zoneId != 0; }
  bool operator==(const GameRoom&) const = default;
};

// Once the player is in, a server that has something against it says what.
bool isRefused(const Value& reply);

class RoomEntry : public Object {
 public:
  static constexpr const char* kBusy = "服务器未准备好,请稍候重试";  // why, when no answer comes

  void enter(GameRoom room);  // from the lobby, the choice of rooms or another room
  void leave();               // when the server agrees
  // At once and whatever the server says to that; the player reads why before the choice of rooms.
  void close(const std::string& why);

  bool isIn() const { return isIn_; }  // the server let the player in, and the line has held since
  Signal<> returned;                   // into the room that is shown, after the line was renewed
  Signal<> leaves;  // the seat is given back next: the last moment to tell the server something

  // --- For those who keep the player's place ---
  void comeBack();  // logged in again: back into the room, or on with the question
  void abandon();   // the game ends; a seat that is still to come is given back
  void reset();     // nobody is logged in any more

  // --- The server's word ---
  void pause() { patience_.end(); }  // it has answered enter_game, with a question to the player
  void decide(const Value& reply);
  void left(const Value& reply);  // to exit_game

 private:
  void ask();
  void showWish();
  void letIn(GameRoom room);
  void turnAway(const std::string& why);
  void forgetRoom();
  void giveBack();
  static void showChoice();

  GameRoom wish_, asked_;  // what the player wants, and what the server is still to answer
  bool isIn_ = false;
  Patience patience_, leaving_;
  TimerId notice_ = 0;
  Weak<Node> sign_;  // that a wish is open
};

RoomEntry& roomEntry();
