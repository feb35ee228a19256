// What a game that is played in hands and rounds, as card games are, keeps beside what every match
// has: how the last hand went, whose turn it is, what the round has brought. What has no rule is a
// plain field.
#pragma once

#include <vector>

#include "engine/core/Value.h"
#include "module/game/data/game/GameData.h"
#include "module/game/data/game/PlayerInfo.h"

struct HandData : GameData {
  enum Result { Fail = -1, Draw, Win };

  int fakeSeat = 1;  // said to whoever asks before there is one
  int getSelfSeat() const { return selfSeat >= 0 ? selfSeat : fakeSeat; }

  // --- The table; a game that has one says who sits there ---
  virtual std::vector<const PlayerInfo*> getPlayerList() const { return {}; }
  const PlayerInfo* getPlayerByUid(int64_t userId) const;  // null when he is not there
  int getSeatByPlayerId(int64_t userId) const;             // -1

  // --- The hand, and the round that it belongs to ---
  Result selfWin = Draw;
  int currentOperaterSeat = -1;  // whose turn it is
  int currentOperaterTime = 0;   // s that he has
  int64_t handTime = 0, firstHandTime = 0;
  bool firstHand = true, roundBegin = true;
  std::string ruleNote;
  void resetRound();
  void resetGame();
  void setErrExit(std::string why = {});  // the match is over before its time

  // --- What the server tells as elements of XML ---
  void updateMyPeakAwards(std::string_view xml);  // one more, if the game can show it
  std::vector<Value> roundPeakAwards;             // {id, count, measure, name} each, all texts
  void updateSpinAndGoInfo(std::string_view xml);
  Value spinAndGoInfo;  // {id_, delay_, schemeID_}; null without any
};
