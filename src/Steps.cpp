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
std::string openView(const std::string& text) {
  const size_t end = text.find(' ');
  const Value arguments = end == text.npos ? Value() : parseJson(text.substr(end), "open");
  hall().addView(text.substr(0, end), arguments);
  return "";
}

// Opens the page of an activity, even if it isn't running. Some pages only display a picture that
// the server names.
std::string showActivity(Walk& walk, const std::string& text) {
  constexpr int kFirstNewcomerType = 201;
  const int type = int(toNumber(text));
  if (!activityKind(type)) return "unknown activity";
  const char* const name = type < kFirstNewcomerType ? "ActivityView" : "NewerTopicMain";
  if (!hall().getView(name)) {
    hall().addView(name);
    walk.play("wait 1");  // until the running activities have arrived
  }
  auto& centre = dynamic_cast<ActivityCentre&>(*hall().getView(name));
  const int64_t now = VQTimeUtil::getCurrentServerTime();
  Value activity{{"id", type},
                 {"type", type},
                 {"starttime", now},
                 {"endtime", now + 7 * kMillisPerDay},
                 {"image", "notice_shop.png"}};
  for (const Value& entry : centre.store().getEntries())
    if (entry["type"] == type) activity = entry;
  centre.choose(activity);
  return "";
}

// Opens a popup of the fishing game, in a room or where rooms are chosen.
std::string openPopup(const std::string& text) {
  const size_t end = text.find(' ');
  const Value argument = end == text.npos ? Value() : parseJson(text.substr(end), "popup");
  return showPopup(text.substr(0, end), argument) ? "" : "the popup doesn't open";
}

// Enters a room of that zone from the game's own screens, even if players couldn't enter it yet.
std::string enterZone(const std::string& text) {
  const int zone = int(toNumber(text));
  roomEntry().enter({Kelpora::kId, zone});
  const auto checkRoom = [zone] {
    const Room* room = Room::current();
    return std::string(room && room->zone.id == zone ? "" : "the room hasn't opened");
  };
  std::string failure = checkRoom();
  for (int attempts = 4; attempts && !failure.empty(); --attempts)
    failure = Walk::waitFor(checkRoom);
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
  std::string foundName;
  const auto findScreen = [&]() -> std::string {
    for (const char* name : {"HallView", "Button_agree", "Button_guest"})
      if (findVisible(name)) return foundName = name, "";
    return "found neither the lobby nor the login";
  };
  auto failure = Walk::waitFor(findScreen);
  while (failure.empty() && foundName != "HallView") {
    failure = walk.play("tap " + foundName);
    if (failure.empty()) failure = walk.play("gone " + foundName);
    if (failure.empty()) failure = Walk::waitFor(findScreen);
  }
  return failure.empty() ? closePopups(walk) : failure;
}

// Changes the size of the screen. All layouts depend on it, so the program restarts.
std::string changeScreen(const std::string& text) {
  const auto sides = split(text, " ");
  const Size frameSize{float(toNumber(sides.front())), float(toNumber(sides.back()))};
  if (sides.size() != 2 || frameSize.empty()) return "expected a width and a height";
  director().setFrameSize(frameSize);
  App::current().restart();
  director().step(0);
  return "";
}

// Waits until a node displays the gold that the test servers have counted for the player. Without a
// node, it is enough if the client has counted the same.
std::string waitForGold(const std::string& server, const std::string& nodeName) {
  struct RequestOwner : Object {};
  const auto requestOwner = make<RequestOwner>();
  const std::string player = std::to_string(data().player.getPlayerId());
  HttpId request = 0;
  std::string serverGold;
  return Walk::waitFor([&]() -> std::string {
    if (!http().has(request))
      request = http().send({.url = "http://" + server + "/counted?" + player}, requestOwner.get(),
                            [&](const HttpReply& reply) { serverGold = reply.body; });
    const std::string clientGold = std::to_string(data().player.grow(Grow::GOLD));
    const Node* node = findVisible(nodeName);
    if (!serverGold.empty() &&
        (nodeName.empty() ? clientGold == serverGold : node && showsText(*node, serverGold)))
      return "";
    return "gold of the player: " + serverGold + " on the server, " + clientGold +
           " in the client" + (node ? ", displayed by " + describeNode(*node) : "");
  });
}

}  // namespace

void addSteps(Walk& walk, const std::string& server) {
  walk.addStep("open", openView);
  walk.addStep("activity", [&walk](auto& type) { return showActivity(walk, type); });
  walk.addStep("popup", openPopup);
  walk.addStep("lobby", [&walk](auto&) { return enterLobby(walk); });
  walk.addStep("screen", changeScreen);
  walk.addStep("enter", enterZone);
  addScreenshotStep(walk);
  walk.addStep("counted", [server](const std::string& name) { return waitForGold(server, name); });
}
