/*
 * Lists the server's activities or notices and shows the page of the chosen one. Replies go into
 * activityData_, and the rows are always filled from there, so the previous list can be shown
 * before a new one arrives. chosenEntry_ ties the list to the page: choose() sets it, fills the
 * rows again and puts a new page into Panel_page. A new list keeps the open page if its entry is
 * still there; otherwise showTab() starts again with the first entry of the open tab.
 */
#include "module/hall2/script/views/activities/ActivityCentre.h"

#include <cmath>

#include "module/game/controller/MainController.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ActiveData.h"
#include "module/hall2/script/data/OfferData.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/sdk/network/NetworkHelper.h"

namespace {

// Only id and type count, so the chosen entry is still found in a new list when its name, tag or
// red dot has changed.
bool isSameActivity(const Value& entry, const Value& other) {
  return entry["id"] == other["id"] && entry["type"] == other["type"];
}

// The colour of the page. Neighbours in the list have different ones.
Color pageColor(int activityType) {
  constexpr Color kPageColors[] = {
      {47, 141, 242}, {136, 88, 246}, {20, 164, 176}, {236, 62, 116}, {70, 96, 240}};
  // Type 53 gives 53 % 5 = 3, the fourth colour. std::size is unsigned, so the index stays within
  // the array even for a negative type.
  return kPageColors[activityType % std::size(kPageColors)];
}

// Opens the limited-time shop once a day, when the player closes the activities. In a room the
// newcomer centre doesn't open it, so that the player can go on.
void offerLimitedShop(bool isNewcomerCentre) {
  Value offer = data().player.getPlayer()["limitTimeBuyInfo"];
  if (OfferData::getLimitTime() <= 0 || offer["dailyAlreadyPopUpWindow"].toBool()) return;
  // Set before the shop opens, so that the next close stops at the check above.
  offer.set("dailyAlreadyPopUpWindow", true);
  data().player.setPlayer({{"limitTimeBuyInfo", offer}});
  if (!isNewcomerCentre || mainController().curZoneId == 0) hall().open("showLimitShopLayer");
}

}  // namespace

void ActivityCentre::onCreate() {
  // Panel_wait is what blockTaps() shows. A tap that lands on it only gets this tip.
  click("Panel_wait", SoundCue::None, [] { newTip("点击太快了！"); });
  // hasTabs() searches the layout, so its result is taken now and kept in the handler, which then
  // needs no nodes when the window closes.
  onClose.connect(&hall(), [isNewcomerCentre = !hasTabs()] { offerLimitedShop(isNewcomerCentre); });
  observe(activityData_.changed, [this] { showRedDots(); });
  bindCount(part<Label>("Text_ownGold"), Grow::GOLD);
  bindCount(part<Label>("Text_ownDiamonds"), Grow::DIAMOND);
  requestEntries();
  if (activityData_.getEntries().empty())
    showLoadingInPlaceOf(part("Panel_page"), [this] { requestEntries(); });
  // Until the reply arrives, the previous list is shown, with the page of its first entry. That
  // page sends its request after this one, so it sets the entry's red dot after the new list has.
  if (hasTabs())
    setTabs({"Button_huodong", "Button_gonggao"},
            [this](size_t tab) { showTab(tab == 0 ? 1 : 0); });
  else
    showTab(openTabType_);
}

void ActivityCentre::requestEntries() {
  loadFromServer(*this, request_, {}, [this](const Value& reply) {
    activityData_.setEntries(reply[listField_]);
    // Must be set before showTab() below, which reads it to decide whether an empty tab may say
    // that there is nothing.
    isListLoaded_ = true;
    hideLoading(part("Panel_page"));
    const auto isChosen = [this](const Value& entry) {
      return isSameActivity(entry, chosenEntry_);
    };
    // Only the rows are filled again. choose() would replace the open page with a new one and lose
    // its state.
    if (std::ranges::any_of(activityData_.getEntries(), isChosen)) return showEntries();
    showTab(openTabType_);  // the chosen one has ended
  });
}

void ActivityCentre::blockTaps(double seconds) {
  // Without this, the timer of an earlier call would end the new block too soon: after
  // blockTaps(5), a blockTaps(9) three seconds later would last only two.
  scheduler().cancel(tapBlockTimer_);
  tapBlockTimer_ = scheduler().after(this, seconds, [this] { unblockTaps(); });
  setShown("Panel_wait", true);
}

void ActivityCentre::unblockTaps() {
  scheduler().cancel(tapBlockTimer_);
  setShown("Panel_wait", false);
}

void ActivityCentre::showTextInsteadOfPage(const char* text) { setText("Text_empty", text); }

bool ActivityCentre::isInCurrentTab(const Value& entry) const {
  return !hasTabs() || entry["tableType"] == openTabType_;
}

// Chooses the first entry of the tab, which also opens its page. If the tab has none, the list is
// emptied and the text stays in place of a page.
void ActivityCentre::showTab(int tabType) {
  openTabType_ = tabType;
  chosenEntry_ = {};
  part("Panel_page").removeAllChildren();
  // Set before the loop, because choose() clears it. Until the first reply it is blank, since an
  // empty list doesn't yet mean that there are no entries.
  showTextInsteadOfPage(!isListLoaded_ ? "" : tabType == 0 ? "暂无公告" : "暂无活动");
  for (const Value& entry : activityData_.getEntries())
    if (isInCurrentTab(entry)) return choose(entry);
  showEntries();
}

