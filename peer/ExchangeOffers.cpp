/*
 * Answers requests to exchange collected items for prizes, with one table row for each kind of
 * exchange. A handler reads the offers from the matching info reply, works out how often each can
 * be used from its limit and from what the player owns, then spends the costs, gives the prizes
 * and counts the uses in the game's facts. The reply is built from the prizes won, or is a refusal
 * if no offer could be used. Selling all flower signs for gold has a handler of its own.
 */
#include "peer/ExchangeOffers.h"

#include <algorithm>
#include <limits>

#include "module/public/script/utils/Items.h"
#include "peer/GameServer.h"
#include "peer/Trades.h"

namespace {

constexpr int kAllOffers = -1, kFlowerSign = 1001974;

// Ids and counts are paired by their position. In an offer that offersOf() has split, the single
// egg is paired with the first count.
Value costsInTokens(const Value& offer) {  // without a count: one
  Value costs = Value::list();
  for (size_t i = 0; i < offer["costGrowId"].size(); ++i)
    costs.push({{"growId", offer["costGrowId"][i]}, {"value", offer["costGrowValue"][i].toInt(1)}});
  return costs;
}

// There is one offer for each kind, and a last one that needs all kinds.
Value costsInGems(const Value& offer) {
  // Offer 2 costs only item 100302, while offer 5 costs all of 100301 to 100304, each in the same
  // number.
  constexpr int kFirstGem = 100301, kGemKinds = 4;
  const int64_t id = offer["id"].toInt();
  Value costs = Value::list();
  for (int kind = 0; kind < kGemKinds; ++kind)
    if (id == kind + 1 || id > kGemKinds)
      costs.push({{"growId", kFirstGem + kind}, {"value", offer["costGrowValue"][0]}});
  return costs;
}

Value costsInSigns(const Value& offer) {
  return Value::list({{{"growId", kFlowerSign}, {"value", offer["consume"]}}});
}

// An offer has either lists of prizes or a single one in growId and growValue.
Value prizesOf(const Value& offer) {
  return offer.has("awardGrowId")
             ? itemsOf(offer["awardGrowId"], offer["awardGrowValue"])
             : Value::list({{{"growId", offer["growId"]}, {"value", offer["growValue"]}}});
}

struct Exchange {
  const char *request, *infoRequest, *offersField;
  const char *idField, *limitField, *usedField;  // fields of an offer
  const char* fact;                              // counts how often each offer was used
  Value (*costs)(const Value& offer);
  int tooFewCode, usedUpCode;  // codes of refusals
};
const Exchange kExchanges[] = {
    {"active_dragon_treasure_exchage", "active_dragon_treasure", "exchageInfo", "id", "", "",
     "gemOffer", costsInGems, 1, 1},
    {"active_draw_lot_exchange", "active_draw_lot", "exchageInfo", "exchangeId", "limitCount",
     "alreadyExchangeCount", "lots", costsInTokens, 1, 4},
    {"active_egg_exchange", "active_egg_info", "exchageInfo", "id", "limitCount", "exchangeCount",
     "eggOffer", costsInTokens, 3, 4},
    {"active_flower_sign_exchange", "active_flower_sign_task_info", "gameInfo", "itemId",
     "limitTimes", "exchangeTimes", "lotTimes", costsInSigns, 3, 6}};

// Takes the first reply in the file, so the info has to come first there.
Value infoReply(const GameServer& game, const char* infoRequest) {
  const Value infoReplies = game.repliesFromFile(infoRequest);
  return infoReplies.fields().front().value;
}

// An offer that accepts any kind of egg is split into one offer for each kind.
Value offersOf(const Exchange& exchange, const Value& info) {
  Value offers = Value::list();
  for (Value offer : info[exchange.offersField]) {
    // With the eggs 11 and 12, one offer becomes two with the same id, one costing 11 and the
    // other 12. Other offers leave this null and are pushed unchanged below.
    const Value eggs = offer["anyEgg"].toBool() ? info["growId"] : Value();
    for (const Value& egg : eggs) {
      offer.set("costGrowId", Value::list({egg}));
      offers.push(offer);
    }
    if (eggs.isNull()) offers.push(offer);
  }
  return offers;
}

// Has no effect inside std::min, and also marks an offer as unlimited in useOffers().
constexpr int64_t kNoLimit = std::numeric_limits<int64_t>::max();

// A limit of 5 with 3 uses leaves 2. The result is 0 or less when the offer is used up, and a
// limit of 0 means that there is none.
int64_t remainingTimes(const Exchange& exchange, const Value& offer) {
  const int64_t limit = offer[exchange.limitField].toInt();
  return limit > 0 ? limit - offer[exchange.usedField].toInt() : kNoLimit;
}

// The scarcest item decides: owning 7 and 20 at costs of 2 and 10 allows 3 and 2 times, so the
// result is 2. Each cost has to be above 0, since it is a divisor.
int64_t affordableTimes(const Value& info, const Value& costs) {
  const Value ownedItems =
      info.has("curFlowerCoin")
          ? Value::list({{{"growId", kFlowerSign}, {"value", info["curFlowerCoin"]}}})
          : itemsOf(info);
  int64_t times = kNoLimit;
  for (const Value& cost : costs)
    times =
        std::min(times, amountOf(ownedItems, int(cost["growId"].toInt())) / cost["value"].toInt());
  return times;
}

// Does not check the balance or the limit, so `times` must already respect both. Uses are counted
// by the id of the offer, so the offers split from one egg offer share a count.
void useOffer(GameServer& game, const Exchange& exchange, const Value& offer, int64_t times,
              Value& won) {
  for (const Value& cost : exchange.costs(offer))
    spend(game, cost["growId"].toText(), times * cost["value"].toInt());
  for (const Value& prize : prizesOf(offer))
    give(game.inventories[game.player()], itemText(prize["growId"], times * prize["value"].toInt()),
         &won);
  Value& usedTimes = game.facts.at(exchange.fact).at(offer[exchange.idField].toText());
  usedTimes = usedTimes.toInt() + times;
}

// Uses one offer, or with the id -1 all of them. An unlimited offer for eggs takes all eggs at
// once.
Value useOffers(GameServer& game, const Exchange& exchange, const Value& request,
                const Value& replies) {
  const Value& requestedId = request[exchange.idField];
  Value won, counts = Value::list();
  // Stays at "used up" unless a matching offer still has uses left. Then the player must have had
  // too few items. An unknown id is therefore refused as used up.
  int refusal = exchange.usedUpCode;
  for (const Value& offer : offersOf(exchange, infoReply(game, exchange.infoRequest))) {
    if (requestedId != kAllOffers && requestedId != offer[exchange.idField]) continue;
    const int64_t remaining = remainingTimes(exchange, offer);
    const bool takesAll =
        requestedId == kAllOffers || (remaining == kNoLimit && offer.has("anyEgg"));
    // With 4 uses left and items for 3, a request for this offer uses it once, and a request for
    // all uses it 3 times. The info is read again for each offer, because earlier ones in this
    // loop may have spent the same items.
    const int64_t times =
        std::min({remaining, takesAll ? kNoLimit : 1,
                  affordableTimes(infoReply(game, exchange.infoRequest), exchange.costs(offer))});
    if (remaining > 0) refusal = exchange.tooFewCode;
    if (times <= 0) continue;
    useOffer(game, exchange, offer, times, won);
    counts.push({{exchange.idField, offer[exchange.idField]},
                 {exchange.usedField, offer[exchange.usedField].toInt() + times}});
  }
  if (counts.empty()) return refused(replies, refusal);
  Value prizeReplies = repliesWithPrizes(game, exchange.request, won);
  Value& reply = prizeReplies.at(prizeReplies.fields().front().name);
  // One form of reply lists the counts of all offers used, the other has room only for the first.
  if (reply.has("exchageCountUpdateData"))
    reply.set("exchageCountUpdateData", counts);
  else if (*exchange.usedField)
    reply.set(exchange.usedField, counts[0][exchange.usedField]);
  return prizeReplies;
}

Value sellSigns(GameServer& game, const Value&, Value replies) {
  constexpr int kTooFew = 3;
  const Value info = infoReply(game, "active_flower_sign_task_info");
  // Sells the whole balance at once: 12 signs at 500 each give 12 * 500 = 6000 gold.
  const int64_t signs = info["curFlowerCoin"].toInt();
  if (signs <= 0) return refused(replies, kTooFew);
  spend(game, std::to_string(kFlowerSign), signs);
  replies.at("ACTIVE_FLOWER_SIGN_SELL_ACKC")
      .set("growValue", Value::list({signs * info["onceSellGold"].toInt()}));
  return replies;
}

}  // namespace

void addExchangeOffers(GameServer& game) {
  addHandlers(game, {{"active_flower_sign_sell", sellSigns}});
  // The handlers keep references to the game and to the table row. The rows are static, but the
  // game has to outlive its handlers.
  for (const Exchange& exchange : kExchanges)
    game.handlers[exchange.request] =
        game.withAccounting([&](const Value& request, const Value& replies) {
          return useOffers(game, exchange, request, replies);
        });
}
