#include "module/hall2/script/views/activities/ActivityCentre.h"

#include <cmath>

#include "module/game/controller/MainController.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ActiveData.h"
#include "module/hall2/script/data/OfferData.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/sdk/network/NetworkHelper.h"

namespace {

bool isSame(const Value& entry, const Value& other) {
  return entry["id"] == other["id"] && entry["type"] == other["type"];
}

// The colour of the page. Neighbours in the list have different ones.
Color pageColor(int type) {
  constexpr Color kPageColors[] = {
      {47, 141, 242}, {136, 88, 246}, {20, 164, 176}, {236, 62, 116}, {70, 96, 240}};
  return kPageColors[type % std::size(kPageColors)];
}

// Opens the limited-time shop once a day, when the player closes the activities. In a room the
// newcomer centre doesn't open it, so that the player can go on.
void offerLimitedShop(bool isNewcomer) {
  Value offer = data().player.getPlayer()["limitTimeBuyInfo"];
  if (OfferData::getLimitTime() <= 0 || offer["dailyAlreadyPopUpWindow"].toBool()) return;
  offer.set("dailyAlreadyPopUpWindow", true);
  data().player.setPlayer({{"limitTimeBuyInfo", offer}});
  if (!isNewcomer || mainController().curZoneId == 0) hall().open("showLimitShopLayer");
}

}  // namespace

void ActivityCentre::onCreate() {
  click("Panel_wait", SoundCue::None, [] { newTip("点击太快了！"); });
  closed.connect(&hall(), [isNewcomer = !hasTabs()] { offerLimitedShop(isNewcomer); });
  observe(store_.changed, [this] { showRedDots(); });
  bindCount(part<Label>("Text_ownGold"), Grow::GOLD);
  bindCount(part<Label>("Text_ownDiamonds"), Grow::DIAMOND);
  requestEntries();
  if (store_.getEntries().empty())
    showLoadingInstead(part("Panel_page"), [this] { requestEntries(); });
  // Until the reply arrives, the last list is shown. The page of its first entry sends its request
  // later, so the page decides last whether it has a red dot.
  if (hasTabs())
    setTabs({"Button_huodong", "Button_gonggao"},
            [this](size_t tab) { showTab(tab == 0 ? 1 : 0); });
  else
    showTab(tab_);
}

void ActivityCentre::requestEntries() {
  load(*this, request_, {}, [this](const Value& reply) {
    store_.setEntries(reply[listField_]);
    hasList_ = true;
    hideLoading(part("Panel_page"));
    const auto isChosen = [this](const Value& entry) { return isSame(entry, chosenEntry_); };
    if (std::ranges::any_of(store_.getEntries(), isChosen)) return refresh();
    showTab(tab_);  // the chosen one has ended
  });
}

void ActivityCentre::blockTaps(double seconds) {
  scheduler().cancel(tapBlockTimer_);
  tapBlockTimer_ = scheduler().after(this, seconds, [this] { unblockTaps(); });
  setShown("Panel_wait", true);
}

void ActivityCentre::unblockTaps() {
  scheduler().cancel(tapBlockTimer_);
  setShown("Panel_wait", false);
}

void ActivityCentre::showEmptyText(const char* text) { setText("Text_empty", text); }

bool ActivityCentre::isListed(const Value& entry) const {
  return !hasTabs() || entry["tableType"] == tab_;
}

void ActivityCentre::showTab(int tab) {
  tab_ = tab;
  chosenEntry_ = {};
  part("Panel_page").removeAllChildren();
  showEmptyText(!hasList_ ? "" : tab == 0 ? "暂无公告" : "暂无活动");
  for (const Value& entry : store_.getEntries())
    if (isListed(entry)) return choose(entry);
  refresh();
}

void ActivityCentre::refresh() {
  Value listedEntries = Value::list();
  for (const Value& entry : store_.getEntries())
    if (isListed(entry)) listedEntries.push(entry);
  fillList("title_list", "Button_item", listedEntries,
           [this](const Row& row, const Value& entry) { fillRow(row, entry); });
  showRedDots();
}

// If the chosen row isn't completely visible, moves it to the middle.
void ActivityCentre::scrollToChosen() const {
  auto& list = part<ListView>("title_list");
  for (size_t i = 0; i < list.count(); ++i) {
    const Rect row = list.row(i).getBoundingBox();
    const float height = list.getContentSize().height, bottom = row.y + list.inner().getPositionY();
    const bool isInView = bottom >= 0 && bottom + row.height <= height;
    if (isInView || !Row(list.row(i), i).part("Image_chosen").isVisible()) continue;
    const float visibleRows = std::floor(height / row.height),
                hiddenRows = float(list.count()) - visibleRows;
    list.scrollToPercent(100 * (float(i) - std::floor(visibleRows / 2)) / hiddenRows);
  }
}

// Changes only the red dots. Filling the list again would interrupt a touch.
void ActivityCentre::showRedDots() {
  bool hasRedDot[2] = {};
  size_t i = 0;
  const std::vector<Node*> rows = all("title_list/Button_item");
  for (const Value& entry : store_.getEntries()) {
    const bool isNew = entry["redPoint"] == 1;
    if (isNew) hasRedDot[entry["tableType"] == 1] = true;
    if (isListed(entry) && i < rows.size()) setRedDot(*rows[i++], isNew, {-14, -14});
  }
  if (!hasTabs()) return;
  setRedDot(part("Button_huodong"), hasRedDot[1]);
  setRedDot(part("Button_gonggao"), hasRedDot[0]);
}

void ActivityCentre::fillRow(const Row& row, const Value& entry) {
  constexpr int kHotTag = 1, kNewTag = 2;
  const bool isChosen = isSame(entry, chosenEntry_);
  const ActivityKind* kind = activityKind(int(entry["type"].toInt()));
  const std::string name = entry["name"].toText();
  row.setChosen(isChosen);
  row.setText("Text_name", !name.empty() ? name : kind ? kind->title : "活动", 180);
  row.setText("Text_tag", entry["tag"] == kHotTag ? "热" : entry["tag"] == kNewTag ? "新" : "");
  if (!isChosen) row.click([this, entry] { choose(entry); });
  const std::string icon = entry["icon"].toText();
  if (icon.empty()) return;
  networkHelper().getAdImage(icon + (isChosen ? "-1.png" : ".png"), &row.node,
                             [row](const std::string& picture) {
                               if (picture.empty()) return;
                               row.setPicture("Image_title", picture);
                               row.setShown("Image_title", true);
                               row.setShown("Text_name", false);
                             });
}

void ActivityCentre::choose(const Value& entry) {
  chosenEntry_ = entry;
  showEmptyText("");
  refresh();
  scrollToChosen();
  unblockTaps();
  part("Image_water").setColor(pageColor(int(entry["type"].toInt())));
  Node& pagePanel = part("Panel_page");
  pagePanel.removeAllChildren();
  const ActivityKind* kind = activityKind(int(entry["type"].toInt()));
  if (!kind) return showEmptyText("暂无内容");
  const Ref<ActivityPage> page = kind->make();
  pagePanel.addChild(page);
  page->open(*this, kind->name, entry);
}
