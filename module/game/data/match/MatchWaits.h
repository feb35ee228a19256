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

// The kind of a match, and parts of its state.
struct MatchTraits {
  bool isLand = false, isTeam = false, is1V1 = false, isHunt = false, isLbs = false;
  bool isFdTable = false, isUpgradeLevel = false, isSavedRecord = false;
  bool hasRelive = false, hasAward = false;
};

class MatchWaits {
 public:
  enum Wait {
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
    Lbs,
    PlayviewWait,
    FdtableRoundWait,
    FdtableFinalBill,
    FinalResult1V1,
  };

  bool isFirstRound = true;
  void set(Wait wait, bool on = true, const MatchTraits& match = {});  // ignored if it has no view
  bool has(Wait wait) const { return waits_.contains(wait); }
  void reset() { waits_.clear(); }

  Wait getWaitState() const;
  int getWaitMatchView(const MatchTraits& match = {}) const;

  // --- Which views the game has, and which views replace others ---
  void setSupportView(int view, bool on = true);
  bool hasView(int view) const;
  void setDefaultViewId(int view, int replacement) { replacements_[view] = replacement; }

 private:
  int viewOf(const MatchTraits& match) const;
  int firstView(const MatchTraits& match) const;

  std::set<Wait> waits_;
  std::map<int, bool> views_;  // differences from the views that every game has
  std::map<int, int> replacements_;
};
