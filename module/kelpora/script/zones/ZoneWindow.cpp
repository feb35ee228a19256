/*
 * Keeps a registry of the zone windows with their pages, and runs the window that shows one page
 * at a time. addZonePage() fills the registry; a new ZoneWindow copies the pages whose feature is
 * on and sorts them. openTab() makes the chosen page anew and gives it the window and its
 * remembered choice before creating it. The page then draws itself from the stored data, and again
 * when this data changes or an animation ends.
 */
#include "module/kelpora/script/zones/ZoneWindow.h"

#include <map>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/fish/FishBody.h"
#include "module/kelpora/script/guides/Guide.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/component/Waiting.h"

namespace {

using PageEntry = std::pair<ZoneTab, MakeZonePage>;

struct WindowEntry {
  std::vector<PageEntry> pages;
  bool closesByBackKey = false;
};

// The map is a local static, so it exists as soon as the first page is added, even if this happens
// during the initialization of globals in another file.
std::map<std::string, WindowEntry, std::less<>>& registeredWindows() {
  static std::map<std::string, WindowEntry, std::less<>> windowsByKey;
  return windowsByKey;
}

bool isFeatureOn(std::string_view feature) {
  return feature.empty() || data().switches.isOn(feature);
}

// Gold is ignored: it changes with each shot, and no page shows it.
template <class Changed>
void observeData(Node& node, Changed changed) {
  data().player.changed.connect(&node, [changed](int growId) {
    if (growId != Grow::GOLD) changed();
  });
  data().zoneRecords.changed.connect(&node, changed);
}

}  // namespace

bool addZonePage(std::string_view windowKey, const ZoneTab& tab, MakeZonePage makePage) {
  auto& pages = registeredWindows()[std::string(windowKey)].pages;
  // Checks the pages, not whether the entry is new: allowBackKey() may have created the entry
  // before the first page was added.
  if (pages.empty())
    addPopup(
        windowKey,
        [key = std::string(windowKey)] { return Ref<ViewBase>(::make<ZoneWindow>(key)); },
        PopupKind::NoBackKey);
  pages.emplace_back(tab, std::move(makePage));
  return true;
}

// Returns true, like addZonePage(), so the call can initialize a constant.
bool allowBackKey(std::string_view windowKey) {
  return registeredWindows()[std::string(windowKey)].closesByBackKey = true;
}

std::vector<std::string> zoneWindowKeys() {
  std::vector<std::string> keys;
  for (const auto& [key, entry] : registeredWindows()) keys.push_back(key);
  return keys;
}

// --- The window ---

ZoneWindow::ZoneWindow(std::string_view key) : ZoneView("kelpora/res/zones/Window.csb"), key_(key) {
  // The key must be registered, as the result of find() is used unchecked. The popup added by
  // addZonePage() guarantees this.
  for (const PageEntry& page : registeredWindows().find(key)->second.pages)
    if (isFeatureOn(page.first.feature)) pages_.push_back(page);
  // From here on a tab is known by its position in this list, not by its order. If the orders are
  // 1, 2 and 3 and the second page is switched off, the page with order 3 has index 1.
  std::ranges::sort(pages_, {}, [](const PageEntry& page) { return page.first.order; });
  // The size must not change after this, because the open page holds a pointer to its element.
  choiceByPage_.resize(pages_.size());
}

void ZoneWindow::onCreate() {
  const auto& zones = tables().zones.records();
  if (const auto zone = std::ranges::find(zones, key_, &Zone::popupKey); zone != zones.end()) {
    setText("Text_title", zone->name);
    if (const auto color = Color::tryParse(zone->popupColor)) part("Image_water").setColor(*color);
    showBoss(*zone);
  }
  if (registeredWindows().find(key_)->second.closesByBackKey) setKeyEnable({});
  if (pages_.empty()) return;
  observeData(*this, [this] { redraw_.schedule(); });
  // A negative number turns into a huge size_t, so it opens the first page like any other index
  // that is too large.
  const size_t tabIndex = arguments()["tab"].toInt();
  openTab(tabIndex < pages_.size() ? tabIndex : 0);
}

