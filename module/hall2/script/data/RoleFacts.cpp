#include "host/Host.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/sdk/util/VQInterface.h"

Value roleFacts() {
  const ChannelData& channel = data().channelData;
  const PlayerStore& store = data().player;
  const Value& player = store.getPlayer();
  const int64_t registeredMillis = player["registerTime"].toInt();
  Value facts = channel.row();
  facts.merge({{"channel", host().facts.channel},
               {"band", channel.get_product_band()},
               {"analytics", channel.reyun_reportRegister()},
               {"analyticsPurchase", channel.reyun_reportPurchase()},
               {"playerId", store.getPlayerId()},
               {"nick", player["nick"].toText()},
               {"level", std::max<int64_t>(store.grow(Grow::KVOR_PLAYER_LV), 1)},
               {"vipLevel", store.grow(Grow::VIP)},
               {"vipCredit", store.grow(Grow::VIP_CREDITS)},
               {"gold", store.grow(Grow::GOLD)},
               {"diamond", store.grow(Grow::DIAMOND)},
               {"charge", store.grow(Grow::CHARGE)},
               {"registerTime", registeredMillis},
               {"seconds", double(registeredMillis) / 1000}});
  return facts;
}
