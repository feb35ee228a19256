// Unlocks cannon levels, and handles the lottery for gold fish and the cards of the palace.
#include <algorithm>
#include <cmath>

#include "module/hall2/script/utils/Awards.h"
#include "peer/PeerTables.h"
#include "peer/Workshop.h"
#include "peer/room/RoomServer.h"

namespace {

using Seat = RoomServer::Seat;

// The new level is sent to all seats, a refusal only to the player.
void unlock(RoomServer& room, Seat& seat, const Value& request) {
  Value replies = unlockCannon(room.inventory(seat), request, room.maxCannonLevel());
  if (!replies.has("FISH_CANNON_UPGRADE_ACKC"))
    return room.send(seat, replies.fields().front().name, replies.fields().front().value);
  Value& reply = replies.at("FISH_CANNON_UPGRADE_ACKC");
  reply.set("seat", seat.number);
  seat.record.set("maxCannonLevel", reply["level"]);
  room.broadcast("FISH_CANNON_UPGRADE_ACKC", reply);
}

void drawLottery(RoomServer& room, Seat& seat, const Value& request) {
  const Value lottery = roomTable("fish_fishLottery_config");
  const Value& grade = lottery["fishLottery"][size_t(request["lotterType"].toInt())];
  const Value& prizes = lottery[grade["sheet"].toText()];
  int64_t &fishCount = room.inventory(seat)[idOf("KVOR_LOTTER_FISH")],
          &credits = room.inventory(seat)[idOf("KVOR_LOTTER_CREDITS")];
  const int refusal = prizes.empty()                       ? 3
                      : fishCount < grade["fish"].toInt()  ? 1
                      : credits < grade["credits"].toInt() ? 2
                                                           : 0;
  if (refusal)
    return room.send(
        seat, "FISH_LOTTER_FAIL_ACKC",
        {{"seat", seat.number}, {"fishNum", fishCount}, {"credits", credits}, {"failId", refusal}});
  fishCount = credits = 0;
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
  constexpr int kCardKinds = 13;
  constexpr int64_t kMeanCardValue = 570'000;
  const int card = idOf("FlowerFruitPai_A") + int(room.randomBetween(0, kCardKinds - 0.1));
  Value remaining = Value::list(), wonCards = Value::list();
  for (const Value& tableCard : room.cards)
    (wonCards.empty() && tableCard != card ? remaining : wonCards).push(tableCard);
  (wonCards.empty() ? remaining : wonCards).push(card);
  room.cards = remaining;
  const int64_t win = std::max<int64_t>(0, room.fishValue(fish, seat) - kMeanCardValue),
                prize = valueOfCards(wonCards);
  room.gold(seat) += win + prize;
  Value message{{"seat", seat.number},
                {"gold", room.gold(seat)},
                {"fishGold", win},
                {"fishId", fish.id},
                {"bulletLevel", RoomServer::level(seat)},
                {"dropCardId", card},
                {"eliminateCardList", wonCards},
                {"endCardList", remaining},
                {"cardElimitateGold", prize}};
  room.drop(seat, fish, message);
  room.broadcast("KVOR_ELIMINATE_FISH_CATCH_ACKC", message);
}

// The king card takes all cards of the table.
void takeCards(RoomServer& room, Seat& seat, const Value&) {
  int64_t& kings = room.inventory(seat)[idOf("FlowerFruitPai_Wang")];
  if (kings <= 0 || room.cards.empty())
    return room.send(seat, "KVOR_ELIMINATE_USE_TAKE_ALL_CARD_FAIL_ACKC",
                     {{"failId", kings <= 0 ? 1 : 3}, {"eliminateCardCount", kings}});
  --kings;
  const Value cards = std::exchange(room.cards, Value::list());
  const int64_t prize = valueOfCards(cards);
  room.gold(seat) += prize;
  room.broadcast("KVOR_ELIMINATE_USE_TAKE_ALL_CARD_ACKC",
                 {{"seat", seat.number},
                  {"gold", room.gold(seat)},
                  {"dropCardId", idOf("FlowerFruitPai_Wang")},
                  {"eliminateCardList", cards},
                  {"endCardList", Value::list()},
                  {"cardElimitateGold", prize},
                  {"eliminateCardCount", kings}});
}

const bool turtles = RoomServer::registerCatches({{"EFT_FlowerFruitFish", layCard}});
const bool growth = RoomServer::registerHandlers({{"fish_cannon_upgrade", unlock},
                                                  {"fish_lotter", drawLottery},
                                                  {"kvor_eliminate_use_take_all_card", takeCards}});

}  // namespace

// A gold fish adds a tenth of its value, but only if it isn't part of a formation.
void RoomServer::countGoldFish(const Seat& seat, const Fish& fish) {
  if (type(fish) != "EFT_Gold" || fish.members > 1) return;
  constexpr int64_t kMaxFish = 5, kMaxCredits = 2'000'000;
  int64_t &count = inventory(seat)[idOf("KVOR_LOTTER_FISH")],
          &credits = inventory(seat)[idOf("KVOR_LOTTER_CREDITS")];
  count = std::min(count + 1, kMaxFish);
  credits = std::min<int64_t>(credits + std::llround(double(points(fish) * level(seat)) / 10),
                              kMaxCredits);
}
