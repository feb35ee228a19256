// Base class for the pages of the activity centre and the newcomer centre. A page requests its
// record from the server and shows it. To change what a page shows, change the record: the page is
// then drawn again. docs/activities.md has a complete example.
#pragma once

#include "module/hall2/script/component/kit.h"
#include "module/public/script/utils/Records.h"

class ActivityCentre;

struct ActivityPageOptions {
  const char* layout;
  const char* request = "";          // loads the record; "" for a page that shows only its entry
  bool cachesReply = false;          // if opened again within 15 s, show the last reply
  bool reloadsAfterPurchase = true;  // load the record again after every purchase
  std::vector<const char*> fieldsKeptIfMissing = {};  // fields whose old value stays
};

class ActivityPage : public ViewBase {
 public:
  explicit ActivityPage(const ActivityPageOptions& options)
      : ViewBase(options.layout), options_(options) {}

  void open(ActivityCentre& centre, std::string_view viewName, const Value& entry);

 protected:
  // Draws the whole page. Called for each new record and after each change.
  virtual void show(const Value& info) = 0;
  // If true, the player sees a message instead of the page. By default, a record without any list
  // or record in it is empty.
  virtual bool isEmpty(const Value& info) const;

  const Value& entry() const { return arguments(); }  // {id, type, image, starttime, endtime, …}
  const Value& currentInfo() const { return info_; }

  // Changes the record and draws the page again. An empty `applyChange` loads the record again
  // instead.
  using RecordChange = std::function<void(Value& info, const Value& reply)>;
  void changeRecord(const RecordChange& applyChange, const Value& reply = {});
  // Sends a request and blocks taps until the reply. If the server agrees, applies the change.
  // `claimReward` is for rewards: it also shows what the player won.
  void sendRequest(std::string_view request, const Value& requestFields,
                   RecordChange applyChange = {}, Tips tips = {});
  void claimReward(std::string_view request, const Value& requestFields,
                   RecordChange applyChange = {}, Tips tips = {});
  void reload();
  // Deletes the cached reply. Call it when the player changes something that the reply contains.
  // sendRequest and claimReward do it themselves.
  void deleteCachedReply() const;

  void setEntryRedDot(bool on) const;  // at the entry in the centre's list

  // Blocks taps in the whole window during an animation, until unblockTaps() or for this long at
  // most.
  void blockTaps(double seconds = 5) const;
  void unblockTaps() const;

  // Shows when the activity begins and ends: "01月02日-03月04日".
  enum class PeriodFormat { MonthDay, YearMonthDay, YearAtStartOnly, DottedDates };
  void showPeriod(std::string_view labelName, PeriodFormat format = PeriodFormat::YearMonthDay,
                  const std::string& prefix = "活动时间：", const char* separator = "-") const;
  // Shows the time left, or the cannon level that the player needs to unlock the activity.
  void showTimeLeft(std::string_view labelName, bool isUnlocked);
  // Counts down to the end of an offer, then shows that it has expired. If `endsAt` is 0, the label
  // stays empty.
  void showExpiry(std::string_view labelName, int64_t endsAt,
                  std::function<std::string(int64_t seconds)> formatTime = durationText) const;
  // Shows the banner that the server names in the entry. Without one, the layout's own stays.
  void showBanner(std::string_view imageNodeName) const;

  // Makes tabs of these buttons. Each shows its panel.
  void setPanelTabs(const std::vector<std::string>& buttons,
                    const std::vector<std::string>& panels);

 private:
  void onCreate() final;
  void setRecord(const Value& reply);

  const ActivityPageOptions options_;
  ActivityCentre* centre_ = nullptr;
  Value info_;
  size_t panelIndex_ = 0;  // the open tab of setPanelTabs
};

// Like showItem, but abbreviates counts only from 100,000 on: x99999 and x10万, not x9.9万.
inline void showItemWithUsualAmount(const Row& row, const Value& item) {
  showItem(row, item, kUsualAmountStyle);
}

// Shows the rules of an activity, by their name in Activity/rules.json. `minRankScore` is the score
// that a player needs for the ranking; some rules mention it.
void showActivityRules(std::string_view name, int64_t minRankScore = 10'000);

// The registered pages, by activity type. The title is shown until the server's picture of it has
// been downloaded.
struct RegisteredPage {
  const char *viewName, *title;
  Ref<ActivityPage> (*makePage)();
};
const RegisteredPage* findActivityPage(int type);  // null if the type has no page
std::vector<int> activityTypes();
bool addActivityPage(int type, const RegisteredPage& page);

#define REGISTER_ACTIVITY(type, Class, title) \
  static const bool isPageRegistered##type =  \
      addActivityPage(type, {#Class, title, []() -> Ref<ActivityPage> { return make<Class>(); }})
