/*
 * Takes the first word of a line to choose between catching a fish and a server command, and
 * passes the rest on. A server command changes the state of the test servers, or else its word is
 * taken as the name of a message to push. Before a message is pushed, its record is filled in for
 * one player and the items in it are entered in that player's inventory. Errors come back as text,
 * and "" means success.
 */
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
  // Without a space the whole line is the word and the rest becomes empty. "catch 12 3" gives
  // "catch" and leaves "12 3".
  const size_t space = std::min(line.find(' '), line.size());
  const std::string firstWord = line.substr(0, space);
  line = trim(line.substr(space));
  return firstWord;
}

// If the number is empty, returns the seat of the first player.
RoomServer::Seat* findSeat(TestServers& servers, const std::string& seatNumber) {
  RoomServer* room = servers.rooms.anyRoom();
  if (!room || seatNumber.empty()) return room ? room->firstPlayerSeat() : nullptr;
  // Seats count from 0, and the remainder keeps the index in range: with 4 seats, "5" means seat
  // 1.
  RoomServer::Seat& seat = room->seats[size_t(toNumber(seatNumber)) % room->seats.size()];
  return seat.player ? &seat : nullptr;
}

std::string pushAndUpdateInventory(TestServers& servers, const std::string& messageName,
                                   const Value& record, const std::string& seatNumber) {
  RoomServer::Seat* seat = findSeat(servers, seatNumber);
  // Only a seat that was asked for has to be taken. Without a number the message is still sent
  // when there is no room or player.
  if (!seat && !seatNumber.empty()) return "there is no player in this seat";
  // The values of the seat are merged in only to fill this record. The facts are put back
  // afterwards, so that they do not leak into later messages.
  const Value previousFacts = servers.game.playerFacts;
  if (seat) servers.game.playerFacts.merge(servers.rooms.anyRoom()->placeholderValues(*seat));
  const Value filledRecord = servers.game.fillPlaceholders(record);
  servers.game.playerFacts = previousFacts;
  if (const int64_t player = seat ? seat->player : servers.game.playerId()) {
    Inventory& inventory = servers.game.inventories[player];
    // The order matters: growList sets totals, prizes are added to them, and "gold" is a total
    // again that overrides both. A growList value of 100 and a prize of 20 of the same item leave
    // 120.
    for (const Value& item : filledRecord["growList"])
      inventory[int(item["growId"].toInt())] = item["value"].toInt();
    const bool givesItems = !messageName.ends_with("INFO_ACKC");  // those only list possible prizes
    for (const Value& item : givesItems ? wonItems(filledRecord) : Value::list())
      inventory[int(item["growId"].toInt())] += item["value"].toInt();
    if (filledRecord.has("gold")) inventory[idOf("GOLD")] = filledRecord["gold"].toInt();
  }
  servers.game.push(messageName, filledRecord);
  return "";
}

// Sends a message with its record. "to 2" at the end means that it is about seat 2.
std::string sendMessage(TestServers& servers, const std::string& messageName, std::string arguments,
                        const std::string& recordFolder) {
  std::string seatNumber;
  // A " to " with a closing brace after it belongs to the JSON text and is left alone. {"seat": 1}
  // to 2 is split, but {"text": "go to bed"} is not.
  if (const size_t suffixStart = arguments.rfind(" to ");
      suffixStart != arguments.npos && arguments.find('}', suffixStart) == arguments.npos) {
    seatNumber = arguments.substr(suffixStart + 4);
    arguments.erase(suffixStart);
  }
  const Value record = arguments.starts_with("{") ? parseJson(arguments, messageName)
                       : arguments.empty()        ? Value()
                                                  : files().readJson(recordFolder + arguments);
  if (!record) return "this is neither a command nor a message with a readable record";
  return pushAndUpdateInventory(servers, upper(messageName) + "_ACKC", record, seatNumber);
}

std::string runServerCommand(TestServers& servers, std::string rest,
                             const std::string& recordFolder) {
  const std::string command = takeWord(rest);
  if (command == "down") return servers.stop(), "";
  if (command == "up") return servers.start(), "";
  if (command == "lag") {
    // The range is in milliseconds and setLag() gets seconds: "100..300" becomes 0.1 and 0.3. A
    // single number is both the first and the last part, so it sets both ends.
    const auto lagMillis = split(rest, "..");
    return servers.game.setLag(toNumber(lagMillis[0]) / 1000, toNumber(lagMillis.back()) / 1000),
           "";
  }
  if (command == "mood") return servers.game.setMood(rest), "";
  // The value is JSON, so a text needs quotes. Unlike the seat's values in
  // pushAndUpdateInventory(), this fact stays set.
  if (command == "fact") {
    const std::string name = takeWord(rest);
    return servers.game.playerFacts.set(name, parseJson(rest, "the fact")), "";
  }
  if (RoomServer* room = servers.rooms.anyRoom(); room && command == "parade")
    return showAllVisuals(*room) ? "" : "there are no other players in the room";
  return sendMessage(servers, command, rest, recordFolder);
}

}  // namespace

std::string runCommand(TestServers& servers, const std::string& line,
                       const std::string& recordFolder) {
  std::string rest = line;
  const std::string command = takeWord(rest);
  if (command == "server") return runServerCommand(servers, rest, recordFolder);
  if (command != "catch") return "unknown command: use \"server\" or \"catch\"";
  // The kind comes first and the seat is optional: "catch 12 3" catches kind 12 for seat 3, and
  // "catch 12" does it for the first player.
  const int fishKindId = int(toNumber(takeWord(rest)));
  RoomServer::Seat* seat = findSeat(servers, rest);
  if (!seat) return "there is no player in this seat";
  // There is a room here, since findSeat() finds no seat without one.
  servers.rooms.anyRoom()->catchFishOfKind(*seat, fishKindId);
  return "";
}
