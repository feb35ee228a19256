/*
 * Collects what is known about the player and the channel into one flat record, reading the
 * current values on each call.
 */
#include "host/Host.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/sdk/util/VQInterface.h"

Value playerAndChannelFacts() {
  const ChannelData& channel = data().channelData;
  const PlayerStore& playerStore = data().player;
  const Value& playerRecord = playerStore.getPlayer();
  // The time goes out in two units: 1500 ms is also given as 1.5 seconds.
  const int64_t registeredAtMillis = playerRecord["registerTime"].toInt();
  // This is a copy of the channel's row, so the merge below doesn't alter the channel data. Fields
  // merged later replace those of the same name. The level is at least 1, even while the grow
  // table has no count for it.
  Value facts = channel.row();
  facts.merge({{"channel", host().facts.channel},
               {"band", channel.get_product_band()},
               {"analytics", channel.reyun_reportRegister()},
               {"analyticsPurchase", channel.reyun_reportPurchase()},
               {"playerId", playerStore.getPlayerId()},
               {"nick", playerRecord["nick"].toText()},
               {"level", std::max<int64_t>(playerStore.count(Grow::KVOR_PLAYER_LV), 1)},
               {"vipLevel", playerStore.count(Grow::VIP)},
               {"vipCredit", playerStore.count(Grow::VIP_CREDITS)},
               {"gold", playerStore.count(Grow::GOLD)},
               {"diamond", playerStore.count(Grow::DIAMOND)},
               {"charge", playerStore.count(Grow::CHARGE)},
               {"registerTime", registeredAtMillis},
               {"seconds", double(registeredAtMillis) / 1000}});
  return facts;
}
