// The state of a card tournament for its player: rank, remaining players and awards. Values that
// need no logic are public fields.
#pragma once

#include <map>
#include <vector>

#include "engine/core/Value.h"
#include "module/game/data/MatchWaits.h"

class MatchData {
 public:
  int matchId = 0, tourneyId = 0;
  MatchTraits traits;  // decide which view is shown while the match waits
  enum Rule {
    MATCH_RULE_POINTS,
    MATCH_RULE_KICKOUT,  // from here on, the losers of a bout are eliminated
    MATCH_RULE_KICKOUT3,
    MATCH_RULE_KICKOUT3X2N,
    MATCH_RULE_KICKOUT4,
    MATCH_RULE_DYNAMICKICKOUT,
    MATCH_RULE_GAMBLEKICKOUT,
    MATCH_RULE_PK,
    MATCH_RULE_PAIRPK,
    MATCH_RULE_SEEDKICKOUT,
    MATCH_RULE_NOutOf2NMinus1,
  };
  Rule rule = MATCH_RULE_POINTS;
  bool isInKickoutBout() const { return rule >= MATCH_RULE_KICKOUT; }
  // Whether the player has asked to enter, and whether his award has arrived.
  bool hasAskedToEnter = false, hasReceivedAward = false;

  // --- Players and ranks. When these change, "MatchRankChange" is sent to the game. ---
  void setLeavePlayer(int remainingCount);
  int getLeavePlayer() const { return remainingPlayerCount_; }
  void setRank(int rank);  // from 1
  int getRank() const;
  int getTableRank() const;
  void setTableRank(int rank);

  // --- The players of the match, and those at the player's table: records with a userId ---
  std::vector<Value> gamePlayers, tablePlayers;
  const Value& getMatchPlayer(int64_t userId) const;  // null if he isn't in the match
  const Value& getTablePlayerById(int64_t userId) const;
  // Starts with `ownId`, the local player.
  std::vector<int64_t> getTablePlayerIDs(int64_t ownId) const;
  void clearMatchPlayers() { gamePlayers.clear(); }
  // The attributes of the players' characters: {uid, attributes}, with {attrtype, attrvalue} for
  // each attribute. getAttrvalueByIdType() returns the value plus 1, or 0 if there is none.
  Value characterAttributes = Value::list();
  int64_t getAttrvalueByIdType(int64_t userId, int attributeType) const;

  // --- Progress: a match has phases, and these have bouts ---
  int phase = 0;
  void setBoutId(int bout);  // only the winners of the previous bout remain
  int getBoutId() const { return bout_; }
  void setCurrentStageStartTime();          // the phase starts now
  int64_t getCurrentStagePastTime() const;  // seconds since then; 0 if the start wasn't set
  struct Winners {
    int phase, bout, count;
  };
  std::vector<Winners> winnerCountList;  // how many players remain after each bout
  bool isFinalAwardBout() const;
  int playoffFlags = 0;  // from the server; 64 is set during a play-off
  bool hasPlayOff() const { return playoffFlags & 63; }
  bool isPlayingPlayOff() const { return playoffFlags & 64; }

  // --- Awards ---
  // Records {dtid, classid, oriid, accumulate}. If accumulate isn't above 0, the award is removed.
  void updateProcessAwards(const Value& awards);
  const std::vector<Value>& getProcessAwards() const { return processAwards_; }
  // Awards for hands won in a row: a list for 1 win, one for 2 wins, and so on. After the last
  // list, the first one follows again.
  void setCvAwards(const Value& awards);  // records with a `count`, the number of wins
  int getMaxCvCount() const { return int(consecutiveWinAwards_.size()); }
  int consecutiveWins = 0;
  int getCVWin() const;  // the number of wins since the first list, from 1
  const Value* getCurCvAwardInfo() const;

  // --- Values that the server counts for the player in this match, by type; -1 if unknown ---
  void updateSelfAttribute(int type, int64_t value) { ownAttributes_[type] = value; }
  int64_t getSelfAttribute(int type) const;

 private:
  int remainingPlayerCount_ = 0, rankIndex_ = 0, tableRank_ = 0;  // tableRank_ counts from 1
  int bout_ = 0;
  std::map<int, int64_t> phaseStartedAt_, ownAttributes_;
  std::vector<Value> consecutiveWinAwards_, processAwards_;
};

// The player's tournaments that have started, by their numbers.
class StartedMatches {
 public:
  void add(MatchData match) { matches_.insert_or_assign(match.matchId, std::move(match)); }
  MatchData* find(int matchId);
  MatchData* findByTourney(int tourneyId);
  // Whether there is another tournament whose award hasn't arrived yet.
  bool hasOtherUnfinished(int tourneyId) const;
  void remove(int matchId) { matches_.erase(matchId); }
  void removeOthers(int matchId);  // removes the others that the player has asked to enter

 private:
  std::map<int, MatchData> matches_;
};
