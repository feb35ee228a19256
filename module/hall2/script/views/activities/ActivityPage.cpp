/*
 * Holds the registry of pages by activity type and the common life of a page. open() passes on the
 * centre and the entry, and onCreate() gets the record from the cache or the server. setRecord()
 * stores it in info_, and the subclass draws it in show(). Player actions go through sendRequest()
 * or claimReward() to changeRecord(), which edits or reloads the record and draws again. The cache
 * and the red dots belong to the centre's ActiveData, so they outlive the page.
 */
#include "module/hall2/script/views/activities/ActivityPage.h"

#include <map>

#include "engine/file/Files.h"
#include "module/hall2/script/data/ActiveData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/views/activities/ActivityCentre.h"
#include "module/sdk/network/NetworkHelper.h"

namespace {

std::map<int, RegisteredPage>& registeredPages() {
  // Pages register while static variables are initialized, in no fixed order across source files.
  // A static inside a function is built on first use, so the map exists for whichever comes first.
  static std::map<int, RegisteredPage> pagesByType;
  return pagesByType;
}

}  // namespace

bool addActivityPage(int type, const RegisteredPage& page) {
  // emplace keeps the first page of a type. A second one with the same type is ignored and gives
  // false.
  return registeredPages().emplace(type, page).second;
}

// The pointer stays valid when more pages are added, since std::map doesn't move its elements.
const RegisteredPage* findActivityPage(int type) {
  const auto found = registeredPages().find(type);
  return found == registeredPages().end() ? nullptr : &found->second;
}

std::vector<int> activityTypes() {
  std::vector<int> types;
  // The map is sorted, so types 53, 5 and 50 come out as 5, 50, 53.
  for (const auto& [type, page] : registeredPages()) types.push_back(type);
  return types;
}

void showActivityRules(std::string_view name, int64_t minRankScore) {
  std::vector<std::string> lines;
  const Value rules = files().readJson("hall2/res/Activity/rules.json");
  for (const Value& line : rules[name])
    lines.push_back(replaceAll(line.toText(), "{limit}", std::to_string(minRankScore)));
  showRules(lines);
}

void ActivityPage::open(ActivityCentre& centre, std::string_view viewName, const Value& entry) {
  // Set first, because onCreate() and the methods that show() calls use it.
  centre_ = &centre;
  create(centre.getApp(), viewName, entry);
}

void ActivityPage::onCreate() {
  // Such a page draws from entry() alone. It has to override isEmpty(), which by default would
  // hide it for this empty record.
  if (*options_.request == 0) return setRecord({});
  showLoadingInPlaceOf(*root_, [this] { reload(); });
  observe(centre_->activityData().unrequestedRecordReceived,
          [this](int activityType, const Value& reply) {
            if (entry()["type"] == activityType) setRecord(reply);
          });
  if (options_.reloadsAfterPurchase)
    observe(data().shop.goodsPaid, [this](const Value&, int) { reload(); });
  if (const Value& cachedReply = centre_->activityData().getSaveData(entry());
      options_.cachesReply && cachedReply)
    setRecord(cachedReply);
  else
    reload();
}

void ActivityPage::reload() {
  loadFromServer(*this, options_.request,
                 {{"activityId", entry()["id"]}, {"activityType", entry()["type"]}},
                 [this](const Value& reply) {
                   // Saves the reply under its entry, for onCreate() to find when the page is
                   // opened again.
                   if (options_.cachesReply) centre_->activityData().saveData(entry(), reply);
                   setRecord(reply);
                 });
}

void ActivityPage::setRecord(const Value& reply) {
  if (!getParent()) return;  // another page has replaced it
  Value newInfo = reply;
  // If the old record has consume = 100 and the reply lacks it, 100 stays; a value in the reply
  // wins. For the first record there is nothing to keep.
  for (const char* field : options_.fieldsKeptIfMissing)
    if (!newInfo.has(field) && info_.has(field)) newInfo.set(field, info_[field]);
  info_ = newInfo;
  hideLoading(*root_);
  root_->setVisible(!isEmpty(info_));
  centre_->showTextInsteadOfPage(isEmpty(info_) ? "暂无内容" : "");
  // Called for an empty record too, so each show() must cope with missing fields.
  show(info_);
}

bool ActivityPage::isEmpty(const Value& info) const {
  // Plain values don't count: {times: 3, items: []} is empty, while one item in the list makes it
  // non-empty.
  return std::ranges::none_of(info.fields(), [](const Field& field) {
    return field.value.isRecord() || (field.value.isList() && !field.value.empty());
  });
}

// Edits info_ in place. Unlike setRecord(), it doesn't check isEmpty() again, so the page stays
// visible even if the change removes the last item.
void ActivityPage::changeRecord(const RecordChange& applyChange, const Value& reply) {
  if (!applyChange) return reload();
  applyChange(info_, reply);
  if (options_.cachesReply) centre_->activityData().saveData(entry(), info_);
  show(info_);
}

