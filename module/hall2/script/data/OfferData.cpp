#include "module/hall2/script/data/OfferData.h"

#include <algorithm>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

const Value& offerRecord(const char* field) { return data().player.getPlayer()[field]; }

}  // namespace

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

int64_t OfferData::getChargeBaseSeconds() {
  return std::max<int64_t>(0, checkActiveState(offerRecord("chargeBaseInfo"))) / 1000;
}

void OfferData::reschedule(std::string_view record, const Value& times) {
  if (!times.has("endTime")) return;
  const int64_t startTime = times["startTime"].toInt();
  const bool hasBegun =
      times["now"].toInt() >= startTime;  // the client's clock may be slightly behind
  Value offer = Value::record();
  offer.merge(data().player.getPlayer()[record]);
  offer.set("startTime", hasBegun ? 0 : startTime);
  offer.set("endTime", times["endTime"]);
  data().player.setPlayer({{std::string(record), offer}});
}

void OfferData::addOrLowAddGiveVolume(const Value& notice) {
  constexpr int kAdded = 1, kRemoved = 2;
  const Value &states = notice["updateState"], &ids = notice["couponId"],
              &times = notice["expiredTime"];
  std::vector<Value> coupons;
  for (const Value& coupon : offerRecord("limitPlusCouponInfo")) coupons.push_back(coupon);
  for (size_t i = 0; i < std::min({states.size(), ids.size(), times.size()}); ++i) {
    if (states[i] == kAdded)
      coupons.insert(coupons.begin(), {{"couponId", ids[i]}, {"expiredTime", times[i]}});
    if (states[i] == kRemoved)
      std::erase_if(coupons, [&](const Value& coupon) { return coupon["couponId"] == ids[i]; });
  }
  data().player.setPlayer({{"limitPlusCouponInfo", coupons}});
}

std::optional<int64_t> OfferData::nextCouponExpiry() {
  std::optional<int64_t> leastSeconds;
  for (const Value& coupon : offerRecord("limitPlusCouponInfo")) {
    const int64_t secondsLeft = coupon["expiredTime"].toInt() - VQTimeUtil::getCurrentSecondInt();
    if (secondsLeft > 0 && secondsLeft < leastSeconds.value_or(INT64_MAX))
      leastSeconds = secondsLeft;
  }
  return leastSeconds;
}

void OfferData::set_redPacket(const Value& record) {
  if (!record) return;
  data().player.setPlayer({{"redPacket", record}});
  const int64_t money = record["redPacketMoney"].toInt(), days = record["expiredDay"].toInt();
  data().player.setGrow(Grow::RED_PACKET, money);
  data().switches.updateStateByKey("btnRed", days >= (money < 0 ? 9 : 1));
}

int64_t OfferData::getCouponZoneLeftTime() {
  constexpr int64_t minutes[] = {40, 60, 80, 100, 120, 140, 160, 180, 200, 220, 240, 300, 360};
  const int64_t level =
      std::clamp<int64_t>(data().player.grow(Grow::VIP), 0, std::size(minutes) - 1);
  return minutes[level] * 60'000 - data().player.grow(Grow::COUPON_ZONE_TIME_ID);
}
