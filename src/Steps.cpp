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
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "src/Album.h"

namespace {

// Opens a view of the lobby, with its arguments as JSON.
std::string openView(const std::string& stepArguments) {
  const size_t nameEnd = stepArguments.find(' ');
  const Value arguments =
      nameEnd == stepArguments.npos ? Value() : parseJson(stepArguments.substr(nameEnd), "open");
  hall().addView(stepArguments.substr(0, nameEnd), arguments);
  return "";
}

// Opens the page of an activity, even if it isn't running. Some pages only display a picture that
// the server names.
std::string showActivity(Walk& walk, const std::string& stepArguments) {
  constexpr int kFirstNewcomerType = 201;
  const int type = int(toNumber(stepArguments));
  if (!findActivityPage(type)) return "unknown activity";
  const char* const viewName = type < kFirstNewcomerType ? "ActivityView" : "NewerTopicMain";
  if (!hall().getView(viewName)) {
    hall().addView(viewName);
    walk.playStep("wait 1");  // until the running activities have arrived
  }
  auto& activityCentre = dynamic_cast<ActivityCentre&>(*hall().getView(viewName));
  const int64_t now = VQTimeUtil::getCurrentServerTime();
  Value activity{{"id", type},
                 {"type", type},
                 {"starttime", now},
                 {"endtime", now + 7 * kMillisPerDay},
                 {"image", "notice_shop.png"}};
  for (const Value& entry : activityCentre.activityData().getEntries())
    if (entry["type"] == type) activity = entry;
  activityCentre.choose(activity);
  return "";
}

// Opens a popup of the fishing game, in a room or where rooms are chosen.
std::string openPopup(const std::string& stepArguments) {
  const size_t nameEnd = stepArguments.find(' ');
  const Value argument =
      nameEnd == stepArguments.npos ? Value() : parseJson(stepArguments.substr(nameEnd), "popup");
  return showPopup(stepArguments.substr(0, nameEnd), argument) ? "" : "the popup doesn't open";
}

// Enters a room of that zone from the game's own screens, even if players couldn't enter it yet.
std::string enterZone(const std::string& stepArguments) {
  const int zoneId = int(toNumber(stepArguments));
  roomEntry().enter({Kelpora::kId, zoneId});
  const auto checkRoom = [zoneId] {
    const Room* room = Room::current();
    return std::string(room && room->zone.id == zoneId ? "" : "the room hasn't opened");
  };
  std::string failure = checkRoom();
  for (int remainingAttempts = 4; remainingAttempts && !failure.empty(); --remainingAttempts)
    failure = Walk::waitFor(checkRoom);
  return failure;
}

// Closes the popups that open automatically, one after the other.
std::string closePopups(Walk& walk) {
  std::string failure = walk.playStep("wait 0.3");
  while (failure.empty() && findVisible("Button_close")) {
    failure = walk.playStep("tap Button_close");
    if (failure.empty()) failure = walk.playStep("wait 0.3");
  }
  return failure;
}

// Enters the lobby. Accepts the agreement and logs in as a guest, if these screens appear.
std::string enterLobby(Walk& walk) {
  std::string screenName;
  const auto findScreenName = [&]() -> std::string {
    for (const char* name : {"HallView", "Button_agree", "Button_guest"})
      if (findVisible(name)) return screenName = name, "";
    return "found neither the lobby nor the login";
  };
  auto failure = Walk::waitFor(findScreenName);
  while (failure.empty() && screenName != "HallView") {
    failure = walk.playStep("tap " + screenName);
    if (failure.empty()) failure = walk.playStep("gone " + screenName);
    if (failure.empty()) failure = Walk::waitFor(findScreenName);
  }
  return failure.empty() ? closePopups(walk) : failure;
}

// Changes the size of the screen. All layouts depend on it, so the program restarts.
std::string changeScreenSize(const std::string& stepArguments) {
  const auto widthAndHeight = split(stepArguments, " ");
  const Size frameSize{float(toNumber(widthAndHeight.front())),
                       float(toNumber(widthAndHeight.back()))};
  if (widthAndHeight.size() != 2 || frameSize.empty()) return "expected a width and a height";
  director().setFrameSize(frameSize);
  App::current().restart();
  director().step(0);
  return "";
}

// Waits until a node displays the gold that the test servers have counted for the player. Without a
// node, it is enough if the client has counted the same.
std::string waitForGold(const std::string& serverAddress, const std::string& nodeName) {
  struct RequestOwner : Object {};
  const auto requestOwner = make<RequestOwner>();
  const std::string playerId = std::to_string(data().player.getPlayerId());
  HttpId requestId = 0;
  std::string serverGold;
  return Walk::waitFor([&]() -> std::string {
    if (!http().isRunning(requestId))
      requestId =
          http().send({.url = "http://" + serverAddress + "/counted?" + playerId},
                      requestOwner.get(), [&](const HttpReply& reply) { serverGold = reply.body; });
    const std::string clientGold = std::to_string(data().player.count(Grow::GOLD));
    const Node* node = findVisible(nodeName);
    if (!serverGold.empty() &&
        (nodeName.empty() ? clientGold == serverGold : node && showsText(*node, serverGold)))
      return "";
    return "gold of the player: " + serverGold + " on the server, " + clientGold +
           " in the client" + (node ? ", displayed by " + describeNode(*node) : "");
  });
}

}  // namespace

void addSteps(Walk& walk, const std::string& serverAddress) {
  walk.addStep("open", openView);
  walk.addStep("activity", [&walk](auto& type) { return showActivity(walk, type); });
  walk.addStep("popup", openPopup);
  walk.addStep("lobby", [&walk](auto&) { return enterLobby(walk); });
  walk.addStep("screen", changeScreenSize);
  walk.addStep("enter", enterZone);
  addAlbumStep(walk);
  walk.addStep("counted", [serverAddress](const std::string& name) {
    return waitForGold(serverAddress, name);
  });
}
