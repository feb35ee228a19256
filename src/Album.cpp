#include "src/Album.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/ActiveData.h"
#include "module/hall2/script/views/activities/ActivityCentre.h"
#include "module/kelpora/script/controller/KelporaMatchSelectSceneController.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/zones/ZoneWindow.h"

namespace {

void take(Walk& walk, const std::string& name) {
  walk.play("wait 1.5");
  walk.play("picture " + name + ".png");
}

// As players open it, where something leads there. Some need to be told what they show.
void openWindow(const std::string& name) {
  static const Value openers = files().readJson("hall2/res/json/openers.json")["openers"];
  static const Value items = Value::list({{{"growId", Grow::GOLD}, {"value", 120000}},
                                          {{"growId", Grow::DIAMOND}, {"value", 50}},
                                          {{"growId", Grow::KVOR_LOCK}, {"value", 5}}});
  const Value arguments{{"itemId", Grow::KVOR_LOCK}, {"items", items}};
  if (name == "CurrentAwardView") return hall().show_RewardList(items);
  for (const auto& [opener, row] : openers.fields())
    if (row["view"] == name) hall().open(opener, arguments);
  if (!hall().getView(name)) hall().addView(name, arguments);
}

std::string windows(Walk& walk) {
  auto names = ViewRegistry::names("module/hall2/");
  std::ranges::stable_partition(names, [](auto& name) { return name != "LoginView"; });  // it ends
  for (const std::string& name : names) {  // the visit
    hall().replaceScene("HallView");
    walk.play("wait 0.5");
    openWindow(name);
    take(walk, name);
    hall().removeView(name);  // some outlive the scene
  }
  return "";
}

std::string activities(Walk& walk) {
  for (const char* centre : {"ActivityView", "NewerTopicMain"}) {
    hall().replaceScene("HallView");
    walk.play("wait 0.5");
    openWindow(centre);
    walk.play("wait 1");
    auto* const view = dynamic_cast<ActivityCentre*>(hall().getView(centre));
    if (!view) return std::string(centre) + " does not open";
    const Value entries = view->store().getEntries();
    for (const Value& entry : entries) {
      view->choose(entry);
      take(walk, textf("%03d", int(entry["type"].toInt())));
    }
  }
  return "";
}

std::string rooms(Walk& walk) {
  for (const auto& [view, name] : {std::pair(MatchView::Lobby, "home"),
                                   {MatchView::Classical, "classical"},
                                   {MatchView::Pvp, "races"},
                                   {MatchView::SpecialSelect, "special"},
                                   {MatchView::Dragon, "dragon"}}) {
    transferView(view);
    take(walk, name);
  }
  return "";
}

std::string popups(Walk& walk) {
  const auto pages = zoneWindows();
  for (const std::string& key : popupKeys()) {
    if (std::ranges::find(pages, key) != pages.end()) continue;
    const Ref<ViewBase> popup(showPopup(key));
    take(walk, replaceAll(key, " ", "_"));
    if (popup) popup->removeSelf();
  }
  return "";
}

std::string zones(Walk& walk) {
  for (const Zone& zone : tables().zones.records()) {
    if (zone.window.empty()) continue;
    auto failure = walk.play(textf("enter %d", zone.id));
    if (!failure.empty()) return failure;
    for (size_t page = 0, pages = 1; page < pages; ++page) {
      const Ref<ViewBase> window(showPopup(zone.window, {{"tab", page}}));
      if (!window) break;
      if (const auto* tabs = dynamic_cast<ZoneWindow*>(window.get())) pages = tabs->pages();
      take(walk, textf("zone%02d_%zu", zone.id, page + 1));
      window->removeSelf();
    }
  }
  return "";
}

}  // namespace

void addAlbum(Walk& walk) {
  walk.addStep("album", [&walk](const std::string& kind) -> std::string {
    if (kind == "windows") return windows(walk);
    if (kind == "activities") return activities(walk);
    if (kind == "rooms") return rooms(walk);
    if (kind == "popups") return popups(walk);
    if (kind == "zones") return zones(walk);
    return "no such album";
  });
}