// Shows the boss below the tabs.
void ZoneWindow::showBoss(const Zone& zone) {
  constexpr float kBottomMargin = 15, kColumnHeight = 550, kTabHeight = 84, kMaxHeight = 200;
  // Three tabs leave 550 - 252 = 298, which is cut to 200. Five tabs leave 130, and the centre of
  // the boss is then at 15 + 65 = 80.
  const float height = std::min(kMaxHeight, kColumnHeight - kTabHeight * float(pages_.size()));
  Node& bossNode = part("Node_hero");
  bossNode.setPositionY(kBottomMargin + height / 2);
  showFish(bossNode, zone.bossFishId, {210, height});
}

// Updates only the red dots. The tabs aren't filled again, since a finger may be on one.
void ZoneWindow::updateRedDots() {
  // Relies on the list having one child for each entry of pages_, in the same order. openTab()
  // therefore fills the list before it calls this.
  const auto& tabs = part<ListView>("ListView_tabs").innerNode().getChildren();
  for (size_t i = 0; i < tabs.size(); ++i) {
    const auto& checkRedDot = pages_[i].first.checkRedDot;
    setRedDot(*tabs[i], checkRedDot && checkRedDot(), {-14, -14});
  }
}

void ZoneWindow::openTab(size_t tabIndex) {
  chosenTab_ = tabIndex;
  Value titles = Value::list();
  for (const PageEntry& page : pages_) titles.push(page.first.title);
  fillList("ListView_tabs", "Panel_tab", titles, [this](Row row, const Value& title) {
    row.setText("Text_name", title);
    row.setChosen(row.index == chosenTab_);
    // The chosen tab gets no click handler, so a tap on it doesn't build its page again.
    if (row.index != chosenTab_)
      row.click(SoundCue::Open, [this, index = row.index] { openTab(index); });
  });
  updateRedDots();
  Node& pagePanel = part("Panel_page");
  pagePanel.removeAllChildren();
  // Each entry is a tab and the function that makes its page.
  const Ref<ZonePage> page = pages_[tabIndex].second();
  pagePanel.addChild(page);
  // Both pointers must be set before create(), since onCreate() of the page already uses its
  // window.
  page->window_ = this;
  page->rememberedChoice_ = &choiceByPage_[tabIndex];
  page->create(getApp(), "page", {});
  if (const int step = pages_[tabIndex].first.guideStep) showGuideIfNext(step);
}

// --- A page ---

void ZonePage::onCreate() {
  build();
  observeData(*this, [this] { refresh(); });
  // During an animation redraw_ skips the drawing, so changes from that time appear only through
  // this refresh.
  observe(window_->animationEnded, [this] { refresh(); });
  // If a reply is stored from an earlier visit, redraw() shows it at once while the new request is
  // on its way. Otherwise the page waits with a spinner.
  if (*requestName_) reload();
  redraw();
}

void ZonePage::redraw() {
  // A page without a request has nothing to wait for and counts as loaded.
  const bool isLoaded = !*requestName_ || !storedReply().isNull();
  root_->setVisible(isLoaded || showsBeforeReply());
  if (root_->isVisible()) show();
  if (isLoaded && spinner_) spinner_->removeFromParent();
  // Several redraws can happen before the reply arrives; the check for spinner_ keeps them from
  // adding a second one.
  if (!isLoaded && !spinner_) {
    const Size size = root_->getContentSize();
    spinner_ = &showLoading(*this, {size.width / 2, size.height / 2}, [this] { reload(); });
  }
}

void ZonePage::showPrice(const Parts& parts, std::string_view label, const std::string& text,
                         const Value& price) const {
  constexpr Color kEnoughColor{255, 246, 8}, kTooFewColor{255, 138, 106};
  parts.setText(label, text);
  parts.part<Label>(label).setTextColor(canAfford(price) ? kEnoughColor : kTooFewColor);
}
