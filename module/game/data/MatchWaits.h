// What a match waits for between its rounds, and which view is shown meanwhile. A match can wait
// for several things; the view of the most urgent one is shown.
#pragma once

#include <map>
#include <set>

enum VQMatchViewDef {
  MATCH_VIEW_ROUND_WAIT = 1,  // while the room loads
  MATCH_VIEW_ISLAND_WAIT,
  MATCH_VIEW_HISTORY_WAIT,
  MATCH_VIEW_DIPLOMA,
  MATCH_VIEW_PROMOTION_WAIT,
  MATCH_VIEW_REVIVE_WAIT,
  MATCH_VIEW_ERROR_EXIT,
  MATCH_VIEW_FIRST_ROUND_WAIT,
  MATCH_VIEW_ADDON,
  MATCH_VIEW_ADDON_SELECT,
  MATCH_VIEW_PEAK,
  MATCH_VIEW_RECORD,
  MATCH_VIEW_BYE_WAIT,
  MATCH_VIEW_LBS,
  MATCH_VIEW_GAME_LOADING_WAIT,
  MATCH_VIEW_TS_PROMOTION_WAIT = 20,
  MATCH_VIEW_TS_DIPLOMA,
  MATCH_VIEW_TS_BYE_WAIT,
  MATCH_VIEW_FDTABLE_FINAL_BILL,
  MATCH_VIEW_FDTABLE_ROUND_WAIT,
  MATCH_VIEW_READ_RECORD,
  MATCH_VIEW_1V1_LOADING_WAIT,
  MATCH_VIEW_1V1_RANKINFO_WAIT,
  MATCH_VIEW_1V1_RESULT_WAIT,
  MATCH_VIEW_HUNT_LOADING_WAIT,
  MATCH_VIEW_HUNT_REST_WAIT,
  MATCH_VIEW_PLAY = 55,
  MATCH_VIEW_PLAYVIEW_WAIT = 65,
};

// The kind of a match, and parts of its state. In the names of views, LBS stands for a location
// match, and FDTABLE for a table match.
struct MatchTraits {
  bool isLandMatch = false, isTeamMatch = false, is1V1Match = false, isHuntMatch = false,
       isLocationMatch = false;
  bool isTableMatch = false, isUpgradeLevelMatch = false, savesProgress = false;
  bool hasRelive = false, hasAward = false;
};

class MatchWaits {
 public:
  // Most reasons have a view of the same name.
  enum Reason {
    Round = 1,
    Promotion,
    Island,
    Relive,
    Award = 7,
    History = 9,
    AddonSelect,
    FirstRound,
    Addon,
    Peak,
    Record,
    Bye,
    MatchError,
    Location,
    PlayviewWait,
    TableRoundWait,
    TableFinalBill,
    FinalResult1V1,
  };

  bool isFirstRound = true;
  // Ignored if it has no view.
  void set(Reason reason, bool isWaiting = true, const MatchTraits& traits = {});
  bool has(Reason reason) const { return reasons_.contains(reason); }
  void reset() { reasons_.clear(); }

  Reason getWaitState() const;
  int getWaitMatchView(const MatchTraits& traits = {}) const;

  // --- Which views the game has, and which views replace others ---
  void setSupportView(int view, bool isSupported = true);
  bool hasView(int view) const;
  void setDefaultViewId(int replacedView, int replacement) {
    replacements_[replacedView] = replacement;
  }

 private:
  int mostUrgentView(const MatchTraits& traits) const;
  int firstRoundView(const MatchTraits& traits) const;

  std::set<Reason> reasons_;
  std::map<int, bool> viewSupport_;  // differences from the views that every game has
  std::map<int, int> replacements_;
};
