// Free coins for a player who can't pay his next shot. The offer appears over his gun. If none is
// left for the day, a popup offers the shop instead. When he can pay again, for whatever reason,
// the offer is removed and auto-fire continues.
#pragma once

#include "module/kelpora/script/room/Room.h"

class Relief : public Node {
 public:
  explicit Relief(Room& room);

  void offerIfNeeded(const SeatRecord& ownSeat);    // only if he can't pay a shot
  void showReliefOffer(const SeatRecord& ownSeat);  // the server says that he can't pay
  void requestCoinBalance();  // the server has refused a shot: requests the current coins

 private:
  void updateOffer();

  Room& room_;
  // His coins and the cost of a shot at the time of the offer. 0 if he can pay.
  int64_t coinsAtOffer_ = 0, costAtOffer_ = 0;
  bool wasAutoFiring_ = false;
  double nextOfferAt_ = 0, nextRequestAt_ = 0;  // earliest times, as steadySeconds()
};
