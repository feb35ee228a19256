// Base class of the activity centre and the newcomer centre. The window lists the current
// activities and shows the page of the chosen one: see ActivityPage.h.
#pragma once

#include "engine/core/Scheduler.h"
#include "module/hall2/script/kit.h"

class ActivityCentre : public ViewBase {
 public:
  // `listField` is the field of the reply that contains the entries.
  ActivityCentre(const char* layout, ActiveData& store, const char* request, const char* listField)
      : ViewBase(layout), store_(store), request_(request), listField_(listField) {}

  ActiveData& store() const { return store_; }

  // Blocks taps for so long, or until unblockTaps(). A new call replaces the previous one.
  void blockTaps(double seconds = 5);
  void unblockTaps();

  void showEmptyText(const char* text);  // shown instead of a page; "" for none
  void choose(const Value& entry);

 protected:
  void onCreate() override;

 private:
  bool hasTabs() const { return !all("Button_huodong").empty(); }  // the newcomer centre has none
  void requestEntries();
  bool isListed(const Value& entry) const;
  void showTab(int tab);
  void refresh();
  void scrollToChosen() const;
  void showRedDots();
  void fillRow(const Row& row, const Value& entry);

  ActiveData& store_;
  const char *request_, *listField_;
  bool hasList_ = false;  // the server's list has arrived
  int tab_ = 1;           // the tableType of its entries: 1 activities, 0 notices
  Value chosenEntry_;
  TimerId tapBlockTimer_ = 0;
};
