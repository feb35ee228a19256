/*
 * Trades a player's items for others under the offers of an activity. Each row of kExchanges tells
 * the shared handler which info reply lists the offers, which fields hold an offer's id, limit and
 * use count, and how a use is priced. handleExchange picks the requested offers, works out how
 * often each can be used, and lets useOffer take the costs, give the prizes and save the new count
 * in playerFacts. Selling flower signs has a handler of its own.
 */
#include "peer/lobby/ExchangeOffers.h"

#include <algorithm>
#include <limits>

#include "module/public/script/utils/Items.h"
#include "peer/lobby/Trades.h"
#include "peer/server/GameServer.h"

// Handlers get the replies from the request's file, complete them and return them.
namespace {

constexpr int kAllOffersId = -1, kFlowerSignId = 1001974;

// The items that the offer lists as its price. Without a count, it costs one of the item.
Value listedCosts(const Value& offer) {
  Value costs = Value::list();
  for (size_t i = 0; i < offer["costGrowId"].size(); ++i)
    costs.push({{"growId", offer["costGrowId"][i]}, {"value", offer["costGrowValue"][i].toInt(1)}});
  return costs;
}

// There is one offer for each kind of gem, and a last one that needs all kinds.
Value costsInGems(const Value& offer) {
  constexpr int kFirstGemId = 100301, kGemKindCount = 4;
  const int64_t id = offer["id"].toInt();
  Value costs = Value::list();
  // Id 2 costs only gem 100302, while id 5 costs all of 100301 to 100304. The first listed amount
  // applies to each kind.
  for (int kind = 0; kind < kGemKindCount; ++kind)
    if (id == kind + 1 || id > kGemKindCount)
      costs.push({{"growId", kFirstGemId + kind}, {"value", offer["costGrowValue"][0]}});
  return costs;
}

Value costsInFlowerSigns(const Value& offer) {
  return Value::list({{{"growId", kFlowerSignId}, {"value", offer["consume"]}}});
}

// Offers name their prizes either as two parallel lists or as a single pair. Both become a list of
// records, so that useOffer can handle them alike.
Value prizesOf(const Value& offer) {
  return offer.has("awardGrowId")
             ? itemsOf(offer["awardGrowId"], offer["awardGrowValue"])
             : Value::list({{{"growId", offer["growId"]}, {"value", offer["growValue"]}}});
}

// Describes one exchange request. The field named by idField is read from the request as well as
// from the offers, so both must use the same name.
struct Exchange {
  const char *request, *infoRequest, *offersField;
  const char *idField, *limitField, *useCountField;  // fields of an offer
  const char* useCountFact;                          // counts how often each offer was used
  Value (*getCosts)(const Value& offer);
  int cannotPayCode, limitReachedCode;  // codes of refusals
};
const Exchange kExchanges[] = {
    {"active_dragon_treasure_exchage", "active_dragon_treasure", "exchageInfo", "id", "", "",
     "gemOffer", costsInGems, 1, 1},
    {"active_draw_lot_exchange", "active_draw_lot", "exchageInfo", "exchangeId", "limitCount",
     "alreadyExchangeCount", "lots", listedCosts, 1, 4},
    {"active_egg_exchange", "active_egg_info", "exchageInfo", "id", "limitCount", "exchangeCount",
     "eggOffer", listedCosts, 3, 4},
    {"active_flower_sign_exchange", "active_flower_sign_task_info", "gameInfo", "itemId",
     "limitTimes", "exchangeTimes", "lotTimes", costsInFlowerSigns, 3, 6}};

Value infoReply(const GameServer& game, const char* infoRequest) {
  const Value infoReplies = game.repliesFromFile(infoRequest);
  return infoReplies.fields().front().value;
}

// An offer that accepts any kind of egg is split into one offer for each kind.
Value offersOf(const Exchange& exchange, const Value& info) {
  Value offers = Value::list();
  for (Value offer : info[exchange.offersField]) {
    // For other offers this stays null, so the loop below does nothing and the offer is added
    // unchanged. The split offers keep their common id, and so a request for that id matches all
    // of them.
    const Value eggIds = offer["anyEgg"].toBool() ? info["growId"] : Value();
    for (const Value& eggId : eggIds) {
      offer.set("costGrowId", Value::list({eggId}));
      offers.push(offer);
    }
    if (eggIds.isNull()) offers.push(offer);
  }
  return offers;
}

constexpr int64_t kNoLimit = std::numeric_limits<int64_t>::max();

// A limit of 5 with 2 uses leaves 3. A limit of 0 or less means that there is none.
int64_t remainingUses(const Exchange& exchange, const Value& offer) {
  const int64_t limit = offer[exchange.limitField].toInt();
  return limit > 0 ? limit - offer[exchange.useCountField].toInt() : kNoLimit;
}

// The scarcest item decides: with costs of 2 and 3, and 7 and 6 owned, the result is min(3, 2) =
// 2. Each cost must be above 0, because it is a divisor.
int64_t affordableUses(const Value& info, const Value& costs) {
  const Value ownedItems =
      info.has("curFlowerCoin")
          ? Value::list({{{"growId", kFlowerSignId}, {"value", info["curFlowerCoin"]}}})
          : itemsOf(info);
  int64_t uses = kNoLimit;
  for (const Value& cost : costs)
    uses =
        std::min(uses, amountOf(ownedItems, int(cost["growId"].toInt())) / cost["value"].toInt());
  return uses;
}

// Checks nothing itself, so the caller must pass a count that the player can pay for and the limit
// allows. The prizes of several offers add up in wonPrizes.
void useOffer(GameServer& game, const Exchange& exchange, const Value& offer, int64_t useCount,
              Value& wonPrizes) {
  for (const Value& cost : exchange.getCosts(offer))
    subtractAmount(game, cost["growId"].toText(), useCount * cost["value"].toInt());
  for (const Value& prize : prizesOf(offer))
    give(game.inventories[game.playerId()],
         idAndCountText(prize["growId"], useCount * prize["value"].toInt()), &wonPrizes);
  Value& savedUseCount =
      game.playerFacts.at(exchange.useCountFact).at(offer[exchange.idField].toText());
  savedUseCount = savedUseCount.toInt() + useCount;
}

// Uses one offer, or with the id -1 all of them. An unlimited offer for eggs takes all eggs at
// once.
Value handleExchange(GameServer& game, const Exchange& exchange, const Value& request,
                     const Value& replies) {
  const Value& requestedId = request[exchange.idField];
  Value wonPrizes, usedOffers = Value::list();
  // Stays like this if no offer matches or all matching ones are used up. One with uses left
  // changes it to the code for too few items.
  int refusalCode = exchange.limitReachedCode;
  for (const Value& offer : offersOf(exchange, infoReply(game, exchange.infoRequest))) {
    if (requestedId != kAllOffersId && requestedId != offer[exchange.idField]) continue;
    const int64_t usesWithinLimit = remainingUses(exchange, offer);
    const bool usesAsOftenAsPossible =
        requestedId == kAllOffersId || (usesWithinLimit == kNoLimit && offer.has("anyEgg"));
    // With 3 uses left and items for 5, the id -1 gives 3 uses and a single id gives 1. The info
    // is read again for each offer, so that the balance isn't a copy from before an earlier offer
    // was paid.
    const int64_t useCount =
        std::min({usesWithinLimit, usesAsOftenAsPossible ? kNoLimit : 1,
                  affordableUses(infoReply(game, exchange.infoRequest), exchange.getCosts(offer))});
    if (usesWithinLimit > 0) refusalCode = exchange.cannotPayCode;
    if (useCount <= 0) continue;
    useOffer(game, exchange, offer, useCount, wonPrizes);
    // The offer was read before its use, so its old count plus useCount is the new total.
    usedOffers.push({{exchange.idField, offer[exchange.idField]},
                     {exchange.useCountField, offer[exchange.useCountField].toInt() + useCount}});
  }
  if (usedOffers.empty()) return refusalReply(replies, refusalCode);
  Value prizeReplies = repliesWithPrizes(game, exchange.request, wonPrizes);
  Value& reply = prizeReplies.at(prizeReplies.fields().front().name);
  // Some replies take a list with the new count of each used offer, others a single count, which
  // is that of the first used offer.
  if (reply.has("exchageCountUpdateData"))
    reply.set("exchageCountUpdateData", usedOffers);
  else if (*exchange.useCountField)
    reply.set(exchange.useCountField, usedOffers[0][exchange.useCountField]);
  return prizeReplies;
}

// Sells all flower signs at once: 40 signs at 100 gold each give a growValue of 4000.
Value sellFlowerSigns(GameServer& game, const Value&, Value replies) {
  constexpr int kNoFlowerSignsCode = 3;
  const Value info = infoReply(game, "active_flower_sign_task_info");
  const int64_t flowerSigns = info["curFlowerCoin"].toInt();
  if (flowerSigns <= 0) return refusalReply(replies, kNoFlowerSignsCode);
  subtractAmount(game, std::to_string(kFlowerSignId), flowerSigns);
  replies.at("ACTIVE_FLOWER_SIGN_SELL_ACKC")
      .set("growValue", Value::list({flowerSigns * info["onceSellGold"].toInt()}));
  return replies;
}

}  // namespace

void addExchangeOfferHandlers(GameServer& game) {
  addHandlers(game, {{"active_flower_sign_sell", sellFlowerSigns}});
  // The handlers keep a reference to their row, which works because kExchanges lives as long as
  // the program.
  for (const Exchange& exchange : kExchanges)
    game.handlers[exchange.request] =
        game.withInventoryUpdate([&](const Value& request, const Value& replies) {
          return handleExchange(game, exchange, request, replies);
        });
}
