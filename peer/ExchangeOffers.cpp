#include "peer/ExchangeOffers.h"

#include <algorithm>
#include <limits>

#include "module/public/script/utils/Items.h"
#include "peer/GameServer.h"
#include "peer/Trades.h"

namespace {

constexpr int kAll = -1, kSign = 1001974;

Value inTokens(const Value& offer) {  // without a count: one
  Value costs = Value::list();
  for (size_t i = 0; i < offer["costGrowId"].size(); ++i)
    costs.push({{"growId", offer["costGrowId"][i]}, {"value", offer["costGrowValue"][i].toInt(1)}});
  return costs;
}

Value inGems(const Value& offer) {  // one offer for each kind, and a last one that needs all kinds
  constexpr int kFirst = 100301, kKinds = 4;
  const int64_t id = offer["id"].toInt();
  Value costs = Value::list();
  for (int kind = 0; kind < kKinds; ++kind)
    if (id == kind + 1 || id > kKinds)
      costs.push({{"growId", kFirst + kind}, {"value", offer["costGrowValue"][0]}});
  return costs;
}

Value inSigns(const Value& offer) {
  return Value::list({{{"growId", kSign}, {"value", offer["consume"]}}});
}

Value prizesOf(const Value& offer) {
  return offer.has("awardGrowId")
             ? itemsOf(offer["awardGrowId"], offer["awardGrowValue"])
             : Value::list({{{"growId", offer["growId"]}, {"value", offer["growValue"]}}});
}

struct Swap {
  const char *request, *info, *offers;
  const char *id, *limit, *taken;  // fields of an offer
  const char* fact;                // counts how often each offer was used
  Value (*costs)(const Value& offer);
  int tooFew, usedUp;  // codes of refusals
};
const Swap kSwaps[] = {{"active_dragon_treasure_exchage", "active_dragon_treasure", "exchageInfo",
                        "id", "", "", "gemOffer", inGems, 1, 1},
                       {"active_draw_lot_exchange", "active_draw_lot", "exchageInfo", "exchangeId",
                        "limitCount", "alreadyExchangeCount", "lots", inTokens, 1, 4},
                       {"active_egg_exchange", "active_egg_info", "exchageInfo", "id", "limitCount",
                        "exchangeCount", "eggOffer", inTokens, 3, 4},
                       {"active_flower_sign_exchange", "active_flower_sign_task_info", "gameInfo",
                        "itemId", "limitTimes", "exchangeTimes", "lotTimes", inSigns, 3, 6}};

Value replyTo(const GameServer& game, const char* info) {
  const Value known = game.repliesFromFile(info);
  return known.fields().front().value;
}

// An offer that accepts any kind of egg is split into one offer for each kind.
Value offersOf(const Swap& swap, const Value& info) {
  Value offers = Value::list();
  for (Value offer : info[swap.offers]) {
    const Value eggs = offer["anyEgg"].toBool() ? info["growId"] : Value();
    for (const Value& egg : eggs) {
      offer.set("costGrowId", Value::list({egg}));
      offers.push(offer);
    }
    if (eggs.isNull()) offers.push(offer);
  }
  return offers;
}

constexpr int64_t kNoLimit = std::numeric_limits<int64_t>::max();

int64_t leftOf(const Swap& swap, const Value& offer) {
  const int64_t limit = offer[swap.limit].toInt();
  return limit > 0 ? limit - offer[swap.taken].toInt() : kNoLimit;
}

int64_t timesPaid(const Value& info, const Value& costs) {
  const Value held = info.has("curFlowerCoin")
                         ? Value::list({{{"growId", kSign}, {"value", info["curFlowerCoin"]}}})
                         : itemsOf(info);
  int64_t times = kNoLimit;
  for (const Value& cost : costs)
    times = std::min(times, countOf(held, int(cost["growId"].toInt())) / cost["value"].toInt());
  return times;
}

void take(GameServer& game, const Swap& swap, const Value& offer, int64_t times, Value& won) {
  for (const Value& cost : swap.costs(offer))
    spend(game, cost["growId"].toText(), times * cost["value"].toInt());
  for (const Value& prize : prizesOf(offer))
    give(game.inventories[game.player()], itemText(prize["growId"], times * prize["value"].toInt()),
         &won);
  Value& taken = game.facts.at(swap.fact).at(offer[swap.id].toText());
  taken = taken.toInt() + times;
}

// Uses one offer, or with the id -1 all of them. An unlimited offer for eggs takes all eggs at
// once.
Value swapFor(GameServer& game, const Swap& swap, const Value& request, const Value& replies) {
  const Value& wish = request[swap.id];
  Value won, counts = Value::list();
  int refusal = swap.usedUp;
  for (const Value& offer : offersOf(swap, replyTo(game, swap.info))) {
    if (wish != kAll && wish != offer[swap.id]) continue;
    const int64_t left = leftOf(swap, offer);
    const bool takesAll = wish == kAll || (left == kNoLimit && offer.has("anyEgg"));
    const int64_t times = std::min(
        {left, takesAll ? kNoLimit : 1, timesPaid(replyTo(game, swap.info), swap.costs(offer))});
    if (left > 0) refusal = swap.tooFew;
    if (times <= 0) continue;
    take(game, swap, offer, times, won);
    counts.push({{swap.id, offer[swap.id]}, {swap.taken, offer[swap.taken].toInt() + times}});
  }
  if (counts.empty()) return refused(replies, refusal);
  Value answer = repliesWithPrizes(game, swap.request, won);
  Value& reply = answer.at(answer.fields().front().name);
  if (reply.has("exchageCountUpdateData"))
    reply.set("exchageCountUpdateData", counts);
  else if (*swap.taken)
    reply.set(swap.taken, counts[0][swap.taken]);
  return answer;
}

Value sellSigns(GameServer& game, const Value&, Value replies) {
  constexpr int kTooFew = 3;
  const Value info = replyTo(game, "active_flower_sign_task_info");
  const int64_t signs = info["curFlowerCoin"].toInt();
  if (signs <= 0) return refused(replies, kTooFew);
  spend(game, std::to_string(kSign), signs);
  replies.at("ACTIVE_FLOWER_SIGN_SELL_ACKC")
      .set("growValue", Value::list({signs * info["onceSellGold"].toInt()}));
  return replies;
}

}  // namespace

void addSwaps(GameServer& game) {
  addHandlers(game, {{"active_flower_sign_sell", sellSigns}});
  for (const Swap& swap : kSwaps)
    game.handlers[swap.request] =
        game.withAccounting([&](const Value& request, const Value& replies) {
          return swapFor(game, swap, request, replies);
        });
}
