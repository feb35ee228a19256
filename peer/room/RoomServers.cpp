/*
 * Connects the requests that reach the game server with the rooms. The constructor installs
 * handlers that find the asking player's room and let it answer; without a room the replies from
 * the file are sent. Entering creates a room on demand, and poll() removes those without players,
 * so it must be called regularly.
 */
#include "peer/room/RoomServers.h"

#include <algorithm>

#include "peer/room/RoomServer.h"

RoomServers::RoomServers(GameServer& server) : server_(server) {
  for (const auto& [name, handler] : RoomServer::handlers())
    server.handlers.emplace(name, [this, handler](const Value& request, Value repliesFromFile) {
      const int64_t player = server_.playerId();
      RoomServer* room = roomOf(player);
      if (!room) return repliesFromFile;
      handler(*room, *room->seatOf(player), request);
      // The room's handler sends its own messages, so the server gets an empty record and adds
      // nothing.
      return Value::record();
    });
  server.handlers["enter_game_verify"] = [this](const Value& request, Value repliesFromFile) {
    return request["gameId"] == kGameId ? enter(request, std::move(repliesFromFile))
                                        : repliesFromFile;
  };
  server.handlers["exit_game"] = [this](const Value&, Value repliesFromFile) {
    const int64_t player = server_.playerId();
    if (RoomServer* room = roomOf(player)) room->leave(*room->seatOf(player));
    return repliesFromFile;
  };
  server.onDisconnected = [this](int clientId) { handleDisconnection(clientId); };
}

// Defined here because RoomServer is an incomplete type in the header.
RoomServers::~RoomServers() = default;

void RoomServers::poll() {
  for (RoomServer& room : rooms_) room.poll();
  // Rooms are removed here and not on leaving, when a handler may still be using them.
  rooms_.remove_if([](RoomServer& room) { return !room.firstPlayerSeat(); });
}

RoomServer* RoomServers::anyRoom() { return rooms_.empty() ? nullptr : &rooms_.front(); }

RoomServer* RoomServers::roomOf(int64_t player) {
  const auto found =
      std::ranges::find_if(rooms_, [&](RoomServer& room) { return room.seatOf(player); });
  return found == rooms_.end() ? nullptr : &*found;
}

Value RoomServers::enter(const Value& request, Value repliesFromFile) {
  const int zone = int(request["zoneId"].toInt());
  const int64_t player = server_.playerId();
  Value& reply = repliesFromFile.at("ENTER_GAME_VERIFY_ACKC");
  if (!reply["result"].toBool()) return repliesFromFile;
  if (RoomServer* previousRoom = roomOf(player); previousRoom && previousRoom->zone != zone)
    previousRoom->leave(*previousRoom->seatOf(player));
  auto found = std::ranges::find(rooms_, zone, &RoomServer::zone);
  // A list keeps its elements in place, so the references that timers hold to other rooms stay
  // valid.
  if (found == rooms_.end()) found = rooms_.emplace(found, server_, zone);
  RoomServer& room = *found;
  RoomServer::Seat* seat = room.maxCannonLevel() ? room.enter(player, server_.clientId()) : nullptr;
  reply.set("result", seat != nullptr);
  if (seat)  // after this reply
    room.after(0, *seat, [&room, seat] { room.sendEntryMessages(*seat); });
  return repliesFromFile;
}

void RoomServers::handleDisconnection(int clientId) {
  for (RoomServer& room : rooms_)
    for (RoomServer::Seat& seat : room.seats)
      if (seat.client == clientId) {
        seat.client = 0;
        seat.temporaryState.set("connectionLost", room.ageMillis());
        room.after(60, seat, [&room, &seat, lostAt = room.ageMillis()] {
          // If he came back and lost the connection again, the times differ and the older timer
          // does nothing. Lost at 10,000 and 40,000 ms, he leaves 60 seconds after the second
          // loss.
          if (!seat.client && seat.temporaryState["connectionLost"] == lostAt) room.leave(seat);
        });
      }
}
