/*
 * Collects the reasons why a match waits and derives one view from them. set drops a reason if the
 * game has no view for it, so the supported views have to be declared before. viewOf takes the
 * first reason that applies in a fixed order, and falls back to the first round or the general
 * wait. getWaitMatchView then puts in the view for saved records and the game's own replacements.
 */
#include "module/game/data/match/MatchWaits.h"

#include <algorithm>
#include <initializer_list>

namespace {

// The views that every game has. A game can add others.
constexpr int kCommonViews[] = {MATCH_VIEW_ROUND_WAIT,
                                MATCH_VIEW_ISLAND_WAIT,
                                MATCH_VIEW_HISTORY_WAIT,
                                MATCH_VIEW_DIPLOMA,
                                MATCH_VIEW_REVIVE_WAIT,
                                MATCH_VIEW_ERROR_EXIT,
                                MATCH_VIEW_LBS,
                                MATCH_VIEW_TS_DIPLOMA,
                                MATCH_VIEW_FDTABLE_FINAL_BILL,
                                MATCH_VIEW_FDTABLE_ROUND_WAIT,
                                MATCH_VIEW_READ_RECORD,
                                MATCH_VIEW_1V1_LOADING_WAIT,
                                MATCH_VIEW_1V1_RESULT_WAIT,
                                MATCH_VIEW_PLAY};

}  // namespace

void MatchWaits::setSupportView(int view, bool on) { views_[view] = on; }

bool MatchWaits::hasView(int view) const {
  const auto found = views_.find(view);
  // An entry in views_ counts in both directions: it can add a view or switch off a common one.
  // The common list is asked only if there is no entry.
  return found != views_.end() ? found->second : std::ranges::count(kCommonViews, view) > 0;
}

void MatchWaits::set(Wait wait, bool on, const MatchTraits& match) {
  const auto hasAnyView = [this](std::initializer_list<int> views) {
    return std::ranges::any_of(views, [this](int view) { return hasView(view); });
  };
  // A wait that has no row here, such as History or Relive, is always accepted. Award depends on
  // the kind of match instead of a view.
  const std::map<Wait, bool> hasViewFor{
      {Award, !match.isLand},
      {Promotion, hasAnyView({MATCH_VIEW_PROMOTION_WAIT, MATCH_VIEW_TS_PROMOTION_WAIT,
                              MATCH_VIEW_1V1_RANKINFO_WAIT})},
      {Peak, hasAnyView({MATCH_VIEW_PEAK})},
      {Bye, hasAnyView({MATCH_VIEW_BYE_WAIT})},
      {Lbs, hasAnyView({MATCH_VIEW_LBS})},
      {PlayviewWait, !match.isLand && hasAnyView({MATCH_VIEW_PLAYVIEW_WAIT})},
      {FinalResult1V1, hasAnyView({MATCH_VIEW_1V1_RESULT_WAIT})},
      {Island, hasAnyView({MATCH_VIEW_ISLAND_WAIT, MATCH_VIEW_HUNT_REST_WAIT})}};
  if (const auto found = hasViewFor.find(wait); found != hasViewFor.end() && !found->second) return;
  // Award stands before Island in both orders below, so if it stayed, the island view would never
  // be shown. It is removed when Island is switched off, too.
  if (wait == Island) waits_.erase(Award);
  on ? void(waits_.insert(wait)) : void(waits_.erase(wait));
}

MatchWaits::Wait MatchWaits::getWaitState() const {
  // This order isn't the same as in viewOf. With History and MatchError both set, this returns
  // History, while viewOf picks the error view. A change of priority has to consider both lists.
  for (const Wait wait :
       {History, MatchError, Relive, Addon, AddonSelect, FinalResult1V1, Award, Promotion, Peak,
        Bye, Record, Island, Lbs, FdtableFinalBill, FdtableRoundWait, PlayviewWait})
    if (has(wait)) return wait;
  return isFirstRound ? FirstRound : Round;
}

