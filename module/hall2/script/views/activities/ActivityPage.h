// A page of the activity centre or of the newcomer centre: it asks for its record, shows it, and
// whatever changes, the record changes first and everything is drawn from it again.
// docs/activities.md has a whole page to copy.
#pragma once

#include "module/hall2/script/kit.h"
#include "module/public/script/utils/Records.h"

class ActivityCentre;

// What a page says of itself.
struct ActivityRow {
  const char* layout;
  const char* request = "";   // brings the record; without one, the entry is all there is to show
  bool cached = false;        // opened again within 15 s, it shows the last reply
  bool afterPurchase = true;  // whatever is bought, the record is asked for again
  std::vector<const char*> kept = {};  // fields that stay when a reply comes without them
};

class ActivityPage : public ViewBase {
 public:
  explicit ActivityPage(const ActivityRow& row) : ViewBase(row.layout), row_(row) {}

  void open(ActivityCentre& centre, std::string_view name, const Value& entry);

 protected:
  virtual void show(const Value& info) = 0;
  // Without a single list there is nothing to show, and the player reads so.
  virtual bool isEmpty(const Value& info) const;

  const Value& entry() const { return arguments(); }  // {id, type, image, starttime, endtime, …}
  const Value& info() const { return info_; }

  // Changes the record and shows it again. Without a change the record is asked for again.
  using Change = std::function<void(Value& info, const Value& reply)>;
  void change(const Change& change, const Value& reply = {});
  // A request that the player waits for, and what changes when the server agrees; "take" shows what
  // was won, too.
  void act(std::string_view request, const Value& record, Change change = {}, Tips tips = {});
  void take(std::string_view request, const Value& record, Change change = {}, Tips tips = {});
  void refresh();
  // What the player changes is no longer as the last reply tells it, and he may leave before the
  // next one. act and take do so by themselves.
  void forget() const;

  void setNews(bool on) const;  // the entry's red dot

  // During a show the whole window takes no taps: until the end of the show, and at most so long.
  void hold(double seconds = 5) const;
  void release() const;

  // The entry's time, "01月02日-03月04日".
  enum class Period { MonthDay, YearMonthDay, YearToMonthDay, Dots };
  void showPeriod(std::string_view label, Period period = Period::YearMonthDay,
                  const std::string& before = "活动时间：", const char* between = "-") const;
  // The time that an activity of the record still has for this player, or the cannon that opens it.
  void showTimeLeft(std::string_view label, bool isActive);
  // How long an offer lasts, and then that it is over.
  void showExpiry(std::string_view label, int64_t end,
                  std::function<std::string(int64_t seconds)> words = clockText) const;
  // The picture that the server names for the entry: a banner.
  void showBanner(std::string_view image) const;

  // Tabs with a panel each.
  void tabPanels(const std::vector<std::string>& buttons, const std::vector<std::string>& panels);

 private:
  void onCreate() final;
  void hear(const Value& reply);

  const ActivityRow row_;
  ActivityCentre* centre_ = nullptr;
  Value info_;
  size_t panel_ = 0;  // of tabPanels
};

// Items counted as gold is, x99999 and x10万, where others say x9.9万.
inline void showUsual(const Row& row, const Value& item) { showItem(row, item, kUsual); }

// The rules of an activity, from Activity/rules.json by their name; some speak of the points that
// it takes to enter a board.
void showActivityRules(std::string_view name, int64_t limit = 10'000);

// The pages by the types of their entries. The title is read until the server's picture of it is
// there.
struct ActivityKind {
  const char *name, *title;
  Ref<ActivityPage> (*make)();
};
const ActivityKind* activityKind(int type);  // null for a type without a page
std::vector<int> activityTypes();
bool addActivity(int type, const ActivityKind& kind);

#define REGISTER_ACTIVITY(type, Class, title) \
  static const bool activity##type =          \
      addActivity(type, {#Class, title, []() -> Ref<ActivityPage> { return make<Class>(); }})
