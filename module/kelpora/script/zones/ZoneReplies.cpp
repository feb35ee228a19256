#include "module/kelpora/script/zones/ZoneReplies.h"

#include <algorithm>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/public/script/utils/Items.h"
#include "module/sdk/pb/Tips.h"

Room::Handler storeReply(std::string_view reply) {
  return {reply, [reply](Room&, const Value& record) {
            if (resultCode(record) == 0) data().zones.set(reply, record);
          }};
}

Room::Handler storeItemTotals(std::string_view reply, std::string_view ids,
                              std::string_view values) {
  return {reply, [ids, values](Room&, const Value& record) {
            if (resultCode(record) == 0) data().player.setGrows(record[ids], record[values]);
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

bool reachesDearest(const Value& offers, int score) {
  int64_t first = -1, dearest = -1;
  for (const Value& offer : offers) {
    if (!offer.has("needCostScore")) continue;
    const int64_t cost = offer["needCostScore"].toInt();
    if (first < 0)
      first = cost;
    else if (cost >= first)
      dearest = cost;
  }
  return dearest >= 0 && data().player.grow(score) >= dearest;
}
