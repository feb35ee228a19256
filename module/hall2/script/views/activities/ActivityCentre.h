// A window that lists what is on and shows the page of the chosen entry: the activity centre and
// the newcomer centre. What they show is theirs to say, see ActivityPage.h.
#pragma once

#include "engine/core/Scheduler.h"
#include "module/hall2/script/kit.h"

class ActivityCentre : public ViewBase {
 public:
  // The entries come with the field "list" of the reply.
  ActivityCentre(const char* layout, ActiveData& store, const char* request, const char* list)
      : ViewBase(layout), store_(store), request_(request), list_(list) {}

  ActiveData& store() const { return store_; }

  // No taps for so long, or until the release. A new one replaces the last.
  void blockTaps(double seconds = 5);
  void unblockTaps();

  void tellEmpty(const char* words);  // in place of a page; "" while there is something
  void choose(const Value& entry);

 protected:
  void onCreate() override;

 private:
  bool hasTabs() const { return !all("Button_huodong").empty(); }  // the newcomer centre has none
  void ask();
  bool isListed(const Value& entry) const;
  void showTab(int tab);
  void refresh();
  void scrollToChosen() const;
  void showNews();
  void fill(const Row& row, const Value& entry);

  ActiveData& store_;
  const char *request_, *list_;
  bool isListed_ = false;  // the server has said what is on
  int tab_ = 1;            // as the entries call it: 1 activities, 0 notices
  Value chosen_;           // the entry
  TimerId held_ = 0;
};
