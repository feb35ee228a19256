// Base class for the pages of the activity centre and the newcomer centre. A page requests its
// record from the server and shows it. To change what a page shows, change the record: the page is
// then drawn again. docs/activities.md has a complete example.
#pragma once

#include "module/hall2/script/kit.h"
#include "module/public/script/utils/Records.h"

class ActivityCentre;

// The options of a page.
struct ActivityRow {
  const char* layout;
  const char* request = "";   // loads the record; "" for a page that shows only its entry
  bool cached = false;        // if opened again within 15 s, show the last reply
  bool afterPurchase = true;  // load the record again after every purchase
  std::vector<const char*> keptIfMissing = {};  // fields whose old value stays
};

class ActivityPage : public ViewBase {
 public:
  explicit ActivityPage(const ActivityRow& options) : ViewBase(options.layout), options_(options) {}

  void open(ActivityCentre& centre, std::string_view name, const Value& entry);

 protected:
  // Draws the whole page. Called for each new record and after each change.
  virtual void show(const Value& info) = 0;
  // If true, the player sees a message instead of the page. By default, a record without any list
  // or record in it is empty.
  virtual bool isEmpty(const Value& info) const;

  const Value& entry() const { return arguments(); }  // {id, type, image, starttime, endtime, …}
  const Value& info() const { return info_; }

  // Changes the record and draws the page again. An empty `change` loads the record again instead.
  using Change = std::function<void(Value& info, const Value& reply)>;
  void change(const Change& change, const Value& reply = {});
  // Sends a request and blocks taps until the reply. If the server agrees, applies the change.
  // `claimReward` is for rewards: it also shows what the player won.
  void sendRequest(std::string_view request, const Value& record, Change change = {},
                   Tips tips = {});
  void claimReward(std::string_view request, const Value& record, Change change = {},
                   Tips tips = {});
  void refresh();
  // Deletes the saved reply. Call it when the player changes something that the reply contains.
  // sendRequest and claimReward do it themselves.
  void deleteSavedReply() const;

  void setEntryRedDot(bool on) const;  // the entry's red dot

  // Blocks taps in the whole window during an animation, until unblockTaps() or for this long at
  // most.
  void blockTaps(double seconds = 5) const;
  void unblockTaps() const;

  // Shows when the activity begins and ends: "01月02日-03月04日".
  enum class Period { MonthDay, YearMonthDay, YearToMonthDay, Dots };
  void showPeriod(std::string_view label, Period period = Period::YearMonthDay,
                  const std::string& prefix = "活动时间：", const char* separator = "-") const;
  // Shows the time left, or if the activity isn't active for this player, the cannon level needed.
  void showTimeLeft(std::string_view label, bool isActive);
  // Counts down to the end of an offer, then shows that it has expired.
  void showExpiry(std::string_view label, int64_t endsAt,
                  std::function<std::string(int64_t seconds)> format = clockText) const;
  // Shows the banner that the server names in the entry. Without one, the layout's own stays.
  void showBanner(std::string_view image) const;

  // Makes tabs of these buttons. Each shows its panel.
  void tabPanels(const std::vector<std::string>& buttons, const std::vector<std::string>& panels);

 private:
  void onCreate() final;
  void setRecord(const Value& reply);

  const ActivityRow options_;
  ActivityCentre* centre_ = nullptr;
  Value info_;
  size_t panelIndex_ = 0;  // the open tab of tabPanels
};

// Like showItem, but abbreviates counts only from 100,000 on: x99999 and x10万, not x9.9万.
inline void showItemExactly(const Row& row, const Value& item) { showItem(row, item, kUsualStyle); }

// Shows the rules of an activity, by their name in Activity/rules.json. `limit` is the score that a
// player needs for the ranking; some rules mention it.
void showActivityRules(std::string_view name, int64_t limit = 10'000);

// The registered pages, by activity type. The title is shown until the server's picture of it has
// been downloaded.
struct ActivityKind {
  const char *name, *title;
  Ref<ActivityPage> (*make)();
};
const ActivityKind* activityKind(int type);  // null if the type has no page
std::vector<int> activityTypes();
bool addActivity(int type, const ActivityKind& kind);

#define REGISTER_ACTIVITY(type, Class, title) \
  static const bool activity##type =          \
      addActivity(type, {#Class, title, []() -> Ref<ActivityPage> { return make<Class>(); }})
