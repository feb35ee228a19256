// A card tournament as its player sees it: how many are left, where he stands, what he has won.
// What has no rule is a plain field.
#pragma once

#include <map>
#include <vector>

#include "engine/core/Value.h"
#include "module/game/data/match/MatchWaits.h"

class MatchData {
 public:
  int matchId = 0, tourneyId = 0;
  MatchTraits traits;  // they decide what is shown while it waits
  enum Rule {
    MATCH_RULE_POINTS,
    MATCH_RULE_KICKOUT,  // here and below whoever loses is out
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
  bool isAsked = false, isPaid = false;  // to let the player in; his award has come

  // --- Players and ranks; the screen in front hears "MatchRankChange" when they change ---
  void setLeavePlayer(int count);  // those still in
  int getLeavePlayer() const { return leavePlayer_; }
  void setRank(int rank);  // from 1
  int getRank() const;
  int getTableRank() const;
  void setTableRank(int rank);

  // --- Who plays: a record with a userId each, of the match and at the player's own table ---
  std::vector<Value> gamePlayers, tablePlayers;
  const Value& getMatchPlayer(int64_t userId) const;  // null for who is not there
  const Value& getTablePlayerById(int64_t userId) const;
  std::vector<int64_t> getTablePlayerIDs(int64_t own) const;  // the player's own first
  void clearMatchPlayers() { gamePlayers.clear(); }
  // What characters have, {uid, attributes}, each attribute {attrtype, attrvalue}. It counts from 1
  // on; 0 is none.
  Value characterPlayers = Value::list();
  int64_t getAttrvalueByIdType(int64_t uid, int type) const;

  // --- How far it has come ---
  int phase = 0;
  void setBoutId(int bout);  // whoever won the one before is still in
  int getBoutId() const { return bout_; }
  void setCurrentStageStartTime();          // of the phase: now
  int64_t getCurrentStagePastTime() const;  // s since then; 0 while nobody has said so
  struct Winners {
    int phase, bout, count;
  };
  std::vector<Winners> winnerCountList;  // how many go on after each bout
  bool isFinalAwardBout() const;
  int playoffFlag = 0;
  bool hasPlayOff() const { return playoffFlag & 63; }
  bool isPlayingPlayOff() const { return playoffFlag & 64; }

  // --- Awards ---
  // {dtid, classid, oriid, accumulate} each; without an accumulate above 0 it is lost again.
  void updateProcessAwards(const Value& awards);
  const std::vector<Value>& getProcessAwards() const { return processAwards_; }
  // For hands won in a row: lists for 1, 2, … wins, beginning anew after the last.
  void setCvAwards(const Value& awards);  // {count} each, for so many wins
  int getMaxCvCount() const { return int(cvAwards_.size()); }
  int cvWins = 0;
  int getCVWin() const;  // since they began anew
  const Value* getCurCvAwardInfo() const;

  // --- What is counted for the player in this match, by its number; -1 for what is not ---
  void updateSelfAttribute(int type, int64_t value) { attributes_[type] = value; }
  int64_t getSelfAttribute(int type) const;

 private:
  int leavePlayer_ = 0, rank_ = 0, tableRank_ = 0;  // the rank from 0
  int bout_ = 0;
  std::map<int, int64_t> phaseStarts_, attributes_;
  std::vector<Value> cvAwards_, processAwards_;
};

// The tournaments that have begun for the player, by their numbers.
class StartedMatches {
 public:
  void add(MatchData match) { matches_.insert_or_assign(match.matchId, std::move(match)); }
  MatchData* find(int matchId);
  MatchData* findByTourney(int tourneyId);
  bool hasOther(int tourneyId) const;  // that still owes him something
  void remove(int matchId) { matches_.erase(matchId); }
  void removeOthers(int matchId);  // that he has asked to be let into

 private:
  std::map<int, MatchData> matches_;
};
