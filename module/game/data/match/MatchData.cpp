/*
 * Turns the counts and lists that callers put into a match into bounded ranks, elapsed time and
 * current awards. The rank is kept from 0 and limited by the number of players left, both when it
 * is stored and when it is read. Stage times, setBoutId and isFinalAwardBout look things up by the
 * plain field phase, so it has to be set before they are called. StartedMatches keeps the
 * tournaments by matchId and hands out pointers to its own entries.
 */
#include "module/game/data/match/MatchData.h"

#include <algorithm>

#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/VQSDK.h"

namespace {

void sendRankChange() { vqsdk().sendToGame("MatchRankChange"); }

bool isSameAward(const Value& award, const Value& other) {
  return std::ranges::all_of(std::initializer_list<const char*>{"dtid", "classid", "oriid"},
                             [&](const char* field) { return award[field] == other[field]; });
}

const Value& playerOf(const std::vector<Value>& players, int64_t userId) {
  // The result is a reference, so the null value for a missing player must outlive the call.
  static const Value kNoPlayer;
  const auto found = std::ranges::find_if(
      players, [userId](const Value& player) { return player["userId"] == userId; });
  return found == players.end() ? kNoPlayer : *found;
}

}  // namespace

const Value& MatchData::getMatchPlayer(int64_t userId) const {
  return playerOf(gamePlayers, userId);
}

const Value& MatchData::getTablePlayerById(int64_t userId) const {
  return playerOf(tablePlayers, userId);
}

std::vector<int64_t> MatchData::getTablePlayerIDs(int64_t ownId) const {
  // The own number comes first even if tablePlayers doesn't contain the player.
  std::vector<int64_t> ids{ownId};
  for (const Value& player : tablePlayers)
    if (player["userId"] != ownId) ids.push_back(player["userId"].toInt());
  return ids;
}

int64_t MatchData::getAttrvalueByIdType(int64_t uid, int type) const {
  for (const Value& player : characterPlayers)
    for (const Value& attribute : player["attributes"])
      if (player["uid"] == uid && attribute["attrtype"] == type)
        return attribute["attrvalue"].toInt() + 1;
  return 0;
}

void MatchData::setLeavePlayer(int count) {
  // A count of 1 or less is ignored here. Such a number can still get in through setBoutId, which
  // writes the field itself.
  if (count <= 1 || count == leavePlayer_) return;
  leavePlayer_ = count;
  sendRankChange();
}

void MatchData::setRank(int rank) {
  if (rank - 1 == rank_) return;
  // With 3 players left, a rank of 5 is stored as 2. As 2 is less than the 4 that was asked for,
  // the table rank becomes the last one at the table.
  rank_ = std::clamp(rank - 1, 0, std::max(leavePlayer_ - 1, 0));
  if (rank_ == 0) tableRank_ = 1;
  if (rank_ < rank - 1) tableRank_ = int(tablePlayers.size());
  sendRankChange();
}

// The limit is applied again because fewer players may be left than when the rank was stored: a
// stored 7 with 4 players left gives 4.
int MatchData::getRank() const { return std::clamp(rank_ + 1, 1, std::max(leavePlayer_, 1)); }

int MatchData::getTableRank() const {
  return std::clamp(tableRank_, 1, std::max(int(tablePlayers.size()), 1));
}

void MatchData::setTableRank(int rank) {
  tableRank_ = rank;
  sendRankChange();
}

void MatchData::setBoutId(int bout) {
  if (bout == bout_) return;
  // Going to bout 3 looks up how many went on after bout 2 of the current phase. If that was 8, a
  // count of 12 drops to 8, while a count of 6 stays, because a known count is never raised here.
  for (const Winners& winners : winnerCountList)
    if (winners.phase == phase && winners.bout == bout - 1 &&
        (leavePlayer_ <= 0 || leavePlayer_ > winners.count))
      leavePlayer_ = winners.count;
  bout_ = bout;
}

void MatchData::setCurrentStageStartTime() {
  phaseStarts_[phase] = VQTimeUtil::getCurrentSecondInt();
}

