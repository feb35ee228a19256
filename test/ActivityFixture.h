// Fixture for activity pages. It opens the activity centre or the newcomer centre with the entries
// that a test chooses.
#pragma once

#include "module/hall2/script/views/activities/ActivityCentre.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "test/HallFixture.h"

struct CentreNames {
  const char *windowName, *viewName, *replyMessage, *entriesField;
};
inline constexpr CentreNames kActivityCentre{"showActivity", "ActivityView", "ACTIVITY_INFO_ACKC",
                                             "activityInfo"},
    kNewcomerCentre{"showNewerTopicView", "NewerTopicMain", "ACTIVITY_NOVICE_INFO_ACKC",
                    "activityNoviceInfo"};
inline const CentreNames& centreOf(int activityType) {
  return activityType > 200 ? kNewcomerCentre : kActivityCentre;
}

class ActivityFixture : public HallFixture {
 protected:
  // Opens the centre with these entries. It shows the page of the first one.
  Node* openCentre(const CentreNames& centre, const Value& entries) {
    entries_ = entries;
    testServers->game
        .handlers[&centre == &kActivityCentre ? "activity_info" : "activity_novice_info"] =
        [this, &centre](const Value&, const Value&) -> Value {
      return {{centre.replyMessage, {{centre.entriesField, entries_}}}};
    };
    hall().open(centre.windowName);
    runFor(1);
    return hall().getView(centre.viewName);
  }
  // The entry of an activity that has already ended: its page can still be opened.
  static Value endedActivityEntry(int activityType, int id = 7) {
    Value entry{{"id", id}, {"type", activityType}, {"starttime", 0}, {"endtime", kMillisPerDay}};
    if (&centreOf(activityType) == &kActivityCentre) entry.set("tableType", 1);
    return entry;
  }
  static Value runningActivityEntry(int activityType) {
    Value entry = endedActivityEntry(activityType);
    entry.set("endtime", VQTimeUtil::getCurrentServerTime() + kMillisPerDay);
    return entry;
  }
  void returnToLobby() {
    hall().replaceScene("HallView");
    runFor(0.3);
  }

  Value entries_;
};
