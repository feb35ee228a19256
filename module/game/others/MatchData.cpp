/*
 * Keeps the rank, player counts and awards of a tournament, and sends "MatchRankChange" from the
 * setters of ranks and of the remaining count. Ranks are limited again when they are read, since
 * the counts can change after a rank was set. setBoutId() and isFinalAwardBout() compare
 * winnerCountList with the public field phase, so phase has to be up to date before they are
 * called. StartedMatches owns the matches by matchId, and also searches them by tourneyId.
 */
#include "module/game/others/MatchData.h"

#include <algorithm>

#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/VQSDK.h"

namespace {

void sendRankChange() { vqsdk().sendToGame("MatchRankChange"); }

bool isSameAward(const Value& award, const Value& other) {
  return std::ranges::all_of(std::initializer_list<const char*>{"dtid", "classid", "oriid"},
                             [&](const char* field) { return award[field] == other[field]; });
}

const Value& findPlayer(const std::vector<Value>& players, int64_t userId) {
  // Static, so that the returned reference stays valid. A reference to a player found lasts only
  // until the list changes.
  static const Value kNoPlayer;
  const auto found = std::ranges::find_if(
      players, [userId](const Value& player) { return player["userId"] == userId; });
  return found == players.end() ? kNoPlayer : *found;
}

}  // namespace

const Value& MatchData::getMatchPlayer(int64_t userId) const {
  return findPlayer(gamePlayers, userId);
}

const Value& MatchData::getTablePlayerById(int64_t userId) const {
  return findPlayer(tablePlayers, userId);
}

std::vector<int64_t> MatchData::getTablePlayerIDs(int64_t ownId) const {
  // The own id is put first and skipped in the loop, so it appears once, even if tablePlayers is
  // empty.
  std::vector<int64_t> ids{ownId};
  for (const Value& player : tablePlayers)
    if (player["userId"] != ownId) ids.push_back(player["userId"].toInt());
  return ids;
}

int64_t MatchData::getAttrvalueByIdType(int64_t userId, int attributeType) const {
  for (const Value& player : characterAttributes)
    for (const Value& attribute : player["attributes"])
      if (player["uid"] == userId && attribute["attrtype"] == attributeType)
        return attribute["attrvalue"].toInt() + 1;
  return 0;
}

void MatchData::setLeavePlayer(int remainingCount) {
  // A count of 1 or less is ignored, and the earlier count stays.
  if (remainingCount <= 1 || remainingCount == remainingPlayerCount_) return;
  remainingPlayerCount_ = remainingCount;
  sendRankChange();
}

void MatchData::setRank(int rank) {
  if (rank - 1 == rankIndex_) return;
  rankIndex_ = std::clamp(rank - 1, 0, std::max(remainingPlayerCount_ - 1, 0));
  // Whoever leads the match also leads his table.
  if (rankIndex_ == 0) tableRank_ = 1;
  // The rank was beyond the remaining players: with 8 left, rank 9 is cut to index 7, and the
  // player counts as the last at his table.
  if (rankIndex_ < rank - 1) tableRank_ = int(tablePlayers.size());
  sendRankChange();
}

int MatchData::getRank() const {
  // The inner max keeps the upper limit at 1 or more, as std::clamp needs a range that isn't
  // reversed.
  return std::clamp(rankIndex_ + 1, 1, std::max(remainingPlayerCount_, 1));
}

int MatchData::getTableRank() const {
  return std::clamp(tableRank_, 1, std::max(int(tablePlayers.size()), 1));
}

void MatchData::setTableRank(int rank) {
  tableRank_ = rank;
  sendRankChange();
}

void MatchData::setBoutId(int bout) {
  if (bout == bout_) return;
  // The count is only lowered, or filled in if unknown. If 16 remain after bout 1, setBoutId(2)
  // turns 32 into 16, but leaves 12 as it is.
  for (const Winners& winners : winnerCountList)
    if (winners.phase == phase && winners.bout == bout - 1 &&
        (remainingPlayerCount_ <= 0 || remainingPlayerCount_ > winners.count))
      remainingPlayerCount_ = winners.count;
  bout_ = bout;
}

