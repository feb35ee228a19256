#include "module/kelpora/script/room/Room.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <tuple>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/controller/KelporaPlaySceneController.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/pb/PBManager.h"
#include "module/sdk/scenestack/SceneStack.h"

namespace {

struct PartRow {
  std::type_index type;
  std::string_view name;
  Room::MakePart make;
  RoomLayer layer;
  Room::InZone inZone;
};

std::vector<PartRow>& partRows() {
  static std::vector<PartRow> rows;
  return rows;
}

using HandlerMap = std::multimap<std::string_view, Room::Handler>;
HandlerMap& handlerMap() {
  static HandlerMap handlers;
  return handlers;
}

SeatRecord* seatIn(Room& room, const Value& message) {
  return message.has("seat") ? room.seat(int(message["seat"].toInt())) : nullptr;
}

}  // namespace

bool Room::addPart(std::type_index type, std::string_view name, MakePart make, RoomLayer layer,
                   InZone inZone) {
  partRows().push_back({type, name, std::move(make), layer, std::move(inZone)});
  return true;
}

Room::Room(KelporaPlaySceneController& controller)
    : VQMatchView(controller),
      roomData(controller.getGameData()),
      zone(tables().zones[roomData.zone]),
      fieldView(roomData.fieldViewFor(getContentSize().height)) {
  roomData.recentCatches.clear();  // what the server sends again is no duplicate
  // On a low screen the field keeps its size, but its top and bottom are cut off.
  Node& field = addChild(make<Node>());
  field.setPosition(0, fieldView.offsetY());
  auto& rows = partRows();
  std::ranges::sort(rows, {}, [](const PartRow& row) { return std::tie(row.layer, row.name); });
  for (const PartRow& row : rows) {
    if (row.inZone && !row.inZone(zone)) continue;
    Node& parent = row.layer < RoomLayer::Menu ? field : *this;
    parts_[row.type] = &parent.addChild(row.make(*this), int(row.layer), row.name);
  }
  // Lobby windows that are open over the room change the player's gold, too.
  data().player.changed.connect(this, [this](int id) {
    if (id == Grow::GOLD && ownSeat()) seatChanged(*ownSeat());
  });
  scheduleUpdate([this](double seconds) { clock.advanceBy(seconds); });
  sounds().playBg(zone.music);
}

Node* Room::findPart(std::type_index type) const {
  const auto found = parts_.find(type);
  return found == parts_.end() ? nullptr : found->second;
}

Room* Room::current() {
  const auto* top = dynamic_cast<PlaySceneController*>(sceneStack().getTop());
  return top ? dynamic_cast<Room*>(top->getCurrentView()) : nullptr;
}

// Called only if no window covers the room.
void Room::onBackPressed() {
  HeldWeapons& weapons = *part<HeldWeapons>();
  if (weapons.aimed() != HeldWeapons::AimKind::Nothing) return weapons.stopAiming();
  showPopup("leavegame");
}

// --- Seats ---

void Room::requestSeat() { controller().verify(true); }

void Room::setGold(SeatRecord& seat, int64_t gold) {
  if (seat.isSelf) return data().player.setGold(gold);
  seat.purse().setTotal(gold);
  seatChanged(seat);
}

void Room::addGold(SeatRecord& seat, int64_t change) {
  if (seat.isSelf) return data().player.addGrow(Grow::GOLD, change);
  seat.purse().add(change, pbManager().requestTime());
  seatChanged(seat);
}

// --- State ---

void Room::clear() {
  awaitsState_ = true;
  roomData.recentCatches.clear();
  cleared();
}

void Room::begin(double seconds) {
  constexpr double kMaxStateAgeSeconds = 30;  // for a state that is sent again
  const bool wasAwaited = std::exchange(awaitsState_, false);
  if (wasAwaited) cleared();
  if (wasAwaited || seconds < clock.now() - kMaxStateAgeSeconds)
    clock.set(seconds);
  else
    clock.sync(seconds * 1000, kMaxStateAgeSeconds);
  if (std::exchange(hasMissedFish_, false)) cmd("kvor_sync");
}

// --- Server messages ---

Room::Handler::Handler(std::string_view message, When when, SeatAct act)
    : Handler(message, when, [act = std::move(act)](Room& room, const Value& record) {
        if (SeatRecord* seat = room.updateSeat(record)) act(room, *seat, record);
      }) {}

bool Room::addHandlers(std::initializer_list<Handler> rows) {
  for (const Handler& row : rows) handlerMap().emplace(row.message, row);
  return true;
}

std::vector<std::string_view> Room::handledMessages() {
  const auto names = std::views::keys(handlerMap());
  return {names.begin(), names.end()};
}

SeatRecord* Room::updateSeat(const Value& message) {
  SeatRecord* seat = seatIn(*this, message);
  if (seat && message.has("gold")) setGold(*seat, message["gold"].toInt());
  return seat;
}

void Room::handleMsg(const Message& message) {
  const auto [first, last] = handlerMap().equal_range(message.name);
  for (auto row = first; row != last; ++row)
    if (row->second.when == Always || !awaitsState_) {
      guarded([&] { row->second.act(*this, message.data); });
    } else {
      updateSeat(message.data);  // its gold total is valid anyway
      hasMissedFish_ |= message.name.starts_with("kvor_create_");
    }
  // A gold total includes the win that its own message reports. So a win in a later message isn't
  // part of this total. Shots are different: they report no win, so if their total has grown, the
  // message about that win is still to come.
  const bool isShot = message.name.ends_with("_create");
  SeatRecord* seat = !isShot && message.data.has("gold") ? seatIn(*this, message.data) : nullptr;
  if (seat) seat->purse().excludeFromAdd();
}
