/*
 * Collects the reasons why a match waits and turns them into one view. set() drops reasons for
 * which the game has no view, mostUrgentView() picks the view of the first reason in its table,
 * and getWaitMatchView() may then exchange that view. The supported views have to be set before
 * the reasons, because set() checks them only at that moment.
 */
#include "module/game/data/MatchWaits.h"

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

void MatchWaits::setSupportView(int view, bool isSupported) { viewSupport_[view] = isSupported; }

bool MatchWaits::hasView(int view) const {
  const auto found = viewSupport_.find(view);
  // An entry of the game wins in both directions: `false` also switches off a common view.
  return found != viewSupport_.end() ? found->second : std::ranges::count(kCommonViews, view) > 0;
}

void MatchWaits::set(Reason reason, bool isWaiting, const MatchTraits& traits) {
  const auto hasAnyView = [this](std::initializer_list<int> views) {
    return std::ranges::any_of(views, [this](int view) { return hasView(view); });
  };
  // Reasons that are not in this map, such as History or Relive, are accepted without a check. For
  // example, Peak is ignored until the game supports MATCH_VIEW_PEAK, while Location passes
  // because MATCH_VIEW_LBS is a common view.
  const std::map<Reason, bool> hasViewByReason{
      {Award, !traits.isLandMatch},
      {Promotion, hasAnyView({MATCH_VIEW_PROMOTION_WAIT, MATCH_VIEW_TS_PROMOTION_WAIT,
                              MATCH_VIEW_1V1_RANKINFO_WAIT})},
      {Peak, hasAnyView({MATCH_VIEW_PEAK})},
      {Bye, hasAnyView({MATCH_VIEW_BYE_WAIT})},
      {Location, hasAnyView({MATCH_VIEW_LBS})},
      {PlayviewWait, !traits.isLandMatch && hasAnyView({MATCH_VIEW_PLAYVIEW_WAIT})},
      {FinalResult1V1, hasAnyView({MATCH_VIEW_1V1_RESULT_WAIT})},
      {Island, hasAnyView({MATCH_VIEW_ISLAND_WAIT, MATCH_VIEW_HUNT_REST_WAIT})}};
  if (const auto found = hasViewByReason.find(reason);
      found != hasViewByReason.end() && !found->second)
    return;
  // Award ranks before Island in both orders, so a leftover Award would hide the island view.
  if (reason == Island) reasons_.erase(Award);
  if (isWaiting)
    reasons_.insert(reason);
  else
    reasons_.erase(reason);
}

// The order differs from that of the views in mostUrgentView().
MatchWaits::Reason MatchWaits::getWaitState() const {
  // With both History and MatchError set, this returns History, while mostUrgentView() shows
  // MATCH_VIEW_ERROR_EXIT.
  for (const Reason reason :
       {History, MatchError, Relive, Addon, AddonSelect, FinalResult1V1, Award, Promotion, Peak,
        Bye, Record, Island, Location, TableFinalBill, TableRoundWait, PlayviewWait})
    if (has(reason)) return reason;
  // These two follow from isFirstRound alone; they are not looked up in reasons_.
  return isFirstRound ? FirstRound : Round;
}

int MatchWaits::firstRoundView(const MatchTraits& traits) const {
  const auto viewOrDefault = [this](int view) {
    return hasView(view) ? view : MATCH_VIEW_ROUND_WAIT;
  };
  // Tested first, so a land match that has this view gets it even if it is also a table, 1V1 or
  // hunt match.
  if (traits.isLandMatch && hasView(MATCH_VIEW_GAME_LOADING_WAIT) && !traits.isLocationMatch)
    return MATCH_VIEW_GAME_LOADING_WAIT;
  if (traits.isTableMatch) return MATCH_VIEW_FDTABLE_ROUND_WAIT;
  if (traits.is1V1Match) return viewOrDefault(MATCH_VIEW_1V1_LOADING_WAIT);
  return viewOrDefault(traits.isHuntMatch ? MATCH_VIEW_HUNT_LOADING_WAIT
                                          : MATCH_VIEW_FIRST_ROUND_WAIT);
}

// The most urgent reason to wait comes first. If the game doesn't have the view for a team match,
// MATCH_VIEW_ROUND_WAIT is shown.
int MatchWaits::mostUrgentView(const MatchTraits& traits) const {
  const auto teamView = [&](int viewForTeams, int normalView) {
    if (!traits.isTeamMatch) return normalView;
    return hasView(viewForTeams) ? viewForTeams : int(MATCH_VIEW_ROUND_WAIT);
  };
  // The order of the rows is the priority. A row still wins if its trait is missing: Award without
  // hasAward gives MATCH_VIEW_ROUND_WAIT, and a Bye below it is not reached.
  const struct {
    Reason reason;
    int view;
  } reasonViews[] = {
      {MatchError, MATCH_VIEW_ERROR_EXIT},
      {History, MATCH_VIEW_HISTORY_WAIT},
      {Relive, traits.hasRelive ? MATCH_VIEW_REVIVE_WAIT : MATCH_VIEW_ROUND_WAIT},
      {Addon, MATCH_VIEW_ADDON},
      {AddonSelect, MATCH_VIEW_ADDON_SELECT},
      {FinalResult1V1, MATCH_VIEW_1V1_RESULT_WAIT},
      {Award, traits.hasAward ? MATCH_VIEW_DIPLOMA : MATCH_VIEW_ROUND_WAIT},
      {Bye, teamView(MATCH_VIEW_TS_BYE_WAIT, MATCH_VIEW_BYE_WAIT)},
      {Promotion,
       teamView(MATCH_VIEW_TS_PROMOTION_WAIT,
                traits.is1V1Match ? MATCH_VIEW_1V1_RANKINFO_WAIT : MATCH_VIEW_PROMOTION_WAIT)},
      {Peak, MATCH_VIEW_PEAK},
      {Record, MATCH_VIEW_RECORD},
      {Island, traits.isHuntMatch ? MATCH_VIEW_HUNT_REST_WAIT : MATCH_VIEW_ISLAND_WAIT},
      {Location, MATCH_VIEW_LBS},
      {TableFinalBill, MATCH_VIEW_FDTABLE_FINAL_BILL},
      {TableRoundWait, MATCH_VIEW_FDTABLE_ROUND_WAIT},
  };
  for (const auto& [reason, view] : reasonViews)
    if (has(reason)) return view;
  if (isFirstRound) return firstRoundView(traits);
  // PlayviewWait has no row above, so it counts only after the first round and when no other
  // reason in the table is set.
  return has(PlayviewWait) ? MATCH_VIEW_PLAY : MATCH_VIEW_ROUND_WAIT;
}

int MatchWaits::getWaitMatchView(const MatchTraits& traits) const {
  int view = mostUrgentView(traits);
  // Also catches MATCH_VIEW_ROUND_WAIT where it only stood in for a view that the game lacks.
  if (traits.savesProgress && !traits.isUpgradeLevelMatch &&
      (view == MATCH_VIEW_FIRST_ROUND_WAIT || view == MATCH_VIEW_ROUND_WAIT))
    view = MATCH_VIEW_READ_RECORD;
  // Looked up after the change above and only once. If progress is saved, view 1 has become 25
  // here, so a replacement for 25 applies and one for 1 does not. A replacement is not itself
  // replaced.
  const auto replacement = replacements_.find(view);
  return replacement == replacements_.end() ? view : replacement->second;
}
