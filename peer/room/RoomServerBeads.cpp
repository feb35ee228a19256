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

struct Heaps {
  Value ids = Value::list(), counts = Value::list();
  void add(const Value& id, int64_t count) {
    ids.push(id);
    counts.push(count);
  }
};

// Exchanges the price for the prizes, and sends a reply that lists both.
bool settle(RoomServer& room, const Seat& seat, std::string_view message, const Heaps& price,
            const Heaps& won, Value reply) {
  constexpr int kTooFew = 1;
  Changes changes;
  for (const auto& [heaps, sign] : {std::pair{&price, -1}, {&won, 1}})
    for (size_t i = 0; i < heaps->ids.size(); ++i)
      changes.emplace_back(heaps->ids[i].toInt(), sign * heaps->counts[i].toInt());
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
  Heaps won{info["awardGrowId"], info["awardGrowValue"]};
  const auto extra = size_t(room.randomBetween(0, double(info["extraGrowId"].size()) - 0.1));
  won.add(info["extraGrowId"][extra], info["extraGrowValue"][extra].toInt());
  settle(room, seat, "SPIRIT_POWER_AWARD_ACKC", {info["consumeGrowId"], info["consumeGrowValue"]},
         won, {{"addGrowId", won.ids}, {"addGrowValue", won.counts}});
}

// So many small beads, of any kind that the player has. If he has too few, the price is more than
// he can pay.
Heaps anyBeads(RoomServer& room, const Seat& seat, int64_t count) {
  Heaps price;
  for (const char* bead : kSmallBeads) {
    const int64_t taken = std::min(count, room.inventory(seat)[idOf(bead)]);
    if (taken > 0) price.add(idOf(bead), taken);
    count -= taken;
  }
  if (count > 0)
    price.add(idOf(kSmallBeads[0]), count + room.inventory(seat)[idOf(kSmallBeads[0])]);
  return price;
}

void wish(RoomServer& room, Seat& seat, const Value& request) {
  const Value info = room.repliesFromFile("nuwa_wish_info")["NUWA_WISH_INFO_ACKC"];
  const Value &extras = info["extraGrowId"], &counts = info["extraGrowValue"];
  Value lamps = info["wishValue"], results = Value::list();
  Heaps won, prizes;
  const auto give = [&](Value& result, size_t extra, const char* id, const char* count) {
    result.merge({{id, extras[extra]}, {count, counts[extra]}});
    won.add(extras[extra], counts[extra].toInt());
  };
  for (int64_t i = 0; i < request["times"].toInt(); ++i) {
    const auto prize = size_t(room.randomBetween(0, double(info["wishAwardGrowId"].size()) - 0.1));
    prizes.add(info["wishAwardGrowId"][prize], info["wishAwardGrowValue"][prize].toInt());
    const auto lamp = size_t(room.randomOrFact("lamp", 5) - 1);
    Value result{{"lightId", lamp + 1}};
    lamps[lamp] == 0 ? give(result, 1, "firstGrowId", "firstGrowVlaue")
                     : give(result, 2, "repetitionGrowId", "repetitionGrowVlaue");
    lamps.at(lamp) = 1;
    if (!lamps.contains(0)) {
      give(result, 0, "allGrowId", "allGrowVlaue");
      for (size_t each = 0; each < lamps.size(); ++each) lamps.at(each) = 0;
    }
    results.push(result);
  }
  for (size_t i = 0; i < prizes.ids.size(); ++i) won.add(prizes.ids[i], prizes.counts[i].toInt());
  Heaps holy;
  holy.add(idOf("Sheng_LingZhu"), 1);
  const bool isHoly = request["wishType"] == 2;
  if (!settle(room, seat, "NUWA_WISH_AWARD_ACKC",
              isHoly ? holy : anyBeads(room, seat, request["times"].toInt()), won,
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
  Heaps price, won;
  int64_t beads = 0;
  for (const std::string& heap : split(request["consume"].toText(), ";")) {
    const auto parts = split(heap, ",");
    if (parts.size() != 2) continue;
    price.add(int64_t(toNumber(parts[0])), int64_t(toNumber(parts[1])));
    beads += int64_t(toNumber(parts[1]));
  }
  won.add(idOf("Sheng_LingZhu"), beads / 5);
  settle(room, seat, "NUWA_SPIRIT_COMPOUND_ACKC", price, won,
         {{"growId", won.ids}, {"growValue", won.counts}});
}

void exchange(RoomServer& room, Seat& seat, const Value& request) {
  const Value info =
      room.repliesFromFile("nuwa_spirit_exchange_info")["NUWA_SPIRIT_EXCHANGE_INFO_ACKC"];
  for (const Value& offer : info["infos"]) {
    if (offer["itemId"] != request["itemId"]) continue;
    const int64_t used = offer["useTimes"].toInt() + 1;
    if (settle(room, seat, "NUWA_SPIRIT_EXCHANGE_ACKC",
               {offer["consumeGrowIds"], offer["consumeValues"]},
               {offer["awardGrowIds"], offer["awardValues"]},
               {{"itemId", offer["itemId"]},
                {"useTimes", used},
                {"growId", offer["awardGrowIds"]},
                {"growValue", offer["awardValues"]}}))
      room.setFact("beadOffer" + offer["itemId"].toText(), used);
  }
}

const bool beads = RoomServer::registerHandlers({{"spirit_power_award", claimPower},
                                                 {"nuwa_wish_award", wish},
                                                 {"nuwa_spirit_compound", fuse},
                                                 {"nuwa_spirit_exchange", exchange}});

// --- The tasks of the day ---

Value tasks(const RoomServer& room) {
  return room.repliesFromFile("nuwa_task_info")["NUWA_TASK_INFO_ACKC"];
}

void claimTask(RoomServer& room, Seat& seat, const Value& request) {
  constexpr int kCoins = 20;
  const Value info = tasks(room);
  for (const Value& task : info["taskInfo"]) {
    if (task["taskId"] != request["taskId"]) continue;
    const int64_t coins = info["curWishCoin"].toInt() + kCoins;
    settle(room, seat, "NUWA_TASK_AWARD_ACKC", {}, {task["growId"], task["growValue"]},
           {{"taskIds", Value::list({task["taskId"]})},
            {"curWishCoin", coins},
            {"growId", task["growId"]},
            {"growValue", task["growValue"]}});
    room.setFact("nuwaTask" + task["taskId"].toText(), true);
    room.setFact("wishCoins", coins);
  }
}

void claimStages(RoomServer& room, Seat& seat, const Value&) {
  const Value info = tasks(room);
  Value stages = Value::list();
  Heaps won;
  const bool isMember = room.inventory(seat)[idOf("VIP")] > 0;
  for (const Value& stage : info["taskTotalInfo"]) {
    if (stage["wishSum"].toInt() > info["curWishCoin"].toInt()) continue;
    const double ratio =
        isMember && stage["vipAddition"].toBool() ? info["vipRatio"].toDouble() : 1;
    if (!info["receiveWishSum"].contains(stage["wishSum"]))
      won.add(stage["growId"], std::llround(ratio * stage["growVlaue"].toDouble()));
    stages.push(stage["wishSum"]);
  }
  settle(room, seat, "NUWA_TASK_TOTAL_AWARD_ACKC", {}, won,
         {{"wishSums", stages}, {"growId", won.ids}, {"growValue", won.counts}});
  room.setFact("wishStages", stages);
}

const bool wishTasks = RoomServer::registerHandlers(
    {{"nuwa_task_award", claimTask}, {"nuwa_task_total_award", claimStages}});

}  // namespace
