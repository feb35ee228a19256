// The newcomer centre: activities for a player's first days.
#include "module/hall2/script/data/ActiveData.h"
#include "module/hall2/script/views/activities/ActivityCentre.h"

namespace {

class NewerTopicMain : public ActivityCentre {
 public:
  NewerTopicMain()
      : ActivityCentre("hall2/res/NewerAct/NewerActTopicLayer.csb", data().newerTopic,
                       "activity_novice_info", "activityNoviceInfo") {}
};

}  // namespace

REGISTER_VIEW(NewerTopicMain);
