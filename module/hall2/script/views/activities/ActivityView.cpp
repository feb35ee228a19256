// The activity centre, with a tab for activities and one for notices.
#include "module/game/sound/SoundManager.h"
#include "module/hall2/script/data/ActiveData.h"
#include "module/hall2/script/views/activities/ActivityCentre.h"

namespace {

class ActivityView : public ActivityCentre {
 public:
  ActivityView()
      : ActivityCentre("hall2/res/Activity/ActivityLayer.csb", data().activeData, "activity_info",
                       "activityInfo") {}

 protected:
  void onCreate() override {
    ActivityCentre::onCreate();
    soundManager().playOpeningSound(*this, "public/res/audio/open_activity.mp3", 0.5);
    setShown("Text_organizer", host().facts.platform == "ios");
  }
};

}  // namespace

REGISTER_VIEW(ActivityView);
