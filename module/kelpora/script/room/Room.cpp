/*
 * Builds a room from parts and handlers that were registered beforehand, and passes server
 * messages on to those handlers. The constructor creates the parts that belong to the zone, and
 * handleMsg finds the handlers by the name of the message. A new room awaits its state: until
 * startAtServerTime is called, handlers marked OnlyWithRoomState are skipped and only the gold
 * total of their messages is used. Gold of the player's own seat goes to the lobby's player data,
 * that of the others to their purses.
 */
#include "module/kelpora/script/room/Room.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <tuple>

#include "engine/core/Scheduler.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/room/KelporaPlaySceneController.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/pb/PBManager.h"
#include "module/sdk/scenestack/SceneStack.h"

namespace {

struct RegisteredPart {
  std::type_index type;
  std::string_view name;
  Room::MakePart makePart;
  RoomLayer layer;
  Room::InZone isInZone;
};

// The static inside the function is constructed at the first call. Parts register while the
// globals of their source files are initialized, in no fixed order across files, so a plain global
// might not exist yet. The same holds for handlerMap().
std::vector<RegisteredPart>& registeredParts() {
  static std::vector<RegisteredPart> parts;
  return parts;
}

using HandlerMap = std::multimap<std::string_view, Room::Handler>;
// A multimap, because several parts may handle the same message. They are called in the order in
// which they were added.
HandlerMap& handlerMap() {
  static HandlerMap handlers;
  return handlers;
}

SeatRecord* seatOfMessage(Room& room, const Value& message) {
  return message.has("seat") ? room.seat(int(message["seat"].toInt())) : nullptr;
}

}  // namespace

bool Room::addPart(std::type_index type, std::string_view name, MakePart makePart, RoomLayer layer,
                   InZone isInZone) {
  registeredParts().push_back({type, name, std::move(makePart), layer, std::move(isInZone)});
  return true;
}

Room::Room(KelporaPlaySceneController& controller)
    : VQMatchView(controller),
      roomData(controller.getGameData()),
      zone(tables().zones[roomData.zoneId]),
      fieldView(roomData.fieldViewFor(getContentSize().height)) {
  roomData.recentCatches.clear();  // what the server sends again is no duplicate
  // On a low screen the field keeps its size, but its top and bottom are cut off.
  Node& field = addChild(make<Node>());
  field.setPosition(0, fieldView.fieldNodeY());
  auto& sortedParts = registeredParts();
  // The order of registration isn't fixed, so this sort decides which parts a constructor can
  // already find: those of lower layers, and in its own layer those whose names come first.
  std::ranges::sort(sortedParts, {}, [](const RegisteredPart& registeredPart) {
    return std::tie(registeredPart.layer, registeredPart.name);
  });
  for (const RegisteredPart& registeredPart : sortedParts) {
    if (registeredPart.isInZone && !registeredPart.isInZone(zone)) continue;
    // Layers from Sea to Drops move with the field, while Menu, Hud and Front keep the room's own
    // coordinates.
    Node& parent = registeredPart.layer < RoomLayer::Menu ? field : *this;
    parts_[registeredPart.type] = &parent.addChild(registeredPart.makePart(*this),
                                                   int(registeredPart.layer), registeredPart.name);
  }
  // Lobby windows that are open over the room change the player's gold, too.
  data().player.changed.connect(this, [this](int growId) {
    if (growId == Grow::GOLD && ownSeat()) seatChanged(*ownSeat());
  });
  scheduleUpdate([this](double seconds) { clock.advanceBy(seconds); });
  sounds().playBg(zone.music);
}

Node* Room::findPart(std::type_index type) const {
  const auto found = parts_.find(type);
  return found == parts_.end() ? nullptr : found->second;
}

Room* Room::current() {
  const auto* topController = dynamic_cast<PlaySceneController*>(sceneStack().getTop());
  return topController ? dynamic_cast<Room*>(topController->getCurrentView()) : nullptr;
}

// --- Seats ---

void Room::requestOwnSeat() { controller().requestEntryConfirmation(true); }

