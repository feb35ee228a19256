/*
 * Calculates the time left for offers and applies the server's updates to them. The offers aren't
 * copied here: offerRecord() reads them from the player record, and changes go back through
 * setPlayer(), which also notifies the listeners.
 */
#include "module/hall2/script/data/OfferData.h"

#include <algorithm>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

const Value& offerRecord(const char* field) { return data().player.getPlayer()[field]; }

}  // namespace

// With a start of 1000 and an end of 8000, the result at 5000 is 3000. At exactly 8000 it is 0,
// and Over only after that, so just negative results are codes.
int64_t OfferData::checkActiveState(const Value& offer) {
  const int64_t now = VQTimeUtil::getCurrentServerTime(), endTime = offer["endTime"].toInt();
  if (!offer) return NoOffer;
  if (now < offer["startTime"].toInt()) return NotBegun;
  return now > endTime ? int64_t(Over) : endTime - now;
}

int64_t OfferData::getLimitTime() { return checkActiveState(offerRecord("limitTimeBuyInfo")); }
int64_t OfferData::getSeekDroganTime() { return checkActiveState(offerRecord("sailingBaseInfo")); }

// This gift has no start time.
int64_t OfferData::getMakeGiftTime() {
  return checkActiveState({{"endTime", offerRecord("customGift")["endTime"]}});
}

int64_t OfferData::getShopTipSecondsLeft() {
  // The negative codes become 0 before the division. Parts of a second are dropped: 1999 ms gives
  // 1.
  return std::max<int64_t>(0, checkActiveState(offerRecord("chargeBaseInfo"))) / 1000;
}

void OfferData::reschedule(std::string_view recordName, const Value& times) {
  if (!times.has("endTime")) return;
  const int64_t startTime = times["startTime"].toInt();
  // The client's clock may be slightly behind.
  const bool hasBegun = times["now"].toInt() >= startTime;
  // Starts from the old record, so that the offer's other fields survive the new times.
  Value offer = Value::record();
  offer.merge(data().player.getPlayer()[recordName]);
  // Once the server says that the offer has begun, a start of 0 keeps checkActiveState() from
  // returning NotBegun.
  offer.set("startTime", hasBegun ? 0 : startTime);
  offer.set("endTime", times["endTime"]);
  data().player.setPlayer({{std::string(recordName), offer}});
}

void OfferData::addOrLowAddGiveVolume(const Value& notice) {
  constexpr int kAdded = 1, kRemoved = 2;
  const Value &states = notice["updateState"], &couponIds = notice["couponId"],
              &expiryTimes = notice["expiredTime"];
  std::vector<Value> coupons;
  for (const Value& coupon : offerRecord("limitPlusCouponInfo")) coupons.push_back(coupon);
  // The three lists are parallel, and the shortest one sets the limit, so an incomplete entry at
  // the end is ignored.
  for (size_t i = 0; i < std::min({states.size(), couponIds.size(), expiryTimes.size()}); ++i) {
    if (states[i] == kAdded)
      coupons.insert(coupons.begin(),
                     {{"couponId", couponIds[i]}, {"expiredTime", expiryTimes[i]}});
    if (states[i] == kRemoved)
      std::erase_if(coupons,
                    [&](const Value& coupon) { return coupon["couponId"] == couponIds[i]; });
  }
  data().player.setPlayer({{"limitPlusCouponInfo", coupons}});
}

std::optional<int64_t> OfferData::secondsToNextCouponExpiry() {
  std::optional<int64_t> secondsToNextExpiry;
  for (const Value& coupon : offerRecord("limitPlusCouponInfo")) {
    const int64_t secondsLeft = coupon["expiredTime"].toInt() - VQTimeUtil::getCurrentSecondInt();
    // INT64_MAX stands in until a valid coupon is found. With 50, -3 and 20 seconds left, the
    // result is 20.
    if (secondsLeft > 0 && secondsLeft < secondsToNextExpiry.value_or(INT64_MAX))
      secondsToNextExpiry = secondsLeft;
  }
  return secondsToNextExpiry;
}

void OfferData::set_redPacket(const Value& record) {
  if (!record) return;
  data().player.setPlayer({{"redPacket", record}});
  const int64_t money = record["redPacketMoney"].toInt(), daysLeft = record["expiredDay"].toInt();
  data().player.setGrow(Grow::RED_PACKET, money);
  // With a negative amount the button needs at least 9 days left, otherwise at least 1.
  data().switches.updateStateByKey("btnRed", daysLeft >= (money < 0 ? 9 : 1));
}

int64_t OfferData::getCouponZoneLeftTime() {
  constexpr int64_t minutesByVipLevel[] = {40,  60,  80,  100, 120, 140, 160,
                                           180, 200, 220, 240, 300, 360};
  // Levels above the table use its last entry: level 15 gets 360 minutes, like level 12.
  const int64_t vipLevel =
      std::clamp<int64_t>(data().player.count(Grow::VIP), 0, std::size(minutesByVipLevel) - 1);
  // At level 0, 40 minutes are 2,400,000 ms. A count of 600,000 leaves 1,800,000, and a count
  // above the limit gives a negative result.
  return minutesByVipLevel[vipLevel] * 60'000 - data().player.count(Grow::COUPON_ZONE_TIME_ID);
}
