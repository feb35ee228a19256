#include "src/Steps.h"

#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "engine/file/Json.h"
#include "engine/net/Http.h"
#include "engine/scene/Director.h"
#include "engine/walk/Visible.h"
#include "module/App.h"
#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/ActiveData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/views/activities/ActivityCentre.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/room/Room.h"
#include "src/Album.h"

namespace {

// Opens a view of the lobby, with its arguments as JSON.
std::string open(const std::string& words) {
  const size_t end = words.find(' ');
  const Value arguments = end == words.npos ? Value() : parseJson(words.substr(end), "open");
  hall().addView(words.substr(0, end), arguments);
  return "";
}

// Opens the page of an activity, even if it isn't running. Some pages only display a picture that
// the server names.
std::string showActivity(Walk& walk, const std::string& words) {
  constexpr int kNewcomers = 201;
  const int type = int(toNumber(words));
  if (!activityKind(type)) return "unknown activity";
  const char* const name = type < kNewcomers ? "ActivityView" : "NewerTopicMain";
  if (!hall().getView(name)) {
    hall().addView(name);
    walk.play("wait 1");  // until the running activities have arrived
  }
  auto& centre = dynamic_cast<ActivityCentre&>(*hall().getView(name));
  const int64_t now = VQTimeUtil::getCurrentServerTime();
  Value chosen{{"id", type},
               {"type", type},
               {"starttime", now},
               {"endtime", now + 7 * kMillisPerDay},
               {"image", "notice_shop.png"}};
  for (const Value& entry : centre.store().getEntries())
    if (entry["type"] == type) chosen = entry;
  centre.choose(chosen);
  return "";
}

// Opens a popup of the fishing game, in a room or where rooms are chosen.
std::string popup(const std::string& words) {
  const size_t end = words.find(' ');
  const Value param = end == words.npos ? Value() : parseJson(words.substr(end), "popup");
  return showPopup(words.substr(0, end), param) ? "" : "the popup doesn't open";
}

// Enters a room of that zone from the game's own screens, even if players couldn't enter it yet.
std::string enterZone(const std::string& words) {
  const int zone = int(toNumber(words));
  roomEntry().enter({Kelpora::kId, zone});
  const auto look = [zone] {
    const Room* room = Room::current();
    return std::string(room && room->zone.id == zone ? "" : "the room hasn't opened");
  };
  std::string failure = look();
  for (int patience = 4; patience && !failure.empty(); --patience) failure = Walk::waitFor(look);
  return failure;
}

// Closes the popups that open automatically, one after the other.
std::string closePopups(Walk& walk) {
  std::string failure = walk.play("wait 0.3");
  while (failure.empty() && findVisible("Button_close")) {
    failure = walk.play("tap Button_close");
    if (failure.empty()) failure = walk.play("wait 0.3");
  }
  return failure;
}

// Enters the lobby. Accepts the agreement and logs in as a guest, if these screens appear.
std::string enterLobby(Walk& walk) {
  std::string seen;
  const auto look = [&]() -> std::string {
    for (const char* name : {"HallView", "Button_agree", "Button_guest"})
      if (findVisible(name)) return seen = name, "";
    return "found neither the lobby nor the login";
  };
  auto failure = Walk::waitFor(look);
  while (failure.empty() && seen != "HallView") {
    failure = walk.play("tap " + seen);
    if (failure.empty()) failure = walk.play("gone " + seen);
    if (failure.empty()) failure = Walk::waitFor(look);
  }
  return failure.empty() ? closePopups(walk) : failure;
}

// Changes the size of the screen. All layouts depend on it, so the program restarts.
std::string changeScreen(const std::string& words) {
  const auto sides = split(words, " ");
  const Size frame{float(toNumber(sides.front())), float(toNumber(sides.back()))};
  if (sides.size() != 2 || frame.empty()) return "expected a width and a height";
  director().setFrameSize(frame);
  App::current().restart();
  director().step(0);
  return "";
}

// Waits until a node displays the gold that the test servers have counted for the player. Without a
// node, it is enough if the client has counted the same.
std::string counted(const std::string& server, const std::string& name) {
  struct Question : Object {};
  const auto asking = make<Question>();
  const std::string player = std::to_string(data().player.getPlayerId());
  HttpId question = 0;
  std::string gold;
  return Walk::waitFor([&]() -> std::string {
    if (!http().has(question))
      question = http().send({.url = "http://" + server + "/counted?" + player}, asking.get(),
                             [&](const HttpReply& reply) { gold = reply.body; });
    const std::string own = std::to_string(data().player.grow(Grow::GOLD));
    const Node* node = findVisible(name);
    if (!gold.empty() && (name.empty() ? own == gold : node && showsText(*node, gold))) return "";
    return "gold of the player: " + gold + " on the server, " + own + " in the client" +
           (node ? ", displayed by " + describeNode(*node) : "");
  });
}

}  // namespace

void addSteps(Walk& walk, const std::string& server) {
  walk.addStep("open", open);
  walk.addStep("activity", [&walk](auto& type) { return showActivity(walk, type); });
  walk.addStep("popup", popup);
  walk.addStep("lobby", [&walk](auto&) { return enterLobby(walk); });
  walk.addStep("screen", changeScreen);
  walk.addStep("enter", enterZone);
  addScreenshotStep(walk);
  walk.addStep("counted", [server](const std::string& name) { return counted(server, name); });
}
