// Base class of the activity centre and the newcomer centre. The window lists the current
// activities and shows the page of the chosen one: see ActivityPage.h.
#pragma once

#include "engine/core/Scheduler.h"
#include "module/hall2/script/component/kit.h"

class ActivityCentre : public ViewBase {
 public:
  // `listField` is the field of the reply that contains the entries.
  ActivityCentre(const char* layout, ActiveData& activityData, const char* request,
                 const char* listField)
      : ViewBase(layout), activityData_(activityData), request_(request), listField_(listField) {}

  ActiveData& activityData() const { return activityData_; }

  // Blocks taps for so long, or until unblockTaps(). A new call replaces the previous one.
  void blockTaps(double seconds = 5);
  void unblockTaps();

  void showTextInsteadOfPage(const char* text);  // "" for none
  void choose(const Value& entry);

 protected:
  void onCreate() override;

 private:
  // The newcomer centre has none.
  bool hasTabs() const { return !findAll("Button_huodong").empty(); }
  void requestEntries();
  bool isInCurrentTab(const Value& entry) const;
  void showTab(int tabType);
  void showEntries();
  void scrollToChosen() const;
  void showRedDots();
  void fillRow(const Row& row, const Value& entry);

  ActiveData& activityData_;
  const char *request_, *listField_;
  bool isListLoaded_ = false;
  int openTabType_ = 1;  // the open tab, as in the entries: 1 activities, 0 notices
  Value chosenEntry_;
  TimerId tapBlockTimer_ = 0;
};