void ActivityCentre::showEntries() {
  Value listedEntries = Value::list();
  for (const Value& entry : activityData_.getEntries())
    if (isInCurrentTab(entry)) listedEntries.push(entry);
  fillList("title_list", "Button_item", listedEntries,
           [this](const Row& row, const Value& entry) { fillRow(row, entry); });
  // fillRow() sets no dots, so they are set here, once the rows exist.
  showRedDots();
}

// If the chosen row isn't completely visible, moves it to the middle.
void ActivityCentre::scrollToChosen() const {
  auto& list = part<ListView>("title_list");
  for (size_t i = 0; i < list.count(); ++i) {
    const Rect rowBox = list.row(i).getBoundingBox();
    // The row's position is relative to the scrolled inner node. Adding that node's own offset
    // gives its place in the visible part, where 0 is the lower edge.
    const float height = list.getContentSize().height,
                bottom = rowBox.y + list.innerNode().getPositionY();
    const bool isInView = bottom >= 0 && bottom + rowBox.height <= height;
    if (isInView || !Row(list.row(i), i).part("Image_chosen").isVisible()) continue;
    // With a height of 500, rows of 100 and 10 rows, 5 are visible and 5 hidden. Row 4 then gives
    // 100 * (4 - 2) / 5 = 40 percent, which puts row 2 at the top and row 4 in the middle.
    const float visibleRowCount = std::floor(height / rowBox.height),
                hiddenRowCount = float(list.count()) - visibleRowCount;
    list.scrollToPercent(100 * (float(i) - std::floor(visibleRowCount / 2)) / hiddenRowCount);
  }
}

// Changes only the red dots. Filling the list again would interrupt a touch.
void ActivityCentre::showRedDots() {
  bool tabHasRedDot[2] = {};
  size_t i = 0;
  // Rows have no id, so they are matched by order: i advances only for entries of the open tab,
  // just as showEntries() listed them. The data can change before the rows do, hence the check
  // against rows.size().
  const std::vector<Node*> rows = findAll("title_list/Button_item");
  for (const Value& entry : activityData_.getEntries()) {
    const bool hasRedDot = entry["redPoint"] == 1;
    // Entries of both tabs count here, so the closed tab also gets its dot.
    if (hasRedDot) tabHasRedDot[entry["tableType"] == 1] = true;
    if (isInCurrentTab(entry) && i < rows.size()) setRedDot(*rows[i++], hasRedDot, {-14, -14});
  }
  if (!hasTabs()) return;
  setRedDot(part("Button_huodong"), tabHasRedDot[1]);
  setRedDot(part("Button_gonggao"), tabHasRedDot[0]);
}

void ActivityCentre::fillRow(const Row& row, const Value& entry) {
  constexpr int kHotTag = 1, kNewTag = 2;
  const bool isChosen = isSameActivity(entry, chosenEntry_);
  const RegisteredPage* registeredPage = findActivityPage(int(entry["type"].toInt()));
  const std::string name = entry["name"].toText();
  row.setChosen(isChosen);
  // The server's name comes first, then the title of the registered page, then a general word for
  // a type without a page.
  row.setText("Text_name",
              !name.empty()    ? name
              : registeredPage ? registeredPage->title
                               : "活动",
              180);
  row.setText("Text_tag", entry["tag"] == kHotTag ? "热" : entry["tag"] == kNewTag ? "新" : "");
  // The chosen row gets no handler, since choosing it again would throw away the open page and
  // make a new one.
  if (!isChosen) row.click([this, entry] { choose(entry); });
  const std::string icon = entry["icon"].toText();
  if (icon.empty()) return;
  // The text stays until the picture arrives, and for good if the download yields none. For the
  // icon "a", the chosen row loads "a-1.png" and the others "a.png".
  networkHelper().getAdImage(icon + (isChosen ? "-1.png" : ".png"), &row.node,
                             [row](const std::string& picture) {
                               if (picture.empty()) return;
                               row.setPicture("Image_title", picture);
                               row.setShown("Image_title", true);
                               row.setShown("Text_name", false);
                             });
}

void ActivityCentre::choose(const Value& entry) {
  // The order matters: fillRow() compares with chosenEntry_, and scrollToChosen() looks for the
  // mark that fillRow() has set.
  chosenEntry_ = entry;
  showTextInsteadOfPage("");
  showEntries();
  scrollToChosen();
  // The page about to be removed may have blocked taps for an animation. The new page must not
  // inherit that.
  unblockTaps();
  part("Image_water").setColor(pageColor(int(entry["type"].toInt())));
  Node& pagePanel = part("Panel_page");
  pagePanel.removeAllChildren();
  const RegisteredPage* registeredPage = findActivityPage(int(entry["type"].toInt()));
  if (!registeredPage) return showTextInsteadOfPage("暂无内容");
  const Ref<ActivityPage> page = registeredPage->makePage();
  // Added before open(), because setRecord() ignores a page without a parent, and a page without a
  // request calls it while opening.
  pagePanel.addChild(page);
  page->open(*this, registeredPage->viewName, entry);
}
