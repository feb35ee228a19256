// Offers and events with an end. Their records are in the player record. These functions calculate
// values from them. Times are the server's, in milliseconds unless a name says otherwise.
#pragma once

#include <optional>
#include <string_view>

#include "engine/core/Value.h"

class OfferData {
 public:
  // --- The remaining time, or why there is none ---
  enum NoTimeLeft : int64_t { NotBegun = -1, Over = -2, NoOffer = -3 };
  static int64_t checkActiveState(const Value& offer);  // {startTime, endTime}
  static int64_t getLimitTime();                        // the limited-time shop
  static int64_t getSeekDroganTime();                   // the voyage to the dragons
  static int64_t getMakeGiftTime();                     // the gift made for this player
  static int64_t getShopTipSecondsLeft();               // the shop's tip; 0 if there is none
  // Applies a message with an offer's start and end, and the server's current time.
  static void reschedule(std::string_view recordName, const Value& times);
  static void endOffer(std::string_view recordName) {
    reschedule(recordName, {{"startTime", 0}, {"endTime", 0}});
  }

  // --- Coupons that add something to a purchase, {couponId, expiredTime in seconds} each ---
  static void addOrLowAddGiveVolume(const Value& notice);     // some were added or removed
  static std::optional<int64_t> secondsToNextCouponExpiry();  // empty if none is valid

  // --- The red packet of the day ---
  static void set_redPacket(const Value& record);

  // --- The coupon room, where VIP players may stay for a time each day ---
  static int64_t getCouponZoneLeftTime();
  Value couponRoomInfo;  // {zoneState, minCannonLv, minVip, couponPool}

  void resetData() { *this = {}; }
};
