// Notices. The server names the picture, and what a tap on it opens.
#include "module/hall2/script/data/ActiveData.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

enum Type { Default = 0, Boss = 10, Picture = 24, GoldTime = 27, GoldWeekCard = 36, RedDot = 61 };
constexpr int kProbabilitiesId = 49;  // the id of the notice with the odds of all prize draws

struct Notice : ActivityPage {
  Notice() : ActivityPage({"hall2/res/Activity/Notice.csb"}) {}

  void show(const Value&) override {
    showBanner("Image_common");
    click("Image_common",
          [entry = entry()] { hall().showAdJump(entry["jump"].toText(), entry["jumpId"]); });
    const int64_t type = entry()["type"].toInt();
    if (type == Boss || type == GoldTime) showPeriod("Text_time", Period::MonthDay, "");
    if (type == GoldWeekCard) showPeriod("Text_time");
    if (type == RedDot) {
      cmd("active_notice_read", {{"activityType", type}, {"activityId", entry()["id"]}});
      setEntryRedDot(false);
      // A list that was requested earlier may still have the red dot.
      observe(data().activeData.changed, [this] { setEntryRedDot(false); });
    }
    if (entry()["id"] == kProbabilitiesId) showProbabilities();
  }

  bool isEmpty(const Value&) const override {
    return entry()["type"] == int(Default) && entry()["id"] != kProbabilitiesId &&
           entry()["image"].toText().empty();
  }

  void showProbabilities() {
    auto& page = part<ScrollView>("ScrollView_1");
    auto& text = part<Label>("Text_notice");
    text.setText(data().login.probability);
    const float height = std::max(page.getContentSize().height, text.getContentSize().height);
    page.setInnerSize({page.getContentSize().width, height});
    text.setPositionY(height);
    setShown("Panel_words", true);
  }
};

}  // namespace

REGISTER_ACTIVITY(0, Notice, "公告");
REGISTER_ACTIVITY(10, Notice, "首领来袭");
REGISTER_ACTIVITY(24, Notice, "精彩活动");
REGISTER_ACTIVITY(27, Notice, "黄金时间");
REGISTER_ACTIVITY(36, Notice, "黄金周卡");
REGISTER_ACTIVITY(61, Notice, "重要通知");
