/*
 * Keeps the seat records, the player's own seat number and the bounty in step as players come and
 * go. A seat is taken while its userId isn't 0, and the lookups return null for the others. Giving
 * a seat to somebody else clears it first through removePlayerInfo().
 */
#include "module/kelpora/script/room/RoomData.h"

#include <algorithm>

#include "module/kelpora/script/data/KelporaGiftBtnDatas.h"
#include "module/kelpora/script/room/Bounty.h"
#include "module/kelpora/script/room/SkillEnergy.h"

RoomData::RoomData()
    : skillEnergy(std::make_shared<SkillEnergy>()),
      bounty(std::make_shared<Bounty>()),
      offerButtonData(std::make_shared<KelporaGiftBtnDatas>()) {}

SeatRecord* RoomData::getPlayerInfo(int seatNumber) {
  return seatNumber >= 0 && seatNumber < int(seats.size()) && seats[seatNumber].userId
             ? &seats[seatNumber]
             : nullptr;
}

SeatRecord* RoomData::getPlayerInfoByUserId(int64_t playerId) {
  const auto found = std::ranges::find(seats, playerId, &SeatRecord::userId);
  // An id of 0 would match the first empty seat, so it never counts as found.
  return playerId && found != seats.end() ? &*found : nullptr;
}

SeatRecord* RoomData::giveSeatToPlayer(int seatNumber, int64_t playerId) {
  if (seatNumber < 0 || seatNumber >= int(seats.size()) || !playerId) return nullptr;
  SeatRecord& record = seats[seatNumber];
  // A new player must not inherit the items, gun or bounty counts of the one before.
  if (record.userId != playerId) removePlayerInfo(seatNumber);
  record.seatNumber = seatNumber;
  record.userId = playerId;
  record.isSelf = playerId == ownUserId;
  if (record.isSelf) ownSeatNumber = seatNumber;
  return &record;
}

void RoomData::removePlayerInfo(int seatNumber) {
  if (!getPlayerInfo(seatNumber)) return;
  seats[seatNumber] = {};
  bounty->clearSeat(seatNumber);
  if (ownSeatNumber == seatNumber) ownSeatNumber = -1;
}

int RoomData::highestUsableCannonLevel() {
  const SeatRecord* ownSeat = getPlayerSelf();
  // With level 500 unlocked in a room that allows 300, this gives 300.
  return ownSeat ? std::min(ownSeat->unlockedCannonLevel, maxCannonLevel) : maxCannonLevel;
}
