// Catches whose win the client reveals with a wheel, reels, beads or dice. The win is decided with
// the catch, except for the dice.
#include <algorithm>

#include "peer/room/ItemExchange.h"

namespace {

using Seat = RoomServer::Seat;
using Fish = RoomServer::Fish;

// The value is paid first, so that the message contains the new balance. giveDrops then adds its
// items to the same message.
void catchPiggyBank(RoomServer& room, Seat& seat, const Fish& fish) {
  room.gold(seat) += room.fishValue(fish, seat);
  Value message{{"seat", seat.number},
                {"gold", room.gold(seat)},
                {"bulletLevel", RoomServer::cannonLevel(seat)},
                {"fishId", fish.id}};
  room.giveDrops(seat, fish, message);
  room.broadcast("KVOR_CATCH_DEPOSIT_FISH_ACKC", message);
}

void turnCornucopia(RoomServer& room, Seat& seat, const Fish& fish) {
  // The index of a sector is its position here, so the number of entries must match the 8 in the
  // draw and in the loop.
  constexpr int kMultiples[] = {30, 50, 80, 100, 150, 200, 300, 500};
  // The draw counts from 1 to 8, the table from 0 to 7.
  const auto wonSectorIndex = room.randomOrFact("treasure", 8) - 1;
  Value sectors = Value::list();
  // The ids on the wheel are 11 to 18, and the won id below must use the same offset. The award
  // types run from 1 to 5 and then start again at 1.
  for (int i = 0; i < 8; ++i)
    sectors.push({{"lotteryId", i + 11}, {"awardType", i % 5 + 1}, {"multiple", kMultiples[i]}});
  Value message{{"seat", seat.number},
                {"fishId", fish.id},
                {"bulletLevel", RoomServer::cannonLevel(seat)},
                {"awardShowData", sectors},
                {"lotteryId", wonSectorIndex + 11},
                {"highAwardId", Value::list({idOf("DIAMOND")})},
                {"highAwardCnt", Value::list({500})}};
  // The fourth sector has a multiple of 100, so at cannon level 50 it pays 5,000 gold. The piece
  // of ice is given with every sector.
  addAndListItems(room.inventory(seat),
                  {{"GOLD", kMultiples[wonSectorIndex] * RoomServer::cannonLevel(seat)},
                   {"KELPORA_GROW_ICE", 1}},
                  message);
  // Has to come after the payment to show the new balance.
  message.set("gold", room.gold(seat));
  room.broadcast("FISH_GATHER_TREASURE_CATCH_ACKC", message);
}

// The player also gets a sky gun, which he has to fire.
void catchGiantKun(RoomServer& room, Seat& seat, const Fish& fish) {
  // The star and its multiple are fixed and must fit the list built below, where star 4 has 10 * 4
  // = 40. The win is worked out from kWinMultiple alone.
  constexpr int kWonStar = 4, kStarMultiple = 40, kWinMultiple = 240, kSkyGunMillis = 30'000;
  Value stars = Value::list(), starMultiples = Value::list(), swallowedIds = Value::list({fish.id});
  for (int star = 1; star <= 7; ++star) {
    stars.push(star);
    starMultiples.push(10 * star);
  }
  // The swallowed fish follow the caught one in the list. This method pays nothing for them.
  for (const Fish& other : room.removeVisibleCommonFish(8)) swallowedIds.push(other.id);
  room.gold(seat) += kWinMultiple * RoomServer::cannonLevel(seat);
  const int superWeaponId = idOf("Super_Weapons_C"), iceId = idOf("KELPORA_GROW_ICE");
  // The message repeats these amounts as plain numbers, so a change here must be made there too.
  ++room.inventory(seat)[superWeaponId];
  room.inventory(seat)[iceId] += 2;
  room.broadcast("FISH_GIANT_KUN_CATCH_ACKC",
                 {{"seat", seat.number},
                  {"gold", room.gold(seat)},
                  {"fishId", swallowedIds},
                  {"bulletLevel", RoomServer::cannonLevel(seat)},
                  {"goldMulti", kWinMultiple},
                  {"starIds", stars},
                  {"starMultis", starMultiples},
                  {"starId", kWonStar},
                  {"starGoldMulti", kStarMultiple},
                  {"weaponGrowId", Value::list({superWeaponId})},
                  {"weaponGrowValue", Value::list({1})},
                  {"dropGoodsInfo", Value::list({{{"goodsId", superWeaponId}, {"goodsCnt", 1}},
                                                 {{"goodsId", iceId}, {"goodsCnt", 2}}})},
                  {"starrySkyId", fish.id},
                  {"residueTime", kSkyGunMillis}});
  if (seat.isBot) return;  // simulated players never fire it
  // The state is kept under the name of its message. Here residueTime is the room's age at which
  // the gun ends, while the message above gives a duration: at an age of 100,000 ms, the one is
  // 130,000 and the other 30,000.
  seat.activeWeapons.set("FISH_STARRY_SKY_SYNC_ACKC",
                         {{"seat", seat.number},
                          {"starrySkyId", fish.id},
                          {"residueTime", room.ageMillis() + kSkyGunMillis}});
}

// --- Conches ---

// The conches are in percent of the cannon level: by default as many as the fish has points.
template <int... kPercents>
void payConches(RoomServer& room, Seat& seat, const Fish& fish) {
  const int64_t level = RoomServer::cannonLevel(seat);
  std::vector<int64_t> percents{kPercents...};
  // Without template arguments, the base value of the fish is the only percentage.
  if (percents.empty()) percents = {room.baseValue(fish)};
  Value conchDrops = Value::list();
  int64_t wonConches = 0;
  for (const int64_t percent : percents) {
    // At level 50, 400 and 60 percent give drops of 200 and 30 conches. The division drops
    // fractions, so 60 percent of level 1 would be 0. The minimum turns this into 1.
    conchDrops.push(std::max<int64_t>(1, percent * level / 100));
    // Adds up what was really put into the list, including the minimum, so the total always equals
    // the drops shown.
    wonConches += conchDrops[conchDrops.size() - 1].toInt();
  }
  // The balance is changed through the reference before the message is built, which therefore
  // shows the new one.
  int64_t& conchBalance = room.inventory(seat)[idOf("KVOR_CONCH_ID")];
  conchBalance += wonConches;
  room.countForLobbyTasks(seat, {"conch"}, wonConches);
  Value message{{"seat", seat.number},   {"fishId", fish.id},       {"kindId", fish.kindId},
                {"conch", conchBalance}, {"conchDrop", conchDrops}, {"bulletLevel", level}};
  addAndListItems(room.inventory(seat), {{"KELPORA_GROW_ICE", 1}}, message);
  room.broadcast("KVOR_CATCH_CONCH_FISH_ACKC", message);
}

// The outer hall's game has only one reel.
void payReelWin(RoomServer& room, Seat& seat, const Fish& fish) {
  // Each percentage is one entry in conchDrop. The outer hall gets 400 alone, the other zones 400
  // and 60.
  constexpr int kOuterHall = 6;
  room.zone == kOuterHall ? payConches<400>(room, seat, fish)
                          : payConches<400, 60>(room, seat, fish);
}

// offerDice and rollDice must build the same key. With the fish id in it, a player can have
// several open offers at once.
std::string stakeKey(const Value& fishId) { return "dice" + fishId.toText(); }

void offerDice(RoomServer& room, Seat& seat, const Fish& fish) {
  // The reference sees what payConches adds, while the copy below keeps the old balance. This
  // needs the reference to stay valid when payConches adds items to the inventory.
  const int64_t& conchBalance = room.inventory(seat)[idOf("KVOR_CONCH_ID")];
  const int64_t previousBalance = conchBalance;
  payConches<40>(room, seat, fish);
  // The stake is exactly what this catch paid: 20 conches at level 50. The player already owns
  // them, and the dice can only add to them.
  seat.temporaryState.set(stakeKey(fish.id), conchBalance - previousBalance);
}

void rollDice(RoomServer& room, Seat& seat, const Value& request) {
  const std::string key = stakeKey(request["fishId"]);
  if (!seat.temporaryState.has(key)) return;  // the dice are rolled only once
  const int64_t stake = seat.temporaryState[key].toInt(), bet = request["dice"].toInt();
  // Erased before the roll, so that a second request finds no stake. Declining uses up the offer
  // too.
  seat.temporaryState.erase(key);
  int64_t& conchBalance = room.inventory(seat)[idOf("KVOR_CONCH_ID")];
  Value roll{{"seat", seat.number}, {"draw", bet != 0}, {"addConch", 0}};
  // A bet of 0 means that the player declines. No dice are thrown, and the room gets the roll with
  // draw false and no added conches.
  if (bet) {
    const int64_t firstDie = room.randomOrFact("diceOne", 6),
                  secondDie = room.randomOrFact("diceTwo", 6), sum = firstDie + secondDie;
    // The player bets on a sum below 7 (1), above 7 (2) or of exactly 7 (3).
    const bool isWon = bet == (sum < 7 ? 1 : sum > 7 ? 2 : 3);
    // A won bet on 7 adds three times the stake, a won bet with two equal dice twice the stake,
    // any other won bet the stake once. With a stake of 20, 3 and 4 add 60, 2 and 2 add 40, 2 and
    // 3 add 20. A lost bet adds 0 and takes nothing away.
    const int64_t wonConches = isWon ? stake * (sum == 7 ? 3 : firstDie == secondDie ? 2 : 1) : 0;
    conchBalance += wonConches;
    room.countForLobbyTasks(seat, {"conch"}, wonConches);
    roll.merge(
        {{"diceOne", firstDie}, {"diceTwo", secondDie}, {"win", isWon}, {"addConch", wonConches}});
  }
  // Set after both cases, so the balance is right with or without a roll.
  roll.set("conch", conchBalance);
  room.broadcast("FISH_CONCH_DICE_ACKC", roll);
}

// The template arguments are the percentages for each type, and the empty list stands for the
// fish's own points. Only one type needs payReelWin, because its drops depend on the zone.
const bool areCatchesRegistered =
    RoomServer::registerCatchHandlers({{"EFT_Deposit", catchPiggyBank},
                                       {"EFT_Cornucopia", turnCornucopia},
                                       {"EFT_KunFish", catchGiantKun},
                                       {"EFT_ConchBoss", payConches<40>},
                                       {"EFT_ConchElift", payConches<>},
                                       {"longnv", offerDice},
                                       {"longwang", payReelWin},
                                       {"jinjielongwang", payConches<400, 60>},
                                       {"sgcl", payConches<10, 30, 50, 100>}});
// The dice are a request and not part of the catch, because the player places his bet after
// offerDice has stored the stake.
const bool areHandlersRegistered = RoomServer::registerHandlers({{"fish_conch_dice", rollDice}});

}  // namespace