int MatchWaits::firstView(const MatchTraits& match) const {
  // MATCH_VIEW_FIRST_ROUND_WAIT isn't among the common views, so a game that doesn't declare it
  // gets MATCH_VIEW_ROUND_WAIT for an ordinary match.
  const auto viewOrDefault = [this](int view) {
    return hasView(view) ? view : MATCH_VIEW_ROUND_WAIT;
  };
  // The checks go from special to general: a land match takes its loading view only if the game
  // declared it, otherwise the kinds below decide.
  if (match.isLand && hasView(MATCH_VIEW_GAME_LOADING_WAIT) && !match.isLbs)
    return MATCH_VIEW_GAME_LOADING_WAIT;
  if (match.isFdTable) return MATCH_VIEW_FDTABLE_ROUND_WAIT;
  if (match.is1V1) return viewOrDefault(MATCH_VIEW_1V1_LOADING_WAIT);
  return viewOrDefault(match.isHunt ? MATCH_VIEW_HUNT_LOADING_WAIT : MATCH_VIEW_FIRST_ROUND_WAIT);
}

// The most urgent reason to wait comes first. If the game doesn't have the view for a team match,
// MATCH_VIEW_ROUND_WAIT is shown.
int MatchWaits::viewOf(const MatchTraits& match) const {
  const auto teamView = [&](int view, int normalView) {
    if (!match.isTeam) return normalView;
    return hasView(view) ? view : int(MATCH_VIEW_ROUND_WAIT);
  };
  // The order of the rows is the priority. A row that applies ends the search even if it yields
  // the general view: Relive without hasRelive shows MATCH_VIEW_ROUND_WAIT although Award may be
  // set as well.
  const struct {
    Wait wait;
    int view;
  } waitViews[] = {
      {MatchError, MATCH_VIEW_ERROR_EXIT},
      {History, MATCH_VIEW_HISTORY_WAIT},
      {Relive, match.hasRelive ? MATCH_VIEW_REVIVE_WAIT : MATCH_VIEW_ROUND_WAIT},
      {Addon, MATCH_VIEW_ADDON},
      {AddonSelect, MATCH_VIEW_ADDON_SELECT},
      {FinalResult1V1, MATCH_VIEW_1V1_RESULT_WAIT},
      {Award, match.hasAward ? MATCH_VIEW_DIPLOMA : MATCH_VIEW_ROUND_WAIT},
      {Bye, teamView(MATCH_VIEW_TS_BYE_WAIT, MATCH_VIEW_BYE_WAIT)},
      {Promotion, teamView(MATCH_VIEW_TS_PROMOTION_WAIT,
                           match.is1V1 ? MATCH_VIEW_1V1_RANKINFO_WAIT : MATCH_VIEW_PROMOTION_WAIT)},
      {Peak, MATCH_VIEW_PEAK},
      {Record, MATCH_VIEW_RECORD},
      {Island, match.isHunt ? MATCH_VIEW_HUNT_REST_WAIT : MATCH_VIEW_ISLAND_WAIT},
      {Lbs, MATCH_VIEW_LBS},
      {FdtableFinalBill, MATCH_VIEW_FDTABLE_FINAL_BILL},
      {FdtableRoundWait, MATCH_VIEW_FDTABLE_ROUND_WAIT},
  };
  for (const auto& [wait, view] : waitViews)
    if (has(wait)) return view;
  if (isFirstRound) return firstView(match);
  // PlayviewWait has no row above because it keeps the play view on screen. It counts only when no
  // other reason applies and the first round is over.
  return has(PlayviewWait) ? MATCH_VIEW_PLAY : MATCH_VIEW_ROUND_WAIT;
}

int MatchWaits::getWaitMatchView(const MatchTraits& match) const {
  int view = viewOf(match);
  // Only the two general views give way to the one for saved records, so an error or a diploma is
  // still shown.
  if (match.isSavedRecord && !match.isUpgradeLevel &&
      (view == MATCH_VIEW_FIRST_ROUND_WAIT || view == MATCH_VIEW_ROUND_WAIT))
    view = MATCH_VIEW_READ_RECORD;
  // Replacements are looked up once and last. If 1 is replaced by 2 and 2 by 3, a 1 becomes 2, and
  // the view for saved records can be replaced too.
  const auto replacement = replacements_.find(view);
  return replacement == replacements_.end() ? view : replacement->second;
}
