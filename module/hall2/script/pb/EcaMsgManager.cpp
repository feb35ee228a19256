/*
 * Applies the server's news about items, relief gold and VIP level to the player data and passes
 * it on to the game. Item and relief messages may concern another player in the room, so the own
 * data changes only after a check of playerId, while the room learns of both. Exchange replies
 * instead refresh the mall's offers or history.
 */
#include "module/hall2/script/pb/EcaMsgManager.h"

#include <algorithm>
#include <utility>

#include "module/game/controller/MainController.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ExMallData.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/hall2/script/data/WelfareData.h"
#include "module/hall2/script/managers/ShowAwardData.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// A record with playerId 0, or without one, counts as this player's.
bool isForThisPlayer(const Value& record) {
  const int64_t playerId = record["playerId"].toInt();
  return !playerId || playerId == data().player.getPlayerId();
}

Value itemRecord(int growId, const Value& value) { return {{"growId", growId}, {"value", value}}; }

}  // namespace

EcaMsgManager::EcaMsgManager() : BaseMsg("hall2/res/pb/PBEca.pb") {
  on("push_update_grow", [this](const Value& notice) { push_update_grow(notice); });
  on("push_vip_info", [this](const Value& notice) { push_vip_info(notice); });
  onWithDeferredAnswer("get_relief_fund", [this](const Value& reply) {
    get_relief_fund(reply);
    // The check comes first, so another player's relief can't answer the waiting caller. "gold" is
    // a total and "addGold" an amount: if get_relief_fund() has just set 5000, adding 2000 again
    // would give 7000.
    if (!isForThisPlayer(reply) || answerCaller("get_relief_fund", reply)) return;
    // No screen has requested it, so the gold must be added here.
    if (reply["gold"].toInt() <= 0) data().player.addGrow(Grow::GOLD, reply["addGold"].toInt());
  });

  on("coupon_shop_info", [](const Value& reply) { data().exchangeMall.setshopMsg(reply); });
  on("coupon_exchange_history",
     [](const Value& reply) { data().exchangeMall.setMaterRecord(reply["couponHistory"]); });
  for (const char* request : {"coupon_exchange", "coupon_exchange_goods"})
    on(request, [](const Value& reply) {
      // A refusal reloads the offers, a success the history.
      if (resultCode(reply) != 0) return cmd("coupon_shop_info");  // the offers have changed
      data().exchangeMall.setexChange(reply);
      cmd("coupon_exchange_history");
    });

  on("conch_exchange_torpedo", [](const Value& reply) {
    if (reply["result"] == 0) data().fishRooms.changeDragonTreasureInfo(reply);
  });

  for (const char* replyName :
       {"get_relief_fund", "conch_exchange_torpedo", "fish_torpedo_compose"})
    forwardToGame(replyName);
  preventRepeats("get_relief_fund");
}

void EcaMsgManager::push_update_grow(Value notice) const {
  // This must be noted before "gold" is filled in below. Afterwards the field is there even if the
  // server sent none.
  notice.set("isUpdateGold", notice.has("gold"));
  if (isForThisPlayer(notice)) {
    Value items = notice["growList"];
    if (notice.has("gold")) items.push(itemRecord(Grow::GOLD, notice["gold"]));
    data().player.setGrows(items);
    // Read back after setGrows(), so the notice carries the current total. If only items changed
    // and the player has 800 gold, it says 800 and isUpdateGold stays false.
    notice.set("gold", data().player.count(Grow::GOLD));
    itemDelivery().setEcaMsg(notice);

    constexpr int kSmallTopicModule = 4;
    constexpr int kItemWindowGrowId = 1002299;  // if it changes, the item window closes
    for (const Value& changedItem : notice["growList"]) {
      if (changedItem["growId"] == Grow::ForgingMaterial)
        cmd("query_activity_red_info", {{"module", kSmallTopicModule}});
      if (changedItem["growId"] == kItemWindowGrowId) hall().removeView("ItemView");
    }
  }
  vqsdk().sendToGame("push_update_grow", notice);
}

void EcaMsgManager::get_relief_fund(const Value& reply) const {
  const int64_t gold = reply["gold"].toInt();  // 0 if the server doesn't send it
  if (isForThisPlayer(reply)) {
    PlayerStore& player = data().player;
    player.setGrow(Grow::RELIEF_CNT, reply["reliefCnt"].toInt());
    if (gold > 0) player.setGold(gold);
    data().welfare.setRelief(reply);
  }
  if (gold > 0) mainController().dispatchGold(gold, reply["playerId"].toInt());
}

void EcaMsgManager::push_vip_info(const Value& notice) const {
  const int64_t level = notice["level"].toInt();
  // exchange() stores the higher level and returns the previous one. With 2 announced, level 3
  // passes and is stored; a second notice for 3, or a late one for 1, ends here.
  if (level <= std::exchange(data().player.announcedVipLevel,
                             std::max(level, data().player.announcedVipLevel)))
    return;
  data().player.setGrow(Grow::VIP, level);
  hall().open("showGetVipReward", notice);
  vqsdk().sendToGame("push_vip_info", notice);
}
