// The secret sea: its beads pay for rewards, wishes and other items, and its daily tasks give wish
// coins.
#include <algorithm>
#include <cmath>

#include "engine/core/Text.h"
#include "peer/room/ItemExchange.h"

namespace {

using Seat = RoomServer::Seat;

constexpr const char* kSmallBeads[] = {"Shui_LingZhu", "Huo_LingZhu", "Feng_LingZhu", "Lei_LingZhu",
                                       "Tu_LingZhu"};

struct Amounts {
  Value ids = Value::list(), counts = Value::list();
  void add(const Value& id, int64_t count) {
    ids.push(id);
    counts.push(count);
  }
};

// Exchanges the price for the prizes, and sends a reply that lists both.
bool exchangeAndReply(RoomServer& room, const Seat& seat, std::string_view message,
                      const Amounts& price, const Amounts& won, Value reply) {
  constexpr int kTooFew = 1;
  Changes changes;
  for (const auto& [amounts, sign] : {std::pair{&price, -1}, {&won, 1}})
    for (size_t i = 0; i < amounts->ids.size(); ++i)
      changes.emplace_back(amounts->ids[i].toInt(), sign * amounts->counts[i].toInt());
  if (!exchangeItems(room.inventory(seat), changes))
    return room.send(seat, message, {{"resultId", kTooFew}}), false;
  reply.set("resultId", 0);
  if (!price.ids.empty())
    reply.merge({{"consumeGrowId", price.ids}, {"consumeGrowValue", price.counts}});
  room.sendWithTotals(seat, message, reply);
  return true;
}

void claimPower(RoomServer& room, Seat& seat, const Value&) {
  const Value info = room.repliesFromFile("spirit_power_info")["SPIRIT_POWER_INFO_ACKC"];
  Amounts won{info["awardGrowId"], info["awardGrowValue"]};
  const auto extraIndex = size_t(room.randomBetween(0, double(info["extraGrowId"].size()) - 0.1));
  won.add(info["extraGrowId"][extraIndex], info["extraGrowValue"][extraIndex].toInt());
  exchangeAndReply(room, seat, "SPIRIT_POWER_AWARD_ACKC",
                   {info["consumeGrowId"], info["consumeGrowValue"]}, won,
                   {{"addGrowId", won.ids}, {"addGrowValue", won.counts}});
}

// So many small beads, of any kind that the player has. If he has too few, the price is more than
// he can pay.
Amounts priceInBeads(RoomServer& room, const Seat& seat, int64_t count) {
  Amounts price;
  for (const char* bead : kSmallBeads) {
    const int64_t usedBeads = std::min(count, room.inventory(seat)[idOf(bead)]);
    if (usedBeads > 0) price.add(idOf(bead), usedBeads);
    count -= usedBeads;
  }
  if (count > 0)
    price.add(idOf(kSmallBeads[0]), count + room.inventory(seat)[idOf(kSmallBeads[0])]);
  return price;
}

void wish(RoomServer& room, Seat& seat, const Value& request) {
  const Value info = room.repliesFromFile("nuwa_wish_info")["NUWA_WISH_INFO_ACKC"];
  const Value &extras = info["extraGrowId"], &counts = info["extraGrowValue"];
  Value lamps = info["wishValue"], results = Value::list();
  Amounts won, prizes;
  const auto addExtra = [&](Value& result, size_t index, const char* idField,
                            const char* countField) {
    result.merge({{idField, extras[index]}, {countField, counts[index]}});
    won.add(extras[index], counts[index].toInt());
  };
  for (int64_t i = 0; i < request["times"].toInt(); ++i) {
    const auto prizeIndex =
        size_t(room.randomBetween(0, double(info["wishAwardGrowId"].size()) - 0.1));
    prizes.add(info["wishAwardGrowId"][prizeIndex], info["wishAwardGrowValue"][prizeIndex].toInt());
    const auto lampIndex = size_t(room.randomOrFact("lamp", 5) - 1);
    Value result{{"lightId", lampIndex + 1}};
    lamps[lampIndex] == 0 ? addExtra(result, 1, "firstGrowId", "firstGrowVlaue")
                          : addExtra(result, 2, "repetitionGrowId", "repetitionGrowVlaue");
    lamps.at(lampIndex) = 1;
    if (!lamps.contains(0)) {
      addExtra(result, 0, "allGrowId", "allGrowVlaue");
      for (size_t lamp = 0; lamp < lamps.size(); ++lamp) lamps.at(lamp) = 0;
    }
    results.push(result);
  }
  for (size_t i = 0; i < prizes.ids.size(); ++i) won.add(prizes.ids[i], prizes.counts[i].toInt());
  Amounts holyBead;
  holyBead.add(idOf("Sheng_LingZhu"), 1);
  const bool paysHolyBead = request["wishType"] == 2;
  if (!exchangeAndReply(
          room, seat, "NUWA_WISH_AWARD_ACKC",
          paysHolyBead ? holyBead : priceInBeads(room, seat, request["times"].toInt()), won,
          {{"wishId", info["wishId"]},
           {"wishValue", lamps},
           {"wishAwards", results},
           {"wishGrowId", prizes.ids},
           {"wishGrowValue", prizes.counts}}))
    return;
  for (size_t lamp = 0; lamp < lamps.size(); ++lamp)
    room.setFact("lamp" + std::to_string(lamp + 1), lamps[lamp]);
}

void fuse(RoomServer& room, Seat& seat, const Value& request) {
  Amounts price, won;
  int64_t beadCount = 0;
  for (const std::string& item : split(request["consume"].toText(), ";")) {
    const auto parts = split(item, ",");
    if (parts.size() != 2) continue;
    price.add(int64_t(toNumber(parts[0])), int64_t(toNumber(parts[1])));
    beadCount += int64_t(toNumber(parts[1]));
  }
  won.add(idOf("Sheng_LingZhu"), beadCount / 5);
  exchangeAndReply(room, seat, "NUWA_SPIRIT_COMPOUND_ACKC", price, won,
                   {{"growId", won.ids}, {"growValue", won.counts}});
}

void exchange(RoomServer& room, Seat& seat, const Value& request) {
  const Value info =
      room.repliesFromFile("nuwa_spirit_exchange_info")["NUWA_SPIRIT_EXCHANGE_INFO_ACKC"];
  for (const Value& offer : info["infos"]) {
    if (offer["itemId"] != request["itemId"]) continue;
    const int64_t usedTimes = offer["useTimes"].toInt() + 1;
    if (exchangeAndReply(room, seat, "NUWA_SPIRIT_EXCHANGE_ACKC",
                         {offer["consumeGrowIds"], offer["consumeValues"]},
                         {offer["awardGrowIds"], offer["awardValues"]},
                         {{"itemId", offer["itemId"]},
                          {"useTimes", usedTimes},
                          {"growId", offer["awardGrowIds"]},
                          {"growValue", offer["awardValues"]}}))
      room.setFact("beadOffer" + offer["itemId"].toText(), usedTimes);
  }
}

const bool beads = RoomServer::registerHandlers({{"spirit_power_award", claimPower},
                                                 {"nuwa_wish_award", wish},
                                                 {"nuwa_spirit_compound", fuse},
                                                 {"nuwa_spirit_exchange", exchange}});

// --- The tasks of the day ---

Value taskInfo(const RoomServer& room) {
  return room.repliesFromFile("nuwa_task_info")["NUWA_TASK_INFO_ACKC"];
}

void claimTask(RoomServer& room, Seat& seat, const Value& request) {
  constexpr int kCoinsPerTask = 20;
  const Value info = taskInfo(room);
  for (const Value& task : info["taskInfo"]) {
    if (task["taskId"] != request["taskId"]) continue;
    const int64_t coins = info["curWishCoin"].toInt() + kCoinsPerTask;
    exchangeAndReply(room, seat, "NUWA_TASK_AWARD_ACKC", {}, {task["growId"], task["growValue"]},
                     {{"taskIds", Value::list({task["taskId"]})},
                      {"curWishCoin", coins},
                      {"growId", task["growId"]},
                      {"growValue", task["growValue"]}});
    room.setFact("nuwaTask" + task["taskId"].toText(), true);
    room.setFact("wishCoins", coins);
  }
}

void claimStages(RoomServer& room, Seat& seat, const Value&) {
  const Value info = taskInfo(room);
  Value stages = Value::list();
  Amounts won;
  const bool isVip = room.inventory(seat)[idOf("VIP")] > 0;
  for (const Value& stage : info["taskTotalInfo"]) {
    if (stage["wishSum"].toInt() > info["curWishCoin"].toInt()) continue;
    const double ratio = isVip && stage["vipAddition"].toBool() ? info["vipRatio"].toDouble() : 1;
    if (!info["receiveWishSum"].contains(stage["wishSum"]))
      won.add(stage["growId"], std::llround(ratio * stage["growVlaue"].toDouble()));
    stages.push(stage["wishSum"]);
  }
  exchangeAndReply(room, seat, "NUWA_TASK_TOTAL_AWARD_ACKC", {}, won,
                   {{"wishSums", stages}, {"growId", won.ids}, {"growValue", won.counts}});
  room.setFact("wishStages", stages);
}

const bool wishTasks = RoomServer::registerHandlers(
    {{"nuwa_task_award", claimTask}, {"nuwa_task_total_award", claimStages}});

}  // namespace
