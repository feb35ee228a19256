/*
 * Polls the peer servers once per frame and lets a walk command them with "server" and "catch".
 * Words that aren't a built-in command name a message, whose record is read from a file, filled
 * with the current facts, applied to a seat's purse and then sent to the client.
 */
#include "src/StandIns.h"

#include "engine/core/Scheduler.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/file/Json.h"
#include "engine/walk/Visible.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/utils/Items.h"
#include "peer/room/Parade.h"
#include "peer/room/RoomServer.h"

StandIns::StandIns() {
  scheduler().everyFrame(this, [this](double) { peer_.poll(); });
}

void StandIns::addSteps(Walk& walk, const std::string& folder) {
  walk.addStep("server", [this, folder](const std::string& words) {
    return command(split(words, " "), folder);
  });
  walk.addStep("catch", [this](const std::string& words) -> std::string {
    const auto parts = split(words, " ");
    RoomServer::Seat* seat = seatCalled(parts.size() > 1 ? parts[1] : "");
    if (!seat) return "nobody sits there";
    peer_.rooms.open()->catchKind(*seat, int(toNumber(parts[0])));
    return "";
  });
}

std::string StandIns::command(const std::vector<std::string>& words, const std::string& folder) {
  const std::string &what = words[0], last = words.back();
  if (what == "down") return peer_.goDown(), "";
  if (what == "up") return peer_.comeUp(), "";
  if (what == "lag") {
    // In milliseconds: "100..300" gives 0.1 to 0.3 seconds, and a single "200" gives 0.2 for both
    // limits.
    const auto limits = split(last, "..");
    return peer_.game.setLag(toNumber(limits[0]) / 1000, toNumber(limits.back()) / 1000), "";
  }
  if (what == "mood") {
    std::string mood;
    for (const std::string& word : words) mood += word == what ? "" : word + " ";
    return peer_.game.setMood(mood), "";
  }
  if (what == "fact" && words.size() == 3)
    return peer_.game.facts.set(words[1], parseJson(last, "the fact")), "";
  if (RoomServer* room = peer_.rooms.open(); room && what == "parade")
    return parade(*room) ? "" : "no guests are there";
  const Value record = words.size() > 1 ? files().readJson(folder + words[1]) : Value();
  if (!record) return "no command, and no message with the file of its record";
  // Only a fourth word is taken as the number of a seat.
  return push(upper(what) + "_ACKC", record, words.size() == 4 ? last : "");
}

std::string StandIns::push(const std::string& message, const Value& record,
                           const std::string& number) {
  RoomServer::Seat* seat = seatCalled(number);
  // Without a number, a missing seat is fine: the message is sent, but no purse changes.
  if (!seat && !number.empty()) return "nobody sits there";
  // The facts of the seat are merged in only while this record is filled, then the earlier ones
  // return.
  const Value before = peer_.game.facts;
  if (seat) peer_.game.facts.merge(peer_.rooms.open()->facts(*seat));
  const Value filled = peer_.game.filled(record);
  peer_.game.facts = before;
  if (seat) {
    Counts& purse = peer_.rooms.open()->purse(*seat);
    // Amounts in "growList" replace the counts, and won items are added afterwards: 500 listed and
    // 20 won give 520. A "gold" field has the last word.
    for (const Value& item : filled["growList"])
      purse[int(item["growId"].toInt())] = item["value"].toInt();
    const bool gives = !message.ends_with("INFO_ACKC");  // which only tell of it
    for (const Value& item : gives ? wonItems(filled) : Value::list())
      purse[int(item["growId"].toInt())] += item["value"].toInt();
    if (filled.has("gold")) purse[idOf("GOLD")] = filled["gold"].toInt();
  }
  peer_.game.push(message, filled);
  return "";
}

RoomServer::Seat* StandIns::seatCalled(const std::string& number) {
  RoomServer* room = peer_.rooms.open();
  if (!room || number.empty()) return room ? room->played() : nullptr;
  // Numbers wrap around: with 4 seats, 5 means seat 1.
  RoomServer::Seat& seat = room->seats[size_t(toNumber(number)) % room->seats.size()];
  return seat.player ? &seat : nullptr;
}
