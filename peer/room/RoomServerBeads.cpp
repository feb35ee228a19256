// The secret sea: its beads pay for rewards, wishes and other items, and its daily tasks give wish
// coins.
#include <algorithm>
#include <cmath>

#include "engine/core/Text.h"
#include "peer/room/ItemExchange.h"

namespace {

using Seat = RoomServer::Seat;

// The order matters to priceInBeads: it spends the kinds from first to last, and the first kind
// also carries the shortfall when the player has too few.
constexpr const char* kSpiritBeads[] = {"Shui_LingZhu", "Huo_LingZhu", "Feng_LingZhu",
                                        "Lei_LingZhu", "Tu_LingZhu"};

// Two parallel lists, since the messages send ids and counts as separate fields. Entry i of one
// belongs to entry i of the other, so grow them together through add.
struct ItemAmounts {
  Value ids = Value::list(), counts = Value::list();
  void add(const Value& id, int64_t count) {
    ids.push(id);
    counts.push(count);
  }
};

// Exchanges the price for the prizes, and sends a reply that lists both.
bool exchangeAndReply(RoomServer& room, const Seat& seat, std::string_view replyMessage,
                      const ItemAmounts& price, const ItemAmounts& prizes, Value reply) {
  // Result code for a price that the inventory can't cover; 0 stands for success.
  constexpr int kCannotPayCode = 1;
  ItemChanges changes;
  // Puts both lists into one set of changes, prices as negative amounts and prizes as positive
  // ones. A price of 3 and a prize of 1 become -3 and +1.
  for (const auto& [amounts, sign] : {std::pair{&price, -1}, {&prizes, 1}})
    for (size_t i = 0; i < amounts->ids.size(); ++i)
      changes.emplace_back(amounts->ids[i].toInt(), sign * amounts->counts[i].toInt());
  // The false result tells callers that nothing was bought, so they can skip saving their facts.
  // The refusal is already sent by then.
  if (!exchangeItems(room.inventory(seat), changes))
    return room.send(seat, replyMessage, {{"resultId", kCannotPayCode}}), false;
  reply.set("resultId", 0);
  // Rewards that cost nothing, such as those of the daily tasks, pass an empty price, and their
  // reply then has no consume fields.
  if (!price.ids.empty())
    reply.merge({{"consumeGrowId", price.ids}, {"consumeGrowValue", price.counts}});
  room.sendWithTotals(seat, replyMessage, reply);
  return true;
}

// Gives the fixed awards from the reply file plus one randomly chosen extra. The price comes from
// the same file, and the reply repeats the prizes under the field names of this message.
void claimSpiritPower(RoomServer& room, Seat& seat, const Value&) {
  const Value info = room.repliesFromFile("spirit_power_info")["SPIRIT_POWER_INFO_ACKC"];
  ItemAmounts prizes{info["awardGrowId"], info["awardGrowValue"]};
  // The cast cuts off the fraction, and the bound below the list's size keeps the index inside it.
  // With 3 extras the bound is 2.9, which gives 0, 1 or 2. The same index must pick both the id
  // and the count.
  const auto extraIndex = size_t(room.randomBetween(0, double(info["extraGrowId"].size()) - 0.1));
  prizes.add(info["extraGrowId"][extraIndex], info["extraGrowValue"][extraIndex].toInt());
  exchangeAndReply(room, seat, "SPIRIT_POWER_AWARD_ACKC",
                   {info["consumeGrowId"], info["consumeGrowValue"]}, prizes,
                   {{"addGrowId", prizes.ids}, {"addGrowValue", prizes.counts}});
}

// `count` spirit beads, of any kinds that the player has. If he has too few, the price is more than
// he can pay.
ItemAmounts priceInBeads(RoomServer& room, const Seat& seat, int64_t count) {
  ItemAmounts price;
  for (const char* bead : kSpiritBeads) {
    // Takes as many of this kind as are still needed. For 3 beads, a player with 1 of the first
    // kind, none of the second and 5 of the third pays 1 and 2; after that count is 0 and the
    // other kinds add nothing.
    const int64_t usedBeads = std::min(count, room.inventory(seat)[idOf(bead)]);
    if (usedBeads > 0) price.add(idOf(bead), usedBeads);
    count -= usedBeads;
  }
  // Asks for more of the first kind than the player owns, so that the exchange fails. If 5 are
  // needed and he has 2 of the first kind and 1 of another, 2 are still open, and this entry asks
  // for 2 + 2 = 4 of a bead he has 2 of.
  if (count > 0)
    price.add(idOf(kSpiritBeads[0]), count + room.inventory(seat)[idOf(kSpiritBeads[0])]);
  return price;
}

// Each wish wins a prize and lights one of five lamps. The lamp gives an extra prize, and another
// one if all are lit now.
void makeWishes(RoomServer& room, Seat& seat, const Value& request) {
  const Value info = room.repliesFromFile("nuwa_wish_info")["NUWA_WISH_INFO_ACKC"];
  // Entry 0 is the prize for lighting all lamps, entry 1 for a lamp that was dark, and entry 2 for
  // one that was already lit.
  const Value &extraIds = info["extraGrowId"], &extraCounts = info["extraGrowValue"];
  Value lampStates = info["wishValue"], results = Value::list();
  // Wish prizes are also kept apart from the extras because the reply lists them in fields of
  // their own, while the exchange needs the whole sum.
  ItemAmounts allPrizes, wishPrizes;
  // Records an extra prize twice: in this wish's result for the client, and in allPrizes for the
  // inventory.
  const auto addExtraPrize = [&](Value& result, size_t index, const char* idField,
                                 const char* countField) {
    result.merge({{idField, extraIds[index]}, {countField, extraCounts[index]}});
    allPrizes.add(extraIds[index], extraCounts[index].toInt());
  };
  for (int64_t i = 0; i < request["times"].toInt(); ++i) {
    const auto prizeIndex =
        size_t(room.randomBetween(0, double(info["wishAwardGrowId"].size()) - 0.1));
    wishPrizes.add(info["wishAwardGrowId"][prizeIndex],
                   info["wishAwardGrowValue"][prizeIndex].toInt());
    // The random value or the "lamp" fact counts lamps from 1, while lampStates counts from 0. The
    // client gets the number from 1 again as lightId.
    const auto lampIndex = size_t(room.randomOrFact("lamp", 5) - 1);
    Value result{{"lightId", lampIndex + 1}};
    // This must look at the lamp before it is lit below, or each wish would count as a repetition.
    // The spelling of the field names is part of the message.
    lampStates[lampIndex] == 0
        ? addExtraPrize(result, 1, "firstGrowId", "firstGrowVlaue")
        : addExtraPrize(result, 2, "repetitionGrowId", "repetitionGrowVlaue");
    lampStates.at(lampIndex) = 1;
    // With lamps 1, 1, 0, 1, 1, a wish for the third gives the prize for a dark lamp and also this
    // one. The lamps go dark at once, so further wishes of the same request start a new round.
    if (!lampStates.contains(0)) {
      addExtraPrize(result, 0, "allGrowId", "allGrowVlaue");
      for (size_t lamp = 0; lamp < lampStates.size(); ++lamp) lampStates.at(lamp) = 0;
    }
    results.push(result);
  }
  for (size_t i = 0; i < wishPrizes.ids.size(); ++i)
    allPrizes.add(wishPrizes.ids[i], wishPrizes.counts[i].toInt());
  ItemAmounts holyBeadPrice;
  holyBeadPrice.add(idOf("Sheng_LingZhu"), 1);
  const bool paysWithHolyBead = request["wishType"] == 2;
  if (!exchangeAndReply(
          room, seat, "NUWA_WISH_AWARD_ACKC",
          paysWithHolyBead ? holyBeadPrice : priceInBeads(room, seat, request["times"].toInt()),
          allPrizes,
          {{"wishId", info["wishId"]},
           {"wishValue", lampStates},
           {"wishAwards", results},
           {"wishGrowId", wishPrizes.ids},
           {"wishGrowValue", wishPrizes.counts}}))
    return;
  // The lamps are saved only after the payment, so a refused request leaves the stored round as it
  // was. The facts are named lamp1, lamp2 and so on, one above the list index.
  for (size_t lamp = 0; lamp < lampStates.size(); ++lamp)
    room.setFact("lamp" + std::to_string(lamp + 1), lampStates[lamp]);
  // A request for several wishes counts as that many for the lobby's tasks.
  for (size_t i = 0; i < results.size(); ++i) room.countForLobbyTasks(seat, {"wish"});
}

void fuseBeads(RoomServer& room, Seat& seat, const Value& request) {
  ItemAmounts price, prizes;
  int64_t beadCount = 0;
  // The request lists the beads as text, with ";" between the kinds and "," between id and count.
  // "11,3;12,2" is 3 of item 11 and 2 of item 12, together 5 beads, for one fused bead. Parts
  // without exactly two fields are skipped.
  for (const std::string& item : split(request["consume"].toText(), ";")) {
    const auto idAndCount = split(item, ",");
    if (idAndCount.size() != 2) continue;
    price.add(int64_t(toNumber(idAndCount[0])), int64_t(toNumber(idAndCount[1])));
    beadCount += int64_t(toNumber(idAndCount[1]));
  }
  prizes.add(idOf("Sheng_LingZhu"), beadCount / 5);
  exchangeAndReply(room, seat, "NUWA_SPIRIT_COMPOUND_ACKC", price, prizes,
                   {{"growId", prizes.ids}, {"growValue", prizes.counts}});
}

void exchangeBeads(RoomServer& room, Seat& seat, const Value& request) {
  constexpr int kLimitReachedCode = 4;
  const Value info =
      room.repliesFromFile("nuwa_spirit_exchange_info")["NUWA_SPIRIT_EXCHANGE_INFO_ACKC"];
  for (const Value& offer : info["infos"]) {
    if (offer["itemId"] != request["itemId"]) continue;
    const int64_t newUseCount = offer["useTimes"].toInt() + 1,
                  dailyLimit = offer["limitTimes"].toInt();
    // A negative limit means no limit. With a limit of 3, the third use passes and the fourth is
    // refused.
    if (dailyLimit >= 0 && newUseCount > dailyLimit)
      return room.send(seat, "NUWA_SPIRIT_EXCHANGE_ACKC", {{"resultId", kLimitReachedCode}});
    // The new count goes into the reply at once, but is stored only if the exchange succeeds, so a
    // refused attempt doesn't use up the limit.
    if (exchangeAndReply(room, seat, "NUWA_SPIRIT_EXCHANGE_ACKC",
                         {offer["consumeGrowIds"], offer["consumeValues"]},
                         {offer["awardGrowIds"], offer["awardValues"]},
                         {{"itemId", offer["itemId"]},
                          {"useTimes", newUseCount},
                          {"growId", offer["awardGrowIds"]},
                          {"growValue", offer["awardValues"]}}))
      room.setDailyFact("beadOffer" + offer["itemId"].toText(), newUseCount);
  }
}

// The constant exists for its initializer, which registers the handlers by request name during
// static initialization. A new request needs an entry here.
const bool areHandlersRegistered =
    RoomServer::registerHandlers({{"spirit_power_award", claimSpiritPower},
                                  {"nuwa_wish_award", makeWishes},
                                  {"nuwa_spirit_compound", fuseBeads},
                                  {"nuwa_spirit_exchange", exchangeBeads}});

// --- The tasks of the day ---

Value dailyTaskInfo(const RoomServer& room) {
  return room.repliesFromFile("nuwa_task_info")["NUWA_TASK_INFO_ACKC"];
}

void claimTask(RoomServer& room, Seat& seat, const Value& request) {
  constexpr int kWishCoinsPerTask = 20;
  const Value info = dailyTaskInfo(room);
  for (const Value& task : info["taskInfo"]) {
    // Skips other tasks and those that are unfinished or already claimed, so that all of these
    // cases end in the refusal after the loop.
    if (task["taskId"] != request["taskId"] || !task["isComplete"].toBool() ||
        task["alreadyGetAward"].toBool())
      continue;
    const int64_t wishCoins = info["curWishCoin"].toInt() + kWishCoinsPerTask;
    // The price is empty, so this exchange only adds items. The reply carries the new coin total:
    // 40 coins become 60.
    exchangeAndReply(room, seat, "NUWA_TASK_AWARD_ACKC", {}, {task["growId"], task["growValue"]},
                     {{"taskIds", Value::list({task["taskId"]})},
                      {"curWishCoin", wishCoins},
                      {"growId", task["growId"]},
                      {"growValue", task["growValue"]}});
    // Marks the task as claimed and stores the coins as a total, not as an increase.
    room.setDailyFact("nuwaTask" + task["taskId"].toText(), true);
    return room.setDailyFact("wishCoins", wishCoins);
  }
  room.send(seat, "NUWA_TASK_AWARD_ACKC", {{"resultId", 5}});
}

void claimStageRewards(RoomServer& room, Seat& seat, const Value&) {
  const Value info = dailyTaskInfo(room);
  // Holds all stages reached so far, including those paid out earlier, because the list replaces
  // the stored one at the end.
  Value reachedStages = Value::list();
  ItemAmounts prizes;
  const bool isVip = room.inventory(seat)[idOf("VIP")] > 0;
  for (const Value& stage : info["taskTotalInfo"]) {
    if (stage["wishSum"].toInt() > info["curWishCoin"].toInt()) continue;
    // VIP players get the ratio only for stages that allow it. A ratio of 1.5 on a reward of 5
    // gives 7.5, which is rounded to 8.
    const double rewardFactor =
        isVip && stage["vipAddition"].toBool() ? info["vipRatio"].toDouble() : 1;
    // Only stages not yet received add a prize. With 60 coins, stages at 20, 60 and 100, and 20
    // already received, the prize is that of stage 60, but the list holds 20 and 60.
    if (!info["receiveWishSum"].contains(stage["wishSum"]))
      prizes.add(stage["growId"], std::llround(rewardFactor * stage["growVlaue"].toDouble()));
    reachedStages.push(stage["wishSum"]);
  }
  exchangeAndReply(
      room, seat, "NUWA_TASK_TOTAL_AWARD_ACKC", {}, prizes,
      {{"wishSums", reachedStages}, {"growId", prizes.ids}, {"growValue", prizes.counts}});
  room.setDailyFact("wishStages", reachedStages);
}

const bool areTaskHandlersRegistered = RoomServer::registerHandlers(
    {{"nuwa_task_award", claimTask}, {"nuwa_task_total_award", claimStageRewards}});

}  // namespace
