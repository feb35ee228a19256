// The fish cards of the sea monster's cave. Players draw them for scales, get missing ones for wild
// cards, claim a reward for each set of four, and buy more in the shop.
#include <algorithm>

#include "peer/room/ItemExchange.h"

namespace {

using Seat = RoomServer::Seat;

constexpr int kEast = 1001301, kCards = 16, kSet = 4, kDraw = 1000, kRenewal = 2000;

// A reply, and its field that says how often the player has done this. `counter` is the item that
// counts it.
struct Deed {
  const char *reply, *field, *counter;
};

void settle(RoomServer& room, const Seat& seat, const Deed& deed, const Changes& changes,
            int64_t times = 1) {
  Inventory& inventory = room.inventory(seat);
  Value record = exchangeItems(inventory, changes);
  if (!record) return room.send(seat, deed.reply, {{"result", false}, {"msg", "道具不足"}});
  record.merge({{"result", true}, {deed.field, inventory[idOf(deed.counter)] += times}});
  room.sendWithTotals(seat, deed.reply, record);
}

void sendCards(RoomServer& room, Seat& seat, const Value&) {
  Value record = Value::record();
  const auto has = [&](int id) {
    record.at("growId").push(id);
    record.at("growValue").push(room.inventory(seat)[id]);
  };
  for (const char* thing : {"DemonLin_ID", "Omnipotent_card", "SeaMonsterCaveChouCount",
                            "SeaMonsterCaveChangeCount", "SeaMonsterCaveGetAwardCount"})
    has(idOf(thing));
  for (int card = kEast; card < kEast + kCards; ++card) {
    has(card);
    if (card < kEast + kCards - 1)
      record.at("exchangePercents").push({{"cardGrowId", card}, {"needUniversalCardNum", 3}});
  }
  for (const int pool : {10, 20, 30, 40})
    record.at("lotteryCardCosts").push({{"warehouseType", pool}, {"lotteryCardCost", kDraw}});
  for (int set = 0; set < kCards / kSet; ++set) {
    Value ids = Value::list();
    for (int card = 0; card < kSet; ++card) ids.push(kEast + set * kSet + card);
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
  constexpr int kFirst = 3, kHu = 15;
  constexpr Deed kDeed{"FISH_CARD_LOTTERY_ACKC", "alreadyLotteryCount", "SeaMonsterCaveChouCount"};
  const int64_t times = std::clamp<int64_t>(request["count"].toInt(), 1, 10),
                pool = request["warehouseType"].toInt() / 10 - 1, from = pool * kSet,
                to = pool ? std::min<int64_t>(from + kSet, kHu) : kHu;
  Changes changes{{idOf("DemonLin_ID"), -times * kDraw}};
  for (int64_t i = 0; i < times; ++i) {
    const int64_t before = room.inventory(seat)[idOf(kDeed.counter)] + i;
    changes.emplace_back(
        kEast +
            int(before < kFirst ? before : int64_t(room.randomBetween(double(from), double(to)))),
        1);
  }
  settle(room, seat, kDeed, changes, times);
}

void exchangeCards(RoomServer& room, Seat& seat, const Value& request) {
  const int64_t count = std::max<int64_t>(request["count"].toInt(), 1);
  settle(room, seat,
         {"FISH_CARD_EXCHANGE_ACKC", "alreadyCardExchangeCount", "SeaMonsterCaveChangeCount"},
         {{idOf("Omnipotent_card"), -3 * count}, {int(request["cardGrowId"].toInt()), count}});
}

void claimSet(RoomServer& room, Seat& seat, const Value& request) {
  const int set = int(request["groupId"].toInt());
  Changes changes;
  for (int card = kEast + (set - 1) * kSet; card < kEast + set * kSet; ++card) {
    const bool isBought = request["useExchange"].toBool() && !room.inventory(seat)[card];
    isBought ? changes.emplace_back(idOf("Omnipotent_card"), -3) : changes.emplace_back(card, -1);
  }
  changes.emplace_back(idOf("GOLD"), 100'000 * set);
  settle(room, seat,
         {"FISH_CARD_GET_AWARD_ACKC", "alreadyGetAwardCount", "SeaMonsterCaveGetAwardCount"},
         changes);
}

// --- The store ---

struct Good {
  int shop;  // also the id in the inventory that marks it as bought
  const char* item;
  int64_t count;
  const char* currency;
  int64_t price;
  int caught;  // how many sea monsters the player must catch first
  bool isBargain;
};
constexpr Good kGoods[] = {{5801, "GOLD", 50'000, "DemonLin_ID", 2000, 0, false},
                           {5802, "East_card", 1, "DemonLin_ID", 3000, 0, false},
                           {5803, "Bamboo_card", 2, "DemonLin_ID", 5000, 0, true},
                           {5804, "Omnipotent_card", 3, "DemonLin_ID", 6000, 0, false},
                           {5805, "TORPEDO_SILVER_ID", 1, "Hu_card", 1, 0, false},
                           {5806, "DIAMOND", 50, "DemonLin_ID", 8000, 0, true},
                           {5807, "TORPEDO_GOLD_ID", 1, "Hu_card", 3, 5, false},
                           {5808, "Hu_card", 1, "DemonLin_ID", 20'000, 5, false}};

Value left(RoomServer& room, const Seat& seat, Value record) {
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
  if (isRenewed && scales < kRenewal)
    return room.send(seat, "FISH_CARD_STORE_INFO_ACKC", {{"resultId", 1}});
  if (isRenewed) scales -= kRenewal;
  Value goods = Value::list();
  for (const Good& good : kGoods) {
    if (isRenewed) inventory.erase(good.shop);
    goods.push({{"shopId", good.shop},
                {"growId", idOf(good.item)},
                {"growValue", good.count},
                {"costId", idOf(good.currency)},
                {"costNum", good.price},
                {"needKillBoss", good.caught},
                {"special", good.isBargain},
                {"isBuy", inventory.contains(good.shop)}});
  }
  room.send(seat, "FISH_CARD_STORE_INFO_ACKC",
            left(room, seat,
                 {{"resultId", 0},
                  {"storeShopInfos", goods},
                  {"seaDemonDayDead", 1},
                  {"refreshConsume", kRenewal}}));
}

void sell(RoomServer& room, Seat& seat, const Value& request) {
  enum { Lack = 1, Unknown, TooEarly };
  Inventory& inventory = room.inventory(seat);
  const auto good = std::ranges::find(kGoods, int(request["shopId"].toInt()), &Good::shop);
  const auto refuse = [&](int why) {
    room.send(seat, "FISH_CARD_STORE_BUY_ACKC", {{"resultId", why}});
  };
  if (good == std::end(kGoods)) return refuse(Unknown);
  if (good->caught > 1) return refuse(TooEarly);
  if (!exchangeItems(inventory,
                     {{idOf(good->currency), -good->price}, {idOf(good->item), good->count}}))
    return refuse(Lack);
  inventory[good->shop] = 1;
  room.sendWithTotals(seat, "FISH_CARD_STORE_BUY_ACKC",
                      left(room, seat,
                           {{"resultId", 0},
                            {"storeShopInfos", {{"shopId", good->shop}}},
                            {"addGrowId", Value::list({idOf(good->item)})},
                            {"addGrowValue", Value::list({good->count})}}));
}

const bool cards = RoomServer::registerHandlers({{"fish_card_info", sendCards},
                                                 {"fish_card_lottery", drawCards},
                                                 {"fish_card_exchange", exchangeCards},
                                                 {"fish_card_get_award", claimSet},
                                                 {"fish_card_store_info", sendStore},
                                                 {"fish_card_store_buy", sell}});

}  // namespace
