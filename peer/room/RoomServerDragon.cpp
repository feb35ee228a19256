// The dragon's zone: its wheels, which cost score, and the exchange of horns for gold and warheads.
#include <algorithm>

#include "peer/room/ItemExchange.h"

namespace {

using Seat = RoomServer::Seat;

// Each wheel stops at its fourth prize.
void turnWheel(RoomServer& room, Seat& seat, const Value& request) {
  // Score to pay and gold to win, for the wheel types 1 to 3 in order.
  constexpr struct {
    int64_t cost, gold;
  } kWheels[] = {{100, 20'000}, {500, 80'000}, {2000, 500'000}};
  // Brings other types to the nearest wheel, so that the index below stays within the table.
  const int64_t wheelType = std::clamp<int64_t>(request["lotteryType"].toInt(), 1, 3);
  const auto& [cost, gold] = kWheels[wheelType - 1];
  Value reply =
      exchangeItems(room.inventory(seat), {{idOf("Dragon_Integral"), -cost}, {idOf("GOLD"), gold}});
  // Kept now, because the refusal text replaces the empty reply that it is read from.
  const bool isPaid = bool(reply);
  if (!isPaid) reply = {{"msg", "神龙积分不足"}};
  // The prize id joins wheel and place: the second wheel gives 24.
  reply.merge({{"result", isPaid}, {"lotteryType", wheelType}, {"lotteryId", 10 * wheelType + 4}});
  room.sendWithTotals(seat, "DRAGON_SCORE_LOTTERY_ACKC", reply);
}

void exchangeHorns(RoomServer& room, Seat& seat, const Value& request) {
  const int64_t offerId = request["itemId"].toInt(),
                times = std::clamp<int64_t>(request["times"].toInt(), 1, 10);
  const int64_t hornsPerKind = offerId == 3 ? 3 : 2;  // the third offer takes both kinds
  ItemChanges changes;
  // The first offer takes only BenLei horns and the second only LieYan horns. The first offer
  // taken twice costs 4 horns and gives 60,000 gold and 2 torpedoes; the third taken once costs 3
  // of each kind and gives 45,000 gold.
  if (offerId != 2) changes.emplace_back(idOf("BenLei_Horn"), -hornsPerKind * times);
  if (offerId != 1) changes.emplace_back(idOf("LieYan_Horn"), -hornsPerKind * times);
  changes.emplace_back(idOf("GOLD"), 15'000 * hornsPerKind * times);
  changes.emplace_back(idOf("TORPEDO_SILVER_ID"), times);
  Value reply = exchangeItems(room.inventory(seat), changes);
  const int refusalCode = reply ? 0 : 1;
  // A refused exchange starts again from an empty record, to which the code is then added.
  if (refusalCode) reply = Value::record();
  reply.merge({{"resultId", refusalCode}, {"protectTimes", 4}});
  room.sendWithTotals(seat, "COLOR_EXTRACT_ACKC", reply);
}

const bool areHandlersRegistered = RoomServer::registerHandlers(
    {{"dragon_score_lottery", turnWheel}, {"color_extract", exchangeHorns}});

}  // namespace
