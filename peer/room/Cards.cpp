// The fish cards of the sea monster's cave: they are drawn for scales, exchanged for wild cards,
// four of a set bring something, and a store sells what is missing.
#include <algorithm>

#include "peer/room/RoomServer.h"

namespace {

using Seat = RoomServer::Seat;

// Handles the card and store requests directly on the player's purse, which holds cards,
// currencies, counters and the marks of bought goods under their ids. Handlers that take something
// check the request first and change the purse afterwards. The card handlers record their changes
// in a Changes object, whose record becomes the reply, while the store's replies end with the
// remaining currencies. Card ids run without gaps from kEast, and each four in a row form a set,
// so sets and pools are found by arithmetic.
constexpr int kEast = 1001301, kCards = 16, kSet = 4, kDraw = 1000, kRenewal = 2000;

// Changes of what a player has: counted, and as the lists of a reply.
class Changes {
 public:
  explicit Changes(Counts& purse) : purse_(purse) {}
  // Changes the purse and the reply together, so that they can't differ. Costs are negative
  // counts.
  void add(int id, int64_t count) {
    purse_[id] += count;
    record.at("addGrowId").push(id);
    record.at("addGrowValue").push(count);
  }
  // How often the player has done such a thing.
  void count(const char* field, const char* counter, int64_t times) {
    // The reply gets the new total: a counter at 4 and 2 more times give 6.
    record.set(field, purse_[idOf(counter)] += times);
  }
  Value record{{"result", true}};

