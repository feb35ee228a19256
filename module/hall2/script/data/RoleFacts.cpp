#include "host/Host.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/sdk/util/VQInterface.h"

Value roleFacts() {
  const ChannelData& channel = data().channelData;
  const PlayerStore& game = data().player;
  const Value& player = game.getPlayer();
  const int64_t registered = player["registerTime"].toInt();  // in milliseconds
  Value facts = channel.row();
  facts.merge({{"channel", host().facts.channel},
               {"band", channel.get_product_band()},
               {"analytics", channel.reyun_reportRegister()},
               {"analyticsPurchase", channel.reyun_reportPurchase()},
               {"playerId", game.getPlayerId()},
               {"nick", player["nick"].toText()},
               {"level", std::max<int64_t>(game.grow(Grow::KVOR_PLAYER_LV), 1)},
               {"vipLevel", game.grow(Grow::VIP)},
               {"vipCredit", game.grow(Grow::VIP_CREDITS)},
               {"gold", game.grow(Grow::GOLD)},
               {"diamond", game.grow(Grow::DIAMOND)},
               {"charge", game.grow(Grow::CHARGE)},
               {"registerTime", registered},
               {"seconds", double(registered) / 1000}});
  return facts;
}
