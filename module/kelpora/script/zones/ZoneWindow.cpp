#include "module/kelpora/script/zones/ZoneWindow.h"

#include <map>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guides/Guide.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/views/SelectView.h"
#include "module/public/script/component/Waiting.h"

namespace {

using Entry = std::pair<ZoneTab, MakeZonePage>;

struct WindowRow {
  std::vector<Entry> pages;
  bool closesByBackKey = false;
};

std::map<std::string, WindowRow, std::less<>>& windows() {
  static std::map<std::string, WindowRow, std::less<>> windowsByKey;
  return windowsByKey;
}

bool isFeatureOn(std::string_view feature) {
  return feature.empty() || data().switches.isOn(feature);
}

// Gold is ignored: it changes with each shot, and no page shows it.
template <class Changed>
void observeStores(Node& node, Changed changed) {
  data().player.changed.connect(&node, [changed](int growId) {
    if (growId != Grow::GOLD) changed();
  });
  data().zones.changed.connect(&node, changed);
}

}  // namespace

bool addZonePage(std::string_view window, const ZoneTab& tab, MakeZonePage makePage) {
  auto& pages = windows()[std::string(window)].pages;
  if (pages.empty())
    addPopup(
        window, [key = std::string(window)] { return Ref<ViewBase>(::make<ZoneWindow>(key)); },
        PopupKind::NoBackKey);
  pages.emplace_back(tab, std::move(makePage));
  return true;
}

bool closeByBackKey(std::string_view window) {
  return windows()[std::string(window)].closesByBackKey = true;
}

std::vector<std::string> zoneWindows() {
  std::vector<std::string> keys;
  for (const auto& [key, row] : windows()) keys.push_back(key);
  return keys;
}

// --- The window ---

ZoneWindow::ZoneWindow(std::string_view key) : ZoneView("kelpora/res/zones/Window.csb"), key_(key) {
  for (const Entry& page : windows().find(key)->second.pages)
    if (isFeatureOn(page.first.feature)) pages_.push_back(page);
  std::ranges::sort(pages_, {}, [](const Entry& page) { return page.first.order; });
  choices_.resize(pages_.size());
}

void ZoneWindow::onCreate() {
  const auto& zones = tables().zones.records();
  if (const auto zone = std::ranges::find(zones, key_, &Zone::window); zone != zones.end()) {
    setText("Text_title", zone->name);
    if (const auto water = Color::tryParse(zone->water)) part("Image_water").setColor(*water);
    showBoss(*zone);
  }
  if (windows().find(key_)->second.closesByBackKey) setKeyEnable({});
  if (pages_.empty()) return;
  observeStores(*this, [this] { redraw_.soon(); });
  const size_t tab = arguments()["tab"].toInt();
  choose(tab < pages_.size() ? tab : 0);
}

// Shows the boss below the tabs.
void ZoneWindow::showBoss(const Zone& zone) {
  constexpr float kBottom = 15, kColumnHeight = 550, kTabHeight = 84, kMaxHeight = 200;
  const float height = std::min(kMaxHeight, kColumnHeight - kTabHeight * float(pages_.size()));
  Node& boss = part("Node_hero");
  boss.setPositionY(kBottom + height / 2);
  showFish(boss, zone.cardBoss, {210, height});
}

// Updates only the red dots. The tabs aren't filled again, since a finger may be on one.
void ZoneWindow::refresh() {
  const auto& tabs = part<ListView>("ListView_tabs").inner().getChildren();
  for (size_t i = 0; i < tabs.size(); ++i) {
    const auto& hasRedDot = pages_[i].first.hasRedDot;
    setRedDot(*tabs[i], hasRedDot && hasRedDot(), {-14, -14});
  }
}

void ZoneWindow::choose(size_t tab) {
  chosenTab_ = tab;
  Value titles = Value::list();
  for (const Entry& page : pages_) titles.push(page.first.title);
  fillList("ListView_tabs", "Panel_tab", titles, [this](Row row, const Value& title) {
    row.setText("Text_name", title);
    row.setChosen(row.index == chosenTab_);
    if (row.index != chosenTab_)
      row.click(SoundCue::Open, [this, index = row.index] { choose(index); });
  });
  refresh();
  Node& holder = part("Panel_page");
  holder.removeAllChildren();
  const Ref<ZonePage> page = pages_[tab].second();
  holder.addChild(page);
  page->window_ = this;
  page->choice_ = &choices_[tab];
  page->create(getApp(), "page", {});
  if (const int step = pages_[tab].first.guideStep) continueGuide(step);
}

// --- A page ---

void ZonePage::onCreate() {
  build();
  observeStores(*this, [this] { refresh(); });
  observe(window_->animationEnded, [this] { refresh(); });
  if (*request_) reload();
  redraw();
}

void ZonePage::redraw() {
  const bool isLoaded = !*request_ || !info().isNull();
  root_->setVisible(isLoaded || showsBeforeReply());
  if (root_->isVisible()) show();
  if (isLoaded && spinner_) spinner_->removeFromParent();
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
