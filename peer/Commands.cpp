#include "peer/Commands.h"

#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/file/Json.h"
#include "module/public/script/utils/Items.h"
#include "peer/TestServers.h"
#include "peer/room/AllVisuals.h"
#include "peer/room/RoomServer.h"

namespace {

// Removes the first word from the line, and returns it.
std::string takeWord(std::string& line) {
  const size_t space = std::min(line.find(' '), line.size());
  const std::string firstWord = line.substr(0, space);
  line = trim(line.substr(space));
  return firstWord;
}

// If the number is empty, returns the seat of the first player.
RoomServer::Seat* findSeat(TestServers& peer, const std::string& seatNumber) {
  RoomServer* room = peer.rooms.anyRoom();
  if (!room || seatNumber.empty()) return room ? room->firstPlayer() : nullptr;
  RoomServer::Seat& seat = room->seats[size_t(toNumber(seatNumber)) % room->seats.size()];
  return seat.player ? &seat : nullptr;
}

std::string push(TestServers& peer, const std::string& message, const Value& record,
                 const std::string& seatNumber) {
  RoomServer::Seat* seat = findSeat(peer, seatNumber);
  if (!seat && !seatNumber.empty()) return "there is no player in this seat";
  const Value before = peer.game.facts;
  if (seat) peer.game.facts.merge(peer.rooms.anyRoom()->facts(*seat));
  const Value filled = peer.game.fillPlaceholders(record);
  peer.game.facts = before;
  if (const int64_t player = seat ? seat->player : peer.game.player()) {
    Inventory& inventory = peer.game.inventories[player];
    for (const Value& item : filled["growList"])
      inventory[int(item["growId"].toInt())] = item["value"].toInt();
    const bool gives = !message.ends_with("INFO_ACKC");  // those only list possible prizes
    for (const Value& item : gives ? wonItems(filled) : Value::list())
      inventory[int(item["growId"].toInt())] += item["value"].toInt();
    if (filled.has("gold")) inventory[idOf("GOLD")] = filled["gold"].toInt();
  }
  peer.game.push(message, filled);
  return "";
}

// Sends a message with its record. "to 2" at the end means that it is about seat 2.
std::string sendMessage(TestServers& peer, const std::string& name, std::string rest,
                        const std::string& folder) {
  std::string seat;
  if (const size_t seatStart = rest.rfind(" to ");
      seatStart != rest.npos && rest.find('}', seatStart) == rest.npos) {
    seat = rest.substr(seatStart + 4);
    rest.erase(seatStart);
  }
  const Value record = rest.starts_with("{") ? parseJson(rest, name)
                       : rest.empty()        ? Value()
                                             : files().readJson(folder + rest);
  if (!record) return "this is neither a command nor a message with a readable record";
  return push(peer, upper(name) + "_ACKC", record, seat);
}

std::string runServerCommand(TestServers& peer, std::string rest, const std::string& folder) {
  const std::string command = takeWord(rest);
  if (command == "down") return peer.stop(), "";
  if (command == "up") return peer.start(), "";
  if (command == "lag") {
    const auto limits = split(rest, "..");
    return peer.game.setLag(toNumber(limits[0]) / 1000, toNumber(limits.back()) / 1000), "";
  }
  if (command == "mood") return peer.game.setMood(rest), "";
  if (command == "fact") {
    const std::string name = takeWord(rest);
    return peer.game.facts.set(name, parseJson(rest, "the fact")), "";
  }
  if (RoomServer* room = peer.rooms.anyRoom(); room && command == "parade")
    return showAllVisuals(*room) ? "" : "there are no other players in the room";
  return sendMessage(peer, command, rest, folder);
}

}  // namespace

std::string runCommand(TestServers& peer, const std::string& line, const std::string& folder) {
  std::string rest = line;
  const std::string command = takeWord(rest);
  if (command == "server") return runServerCommand(peer, rest, folder);
  if (command != "catch") return "unknown command: use \"server\" or \"catch\"";
  const int kind = int(toNumber(takeWord(rest)));
  RoomServer::Seat* seat = findSeat(peer, rest);
  if (!seat) return "there is no player in this seat";
  peer.rooms.anyRoom()->catchKind(*seat, kind);
  return "";
}
