// Notices. The server names the picture, and what a tap on it opens.
#include "module/hall2/script/data/ActiveData.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

enum NoticeType {
  Default = 0,
  Boss = 10,
  Picture = 24,
  GoldTime = 27,
  GoldWeekCard = 36,
  RedDotNotice = 61
};
constexpr int kProbabilitiesNoticeId = 49;  // the id of the notice with the odds of all prize draws

struct Notice : ActivityPage {
  Notice() : ActivityPage({"hall2/res/Activity/Notice.csb"}) {}

  void show(const Value&) override {
    showBanner("Image_common");
    click("Image_common",
          [entry = entry()] { hall().showAdJump(entry["jump"].toText(), entry["jumpId"]); });
    const int64_t noticeType = entry()["type"].toInt();
    if (noticeType == Boss || noticeType == GoldTime)
      showPeriod("Text_time", PeriodFormat::MonthDay, "");
    if (noticeType == GoldWeekCard) showPeriod("Text_time");
    if (noticeType == RedDotNotice) {
      cmd("active_notice_read", {{"activityType", noticeType}, {"activityId", entry()["id"]}});
      setEntryRedDot(false);
      // A list that was requested earlier may still have the red dot.
      observe(data().activeData.changed, [this] { setEntryRedDot(false); });
    }
    if (entry()["id"] == kProbabilitiesNoticeId) showProbabilities();
  }

  bool isEmpty(const Value&) const override {
    return entry()["type"] == int(Default) && entry()["id"] != kProbabilitiesNoticeId &&
           entry()["image"].toText().empty();
  }

  void showProbabilities() {
    auto& scrollView = part<ScrollView>("ScrollView_1");
    auto& text = part<Label>("Text_notice");
    text.setText(data().login.prizeOddsText);
    const float height = std::max(scrollView.getContentSize().height, text.getContentSize().height);
    scrollView.setMinInnerSize({scrollView.getContentSize().width, height});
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
