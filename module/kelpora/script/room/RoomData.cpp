#include "module/kelpora/script/room/RoomData.h"

#include <algorithm>

#include "module/kelpora/script/data/KelporaGiftBtnDatas.h"
#include "module/kelpora/script/room/Bounty.h"
#include "module/kelpora/script/room/SkillEnergy.h"

RoomData::RoomData()
    : energy(std::make_shared<SkillEnergy>()),
      bounty(std::make_shared<Bounty>()),
      offers(std::make_shared<KelporaGiftBtnDatas>()) {}

SeatRecord* RoomData::getPlayerInfo(int seat) {
  return seat >= 0 && seat < int(seats.size()) && seats[seat].userId ? &seats[seat] : nullptr;
}

SeatRecord* RoomData::getPlayerInfoByUserId(int64_t id) {
  const auto found = std::ranges::find(seats, id, &SeatRecord::userId);
  return id && found != seats.end() ? &*found : nullptr;
}

SeatRecord* RoomData::sit(int seat, int64_t id) {
  if (seat < 0 || seat >= int(seats.size()) || !id) return nullptr;
  SeatRecord& record = seats[seat];
  if (record.userId != id) removePlayerInfo(seat);
  record.seat = seat;
  record.userId = id;
  record.isSelf = id == userId;
  if (record.isSelf) selfSeat = seat;
  return &record;
}

void RoomData::removePlayerInfo(int seat) {
  if (!getPlayerInfo(seat)) return;
  seats[seat] = {};
  bounty->leave(seat);
  if (selfSeat == seat) selfSeat = -1;
}

int RoomData::highestLevel() {
  const SeatRecord* ownSeat = getPlayerSelf();
  return ownSeat ? std::min(ownSeat->unlockedMaxLevel, maxCannonLevel) : maxCannonLevel;
}
