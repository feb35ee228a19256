#include "module/hall2/script/data/OfferData.h"

#include <algorithm>

#include "module/hall2/script/data/Data.h"
#include "module/sdk/util/VQTimeUtil.h"

namespace {

int64_t timeLeft(const char* record, bool mayBeginLater = true) {
  const Value& offer = data().game.getPlayer()[record];
  const int64_t now = VQTimeUtil::getCurrentServerTime();
  if (!offer) return OfferData::NoOffer;
  if (mayBeginLater && now < offer["startTime"].toInt()) return OfferData::NotBegun;
  if (now > offer["endTime"].toInt()) return OfferData::Over;
  return offer["endTime"].toInt() - now;
}

}  // namespace

int64_t OfferData::getLimitTime() { return timeLeft("limitTimeBuyInfo"); }
int64_t OfferData::getSeekDroganTime() { return timeLeft("sailingBaseInfo"); }
int64_t OfferData::getMakeGiftTime() { return timeLeft("customGift", false); }

int64_t OfferData::getChargeBaseSeconds() {
  return std::max<int64_t>(0, timeLeft("chargeBaseInfo")) / 1000;
}

void OfferData::reschedule(std::string_view record, const Value& times) {
  if (!times.has("endTime")) return;
  data().game.setField(record, "startTime", times["startTime"]);
  data().game.setField(record, "endTime", times["endTime"]);
}

void OfferData::addOrLowAddGiveVolume(const Value& push) {
  constexpr int kAdded = 1, kRemoved = 2;
  const Value &states = push["updateState"], &ids = push["couponId"], &times = push["expiredTime"];
  std::vector<Value> coupons;
  for (const Value& coupon : data().game.getPlayer()["limitPlusCouponInfo"])
    coupons.push_back(coupon);
  for (size_t i = 0; i < std::min({states.size(), ids.size(), times.size()}); ++i) {
    if (states[i] == kAdded)
      coupons.insert(coupons.begin(), {{"couponId", ids[i]}, {"expiredTime", times[i]}});
    if (states[i] == kRemoved)
      std::erase_if(coupons, [&](const Value& coupon) { return coupon["couponId"] == ids[i]; });
  }
  data().game.setPlayer({{"limitPlusCouponInfo", coupons}});
}

std::optional<int64_t> OfferData::nextCouponExpiry() {
  std::optional<int64_t> next;
  for (const Value& coupon : data().game.getPlayer()["limitPlusCouponInfo"]) {
    const int64_t left = coupon["expiredTime"].toInt() - VQTimeUtil::getCurrentSecondInt();
    if (left > 0 && left < next.value_or(INT64_MAX)) next = left;
  }
  return next;
}

void OfferData::set_redPacket(const Value& record) {
  if (!record) return;
  data().game.setPlayer({{"redPacket", record}});
  const int64_t money = record["redPacketMoney"].toInt(), days = record["expiredDay"].toInt();
  data().game.setGrow(PlayerStore::RED_PACKET, money);
  data().switches.updateStateByKey("btnRed", days >= (money < 0 ? 9 : 1));
}

int64_t OfferData::getCouponZoneLeftTime() {
  constexpr int64_t minutes[] = {40, 60, 80, 100, 120, 140, 160, 180, 200, 220, 240, 300, 360};
  const int64_t level =
      std::clamp<int64_t>(data().game.grow(PlayerStore::VIP), 0, std::size(minutes) - 1);
  return minutes[level] * 60'000 - data().game.grow(PlayerStore::COUPON_ZONE_TIME_ID);
}
