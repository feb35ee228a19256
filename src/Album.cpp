/*
 * Plays the step "album", whose argument selects one of five tours through the screens. Each tour
 * opens its screens one by one, mostly by playing other steps of the same walk, and takes a
 * picture of each. Windows and popups get their content from kOpeningSteps or from the sample
 * arguments, and their tours collect failures and go on, while the tour of the zones stops at the
 * first zone that can't be entered. Steps such as "enter", "activity" and "catch" must therefore
 * be registered in the walk before an album is played.
 */
#include "src/Album.h"

#include <algorithm>
#include <map>

#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "module/game/controller/MainController.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/selection/KelporaMatchSelectSceneController.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/zones/ZoneWindow.h"
#include "src/SampleArguments.h"

namespace {

// The pause comes first, so that the picture doesn't show a screen that has only just been
// requested.
void takeScreenshot(Walk& walk, const std::string& name) {
  walk.playStep("wait 1.5");
  walk.playStep("picture " + name + ".png");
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

// Stops at the first step that fails, because the later ones build on it. The line break lets
// callers join the failures of many windows into one text. A name without steps also gives an
// empty result.
std::string playOpeningSteps(Walk& walk, const std::string& viewNameOrPopupKey) {
  const auto steps = kOpeningSteps.find(viewNameOrPopupKey);
  if (steps == kOpeningSteps.end()) return "";
  for (const char* step : steps->second)
    if (const auto failure = walk.playStep(step); !failure.empty())
      return viewNameOrPopupKey + ": " + failure + "\n";
  return "";
}

// A sample that is a command is played here and gives null, so the window's data then comes from
// the test servers. Otherwise nothing is played and the parsed arguments are returned.
Value playCommandOrGetArguments(Walk& walk, const std::string& viewNameOrPopupKey) {
  const auto isPopupVisible = [&viewNameOrPopupKey] {
    const auto* popup = findPopup(viewNameOrPopupKey);
    return popup && popup->isVisible();
  };
  return sampleArgumentsOf(viewNameOrPopupKey, [&](const std::string& command) {
    walk.playStep(command);
    // Waits at most 20 times 0.2 seconds, so 4 seconds, and goes on even if the popup hasn't
    // appeared.
    for (int i = 0; i < 20 && !isPopupVisible(); ++i)
      walk.playStep("wait 0.2");  // a catch is animated first
  });
}

// Opens the window of this view as players do, if it has a window name.
std::string openWindow(Walk& walk, const std::string& viewName) {
  // Static, so the file is read at the first call only.
  static const Value windowsByName = files().readJson("hall2/res/json/openers.json")["openers"];
  // Opening steps replace everything below, so a sample for the same view would not be used here.
  if (kOpeningSteps.contains(viewName)) return playOpeningSteps(walk, viewName);
  const Value arguments = playCommandOrGetArguments(walk, viewName);
  // Several windows can share a view, and each match is opened. The view is added directly only if
  // none of this has created it.
  for (const auto& [windowName, window] : windowsByName.fields())
    if (window["view"] == viewName) hall().open(windowName, arguments);
  if (!hall().getView(viewName)) hall().addView(viewName, arguments);
  return "";
}

std::string screenshotWindows(Walk& walk) {
  // The login is last, because it ends the session.
  auto viewNames = ViewRegistry::namesInFolder("module/hall2/");
  // Moves "LoginView" behind the others, which keep their order.
  std::ranges::stable_partition(viewNames, [](auto& viewName) { return viewName != "LoginView"; });
  std::string failures;
  for (const std::string& viewName : viewNames) {
    // Each window starts from the lobby, because the steps of the previous one may have ended in
    // the fishing game or in a room.
    mainController().backToHallforOriginal();
    walk.playStep("wait 0.5");
    failures += openWindow(walk, viewName);
    takeScreenshot(walk, viewName);
    hall().removeView(viewName);  // some stay when the scene changes
  }
  return failures;
}

std::string screenshotActivities(Walk& walk) {
  for (const int type : activityTypes()) {
    walk.playStep(textf("activity %d", type));
    // Three digits keep the pictures in numeric order: activity 7 becomes "007".
    takeScreenshot(walk, textf("%03d", type));
  }
  return "";
}

std::string screenshotRoomSelection(Walk& walk) {
  // The first entry names std::pair so that the type of the list can be deduced; the others can
  // then be plain braces.
  for (const auto& [selectionPage, name] : {std::pair(SelectionPage::Home, "home"),
                                            {SelectionPage::Classical, "classical"},
                                            {SelectionPage::Pvp, "races"},
                                            {SelectionPage::SpecialZones, "special"},
                                            {SelectionPage::DragonHalls, "dragon"}}) {
    transferView(selectionPage);
    takeScreenshot(walk, name);
  }
  return "";
}

std::string screenshotPopups(Walk& walk) {
  // Windows of zones are left to screenshotZones, which enters the zone first and takes a picture
  // of each page.
  const auto skippedKeys = zoneWindowKeys();
  std::string failures;
  for (const std::string& popupKey : popupKeys()) {
    if (std::ranges::find(skippedKeys, popupKey) != skippedKeys.end()) continue;
    failures += playOpeningSteps(walk, popupKey);
    const Value arguments = playCommandOrGetArguments(walk, popupKey);
    walk.playStep("wait 0.7");
    // A step or command may already have opened the popup with data from the server. Opening it
    // again would replace or duplicate what the picture is meant to show.
    if (!findPopup(popupKey)) showPopup(popupKey, arguments);
    takeScreenshot(walk, replaceAll(popupKey, " ", "_"));
    // The Ref keeps the popup alive while it removes itself. It is null if the popup didn't open.
    if (const Ref<ViewBase> popup(findPopup(popupKey)); popup) popup->removeSelf();
    walk.playStep("wait 0.5");
    hall().removeView("CurrentAwardView");  // the prizes of a bonus game
  }
  return failures;
}

std::string screenshotZones(Walk& walk) {
  for (const Zone& zone : tables().zones.records()) {
    if (zone.popupKey.empty()) continue;
    auto failure = walk.playStep(textf("enter %d", zone.id));
    if (!failure.empty()) return failure;
    walk.playStep("wait 1");
    closeAllPopup();  // a story or tasks that open automatically
    // The number of pages is known only once the window is open, so the loop starts with one. With
    // 3 pages, page 0 raises the limit to 3 and pages 1 and 2 follow. A window that isn't a
    // ZoneWindow keeps the limit of 1.
    for (size_t page = 0, pageCount = 1; page < pageCount; ++page) {
      const Ref<ViewBase> window(showPopup(zone.popupKey, {{"tab", page}}));
      if (!window) break;
      if (const auto* zoneWindow = dynamic_cast<ZoneWindow*>(window.get()))
        pageCount = zoneWindow->pageCount();
      // Page numbers in file names start at 1: the first page of zone 5 is "zone05_1".
      takeScreenshot(walk, textf("zone%02d_%zu", zone.id, page + 1));
      window->removeSelf();
    }
  }
  return "";
}

}  // namespace

// An empty result means success, so an unknown kind returns a text that lists the valid ones.
void addAlbumStep(Walk& walk) {
  walk.addStep("album", [&walk](const std::string& kind) -> std::string {
    if (kind == "windows") return screenshotWindows(walk);
    if (kind == "activities") return screenshotActivities(walk);
    if (kind == "rooms") return screenshotRoomSelection(walk);
    if (kind == "popups") return screenshotPopups(walk);
    if (kind == "zones") return screenshotZones(walk);
    return "unknown album: use windows, activities, rooms, popups or zones";
  });
}
