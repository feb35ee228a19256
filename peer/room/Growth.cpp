// Cannons grow here, and gold fish pay for a draw.
#include <algorithm>

#include "engine/file/Files.h"
#include "peer/room/RoomServer.h"

namespace {

using Seat = RoomServer::Seat;

Value tableOf(const char* name) {
  return files().readJson(std::string("kelpora/res/kelporaconfig/") + name + ".json");
}

// What is missing of the one is paid with the other, so many for each.
bool pay(Counts& purse, int64_t price, const char* item, const char* other, int64_t each) {
  int64_t &first = purse[idOf(item)], &second = purse[idOf(other)];
  // With a price of 10, 7 of the first item and each = 20, 3 are missing and cost 60 of the
  // second. With 15 of the first item nothing is missing, the second stays as it is and 5 are
  // left. The test comes before both subtractions, so a refused price takes nothing here.
  const int64_t missing = std::max<int64_t>(price - first, 0) * each;
  if (second < missing) return false;
  first = std::max<int64_t>(first - price, 0);
  second -= missing;
  return true;
}

int idOfItem(std::string_view name) {
  // atoi() returns 0 for text that doesn't start with a number, and such text is looked up as a
  // name. The copy is needed because atoi() reads up to a terminating zero, which a string_view
  // need not have.
  const int number = std::atoi(std::string(name).c_str());
  return number ? number : idOf(name);
}

void unlock(RoomServer& room, Seat& seat, const Value& request) {
  constexpr int64_t kFragments = 20;
  const int64_t before = seat.record["maxCannonLevel"].toInt(), wish = request["cannonLv"].toInt();
  int64_t level = before, stars = 0, stones = 0, gold = 0;
  Value gift;
  for (const Value& step : tableOf("cannons")) {
    const int64_t next = step["level"].toInt();
    // A wish adds up all steps above the present level up to the wished one: with a row for each
    // level, going from 5 to 8 costs the steps 6, 7 and 8. Without a wish, the first step taken
    // raises `level` above `before`, so the rest are skipped and only 6 is paid. This relies on
    // rows in ascending order of level.
    if (next <= before || (wish ? next > wish : level > before)) continue;
    (step["costType"] == 1 ? stones : stars) += step["oceanStarNum"].toInt();
    gold += step["gold"].toInt();
    level = next;
    if (step.has("awards")) gift = step["awards"];
  }
  Counts& purse = room.purse(seat);
  const bool isTop = !wish && before >= room.most();
  // The order of these tests matters, because pay() already takes the items. At the top level, or
  // when no step was found, neither call to pay() is reached.
  if (isTop || level == before || !pay(purse, stars, "KVOR_OCEAN_STAR_ID", "DIAMOND", 1) ||
      !pay(purse, stones, "SEA_EAGLE_STONE", "SEA_STONE_FRAGMENTS", kFragments))
    return room.tell(seat, "FISH_CANNON_UPGRADE_FAIL_ACKC", {{"failId", isTop ? 2 : 1}});
  seat.record.set("maxCannonLevel", level);
  // The level is kept twice, in the seat's record and as an item count, and both must change
  // together.
  purse[idOf("KVOR_GUN_LV")] = level;
  room.gold(seat) += gold;
  // The counts are read after the payment, so they are what the player has left. The gold in
  // upgradeAwardCount is the amount won by these steps and not the balance.
  Value reply{{"seat", seat.number},
              {"level", level},
              {"oceanStar", purse[idOf("KVOR_OCEAN_STAR_ID")]},
              {"diamond", purse[idOf("DIAMOND")]},
              {"seaKingStone", purse[idOf("SEA_EAGLE_STONE")]},
              {"seaKingDebris", purse[idOf("SEA_STONE_FRAGMENTS")]},
              {"upgradeAwardId", Value::list({idOf("GOLD")})},
              {"upgradeAwardCount", Value::list({gold})}};
  // The gift stays null unless a step that was taken has awards, and then the reply has no
  // giftList.
  if (gift) {
    Value ids = Value::list(), counts = Value::list();
    for (const Field& item : gift.fields()) {
      // The award table may name an item by its number or by its name, so the key goes through
      // idOfItem().
      const int id = idOfItem(item.name);
      ids.push(id);
      counts.push(item.value);
      purse[id] += item.value.toInt();
    }
    reply.set("giftList", Value::list({{{"growId", ids}, {"growValue", counts}}}));
  }
  room.tellAll("FISH_CANNON_UPGRADE_ACKC", reply);
}

void draw(RoomServer& room, Seat& seat, const Value& request) {
  const Value lottery = tableOf("fish_fishLottery_config");
  const Value& grade = lottery["fishLottery"][size_t(request["lotterType"].toInt())];
  // The request picks a grade by its position, and the grade's "sheet" names the list of prizes in
  // the same table.
  const Value& prizes = lottery[grade["sheet"].toText()];
  if (prizes.empty())
    return room.tell(seat, "FISH_LOTTER_FAIL_ACKC", {{"seat", seat.number}, {"failId", 3}});
  // The cast cuts off the fraction, and the 0.01 keeps the index below the size: with 4 prizes the
  // upper bound is 3.99, so the index is at most 3. This needs a list that isn't empty, which is
  // why the refusal comes first.
  const Value& prize = prizes[size_t(room.any(0, double(prizes.size()) - 0.01))];
  room.purse(seat)[int(prize["growId"].toInt())] += prize["num"].toInt();
  room.tellAll("FISH_LOTTER_ACKC", {{"seat", seat.number},
                                    {"lotterId", prize["id"]},
                                    {"awardGrowId", prize["growId"]},
                                    {"awardGrowCnt", prize["num"]}});
}

// A king takes what lies on the table of cards; the next ones are dealt at once.
void takeCards(RoomServer& room, Seat& seat, const Value&) {
  constexpr int64_t kPays = 1'500'000;
  // This refers to the count in the purse itself, so the decrement below is the payment, and the
  // reply then shows what is left: 2 after a player with 3 has used one.
  int64_t& kings = room.purse(seat)[idOf("FlowerFruitPai_Wang")];
  if (kings <= 0)
    return room.tell(seat, "KVOR_ELIMINATE_USE_TAKE_ALL_CARD_FAIL_ACKC",
                     {{"failId", 1}, {"eliminateCardCount", kings}});
  --kings;
  room.gold(seat) += kPays;
  // The same fixed pair is sent as the cards taken and as the cards dealt, so no state of the
  // table has to be kept between requests.
  const Value cards = Value::list({idOf("FlowerFruitPai_A"), idOf("FlowerFruitPai_5")});
  room.tellAll("KVOR_ELIMINATE_USE_TAKE_ALL_CARD_ACKC",
               {{"seat", seat.number},
                {"gold", room.gold(seat)},
                {"dropCardId", idOf("FlowerFruitPai_Wang")},
                {"eliminateCardList", cards},
                {"endCardList", cards},
                {"cardElimitateGold", kPays},
                {"eliminateCardCount", kings}});
}

const bool growth = RoomServer::answers({{"fish_cannon_upgrade", unlock},
                                         {"fish_lotter", draw},
                                         {"kvor_eliminate_use_take_all_card", takeCards}});

}  // namespace
