/*
 * Keeps the latest replies on relief, the timed gift and the sign-in, and derives the red dots
 * from them and from the player's own values. Each setter refreshes the dots first and then
 * signals the change.
 */
#include "module/hall2/script/data/WelfareData.h"

#include <algorithm>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/public/script/utils/Items.h"

WelfareData::WelfareData(PlayerStore& player) {
  // Relief depends on these three values, which can change without a new welfare reply. Only the
  // dots are refreshed here; `changed` isn't sent.
  player.changed.connect(this, [this](int growId) {
    if (growId == Grow::GOLD || growId == Grow::VIP || growId == Grow::RELIEF_CNT) updateRedDots();
  });
}

void WelfareData::setRelief(const Value& reply) {
  relief_ = reply;
  announceChange();
}

void WelfareData::setFixed(const Value& reply) {
  timedGift_ = reply;
  announceChange();
}

void WelfareData::setdaySign(const Value& reply) {
  signIn_ = reply;
  announceChange();
}

std::optional<WelfareData::NextSignIn> WelfareData::getNextDay() const {
  if (signIn_.isNull()) return {};
  // The rewards repeat every 7 days: signDay 3 gives day 4, and signDay 7 gives day 1 again.
  const int day = int(signIn_["signDay"].toInt()) % 7 + 1;
  const Value items = parseAwardItems(data().csv.getSign(day)["reward"].toText());
  return NextSignIn{items[0]["value"].toText(), checkSign() ? "今日奖励可领" : "明日登陆可领"};
}

bool WelfareData::checkFixed() const {
  return timedGift_["open"].toInt() != 0 && !timedGift_["status"].toBool();
}

bool WelfareData::checkSign() const { return !signIn_.isNull() && !signIn_["isSign"].toBool(); }

bool WelfareData::checkBroke() {
  constexpr int64_t kLastVipRow = 10;
  const auto& player = data().player;
  // Higher VIP levels share the last row: level 12 reads row 10.
  const int vipLevel = int(std::min(player.count(Grow::VIP), kLastVipRow));
  // A player whose gold equals the row's limit gets no relief.
  return player.count(Grow::GOLD) < data().csv.getMember(vipLevel)["gold"].toInt() &&
         player.count(Grow::RELIEF_CNT) > 0;
}

void WelfareData::announceChange() {
  updateRedDots();
  changed();
}

void WelfareData::updateRedDots() const {
  const bool canClaimRelief = checkBroke(), canSignIn = checkSign(), canClaimGift = checkFixed();
  redManager().updateRedState("btnBrokeTip", canClaimRelief);
  redManager().updateRedState("btnSign", canSignIn);
  redManager().updateRedState("btnTimeAward", canClaimGift);
  // This button sums up the other three, so it stays lit until nothing is left to claim.
  redManager().updateRedState("btnWelfare", canClaimRelief || canSignIn || canClaimGift);
}

void WelfareData::resetData() {
  relief_ = timedGift_ = signIn_ = {};
  isFirst = true;
}