// onCreate() treats an empty saved record as none and asks the server.
void ActivityPage::deleteCachedReply() const { centre_->activityData().saveData(entry(), {}); }

void ActivityPage::sendRequest(std::string_view request, const Value& requestFields,
                               RecordChange applyChange, Tips tips) {
  // Deleted before sending: if the page is closed before the reply, the next opening must not show
  // the state from before the action. changeRecord() saves the new state afterwards.
  deleteCachedReply();
  askServer(
      *this, request, requestFields,
      [this, applyChange](const Value& reply) { changeRecord(applyChange, reply); }, tips);
}

void ActivityPage::claimReward(std::string_view request, const Value& requestFields,
                               RecordChange applyChange, Tips tips) {
  deleteCachedReply();
  claim(
      *this, request, requestFields,
      [this, applyChange](const Value& reply) { changeRecord(applyChange, reply); }, tips);
}

void ActivityPage::setEntryRedDot(bool on) const {
  // The centre observes this data and updates its dots when it changes.
  centre_->activityData().setRedPoint(entry(), on);
}
void ActivityPage::blockTaps(double seconds) const { centre_->blockTaps(seconds); }
void ActivityPage::unblockTaps() const { centre_->unblockTaps(); }

void ActivityPage::showPeriod(std::string_view labelName, PeriodFormat format,
                              const std::string& prefix, const char* separator) const {
  const auto dateText = [&](const char* field, bool withYear) {
    // The entry's times are in milliseconds, the formatting functions take seconds: 1700000000000
    // becomes 1700000000.
    const int64_t unixSeconds = entry()[field].toInt() / 1000;
    if (format == PeriodFormat::DottedDates) return VQTimeUtil::formatDateString2(unixSeconds);
    return VQTimeUtil::formatDateTimesString(
        unixSeconds, withYear ? VQTimeUtil::YEAR_MONTH_DAY : VQTimeUtil::MONTH_DAY);
  };
  // YearAtStartOnly gives the year only to the start, YearMonthDay to both dates and MonthDay to
  // neither. DottedDates ignores the flag.
  setText(labelName, prefix + dateText("starttime", format != PeriodFormat::MonthDay) + separator +
                         dateText("endtime", format == PeriodFormat::YearMonthDay));
}

void ActivityPage::showTimeLeft(std::string_view labelName, bool isUnlocked) {
  auto& timeLabel = part<Label>(labelName);
  const int64_t endsAt = info_["activeEndTime"].toInt();
  // At the end it is reloaded only once, since the server may still send the old end.
  if (isUnlocked && endsAt > VQTimeUtil::getCurrentServerTime())
    return showCountdown(
        timeLabel, endsAt, [this] { reload(); },
        [](int64_t secondsLeft) {
          return "剩余时间：" + timeText(secondsLeft, TimeStyle::ThreeUnits);
        });
  // A countdown from an earlier drawing would otherwise go on and overwrite the text below.
  stopCountdown(timeLabel);
  timeLabel.setText(isUnlocked
                        ? "剩余时间：已结束"
                        : "活动开启条件:炮倍等级达到" + info_["activeNeedMinCannonLevel"].toText());
}

void ActivityPage::showExpiry(std::string_view labelName, int64_t endsAt,
                              std::function<std::string(int64_t seconds)> formatTime) const {
  if (!endsAt) return;
  auto& timeLabel = part<Label>(labelName);
  const auto showExpired = [&timeLabel] { timeLabel.setText("已过期"); };
  // Set at once, so that an offer that is already over shows the right text; a running countdown
  // then replaces it.
  showExpired();
  showCountdown(timeLabel, endsAt, showExpired, std::move(formatTime));
}

void ActivityPage::setPanelTabs(const std::vector<std::string>& buttons,
                                const std::vector<std::string>& panels) {
  setTabs(
      buttons,
      [this, panels](size_t tab) {
        // show() may call setPanelTabs() at every drawing. Remembering the tab keeps the player on
        // it instead of going back to the first.
        panelIndex_ = tab;
        for (size_t i = 0; i < panels.size(); ++i) setShown(panels[i], i == tab);
      },
      panelIndex_);
}

void ActivityPage::showBanner(std::string_view imageNodeName) const {
  const std::string pictureName = entry()["image"].toText();
  if (pictureName.empty()) return;
  // The name is copied into a string, because the view's text may be gone when the picture
  // arrives. If the download fails, the layout's banner and its texts stay.
  networkHelper().getAdImage(
      pictureName, this, [this, imageNodeName = std::string(imageNodeName)](const auto& picture) {
        if (picture.empty()) return;
        setPicture(imageNodeName, picture);
        part(imageNodeName).removeAllChildren();  // the picture has its own text
      });
}
