#include "module/kelpora/script/zones/ZoneReplies.h"

#include <algorithm>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/public/script/utils/Items.h"
#include "module/sdk/pb/Tips.h"

Room::Handler storeReply(std::string_view replyName) {
  return {replyName, [replyName](Room&, const Value& reply) {
            if (resultCode(reply) == 0) data().zones.set(replyName, reply);
          }};
}

Room::Handler storeItemTotals(std::string_view replyName, std::string_view idsField,
                              std::string_view valuesField) {
  return {replyName, [idsField, valuesField](Room&, const Value& reply) {
            if (resultCode(reply) == 0) data().player.setGrows(reply[idsField], reply[valuesField]);
          }};
}

Value priceIn(int growId, int64_t count) {
  return Value::list({{{"growId", growId}, {"value", count}}});
}

bool canAfford(const Value& price) {
  return std::ranges::all_of(price, [](const Value& item) {
    return data().player.grow(int(item["growId"].toInt())) >= item["value"].toInt();
  });
}

bool reachesDearest(const Value& offers, int scoreId) {
  int64_t firstCost = -1, highestCost = -1;
  for (const Value& offer : offers) {
    if (!offer.has("needCostScore")) continue;
    const int64_t cost = offer["needCostScore"].toInt();
    if (firstCost < 0)
      firstCost = cost;
    else if (cost >= firstCost)
      highestCost = cost;
  }
  return highestCost >= 0 && data().player.grow(scoreId) >= highestCost;
}