void MatchData::setCurrentStageStartTime() {
  phaseStartedAt_[phase] = VQTimeUtil::getCurrentSecondInt();
}

int64_t MatchData::getCurrentStagePastTime() const {
  const auto startedAt = phaseStartedAt_.find(phase);
  return startedAt == phaseStartedAt_.end() ? 0
                                            : VQTimeUtil::getCurrentSecondInt() - startedAt->second;
}

bool MatchData::isFinalAwardBout() const {
  if (winnerCountList.empty()) return false;
  const Winners& lastBout = winnerCountList.back();
  const size_t boutCount = winnerCountList.size();
  // Those who play the last bout are the winners of the one before. With counts of 16, 8 and 3,
  // the last bout is final once 8 or fewer remain.
  const int lastBoutPlayerCount = boutCount < 2 ? 0 : winnerCountList[boutCount - 2].count;
  return phase == lastBout.phase && bout_ == lastBout.bout &&
         remainingPlayerCount_ <= lastBoutPlayerCount;
}

void MatchData::updateProcessAwards(const Value& awards) {
  for (const Value& award : awards) {
    if (award["dtid"] == 3 && award["oriid"] == 79) return;  // marks the end of the list
    const auto existingAward = std::ranges::find_if(
        processAwards_, [&](const Value& listedAward) { return isSameAward(listedAward, award); });
    const bool isListed = existingAward != processAwards_.end();
    if (award["accumulate"].toInt() <= 0) {
      if (isListed) processAwards_.erase(existingAward);
    } else if (isListed) {
      *existingAward = award;
    } else {
      // New awards go to the end, while an update keeps its place, so the list stays in order of
      // first arrival.
      processAwards_.push_back(award);
    }
  }
}

void MatchData::setCvAwards(const Value& awards) {
  consecutiveWinAwards_.clear();
  for (;;) {
    Value sameCountAwards = Value::list();
    // getMaxCvCount() grows with each list pushed, so every pass looks for the next number of
    // wins. The first gap ends the loop: of awards for 1, 2 and 4 wins, the last is left out.
    for (const Value& award : awards)
      if (award["count"] == getMaxCvCount() + 1) sameCountAwards.push(award);
    if (sameCountAwards.empty()) return;
    consecutiveWinAwards_.push_back(sameCountAwards);
  }
}

int MatchData::getCVWin() const {
  // With 3 lists, 3 wins give 3 and 4 wins give 1 again. The check for an empty list also prevents
  // a division by 0.
  return consecutiveWins > 0 && !consecutiveWinAwards_.empty()
             ? (consecutiveWins - 1) % getMaxCvCount() + 1
             : consecutiveWins;
}

const Value* MatchData::getCurCvAwardInfo() const {
  // Under the same condition getCVWin() is from 1 to the number of lists, so the index is in
  // range. The pointer is valid until setCvAwards() is called.
  return consecutiveWins > 0 && !consecutiveWinAwards_.empty()
             ? &consecutiveWinAwards_[size_t(getCVWin() - 1)]
             : nullptr;
}

int64_t MatchData::getSelfAttribute(int type) const {
  const auto found = ownAttributes_.find(type);
  return found == ownAttributes_.end() ? -1 : found->second;
}

MatchData* StartedMatches::find(int matchId) {
  // Pointers into a std::map survive the adding and removing of other matches, but not the removal
  // of this one.
  const auto found = matches_.find(matchId);
  return found == matches_.end() ? nullptr : &found->second;
}

MatchData* StartedMatches::findByTourney(int tourneyId) {
  for (auto& [id, match] : matches_)
    if (match.tourneyId == tourneyId) return &match;
  return nullptr;
}

bool StartedMatches::hasOtherUnfinished(int tourneyId) const {
  return std::ranges::any_of(matches_, [tourneyId](const auto& entry) {
    return entry.second.tourneyId != tourneyId && !entry.second.hasReceivedAward;
  });
}

void StartedMatches::removeOthers(int matchId) {
  // A matchId of 0 or less removes nothing.
  std::erase_if(matches_, [matchId](const auto& entry) {
    return matchId > 0 && entry.first != matchId && entry.second.hasAskedToEnter;
  });
}
