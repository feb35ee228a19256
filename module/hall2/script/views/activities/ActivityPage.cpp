#include "module/hall2/script/views/activities/ActivityPage.h"

#include <map>

#include "engine/file/Files.h"
#include "module/hall2/script/data/ActiveData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/views/activities/ActivityCentre.h"
#include "module/sdk/network/NetworkHelper.h"

namespace {

std::map<int, ActivityKind>& kinds() {
  static std::map<int, ActivityKind> registered;
  return registered;
}

}  // namespace

bool addActivity(int type, const ActivityKind& kind) { return kinds().emplace(type, kind).second; }

const ActivityKind* activityKind(int type) {
  const auto found = kinds().find(type);
  return found == kinds().end() ? nullptr : &found->second;
}

std::vector<int> activityTypes() {
  std::vector<int> types;
  for (const auto& [type, kind] : kinds()) types.push_back(type);
  return types;
}

void showActivityRules(std::string_view name, int64_t limit) {
  std::vector<std::string> lines;
  const Value rules = files().readJson("hall2/res/Activity/rules.json");
  for (const Value& line : rules[name])
    lines.push_back(replaceAll(line.toText(), "{limit}", std::to_string(limit)));
  showRules(lines);
}

void ActivityPage::open(ActivityCentre& centre, std::string_view name, const Value& entry) {
  centre_ = &centre;
  create(centre.getApp(), name, entry);
}

void ActivityPage::onCreate() {
  if (*options_.request == 0) return setRecord({});
  showLoadingInstead(*root_, [this] { refresh(); });
  observe(centre_->store().recordReceived, [this](int type, const Value& reply) {
    if (entry()["type"] == type) setRecord(reply);
  });
  if (options_.afterPurchase) observe(data().shop.paid, [this](const Value&, int) { refresh(); });
  if (const Value& savedReply = centre_->store().getSaveData(entry());
      options_.cached && savedReply)
    setRecord(savedReply);
  else
    refresh();
}

void ActivityPage::refresh() {
  load(*this, options_.request, {{"activityId", entry()["id"]}, {"activityType", entry()["type"]}},
       [this](const Value& reply) {
         if (options_.cached) centre_->store().saveData(entry(), reply);
         setRecord(reply);
       });
}

void ActivityPage::setRecord(const Value& reply) {
  if (!getParent()) return;  // another page has replaced it
  Value info = reply;
  for (const char* field : options_.keptIfMissing)
    if (!info.has(field) && info_.has(field)) info.set(field, info_[field]);
  info_ = info;
  hideLoading(*root_);
  root_->setVisible(!isEmpty(info_));
  centre_->showEmptyText(isEmpty(info_) ? "暂无内容" : "");
  show(info_);
}

bool ActivityPage::isEmpty(const Value& info) const {
  return std::ranges::none_of(info.fields(), [](const Field& field) {
    return field.value.isRecord() || (field.value.isList() && !field.value.empty());
  });
}

void ActivityPage::change(const Change& change, const Value& reply) {
  if (!change) return refresh();
  change(info_, reply);
  if (options_.cached) centre_->store().saveData(entry(), info_);
  show(info_);
}

void ActivityPage::deleteSavedReply() const { centre_->store().saveData(entry(), {}); }

void ActivityPage::sendRequest(std::string_view request, const Value& record, Change changeRecord,
                               Tips tips) {
  deleteSavedReply();
  ask(
      *this, request, record,
      [this, changeRecord](const Value& reply) { change(changeRecord, reply); }, tips);
}

void ActivityPage::claimReward(std::string_view request, const Value& record, Change changeRecord,
                               Tips tips) {
  deleteSavedReply();
  claim(
      *this, request, record,
      [this, changeRecord](const Value& reply) { change(changeRecord, reply); }, tips);
}

void ActivityPage::setEntryRedDot(bool on) const { centre_->store().setRedPoint(entry(), on); }
void ActivityPage::blockTaps(double seconds) const { centre_->blockTaps(seconds); }
void ActivityPage::unblockTaps() const { centre_->unblockTaps(); }

void ActivityPage::showPeriod(std::string_view label, Period period, const std::string& prefix,
                              const char* separator) const {
  const auto dateText = [&](const char* field, bool withYear) {
    const int64_t time = entry()[field].toInt() / 1000;
    if (period == Period::Dots) return VQTimeUtil::formatDateString2(time);
    return VQTimeUtil::formatDateTimesString(
        time, withYear ? VQTimeUtil::YEAR_MONTH_DAY : VQTimeUtil::MONTH_DAY);
  };
  setText(label, prefix + dateText("starttime", period != Period::MonthDay) + separator +
                     dateText("endtime", period == Period::YearMonthDay));
}

void ActivityPage::showTimeLeft(std::string_view label, bool isActive) {
  auto& text = part<Label>(label);
  const int64_t endsAt = info_["activeEndTime"].toInt();
  // At the end it is reloaded only once, since the server may still send the old end.
  if (isActive && endsAt > VQTimeUtil::getCurrentServerTime())
    return showCountdown(
        text, endsAt, [this] { refresh(); },
        [](int64_t secondsLeft) { return "剩余时间：" + timeText(secondsLeft, TimeStyle::Parts); });
  stopCountdown(text);
  text.setText(isActive ? "剩余时间：已结束"
                        : "活动开启条件:炮倍等级达到" + info_["activeNeedMinCannonLevel"].toText());
}

void ActivityPage::showExpiry(std::string_view label, int64_t endsAt,
                              std::function<std::string(int64_t seconds)> format) const {
  auto& text = part<Label>(label);
  const auto expire = [&text] { text.setText("已过期"); };
  expire();
  showCountdown(text, endsAt, expire, std::move(format));
}

void ActivityPage::tabPanels(const std::vector<std::string>& buttons,
                             const std::vector<std::string>& panels) {
  setTabs(
      buttons,
      [this, panels](size_t tab) {
        panelIndex_ = tab;
        for (size_t i = 0; i < panels.size(); ++i) setShown(panels[i], i == tab);
      },
      panelIndex_);
}

void ActivityPage::showBanner(std::string_view image) const {
  const std::string name = entry()["image"].toText();
  if (name.empty()) return;
  networkHelper().getAdImage(name, this, [this, image = std::string(image)](const auto& picture) {
    if (picture.empty()) return;
    setPicture(image, picture);
    part(image).removeAllChildren();  // the picture has its own text
  });
}
