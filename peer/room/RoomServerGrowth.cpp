// Unlocks cannon levels, and handles the lottery for gold fish and the cards of the palace.
#include <algorithm>
#include <cmath>

#include "module/kelpora/script/data/GoldCards.h"
#include "peer/lobby/Workshop.h"
#include "peer/room/RoomServer.h"
#include "peer/server/PeerTables.h"

namespace {

using Seat = RoomServer::Seat;

// The new level is sent to all seats, a refusal only to the player.
void unlockCannonLevel(RoomServer& room, Seat& seat, const Value& request) {
  Value replies = unlockCannonLevels(room.inventory(seat), request, room.maxCannonLevel());
  if (!replies.has("FISH_CANNON_UPGRADE_ACKC"))
    return room.send(seat, replies.fields().front().name, replies.fields().front().value);
  Value& reply = replies.at("FISH_CANNON_UPGRADE_ACKC");
  reply.set("seat", seat.number);
  seat.playerState.set("maxCannonLevel", reply["level"]);
  room.broadcast("FISH_CANNON_UPGRADE_ACKC", reply);
}

void drawLottery(RoomServer& room, Seat& seat, const Value& request) {
  const Value lottery = roomTable("fish_fishLottery_config");
  const Value& lotteryRow = lottery["fishLottery"][size_t(request["lotterType"].toInt())];
  const Value& prizes = lottery[lotteryRow["sheet"].toText()];
  int64_t &goldFishCount = room.inventory(seat)[idOf("KVOR_LOTTER_FISH")],
          &lotteryPoints = room.inventory(seat)[idOf("KVOR_LOTTER_CREDITS")];
  const int refusalCode = prizes.empty()                                  ? 3
                          : goldFishCount < lotteryRow["fish"].toInt()    ? 1
                          : lotteryPoints < lotteryRow["credits"].toInt() ? 2
                                                                          : 0;
  if (refusalCode)
    return room.send(seat, "FISH_LOTTER_FAIL_ACKC",
                     {{"seat", seat.number},
                      {"fishNum", goldFishCount},
                      {"credits", lotteryPoints},
                      {"failId", refusalCode}});
  goldFishCount = lotteryPoints = 0;
  const Value& prize = prizes[size_t(room.randomBetween(0, double(prizes.size()) - 0.01))];
  addItem(room.inventory(seat), int(prize["growId"].toInt()), prize["num"].toInt());
  room.broadcast("FISH_LOTTER_ACKC", {{"seat", seat.number},
                                      {"lotterId", prize["id"]},
                                      {"awardGrowId", prize["growId"]},
                                      {"awardGrowCnt", prize["num"]}});
}

// --- The palace's table of cards ---

// A golden turtle always drops a card, and pays the rest of its value in gold. With a small cannon
// the card is worth more than the turtle, so the player gets too much. If the table already has an
// equal card, the player wins both and all cards between them.
void layCard(RoomServer& room, Seat& seat, const RoomServer::Fish& fish) {
  constexpr int kCardKindCount = 13;
  constexpr int64_t kAverageCardValue = 570'000;
  const int cardId = idOf("FlowerFruitPai_A") + int(room.randomBetween(0, kCardKindCount - 0.1));
  Value remainingCards = Value::list(), wonCards = Value::list();
  for (const Value& tableCard : room.palaceCards)
    (wonCards.empty() && tableCard != cardId ? remainingCards : wonCards).push(tableCard);
  (wonCards.empty() ? remainingCards : wonCards).push(cardId);
  room.palaceCards = remainingCards;
  const int64_t fishGold = std::max<int64_t>(0, room.fishValue(fish, seat) - kAverageCardValue),
                cardGold = valueOfGoldCards(wonCards);
  room.gold(seat) += fishGold + cardGold;
  Value message{{"seat", seat.number},
                {"gold", room.gold(seat)},
                {"fishGold", fishGold},
                {"fishId", fish.id},
                {"bulletLevel", RoomServer::cannonLevel(seat)},
                {"dropCardId", cardId},
                {"eliminateCardList", wonCards},
                {"endCardList", remainingCards},
                {"cardElimitateGold", cardGold}};
  room.giveDrops(seat, fish, message);
  room.broadcast("KVOR_ELIMINATE_FISH_CATCH_ACKC", message);
}

// The king card takes all cards of the table.
void takeAllCards(RoomServer& room, Seat& seat, const Value&) {
  int64_t& kingCards = room.inventory(seat)[idOf("FlowerFruitPai_Wang")];
  if (kingCards <= 0 || room.palaceCards.empty())
    return room.send(seat, "KVOR_ELIMINATE_USE_TAKE_ALL_CARD_FAIL_ACKC",
                     {{"failId", kingCards <= 0 ? 1 : 3}, {"eliminateCardCount", kingCards}});
  --kingCards;
  const Value cards = std::exchange(room.palaceCards, Value::list());
  const int64_t prize = valueOfGoldCards(cards);
  room.gold(seat) += prize;
  room.broadcast("KVOR_ELIMINATE_USE_TAKE_ALL_CARD_ACKC",
                 {{"seat", seat.number},
                  {"gold", room.gold(seat)},
                  {"dropCardId", idOf("FlowerFruitPai_Wang")},
                  {"eliminateCardList", cards},
                  {"endCardList", Value::list()},
                  {"cardElimitateGold", prize},
                  {"eliminateCardCount", kingCards}});
}

const bool areCatchesRegistered =
    RoomServer::registerCatchHandlers({{"EFT_FlowerFruitFish", layCard}});
const bool areHandlersRegistered =
    RoomServer::registerHandlers({{"fish_cannon_upgrade", unlockCannonLevel},
                                  {"fish_lotter", drawLottery},
                                  {"kvor_eliminate_use_take_all_card", takeAllCards}});

}  // namespace

// A gold fish adds a tenth of its value, but only if it isn't part of a formation.
void RoomServer::countGoldFishForLottery(const Seat& seat, const Fish& fish) {
  if (typeName(fish) != "EFT_Gold" || fish.memberCount > 1) return;
  constexpr int64_t kMaxGoldFish = 5, kMaxLotteryPoints = 2'000'000;
  int64_t &goldFishCount = inventory(seat)[idOf("KVOR_LOTTER_FISH")],
          &lotteryPoints = inventory(seat)[idOf("KVOR_LOTTER_CREDITS")];
  goldFishCount = std::min(goldFishCount + 1, kMaxGoldFish);
  lotteryPoints = std::min<int64_t>(
      lotteryPoints + std::llround(double(baseValue(fish) * cannonLevel(seat)) / 10),
      kMaxLotteryPoints);
}
