// Catches whose win the client reveals with a wheel, reels, beads or dice. The win is decided with
// the catch, except for the dice.
#include <algorithm>

#include "peer/room/ItemExchange.h"

namespace {

using Seat = RoomServer::Seat;
using Fish = RoomServer::Fish;

void smashDeposit(RoomServer& room, Seat& seat, const Fish& fish) {
  room.gold(seat) += room.fishValue(fish, seat);
  Value message{{"seat", seat.number},
                {"gold", room.gold(seat)},
                {"bulletLevel", RoomServer::level(seat)},
                {"fishId", fish.id}};
  addItems(room.inventory(seat), {{"KELPORA_GROW_ICE", 2}, {"DIAMOND", 5}}, message);
  room.broadcast("KVOR_CATCH_DEPOSIT_FISH_ACKC", message);
}

void turnCornucopia(RoomServer& room, Seat& seat, const Fish& fish) {
  constexpr int kMultiples[] = {30, 50, 80, 100, 150, 200, 300, 500};
  const auto wonIndex = room.randomOrFact("treasure", 8) - 1;
  Value sectors = Value::list();
  for (int i = 0; i < 8; ++i)
    sectors.push({{"lotteryId", i + 11}, {"awardType", i % 5 + 1}, {"multiple", kMultiples[i]}});
  Value message{{"seat", seat.number},
                {"fishId", fish.id},
                {"bulletLevel", RoomServer::level(seat)},
                {"awardShowData", sectors},
                {"lotteryId", wonIndex + 11},
                {"highAwardId", Value::list({idOf("DIAMOND")})},
                {"highAwardCnt", Value::list({500})}};
  addItems(room.inventory(seat),
           {{"GOLD", kMultiples[wonIndex] * RoomServer::level(seat)}, {"KELPORA_GROW_ICE", 1}},
           message);
  message.set("gold", room.gold(seat));
  room.broadcast("FISH_GATHER_TREASURE_CATCH_ACKC", message);
}

// The player also gets a sky gun, which he has to fire.
void swallowStar(RoomServer& room, Seat& seat, const Fish& fish) {
  constexpr int kStar = 4, kStarMultiple = 40, kMultiple = 240, kSkyGunMillis = 30'000;
  Value stars = Value::list(), multiples = Value::list(), swallowed = Value::list({fish.id});
  for (int star = 1; star <= 7; ++star) {
    stars.push(star);
    multiples.push(10 * star);
  }
  for (const Fish& other : room.removeVisibleFish(8)) swallowed.push(other.id);
  room.gold(seat) += kMultiple * RoomServer::level(seat);
  const int weapon = idOf("Super_Weapons_C"), ice = idOf("KELPORA_GROW_ICE");
  ++room.inventory(seat)[weapon];
  room.inventory(seat)[ice] += 2;
  room.broadcast("FISH_GIANT_KUN_CATCH_ACKC",
                 {{"seat", seat.number},
                  {"gold", room.gold(seat)},
                  {"fishId", swallowed},
                  {"bulletLevel", RoomServer::level(seat)},
                  {"goldMulti", kMultiple},
                  {"starIds", stars},
                  {"starMultis", multiples},
                  {"starId", kStar},
                  {"starGoldMulti", kStarMultiple},
                  {"weaponGrowId", Value::list({weapon})},
                  {"weaponGrowValue", Value::list({1})},
                  {"dropGoodsInfo", Value::list({{{"goodsId", weapon}, {"goodsCnt", 1}},
                                                 {{"goodsId", ice}, {"goodsCnt", 2}}})},
                  {"starrySkyId", fish.id},
                  {"residueTime", kSkyGunMillis}});
  if (seat.isBot) return;  // simulated players never fire it
  seat.weapons.set("FISH_STARRY_SKY_SYNC_ACKC", {{"seat", seat.number},
                                                 {"starrySkyId", fish.id},
                                                 {"residueTime", room.age() + kSkyGunMillis}});
}

// --- Conches ---

// The conches are in percent of the cannon level: by default as many as the fish has points.
template <int... kPercents>
void payConches(RoomServer& room, Seat& seat, const Fish& fish) {
  const int64_t level = RoomServer::level(seat);
  std::vector<int64_t> percents{kPercents...};
  if (percents.empty()) percents = {room.points(fish)};
  Value drops = Value::list();
  int64_t wonConches = 0;
  for (const int64_t percent : percents) {
    drops.push(std::max<int64_t>(1, percent * level / 100));
    wonConches += drops[drops.size() - 1].toInt();
  }
  int64_t& conches = room.inventory(seat)[idOf("KVOR_CONCH_ID")];
  conches += wonConches;
  Value message{{"seat", seat.number}, {"fishId", fish.id},  {"kindId", fish.kind},
                {"conch", conches},    {"conchDrop", drops}, {"bulletLevel", level}};
  addItems(room.inventory(seat), {{"KELPORA_GROW_ICE", 1}}, message);
  room.broadcast("KVOR_CATCH_CONCH_FISH_ACKC", message);
}

// The outer hall's game has only one reel.
void payReels(RoomServer& room, Seat& seat, const Fish& fish) {
  constexpr int kOuterHall = 6;
  room.zone == kOuterHall ? payConches<400>(room, seat, fish)
                          : payConches<400, 60>(room, seat, fish);
}

std::string stakeKey(const Value& fish) { return "dice" + fish.toText(); }

void offerDice(RoomServer& room, Seat& seat, const Fish& fish) {
  const int64_t& conches = room.inventory(seat)[idOf("KVOR_CONCH_ID")];
  const int64_t previousConches = conches;
  payConches<40>(room, seat, fish);
  seat.pending.set(stakeKey(fish.id), conches - previousConches);
}

void rollDice(RoomServer& room, Seat& seat, const Value& request) {
  const std::string name = stakeKey(request["fishId"]);
  if (!seat.pending.has(name)) return;  // the dice are rolled only once
  const int64_t stake = seat.pending[name].toInt(), bet = request["dice"].toInt();
  seat.pending.erase(name);
  int64_t& conches = room.inventory(seat)[idOf("KVOR_CONCH_ID")];
  Value roll{{"seat", seat.number}, {"draw", bet != 0}, {"addConch", 0}};
  if (bet) {
    const int64_t firstDie = room.randomOrFact("diceOne", 6),
                  secondDie = room.randomOrFact("diceTwo", 6), sum = firstDie + secondDie;
    const bool isWon = bet == (sum < 7 ? 1 : sum > 7 ? 2 : 3);
    const int64_t won = isWon ? stake * (sum == 7 ? 3 : firstDie == secondDie ? 2 : 1) : 0;
    conches += won;
    roll.merge({{"diceOne", firstDie}, {"diceTwo", secondDie}, {"win", isWon}, {"addConch", won}});
  }
  roll.set("conch", conches);
  room.broadcast("FISH_CONCH_DICE_ACKC", roll);
}

const bool catches = RoomServer::registerCatches({{"EFT_Deposit", smashDeposit},
                                                  {"EFT_Cornucopia", turnCornucopia},
                                                  {"EFT_KunFish", swallowStar},
                                                  {"EFT_ConchBoss", payConches<40>},
                                                  {"EFT_ConchElift", payConches<>},
                                                  {"longnv", offerDice},
                                                  {"longwang", payReels},
                                                  {"jinjielongwang", payConches<400, 60>},
                                                  {"sgcl", payConches<10, 30, 50, 100>}});
const bool dice = RoomServer::registerHandlers({{"fish_conch_dice", rollDice}});

}  // namespace
