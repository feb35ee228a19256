// The state of a match that is played in hands and rounds, such as a card game: the result of the
// last hand, whose turn it is, the awards of the round. Values that need no logic are public
// fields.
#pragma once

#include <vector>

#include "engine/core/Value.h"
#include "module/game/data/GameData.h"
#include "module/game/data/PlayerInfo.h"

struct HandData : GameData {
  enum Result { Fail = -1, Draw, Win };

  int assumedSeat = 1;  // returned by getSelfSeat() until the player has a seat
  int getSelfSeat() const { return ownSeatNumber >= 0 ? ownSeatNumber : assumedSeat; }

  // --- The players at the table. A game with a table overrides getPlayerList(). ---
  virtual std::vector<const PlayerInfo*> getPlayerList() const { return {}; }
  const PlayerInfo* getPlayerByUid(int64_t userId) const;  // null if he isn't at the table
  int getSeatByPlayerId(int64_t userId) const;             // -1 if he isn't at the table

  // --- The hand, and the round that it belongs to ---
  Result ownHandResult = Draw;
  int currentOperaterSeat = -1;  // whose turn it is
  int currentOperaterTime = 0;   // how many seconds this player has
  int64_t handStartedAt = 0, firstHandStartedAt = 0;
  bool isNextHandFirst = true, isRoundBeginning = true;
  std::string ruleNote;
  void resetRound();
  void resetGame();
  void setErrExit(std::string reason = {});  // the match was ended early

  // --- A match with a limited time ---
  int secondsLeft = 0;         // 0 if the time isn't limited
  int warningSecondsLeft = 0;  // when to warn the player; 0 if he was warned
  void countDownTime();        // the game calls this each second

  // --- Data that the server sends as XML elements ---
  void updateMyPeakAwards(std::string_view xml);  // adds an award, if the game can show it
  std::vector<Value> roundPeakAwards;             // {id, count, measure, name} each, all texts
  void updateSpinAndGoInfo(std::string_view xml);
  Value spinAndGoInfo;  // {id_, delay_, schemeID_}; null if the server hasn't sent it
};
