#include "module/game/data/match/MatchData.h"

#include <algorithm>

#include "module/sdk/VQSDK.h"

namespace {

void announce() { vqsdk().tellGame("MatchRankChange"); }

bool isSameAward(const Value& one, const Value& other) {
  return std::ranges::all_of(std::initializer_list<const char*>{"dtid", "classid", "oriid"},
                             [&](const char* field) { return one[field] == other[field]; });
}

}  // namespace

void MatchData::setLeavePlayer(int count) {
  if (count <= 1 || count == leavePlayer_) return;
  leavePlayer_ = count;
  announce();
}

void MatchData::setRank(int rank) {
  if (rank - 1 == rank_) return;
  rank_ = std::clamp(rank - 1, 0, std::max(leavePlayer_ - 1, 0));
  if (rank_ == 0) tableRank_ = 1;
  if (rank_ < rank - 1) tableRank_ = tablePlayers;
  announce();
}

int MatchData::getRank() const { return std::clamp(rank_ + 1, 1, std::max(leavePlayer_, 1)); }

int MatchData::getTableRank() const { return std::clamp(tableRank_, 1, std::max(tablePlayers, 1)); }

bool MatchData::isFinalAwardBout() const {
  if (winnerCountList.empty()) return false;
  const Winners& last = winnerCountList.back();
  const size_t size = winnerCountList.size();
  const int remaining = size < 2 ? 0 : winnerCountList[size - 2].count;
  return phase == last.phase && bout == last.bout && leavePlayer_ <= remaining;
}

void MatchData::updateProcessAwards(const Value& awards) {
  for (const Value& award : awards) {
    if (award["dtid"] == 3 && award["oriid"] == 79) return;  // that one ends the list
    Value kept = Value::list();
    for (const Value& held : processAwards_)
      if (!isSameAward(held, award)) kept.push(held);
    if (award["accumulate"].toInt() > 0) kept.push(award);
    processAwards_ = kept;
  }
}

const Value* MatchData::getCurCvAwardInfo() const {
  if (cvWins <= 0 || cvAwards.empty()) return nullptr;
  return &cvAwards[size_t(cvWins - 1) % cvAwards.size()];
}

MatchData* StartedMatches::find(int matchId) {
  const auto found = matches_.find(matchId);
  return found == matches_.end() ? nullptr : &found->second;
}

MatchData* StartedMatches::findByTourney(int tourneyId) {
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
    return matchId > 0 && entry.first != matchId && entry.second.isAsked;
  });
}
