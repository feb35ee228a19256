#include "module/hall2/script/data/ExMallData.h"

#include <algorithm>

#include "module/public/script/utils/Items.h"

void ExMallData::setshopMsg(const Value& reply) {
  constexpr const char* requiredFields[] = {"consume", "consumeType", "remain",
                                            "name",    "type",        "vipLimit"};
  size_t goodsCount = std::min(reply["exchangeIds"].size(), reply["award"].size());
  for (const char* field : requiredFields) goodsCount = std::min(goodsCount, reply[field].size());

  goods_ = Value::list();
  for (size_t i = 0; i < goodsCount; ++i) {
    if (!reply["open"][i].toBool()) continue;
    Value goods{{"exchangeId", reply["exchangeIds"][i]},
                {"award", parseAwardItems(reply["award"][i].toText())[0]},
                {"dailyAlreadyExchangeCount", reply["dailyAlreadyExchangeCount"][i].toInt()},
                {"dailyExchangeCountLimit", reply["dailyExchangeCountLimit"][i].toInt(-1)}};
    for (const char* field : requiredFields) goods.set(field, reply[field][i]);
    goods_.push(goods);
  }
  changed();
}

int64_t ExMallData::MaterMsg(int exchangeId) const {
  int64_t remaining = 0;
  for (const Value& goods : goods_)
    if (goods["exchangeId"] == exchangeId) remaining = goods["remain"].toInt();
  return remaining;
}

void ExMallData::setexChange(const Value& reply) {
  for (size_t i = 0; i < goods_.size(); ++i) {
    if (goods_[i]["exchangeId"] != reply["exchangeId"]) continue;
    for (const char* field : {"remain", "dailyAlreadyExchangeCount"})
      if (reply.has(field)) goods_.at(i).set(field, reply[field]);
  }
  changed();
}

void ExMallData::setMaterRecord(const Value& history) {
  history_ = history;
  changed();
}