void Room::setGold(SeatRecord& seat, int64_t gold) {
  // Returns before seatChanged, because the listener in the constructor emits it when the player
  // data reports a change of gold.
  if (seat.isSelf) return data().player.setGold(gold);
  seat.purse().setServerTotal(gold);
  seatChanged(seat);
}

void Room::addGold(SeatRecord& seat, int64_t amount) {
  if (seat.isSelf) return data().player.addGrow(Grow::GOLD, amount);
  seat.purse().add(amount, pbManager().requestSentAt());
  seatChanged(seat);
}

// --- State ---

void Room::clearAndAwaitState() {
  // Set before cleared is emitted, so that its listeners already see a room that awaits its state.
  awaitsState_ = true;
  roomData.recentCatches.clear();
  cleared();
}

void Room::startAtServerTime(double serverSeconds) {
  constexpr double kMaxStateAgeSeconds = 30;  // for a state that is sent again
  const bool wasStateAwaited = std::exchange(awaitsState_, false);
  if (wasStateAwaited) cleared();
  // With the clock at 100 and no season offset, a state from 65 is more than 30 seconds old and
  // resets the clock. One from 80 goes to sync, which takes it for a late one and doesn't turn the
  // clock back.
  if (wasStateAwaited || serverSeconds < clock.now() - kMaxStateAgeSeconds)
    clock.set(serverSeconds);
  else
    clock.sync(serverSeconds * 1000, kMaxStateAgeSeconds);
  if (std::exchange(hasMissedFish_, false)) cmd("kvor_sync");
}

void Room::openLater(double delay, std::function<void()> open) {
  // The timer is tied to the controller, which also owns the list in RoomData. Tied to the room,
  // it would be lost when a reconnection replaces the view.
  scheduler().after(&controller(), delay,
                    [&waitingWindows = roomData.waitingWindows, open = std::move(open)] {
                      waitingWindows.push_back(open);
                    });
}

// --- Server messages ---

Room::Handler::Handler(std::string_view messageName, When when, HandleSeatMessage handleSeatMessage)
    : Handler(messageName, when,
              [handleSeatMessage = std::move(handleSeatMessage)](Room& room, const Value& message) {
                if (SeatRecord* seat = room.updateSeatGold(message))
                  handleSeatMessage(room, *seat, message);
              }) {}

bool Room::addHandlers(std::initializer_list<Handler> newHandlers) {
  for (const Handler& handler : newHandlers) handlerMap().emplace(handler.messageName, handler);
  return true;
}

std::vector<std::string_view> Room::handledMessages() {
  const auto names = std::views::keys(handlerMap());
  return {names.begin(), names.end()};
}

SeatRecord* Room::updateSeatGold(const Value& message) {
  SeatRecord* seat = seatOfMessage(*this, message);
  if (seat && message.has("gold")) setGold(*seat, message["gold"].toInt());
  return seat;
}

void Room::handleMsg(const Message& message) {
  const auto [first, last] = handlerMap().equal_range(message.name);
  for (auto entry = first; entry != last; ++entry)
    if (entry->second.when == Always || !awaitsState_) {
      runAndReportErrors([&] { entry->second.handleMessage(*this, message.data); });
    } else {
      updateSeatGold(message.data);  // its gold total is valid anyway
      // Remembered until startAtServerTime asks for the skipped fish with kvor_sync.
      hasMissedFish_ |= message.name.starts_with("kvor_create_");
    }
  // A gold total includes the win that its own message reports. So a win in a later message isn't
  // part of this total. Shots are different: they report no win, so if their total has grown, the
  // message about that win is still to come.
  const bool isShot = message.name.ends_with("_create");
  // kvor_bullet_create counts as a shot by its ending, but a name that goes on after kvor_create_
  // doesn't. The seat is looked up after the handlers, as they may change who sits there.
  SeatRecord* seat =
      !isShot && message.data.has("gold") ? seatOfMessage(*this, message.data) : nullptr;
  if (seat) seat->purse().expectNoMessageForLastTotal();
}