 private:
  Counts& purse_;
};

void refuse(RoomServer& room, const Seat& seat, const char* reply, const char* why) {
  room.tell(seat, reply, {{"result", false}, {"msg", why}});
}

void tellCards(RoomServer& room, Seat& seat, const Value&) {
  Value record = Value::record();
  // The ids and the counts are two parallel lists, so both must grow together.
  const auto has = [&](int id) {
    record.at("growId").push(id);
    record.at("growValue").push(room.purse(seat)[id]);
  };
  for (const char* thing : {"DemonLin_ID", "Omnipotent_card", "SeaMonsterCaveChouCount",
                            "SeaMonsterCaveChangeCount", "SeaMonsterCaveGetAwardCount"})
    has(idOf(thing));
  for (int card = kEast; card < kEast + kCards; ++card) {
    has(card);
    // The last card, 1001316, gets no exchange price. The 3 must match the price in exchangeCards.
    if (card < kEast + kCards - 1)
      record.at("exchangePercents").push({{"cardGrowId", card}, {"needUniversalCardNum", 3}});
  }
  // drawCards turns these numbers into the pools 0 to 3.
  for (const int pool : {10, 20, 30, 40})
    record.at("lotteryCardCosts").push({{"warehouseType", pool}, {"lotteryCardCost", kDraw}});
  // The second set has index 1, groupId 2 and the cards 1001305 to 1001308. Its 200'000 gold must
  // match what claimSet pays.
  for (int set = 0; set < kCards / kSet; ++set) {
    Value ids = Value::list();
    for (int card = 0; card < kSet; ++card) ids.push(kEast + set * kSet + card);
    record.at("cardGroups")
        .push({{"groupId", set + 1},
               {"cardIds", ids},
               {"addGrowId", Value::list({idOf("GOLD")})},
               {"addGrowValue", Value::list({100'000 * (set + 1)})}});
  }
  room.tell(seat, "FISH_CARD_INFO_ACKC", record);
}

// The first three are east, south and west.
void drawCards(RoomServer& room, Seat& seat, const Value& request) {
  constexpr int kFirst = 3, kHu = 15;
  const int64_t times = request["count"].toInt(), pool = request["warehouseType"].toInt() / 10 - 1;
  const int scales = idOf("DemonLin_ID");
  Counts& purse = room.purse(seat);
  // Counts below 1 are refused too, since a negative one would add scales.
  if (times < 1 || purse[scales] < times * kDraw)
    return refuse(room, seat, "FISH_CARD_LOTTERY_ACKC", "妖鳞数量不足");
  Changes changes(purse);
  changes.add(scales, -times * kDraw);
  for (int64_t i = 0; i < times; ++i) {
    // The counter in the purse grows only after the loop, so `i` stands for the draws already made
    // in this request.
    const int64_t before = purse[idOf("SeaMonsterCaveChouCount")] + i;
    // Pool 0 spans the indexes from 0 up to kHu, the others four cards each. Pool 1 has the bounds
    // 4 and 8, and pool 3 has 12 and 15 instead of 16, because of the limit.
    const int64_t from = pool * kSet, to = pool ? std::min<int64_t>(from + kSet, kHu) : kHu;
    // The player's first three draws give the cards 0, 1 and 2 in order, whatever the pool. With
    // the counter at 2, a request for two draws gives card 2 and then a random one.
    changes.add(kEast + int(before < kFirst ? before : int64_t(room.any(double(from), double(to)))),
                1);
  }
  // This must follow the loop, which still needs the old total.
  changes.count("alreadyLotteryCount", "SeaMonsterCaveChouCount", times);
  room.tell(seat, "FISH_CARD_LOTTERY_ACKC", changes.record);
}

void exchangeCards(RoomServer& room, Seat& seat, const Value& request) {
  const int64_t count = request["count"].toInt();
  const int wild = idOf("Omnipotent_card");
  // Each card costs three wild cards, so two cards need 6.
  if (count < 1 || room.purse(seat)[wild] < 3 * count)
    return refuse(room, seat, "FISH_CARD_EXCHANGE_ACKC", "万能牌不足");
  Changes changes(room.purse(seat));
  changes.add(wild, -3 * count);
  changes.add(int(request["cardGrowId"].toInt()), count);
  // This counts requests, not cards: an exchange for five cards also adds 1.
  changes.count("alreadyCardExchangeCount", "SeaMonsterCaveChangeCount", 1);
  room.tell(seat, "FISH_CARD_EXCHANGE_ACKC", changes.record);
}

void claimSet(RoomServer& room, Seat& seat, const Value& request) {
  const int wild = idOf("Omnipotent_card"), set = int(request["groupId"].toInt());
  Counts& purse = room.purse(seat);
  int64_t missing = 0;
  // Counts the cards of the set that the player has none of. Two missing cards cost 6 wild cards.
  for (int card = 0; card < kSet; ++card) missing += !purse[kEast + (set - 1) * kSet + card];
  // Wild cards fill the gaps only if the request agrees to it with useExchange.
  if (set < 1 || set > kCards / kSet || (missing && !request["useExchange"].toBool()) ||
      purse[wild] < 3 * missing)
    return refuse(room, seat, "FISH_CARD_GET_AWARD_ACKC", "万能牌不足");
  Changes changes(purse);
  // Only cards that the player has are taken, since the wild cards below pay for the others.
  for (int card = kEast + (set - 1) * kSet; card < kEast + set * kSet; ++card)
    if (purse[card]) changes.add(card, -1);
  if (missing) changes.add(wild, -3 * missing);
  changes.add(idOf("GOLD"), 100'000 * set);
  changes.count("alreadyGetAwardCount", "SeaMonsterCaveGetAwardCount", 1);
  room.tell(seat, "FISH_CARD_GET_AWARD_ACKC", changes.record);
}

// --- The store ---

struct Good {
  int shop;  // a purse counts under it whether the player has bought it
  const char* item;
  int64_t count;
  const char* currency;
  int64_t price;
  int caught;  // sea monsters, before it can be had
  bool isBargain;
};
// The shop numbers are keys in the same purse as the items, so they must be unique and differ from
// all item ids.
constexpr Good kGoods[] = {{5801, "GOLD", 50'000, "DemonLin_ID", 2000, 0, false},
                           {5802, "East_card", 1, "DemonLin_ID", 3000, 0, false},
                           {5803, "Bamboo_card", 2, "DemonLin_ID", 5000, 0, true},
                           {5804, "Omnipotent_card", 3, "DemonLin_ID", 6000, 0, false},
                           {5805, "TORPEDO_SILVER_ID", 1, "Hu_card", 1, 0, false},
                           {5806, "DIAMOND", 50, "DemonLin_ID", 8000, 0, true},
                           {5807, "TORPEDO_GOLD_ID", 1, "Hu_card", 3, 5, false},
                           {5808, "Hu_card", 1, "DemonLin_ID", 20'000, 5, false}};

// Adds what remains of both store currencies. Call it after the purse has been changed, or the
// reply shows the old counts.
Value left(RoomServer& room, const Seat& seat, Value record) {
  for (const char* currency : {"DemonLin_ID", "Hu_card"}) {
    record.at("residueGrowId").push(idOf(currency));
    record.at("residueValue").push(room.purse(seat)[idOf(currency)]);
  }
  return record;
}

void tellStore(RoomServer& room, Seat& seat, const Value& request) {
  Counts& purse = room.purse(seat);
  int64_t& scales = purse[idOf("DemonLin_ID")];
  const bool isRenewed = request["refresh"].toBool();
  // A renewal that the player can't pay ends here, with the marks of bought goods still in place.
  if (isRenewed && scales < kRenewal)
    return room.tell(seat, "FISH_CARD_STORE_INFO_ACKC", {{"resultId", 1}});
  if (isRenewed) scales -= kRenewal;
  Value goods = Value::list();
  for (const Good& good : kGoods) {
    // A renewal removes the mark before isBuy is read below, so the reply offers all goods again.
    if (isRenewed) purse.erase(good.shop);
    goods.push({{"shopId", good.shop},
                {"growId", idOf(good.item)},
                {"growValue", good.count},
                {"costId", idOf(good.currency)},
                {"costNum", good.price},
                {"needKillBoss", good.caught},
                {"special", good.isBargain},
                {"isBuy", purse.contains(good.shop)}});
  }
  room.tell(seat, "FISH_CARD_STORE_INFO_ACKC",
            left(room, seat,
                 {{"resultId", 0},
                  {"storeShopInfos", goods},
                  {"seaDemonDayDead", 1},
                  {"refreshConsume", kRenewal}}));
}

void sell(RoomServer& room, Seat& seat, const Value& request) {
  enum { Lack = 1, Unknown, TooEarly };
  Counts& purse = room.purse(seat);
  const auto good = std::ranges::find(kGoods, int(request["shopId"].toInt()), &Good::shop);
  // The first test must stay first, since the others read the good that was found. The 1 equals
  // the seaDemonDayDead that tellStore reports, so goods that need 5 are refused as TooEarly, even
  // if the player could pay.
  const int refused = good == std::end(kGoods)                    ? Unknown
                      : good->caught > 1                          ? TooEarly
                      : purse[idOf(good->currency)] < good->price ? Lack
                                                                  : 0;
  if (refused) return room.tell(seat, "FISH_CARD_STORE_BUY_ACKC", {{"resultId", refused}});
  purse[idOf(good->currency)] -= good->price;
  purse[idOf(good->item)] += good->count;
  // tellStore reports this mark as isBuy until the next renewal.
  purse[good->shop] = 1;
  room.tell(seat, "FISH_CARD_STORE_BUY_ACKC",
            left(room, seat,
                 {{"resultId", 0},
                  {"storeShopInfos", {{"shopId", good->shop}}},
                  {"addGrowId", Value::list({idOf(good->item)})},
                  {"addGrowValue", Value::list({good->count})}}));
}

// The constant is there for its initializer, which registers the handlers without a call from
// elsewhere.
const bool cards = RoomServer::answers({{"fish_card_info", tellCards},
                                        {"fish_card_lottery", drawCards},
                                        {"fish_card_exchange", exchangeCards},
                                        {"fish_card_get_award", claimSet},
                                        {"fish_card_store_info", tellStore},
                                        {"fish_card_store_buy", sell}});

}  // namespace
