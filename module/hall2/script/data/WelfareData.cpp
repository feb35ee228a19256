#include "module/hall2/script/data/WelfareData.h"

#include <algorithm>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/utils/RedManager.h"
#include "module/public/script/utils/Items.h"

WelfareData::WelfareData(PlayerStore& player) {
  player.changed.connect(this, [this](int growId) {
    if (growId == Grow::GOLD || growId == Grow::VIP || growId == Grow::RELIEF_CNT) updateRedDots();
  });
}

void WelfareData::setRelief(const Value& reply) {
  relief_ = reply;
  announce();
}

void WelfareData::setFixed(const Value& reply) {
  timedGift_ = reply;
  announce();
}

void WelfareData::setdaySign(const Value& reply) {
  signIn_ = reply;
  announce();
}

std::optional<WelfareData::NextDay> WelfareData::getNextDay() const {
  if (signIn_.isNull()) return {};
  const int day = int(signIn_["signDay"].toInt()) % 7 + 1;
  const Value items = awardItems(data().csv.getSign(day)["reward"].toText());
  return NextDay{items[0]["value"].toText(), checkSign() ? "今日奖励可领" : "明日登陆可领"};
}

bool WelfareData::checkFixed() const {
  return timedGift_["open"].toInt() != 0 && !timedGift_["status"].toBool();
}

bool WelfareData::checkSign() const { return !signIn_.isNull() && !signIn_["isSign"].toBool(); }

bool WelfareData::checkBroke() {
  constexpr int64_t kLastVipRow = 10;
  const auto& player = data().player;
  const int level = int(std::min(player.grow(Grow::VIP), kLastVipRow));
  return player.grow(Grow::GOLD) < data().csv.getMember(level)["gold"].toInt() &&
         player.grow(Grow::RELIEF_CNT) > 0;
}

void WelfareData::announce() {
  updateRedDots();
  changed();
}

void WelfareData::updateRedDots() const {
  const bool canClaimRelief = checkBroke(), canSignIn = checkSign(), canClaimGift = checkFixed();
  redManager().updateRedState("btnBrokeTip", canClaimRelief);
  redManager().updateRedState("btnSign", canSignIn);
  redManager().updateRedState("btnTimeAward", canClaimGift);
  redManager().updateRedState("btnWelfare", canClaimRelief || canSignIn || canClaimGift);
}

void WelfareData::resetData() {
  relief_ = timedGift_ = signIn_ = {};
  isFirst = true;
}
