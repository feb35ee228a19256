#include "peer/room/RoomServers.h"

#include <algorithm>

#include "peer/room/RoomServer.h"

RoomServers::RoomServers(GameServer& server) : server_(server) {
  for (const auto& [name, handler] : RoomServer::handlers())
    server.handlers.emplace(name, [this, handler](const Value& request, Value replies) {
      const int64_t player = server_.player();
      RoomServer* room = roomOf(player);
      if (!room) return replies;
      handler(*room, *room->seatOf(player), request);
      return Value::record();
    });
  server.handlers["enter_game_verify"] = [this](const Value& request, Value replies) {
    return request["gameId"] == kGameId ? enter(request, std::move(replies)) : replies;
  };
  server.handlers["exit_game"] = [this](const Value&, Value replies) {
    const int64_t player = server_.player();
    if (RoomServer* room = roomOf(player)) room->leave(*room->seatOf(player));
    return replies;
  };
  server.onDisconnected = [this](int client) { handleDisconnection(client); };
}

RoomServers::~RoomServers() = default;

void RoomServers::poll() {
  for (RoomServer& room : rooms_) room.poll();
  rooms_.remove_if([](RoomServer& room) { return !room.firstPlayer(); });
}

RoomServer* RoomServers::anyRoom() { return rooms_.empty() ? nullptr : &rooms_.front(); }

RoomServer* RoomServers::roomOf(int64_t player) {
  const auto found =
      std::ranges::find_if(rooms_, [&](RoomServer& room) { return room.seatOf(player); });
  return found == rooms_.end() ? nullptr : &*found;
}

Value RoomServers::enter(const Value& request, Value replies) {
  const int zone = int(request["zoneId"].toInt());
  const int64_t player = server_.player();
  Value& reply = replies.at("ENTER_GAME_VERIFY_ACKC");
  if (!reply["result"].toBool()) return replies;
  if (RoomServer* previousRoom = roomOf(player); previousRoom && previousRoom->zone != zone)
    previousRoom->leave(*previousRoom->seatOf(player));
  auto found = std::ranges::find(rooms_, zone, &RoomServer::zone);
  if (found == rooms_.end()) found = rooms_.emplace(found, server_, zone);
  RoomServer& room = *found;
  RoomServer::Seat* seat = room.maxCannonLevel() ? room.enter(player, server_.client()) : nullptr;
  reply.set("result", seat != nullptr);
  if (seat) room.after(0, [&room, seat] { room.welcome(*seat); });  // after this reply
  return replies;
}

void RoomServers::handleDisconnection(int client) {
  for (RoomServer& room : rooms_)
    for (RoomServer::Seat& seat : room.seats)
      if (seat.client == client) {
        seat.client = 0;
        seat.pending.set("connectionLost", room.age());
        room.after(60, seat, [&room, &seat, lostAt = room.age()] {
          if (!seat.client && seat.pending["connectionLost"] == lostAt) room.leave(seat);
        });
      }
}
