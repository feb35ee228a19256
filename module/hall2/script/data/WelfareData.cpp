#include "module/hall2/script/data/WelfareData.h"

#include <algorithm>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/utils/RedManager.h"
#include "module/public/script/utils/Items.h"

WelfareData::WelfareData(PlayerStore& player) {
  player.changed.connect(this, [this](int grow) {
    if (grow == Grow::GOLD || grow == Grow::VIP || grow == Grow::RELIEF_CNT) redPoint();
  });
}

void WelfareData::setRelief(const Value& reply) {
  relief_ = reply;
  announce();
}

void WelfareData::setFixed(const Value& reply) {
  fixed_ = reply;
  announce();
}

void WelfareData::setdaySign(const Value& reply) {
  daysign_ = reply;
  announce();
}

std::optional<WelfareData::NextDay> WelfareData::getNextDay() const {
  if (daysign_.isNull()) return {};
  const int day = int(daysign_["signDay"].toInt()) % 7 + 1;
  const Value items = awardItems(data().csv.getSign(day)["reward"].toText());
  return NextDay{items[0]["value"].toText(), checkSign() ? "今日奖励可领" : "明日登陆可领"};
}

bool WelfareData::checkFixed() const {
  return fixed_["open"].toInt() != 0 && !fixed_["status"].toBool();
}

bool WelfareData::checkSign() const { return !daysign_.isNull() && !daysign_["isSign"].toBool(); }

bool WelfareData::checkBroke() {
  constexpr int64_t kHighestRow = 10;
  const auto& player = data().player;
  const int level = int(std::min(player.grow(Grow::VIP), kHighestRow));
  return player.grow(Grow::GOLD) < data().csv.getMember(level)["gold"].toInt() &&
         player.grow(Grow::RELIEF_CNT) > 0;
}

void WelfareData::announce() {
  redPoint();
  changed();
}

void WelfareData::redPoint() const {
  const bool broke = checkBroke(), sign = checkSign(), fixed = checkFixed();
  redManager().updateRedState("btnBrokeTip", broke);
  redManager().updateRedState("btnSign", sign);
  redManager().updateRedState("btnTimeAward", fixed);
  redManager().updateRedState("btnWelfare", broke || sign || fixed);
}

void WelfareData::resetData() {
  relief_ = fixed_ = daysign_ = {};
  isFirst = true;
}