int64_t MatchData::getCurrentStagePastTime() const {
  const auto startedAt = phaseStarts_.find(phase);
  return startedAt == phaseStarts_.end() ? 0
                                         : VQTimeUtil::getCurrentSecondInt() - startedAt->second;
}

bool MatchData::isFinalAwardBout() const {
  if (winnerCountList.empty()) return false;
  const Winners& lastBout = winnerCountList.back();
  const size_t boutCount = winnerCountList.size();
  // The last bout alone isn't enough: no more players may be left than went on from the bout
  // before. With the counts 8, 4, 1 this is true in the third bout once at most 4 are left.
  const int remainingPlayers = boutCount < 2 ? 0 : winnerCountList[boutCount - 2].count;
  return phase == lastBout.phase && bout_ == lastBout.bout && leavePlayer_ <= remainingPlayers;
}

void MatchData::updateProcessAwards(const Value& awards) {
  // The list is merged into what is held: an award that is not mentioned stays, a known one is
  // replaced in its place, and a new one goes to the end.
  for (const Value& award : awards) {
    if (award["dtid"] == 3 && award["oriid"] == 79) return;  // marks the end of the list
    const auto heldAward = std::ranges::find_if(
        processAwards_, [&](const Value& listedAward) { return isSameAward(listedAward, award); });
    const bool isHeld = heldAward != processAwards_.end();
    if (award["accumulate"].toInt() <= 0) {
      if (isHeld) processAwards_.erase(heldAward);
    } else if (isHeld) {
      *heldAward = award;
    } else {
      processAwards_.push_back(award);
    }
  }
}

void MatchData::setCvAwards(const Value& awards) {
  cvAwards_.clear();
  // The count searched for grows with each group that is added, and the first count without awards
  // ends the loop. Counts of 1, 1, 2 and 4 give two groups; the 4 is left out because there is no
  // 3.
  for (;;) {
    Value group = Value::list();
    for (const Value& award : awards)
      if (award["count"] == getMaxCvCount() + 1) group.push(award);
    if (group.empty()) return;
    cvAwards_.push_back(group);
  }
}

int MatchData::getCVWin() const {
  // With 3 groups, the third win gives 3 and the fourth gives 1 again. Without groups the plain
  // number of wins is returned.
  return cvWins > 0 && !cvAwards_.empty() ? (cvWins - 1) % getMaxCvCount() + 1 : cvWins;
}

const Value* MatchData::getCurCvAwardInfo() const {
  // The same condition as in getCVWin ensures a result from 1 to the number of groups, so the
  // index is in range. The pointer is valid until setCvAwards replaces the groups.
  return cvWins > 0 && !cvAwards_.empty() ? &cvAwards_[size_t(getCVWin() - 1)] : nullptr;
}

int64_t MatchData::getSelfAttribute(int type) const {
  const auto found = attributes_.find(type);
  return found == attributes_.end() ? -1 : found->second;
}

MatchData* StartedMatches::find(int matchId) {
  const auto found = matches_.find(matchId);
  return found == matches_.end() ? nullptr : &found->second;
}

MatchData* StartedMatches::findByTourney(int tourneyId) {
  // The map is searched in the order of matchId, so the lowest one wins if two matches share a
  // tourneyId.
  for (auto& [id, match] : matches_)
    if (match.tourneyId == tourneyId) return &match;
  return nullptr;
}

bool StartedMatches::hasOther(int tourneyId) const {
  return std::ranges::any_of(matches_, [tourneyId](const auto& entry) {
    return entry.second.tourneyId != tourneyId && !entry.second.isPaid;
  });
}

void StartedMatches::removeOthers(int matchId) {
  std::erase_if(matches_, [matchId](const auto& entry) {
    // Without a valid matchId nothing is removed; otherwise a matchId of 0 would differ from every
    // key and clear all the matches that are marked as asked.
    return matchId > 0 && entry.first != matchId && entry.second.isAsked;
  });
}
