// Fixture for activity pages. It opens the activity centre or the newcomer centre with the entries
// that a test chooses.
#pragma once

#include "module/hall2/script/views/activities/ActivityCentre.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "test/HallFixture.h"

struct Centre {
  const char *opener, *view, *request, *list;
};
inline constexpr Centre kActivities{"showActivity", "ActivityView", "ACTIVITY_INFO_ACKC",
                                    "activityInfo"},
    kNewcomers{"showNewerTopicView", "NewerTopicMain", "ACTIVITY_NOVICE_INFO_ACKC",
               "activityNoviceInfo"};
inline const Centre& centreOf(int type) { return type > 200 ? kNewcomers : kActivities; }

class ActivityFixture : public HallFixture {
 protected:
  // Opens the centre with these entries. It shows the page of the first one.
  Node* open(const Centre& centre, const Value& entries) {
    entries_ = entries;
    testServers->game.handlers[&centre == &kActivities ? "activity_info" : "activity_novice_info"] =
        [this, &centre](const Value&, const Value&) -> Value {
      return {{centre.request, {{centre.list, entries_}}}};
    };
    hall().open(centre.opener);
    runFor(1);
    return hall().getView(centre.view);
  }
  static Value entry(int type, int id = 7) {
    Value entry{{"id", id}, {"type", type}, {"starttime", 0}, {"endtime", kMillisPerDay}};
    if (&centreOf(type) == &kActivities) entry.set("tableType", 1);
    return entry;
  }
  static Value running(int type) {
    Value row = entry(type);
    row.set("endtime", VQTimeUtil::getCurrentServerTime() + kMillisPerDay);
    return row;
  }
  void closeAll() {
    hall().replaceScene("HallView");
    runFor(0.3);
  }

  Value entries_;
};
