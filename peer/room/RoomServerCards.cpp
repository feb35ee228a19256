// The fish cards of the sea monster's cave. Players draw them for scales, get missing ones for wild
// cards, claim a reward for each set of four, and buy more in the shop.
#include <algorithm>

#include "peer/room/ItemExchange.h"

namespace {

using Seat = RoomServer::Seat;

// The card ids run without gaps from 1001301 to 1001316, four to a set in order. Set and card ids
// are computed from this, so the order must stay.
constexpr int kFirstCardId = 1001301, kCardCount = 16, kCardsPerSet = 4, kDrawPrice = 1000,
              kStoreRenewalPrice = 2000;

// A reply, and its field that says how often the player has done this. `counterItem` is the item
// that counts it.
struct CardTrade {
  const char *replyMessage, *countField, *counterItem;
};

// Shared by draws, exchanges and set rewards. Negative amounts in changes are the price and
// positive ones the gain.
void tradeAndReply(RoomServer& room, const Seat& seat, const CardTrade& trade,
                   const ItemChanges& changes, int64_t times = 1) {
  Inventory& inventory = room.inventory(seat);
  Value reply = exchangeItems(inventory, changes);
  // Returns before the counter is touched, so a refused trade doesn't count.
  if (!reply) return room.send(seat, trade.replyMessage, {{"result", false}, {"msg", "道具不足"}});
  // Raises the counter and sends its new value in one step. times is above 1 when one request
  // draws several cards.
  reply.merge({{"result", true}, {trade.countField, inventory[idOf(trade.counterItem)] += times}});
  room.sendWithTotals(seat, trade.replyMessage, reply);
}

void sendCards(RoomServer& room, Seat& seat, const Value&) {
  Value reply = Value::record();
  // Adds one item to two parallel lists, its id to the first and the player's count to the second.
  const auto addCount = [&](int id) {
    reply.at("growId").push(id);
    reply.at("growValue").push(room.inventory(seat)[id]);
  };
  for (const char* name : {"DemonLin_ID", "Omnipotent_card", "SeaMonsterCaveChouCount",
                           "SeaMonsterCaveChangeCount", "SeaMonsterCaveGetAwardCount"})
    addCount(idOf(name));
  for (int cardId = kFirstCardId; cardId < kFirstCardId + kCardCount; ++cardId) {
    addCount(cardId);
    // The last card is the Hu card, which is left out of the offers for wild cards. The price of 3
    // must match the one that exchangeCards and claimSet take.
    if (cardId < kFirstCardId + kCardCount - 1)
      reply.at("exchangePercents").push({{"cardGrowId", cardId}, {"needUniversalCardNum", 3}});
  }
  // All pools cost the same. drawCards turns the types 10 to 40 into the indexes 0 to 3.
  for (const int poolType : {10, 20, 30, 40})
    reply.at("lotteryCardCosts")
        .push({{"warehouseType", poolType}, {"lotteryCardCost", kDrawPrice}});
  // Must agree with claimSet, which works out the same cards and reward. Group 2 has the cards
  // 1001305 to 1001308 and pays 200,000 gold.
  for (int setIndex = 0; setIndex < kCardCount / kCardsPerSet; ++setIndex) {
    Value ids = Value::list();
    for (int cardIndex = 0; cardIndex < kCardsPerSet; ++cardIndex)
      ids.push(kFirstCardId + setIndex * kCardsPerSet + cardIndex);
    reply.at("cardGroups")
        .push({{"groupId", setIndex + 1},
               {"cardIds", ids},
               {"addGrowId", Value::list({idOf("GOLD")})},
               {"addGrowValue", Value::list({100'000 * (setIndex + 1)})}});
  }
  room.send(seat, "FISH_CARD_INFO_ACKC", reply);
}

// The player chooses a pool: the first one has all cards, each of the others the cards of one set.
// His first three cards are always east, south and west. The guide completes this set.
void drawCards(RoomServer& room, Seat& seat, const Value& request) {
  constexpr int kFixedCardCount = 3, kHuCardIndex = 15;  // the Hu card is never drawn
  constexpr CardTrade kTrade{"FISH_CARD_LOTTERY_ACKC", "alreadyLotteryCount",
                             "SeaMonsterCaveChouCount"};
  // At least one and at most ten cards per request. Type 10 gives index 0 and the cards 0 to 14;
  // type 30 gives index 2 and the cards 8 to 11. The end is exclusive, and the minimum cuts the
  // last set to 12 to 14, without the Hu card.
  const int64_t drawCount = std::clamp<int64_t>(request["count"].toInt(), 1, 10),
                poolIndex = request["warehouseType"].toInt() / 10 - 1,
                firstCardIndex = poolIndex * kCardsPerSet,
                endCardIndex = poolIndex
                                   ? std::min<int64_t>(firstCardIndex + kCardsPerSet, kHuCardIndex)
                                   : kHuCardIndex;
  // The whole price is one change: ten draws cost 10,000 scales.
  ItemChanges changes{{idOf("DemonLin_ID"), -drawCount * kDrawPrice}};
  for (int64_t i = 0; i < drawCount; ++i) {
    // The stored counter doesn't move until the trade is done, so i adds the draws of this
    // request. A player with 2 earlier draws who takes 3 more gets the third fixed card and then
    // two random ones. The fixed cards ignore the chosen pool.
    const int64_t previousDraws = room.inventory(seat)[idOf(kTrade.counterItem)] + i;
    changes.emplace_back(
        kFirstCardId +
            int(previousDraws < kFixedCardCount
                    ? previousDraws
                    : int64_t(room.randomBetween(double(firstCardIndex), double(endCardIndex)))),
        1);
  }
  // Price and cards go in together, and the counter rises by the number of cards drawn.
  tradeAndReply(room, seat, kTrade, changes, drawCount);
}

void exchangeCards(RoomServer& room, Seat& seat, const Value& request) {
  // A count of zero or below becomes 1; a negative one would turn the price into a gain.
  const int64_t count = std::max<int64_t>(request["count"].toInt(), 1);
  tradeAndReply(
      room, seat,
      {"FISH_CARD_EXCHANGE_ACKC", "alreadyCardExchangeCount", "SeaMonsterCaveChangeCount"},
      {{idOf("Omnipotent_card"), -3 * count}, {int(request["cardGrowId"].toInt()), count}});
}

void claimSet(RoomServer& room, Seat& seat, const Value& request) {
  const int setNumber =
      int(std::clamp<int64_t>(request["groupId"].toInt(), 1, kCardCount / kCardsPerSet));
  ItemChanges changes;
  for (int cardId = kFirstCardId + (setNumber - 1) * kCardsPerSet;
       cardId < kFirstCardId + setNumber * kCardsPerSet; ++cardId) {
    // A wild card payment needs both the player's consent in the request and a missing card.
    // Without consent, the missing card stays in the price.
    const bool usesWildCard = request["useExchange"].toBool() && !room.inventory(seat)[cardId];
    // With one card of the second set missing, the changes are three single cards, 3 wild cards
    // and a gain of 200,000 gold. Each further missing card adds another entry for the same wild
    // card item.
    usesWildCard ? changes.emplace_back(idOf("Omnipotent_card"), -3)
                 : changes.emplace_back(cardId, -1);
  }
  changes.emplace_back(idOf("GOLD"), 100'000 * setNumber);
  tradeAndReply(room, seat,
                {"FISH_CARD_GET_AWARD_ACKC", "alreadyGetAwardCount", "SeaMonsterCaveGetAwardCount"},
                changes);
}

// --- The store ---

struct Goods {
  int shopId;  // also the id in the inventory that marks it as bought
  const char* item;
  int64_t count;
  const char* currency;
  // For the whole lot, not for each piece: 3 wild cards cost 6000 scales together.
  int64_t price;
  int neededCatches;  // how many sea monsters the player must catch first
  // Only passed on to the client as "special"; the price above is charged as it stands.
  bool isBargain;
};
constexpr Goods kGoods[] = {{5801, "GOLD", 50'000, "DemonLin_ID", 2000, 0, false},
                            {5802, "East_card", 1, "DemonLin_ID", 3000, 0, false},
                            {5803, "Bamboo_card", 2, "DemonLin_ID", 5000, 0, true},
                            {5804, "Omnipotent_card", 3, "DemonLin_ID", 6000, 0, false},
                            {5805, "TORPEDO_SILVER_ID", 1, "Hu_card", 1, 0, false},
                            {5806, "DIAMOND", 50, "DemonLin_ID", 8000, 0, true},
                            {5807, "TORPEDO_GOLD_ID", 1, "Hu_card", 3, 5, false},
                            {5808, "Hu_card", 1, "DemonLin_ID", 20'000, 5, false}};

// Reads the balances at the time of the call, so call it after the payment, or the client shows
// the old amounts.
Value withBalances(RoomServer& room, const Seat& seat, Value reply) {
  for (const char* currency : {"DemonLin_ID", "Hu_card"}) {
    reply.at("residueGrowId").push(idOf(currency));
    reply.at("residueValue").push(room.inventory(seat)[idOf(currency)]);
  }
  return reply;
}

// How many sea monsters the player has caught today.
int64_t caughtMonsterCount(const RoomServer& room) {
  return room.fact("today")["counts"]["seaMonster"].toInt();
}

void sendStore(RoomServer& room, Seat& seat, const Value& request) {
  Inventory& inventory = room.inventory(seat);
  // A reference into the inventory, so the subtraction below is the payment itself.
  int64_t& scales = inventory[idOf("DemonLin_ID")];
  const bool isRenewal = request["refresh"].toBool();
  // Refuses before anything changes, so the purchase marks stay as they are.
  if (isRenewal && scales < kStoreRenewalPrice)
    return room.send(seat, "FISH_CARD_STORE_INFO_ACKC", {{"resultId", 1}});
  if (isRenewal) scales -= kStoreRenewalPrice;
  Value rows = Value::list();
  for (const Goods& goods : kGoods) {
    // The mark must be removed, not set to 0, because isBuy asks whether the key exists. This also
    // has to happen before the row is built, so that the renewed store shows the goods as not
    // bought.
    if (isRenewal) inventory.erase(goods.shopId);
    rows.push({{"shopId", goods.shopId},
               {"growId", idOf(goods.item)},
               {"growValue", goods.count},
               {"costId", idOf(goods.currency)},
               {"costNum", goods.price},
               {"needKillBoss", goods.neededCatches},
               {"special", goods.isBargain},
               {"isBuy", inventory.contains(goods.shopId)}});
  }
  room.send(seat, "FISH_CARD_STORE_INFO_ACKC",
            withBalances(room, seat,
                         {{"resultId", 0},
                          {"storeShopInfos", rows},
                          {"seaDemonDayDead", caughtMonsterCount(room)},
                          {"refreshConsume", kStoreRenewalPrice}}));
}

void sellGoods(RoomServer& room, Seat& seat, const Value& request) {
  // The values are sent as resultId, from 1 up, since 0 means success.
  enum { NotEnough = 1, Unknown, TooEarly };
  Inventory& inventory = room.inventory(seat);
  const auto goods = std::ranges::find(kGoods, int(request["shopId"].toInt()), &Goods::shopId);
  const auto refuse = [&](int reason) {
    room.send(seat, "FISH_CARD_STORE_BUY_ACKC", {{"resultId", reason}});
  };
  if (goods == std::end(kGoods)) return refuse(Unknown);
  // Checked before the exchange, so a purchase that comes too early costs nothing. The goods 5807,
  // for example, need five catches and then 3 Hu cards.
  if (goods->neededCatches > caughtMonsterCount(room)) return refuse(TooEarly);
  if (!exchangeItems(inventory,
                     {{idOf(goods->currency), -goods->price}, {idOf(goods->item), goods->count}}))
    return refuse(NotEnough);
  // Set only after the payment. sendStore reads this mark until a renewal removes it.
  inventory[goods->shopId] = 1;
  room.sendWithTotals(seat, "FISH_CARD_STORE_BUY_ACKC",
                      withBalances(room, seat,
                                   {{"resultId", 0},
                                    {"storeShopInfos", {{"shopId", goods->shopId}}},
                                    {"addGrowId", Value::list({idOf(goods->item)})},
                                    {"addGrowValue", Value::list({goods->count})}}));
}

const bool areHandlersRegistered =
    RoomServer::registerHandlers({{"fish_card_info", sendCards},
                                  {"fish_card_lottery", drawCards},
                                  {"fish_card_exchange", exchangeCards},
                                  {"fish_card_get_award", claimSet},
                                  {"fish_card_store_info", sendStore},
                                  {"fish_card_store_buy", sellGoods}});

}  // namespace
