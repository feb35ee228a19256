#include "src/Album.h"

#include <algorithm>
#include <map>

#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "module/game/controller/MainController.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/kelpora/script/controller/KelporaMatchSelectSceneController.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/zones/ZoneWindow.h"
#include "src/SampleArguments.h"

namespace {

void takeScreenshot(Walk& walk, const std::string& name) {
  walk.play("wait 1.5");
  walk.play("picture " + name + ".png");
}

// Steps that open those windows that need more than arguments. For a view that is only a part of a
// window, they open another tab of that window.
const std::map<std::string_view, std::vector<const char*>> kOpeningSteps{
    {"Backpack", {"tap kelpora", "wait 2", "open PersonalView {}"}},
    {"CurrentAwardView", {"open TaskView {}", "tap TaskView/Button_state", "wait 1"}},
    {"DayGifts", {"open DayTreasureLayer {}", "tap Button_2"}},
    {"ExNodeView", {"open ExchangeMallView {}", "tap Button_tab=宝图兑换"}},
    {"GoodsPage", {"open ShopView {}", "tap ShopView/Button_tab=钻石"}},
    {"OnlineView", {"tap kelpora", "wait 2", "enter 1", "wait 1", "open OnlineView {}"}},
    {"PacksPage", {"tap kelpora", "wait 2", "open ShopView {}"}},
    {"RolesPage", {"tap kelpora", "wait 2", "open ShopView {}", "tap ShopView/Button_tab=道具"}},
    {"TJLB", {"activity 60", "tap Button_gift"}},
    {"VipCerForm", {"open VipShopLayer {}", "tap Image_month"}},
    // Popups of the fishing game
    {"popupGoldCoinRace", {"enter 5", "wait 1", "tap Button_close"}},
    {"popupGoldCoinRaceResult", {"enter 5", "wait 1", "tap Button_close"}},
    {"popupGoldCoinRaceTask", {"enter 5"}},
    {"popupGoldMedal", {"enter 4", R"(server kvor_eliminate_list {"cardList":
        ["@FlowerFruitPai_A", "@FlowerFruitPai_2", "@FlowerFruitPai_3"]})"}},
    {"popupPointRace", {"enter 9", "wait 1", "tap Button_close"}},
    {"popupPointRaceResult", {"enter 9", "wait 1", "tap Button_close"}},
    {"popupPointRaceTask", {"enter 9"}},
    {"popupSmashGoldenEggs", {"enter 1", "catch 54", "wait 2.5", "tap GoldenEggs/Button"}},
    {"popupdiceresult", {"catch 48", "wait 1", "tap Panel_big", "wait 4"}},
};

std::string playOpeningSteps(Walk& walk, const std::string& name) {
  const auto steps = kOpeningSteps.find(name);
  if (steps == kOpeningSteps.end()) return "";
  for (const char* step : steps->second)
    if (const auto failure = walk.play(step); !failure.empty()) return name + ": " + failure + "\n";
  return "";
}

Value prepareArguments(Walk& walk, const std::string& name) {
  const auto isVisible = [&name] {
    const auto* popup = findPopup(name);
    return popup && popup->isVisible();
  };
  return argumentsOf(name, [&](const std::string& step) {
    walk.play(step);
    for (int i = 0; i < 20 && !isVisible(); ++i)
      walk.play("wait 0.2");  // a catch is animated first
  });
}

// Opens a window as players do, if it has an opener.
std::string openWindow(Walk& walk, const std::string& name) {
  static const Value openers = files().readJson("hall2/res/json/openers.json")["openers"];
  if (kOpeningSteps.contains(name)) return playOpeningSteps(walk, name);
  const Value arguments = prepareArguments(walk, name);
  for (const auto& [opener, row] : openers.fields())
    if (row["view"] == name) hall().open(opener, arguments);
  if (!hall().getView(name)) hall().addView(name, arguments);
  return "";
}

std::string screenshotWindows(Walk& walk) {
  // The login is last, because it ends the session.
  auto names = ViewRegistry::names("module/hall2/");
  std::ranges::stable_partition(names, [](auto& name) { return name != "LoginView"; });
  std::string failures;
  for (const std::string& name : names) {
    mainController().backToHallforOriginal();
    walk.play("wait 0.5");
    failures += openWindow(walk, name);
    takeScreenshot(walk, name);
    hall().removeView(name);  // some stay when the scene changes
  }
  return failures;
}

std::string screenshotActivities(Walk& walk) {
  for (const int type : activityTypes()) {
    walk.play(textf("activity %d", type));
    takeScreenshot(walk, textf("%03d", type));
  }
  return "";
}

std::string screenshotRooms(Walk& walk) {
  for (const auto& [view, name] : {std::pair(MatchView::Home, "home"),
                                   {MatchView::Classical, "classical"},
                                   {MatchView::Pvp, "races"},
                                   {MatchView::SpecialSelect, "special"},
                                   {MatchView::Dragon, "dragon"}}) {
    transferView(view);
    takeScreenshot(walk, name);
  }
  return "";
}

std::string screenshotPopups(Walk& walk) {
  const auto windows = zoneWindows();
  std::string failures;
  for (const std::string& key : popupKeys()) {
    if (std::ranges::find(windows, key) != windows.end()) continue;
    failures += playOpeningSteps(walk, key);
    const Value arguments = prepareArguments(walk, key);
    walk.play("wait 0.7");
    if (!findPopup(key)) showPopup(key, arguments);
    takeScreenshot(walk, replaceAll(key, " ", "_"));
    if (const Ref<ViewBase> popup(findPopup(key)); popup) popup->removeSelf();
    walk.play("wait 0.5");
    hall().removeView("CurrentAwardView");  // the prizes of a bonus game
  }
  return failures;
}

std::string screenshotZones(Walk& walk) {
  for (const Zone& zone : tables().zones.records()) {
    if (zone.window.empty()) continue;
    auto failure = walk.play(textf("enter %d", zone.id));
    if (!failure.empty()) return failure;
    walk.play("wait 1");
    closeAllPopup();  // a story or tasks that open automatically
    for (size_t page = 0, pages = 1; page < pages; ++page) {
      const Ref<ViewBase> window(showPopup(zone.window, {{"tab", page}}));
      if (!window) break;
      if (const auto* tabs = dynamic_cast<ZoneWindow*>(window.get())) pages = tabs->pageCount();
      takeScreenshot(walk, textf("zone%02d_%zu", zone.id, page + 1));
      window->removeSelf();
    }
  }
  return "";
}

}  // namespace

void addScreenshotStep(Walk& walk) {
  walk.addStep("album", [&walk](const std::string& kind) -> std::string {
    if (kind == "windows") return screenshotWindows(walk);
    if (kind == "activities") return screenshotActivities(walk);
    if (kind == "rooms") return screenshotRooms(walk);
    if (kind == "popups") return screenshotPopups(walk);
    if (kind == "zones") return screenshotZones(walk);
    return "unknown album: use windows, activities, rooms, popups or zones";
  });
}
