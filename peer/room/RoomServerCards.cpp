// The fish cards of the sea monster's cave. Players draw them for scales, get missing ones for wild
// cards, claim a reward for each set of four, and buy more in the shop.
#include <algorithm>

#include "peer/room/ItemExchange.h"

namespace {

using Seat = RoomServer::Seat;

constexpr int kFirstCard = 1001301, kCardCount = 16, kCardsPerSet = 4, kDrawPrice = 1000,
              kRenewalPrice = 2000;

// A reply, and its field that says how often the player has done this. `counter` is the item that
// counts it.
struct CardTrade {
  const char *reply, *countField, *counter;
};

void tradeAndReply(RoomServer& room, const Seat& seat, const CardTrade& trade,
                   const Changes& changes, int64_t times = 1) {
  Inventory& inventory = room.inventory(seat);
  Value record = exchangeItems(inventory, changes);
  if (!record) return room.send(seat, trade.reply, {{"result", false}, {"msg", "道具不足"}});
  record.merge({{"result", true}, {trade.countField, inventory[idOf(trade.counter)] += times}});
  room.sendWithTotals(seat, trade.reply, record);
}

void sendCards(RoomServer& room, Seat& seat, const Value&) {
  Value record = Value::record();
  const auto addCount = [&](int id) {
    record.at("growId").push(id);
    record.at("growValue").push(room.inventory(seat)[id]);
  };
  for (const char* name : {"DemonLin_ID", "Omnipotent_card", "SeaMonsterCaveChouCount",
                           "SeaMonsterCaveChangeCount", "SeaMonsterCaveGetAwardCount"})
    addCount(idOf(name));
  for (int card = kFirstCard; card < kFirstCard + kCardCount; ++card) {
    addCount(card);
    if (card < kFirstCard + kCardCount - 1)
      record.at("exchangePercents").push({{"cardGrowId", card}, {"needUniversalCardNum", 3}});
  }
  for (const int pool : {10, 20, 30, 40})
    record.at("lotteryCardCosts").push({{"warehouseType", pool}, {"lotteryCardCost", kDrawPrice}});
  for (int set = 0; set < kCardCount / kCardsPerSet; ++set) {
    Value ids = Value::list();
    for (int card = 0; card < kCardsPerSet; ++card)
      ids.push(kFirstCard + set * kCardsPerSet + card);
    record.at("cardGroups")
        .push({{"groupId", set + 1},
               {"cardIds", ids},
               {"addGrowId", Value::list({idOf("GOLD")})},
               {"addGrowValue", Value::list({100'000 * (set + 1)})}});
  }
  room.send(seat, "FISH_CARD_INFO_ACKC", record);
}

// The player's first three cards are always east, south and west. The guide completes this set.
void drawCards(RoomServer& room, Seat& seat, const Value& request) {
  constexpr int kFixedCards = 3, kHuIndex = 15;
  constexpr CardTrade kTrade{"FISH_CARD_LOTTERY_ACKC", "alreadyLotteryCount",
                             "SeaMonsterCaveChouCount"};
  const int64_t times = std::clamp<int64_t>(request["count"].toInt(), 1, 10),
                pool = request["warehouseType"].toInt() / 10 - 1, from = pool * kCardsPerSet,
                to = pool ? std::min<int64_t>(from + kCardsPerSet, kHuIndex) : kHuIndex;
  Changes changes{{idOf("DemonLin_ID"), -times * kDrawPrice}};
  for (int64_t i = 0; i < times; ++i) {
    const int64_t drawnCards = room.inventory(seat)[idOf(kTrade.counter)] + i;
    changes.emplace_back(
        kFirstCard + int(drawnCards < kFixedCards
                             ? drawnCards
                             : int64_t(room.randomBetween(double(from), double(to)))),
        1);
  }
  tradeAndReply(room, seat, kTrade, changes, times);
}

void exchangeCards(RoomServer& room, Seat& seat, const Value& request) {
  const int64_t count = std::max<int64_t>(request["count"].toInt(), 1);
  tradeAndReply(
      room, seat,
      {"FISH_CARD_EXCHANGE_ACKC", "alreadyCardExchangeCount", "SeaMonsterCaveChangeCount"},
      {{idOf("Omnipotent_card"), -3 * count}, {int(request["cardGrowId"].toInt()), count}});
}

void claimSet(RoomServer& room, Seat& seat, const Value& request) {
  const int set = int(request["groupId"].toInt());
  Changes changes;
  for (int card = kFirstCard + (set - 1) * kCardsPerSet; card < kFirstCard + set * kCardsPerSet;
       ++card) {
    const bool isBought = request["useExchange"].toBool() && !room.inventory(seat)[card];
    isBought ? changes.emplace_back(idOf("Omnipotent_card"), -3) : changes.emplace_back(card, -1);
  }
  changes.emplace_back(idOf("GOLD"), 100'000 * set);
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
  int64_t price;
  int neededCatches;  // how many sea monsters the player must catch first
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

Value withBalances(RoomServer& room, const Seat& seat, Value record) {
  for (const char* currency : {"DemonLin_ID", "Hu_card"}) {
    record.at("residueGrowId").push(idOf(currency));
    record.at("residueValue").push(room.inventory(seat)[idOf(currency)]);
  }
  return record;
}

void sendStore(RoomServer& room, Seat& seat, const Value& request) {
  Inventory& inventory = room.inventory(seat);
  int64_t& scales = inventory[idOf("DemonLin_ID")];
  const bool isRenewed = request["refresh"].toBool();
  if (isRenewed && scales < kRenewalPrice)
    return room.send(seat, "FISH_CARD_STORE_INFO_ACKC", {{"resultId", 1}});
  if (isRenewed) scales -= kRenewalPrice;
  Value rows = Value::list();
  for (const Goods& goods : kGoods) {
    if (isRenewed) inventory.erase(goods.shopId);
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
                          {"seaDemonDayDead", 1},
                          {"refreshConsume", kRenewalPrice}}));
}

void sellGoods(RoomServer& room, Seat& seat, const Value& request) {
  enum { NotEnough = 1, Unknown, TooEarly };
  Inventory& inventory = room.inventory(seat);
  const auto goods = std::ranges::find(kGoods, int(request["shopId"].toInt()), &Goods::shopId);
  const auto refuse = [&](int reason) {
    room.send(seat, "FISH_CARD_STORE_BUY_ACKC", {{"resultId", reason}});
  };
  if (goods == std::end(kGoods)) return refuse(Unknown);
  if (goods->neededCatches > 1) return refuse(TooEarly);
  if (!exchangeItems(inventory,
                     {{idOf(goods->currency), -goods->price}, {idOf(goods->item), goods->count}}))
    return refuse(NotEnough);
  inventory[goods->shopId] = 1;
  room.sendWithTotals(seat, "FISH_CARD_STORE_BUY_ACKC",
                      withBalances(room, seat,
                                   {{"resultId", 0},
                                    {"storeShopInfos", {{"shopId", goods->shopId}}},
                                    {"addGrowId", Value::list({idOf(goods->item)})},
                                    {"addGrowValue", Value::list({goods->count})}}));
}

const bool cards = RoomServer::registerHandlers({{"fish_card_info", sendCards},
                                                 {"fish_card_lottery", drawCards},
                                                 {"fish_card_exchange", exchangeCards},
                                                 {"fish_card_get_award", claimSet},
                                                 {"fish_card_store_info", sendStore},
                                                 {"fish_card_store_buy", sellGoods}});

}  // namespace
