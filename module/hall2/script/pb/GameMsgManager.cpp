/*
 * Guides the entry into a room and keeps gold, items and the online reward up to date. An enter
 * request needs a zone; its reply stops the retries, may lead to an identity check, and then goes
 * to roomEntry(). The second manager stores reward progress and gold that arrive outside of that
 * path.
 */
#include "module/hall2/script/pb/GameMsgManager.h"

#include "module/game/controller/MainController.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/managers/Identity.h"
#include "module/public/script/utils/VQTimeUtil.h"

GameMsgManager::GameMsgManager() : BaseMsg("hall2/res/pb/PBGame.pb") {
  // Without a zone nothing is sent.
  const auto requireZone = [](const Value& arguments) -> std::optional<Value> {
    if (arguments["zoneId"].toInt() == 0) return {};
    return arguments;
  };
  setRequestBuilder("enter_game", requireZone);
  setRequestBuilder("enter_game_verify", requireZone);

  on("enter_game", [this](const Value& reply) {
    // The retries stop before the identity check, which may have to wait for the player. Otherwise
    // requests could go on meanwhile.
    roomEntry().stopRetryingToEnter();
    // The reply is captured by value because the callback may run after this handler has returned.
    askIdentityIfRequested(reply, this, [this, reply](bool canContinue) {
      Value replyWithTip = reply;
      replyWithTip.set("failMsg", tipTable.text("enter_game", reply,
                                                {{kFallbackTextCode, RoomEntry::kBusyText}}));
      // If the check fails, even a successful reply is replaced with a bare failure.
      roomEntry().onEnterReply(canContinue ? replyWithTip : Value{{"result", false}});
    });
  });
  on("exit_game", [](const Value& reply) { roomEntry().onExitReply(reply); });
  on("player_domain_grow", [](const Value& reply) {
    // Ids and values come as parallel lists, with separate pairs for int and long values.
    data().player.setGrows(reply["intGrowId"], reply["intValue"]);
    data().player.setGrows(reply["longGrowId"], reply["longValue"]);
  });
  for (const char* name : {"player_domain_grow", "zone_info", "add_game_player_info",
                           "other_leave_game", "game_match_boradcast", "notice_boradcast"})
    forwardToGame(name);
}

// Saves the current stage of the online reward and when it ends. Fields that a reply omits stay.
static void saveOnlineRewardProgress(const Value& message) {
  Value progress = data().player.getPlayer()["online_Progress"];
  for (const char* field : {"curProgress", "gameTimeRewards"})
    if (message.has(field)) progress.set(field, message[field]);
  // leftTime is in seconds and server time in milliseconds: 90 seconds left gives the current time
  // plus 90000.
  progress.set("endTime", VQTimeUtil::getCurrentServerTime() + message["leftTime"].toInt() * 1000);
  data().player.setPlayer({{"online_Progress", progress}});
}

GameBaseMsgManager::GameBaseMsgManager() : BaseMsg("hall2/res/pb/PBGame_base.pb") {
  on("game_time_progress_info", [](const Value& notice) {
    if (data().channelData.get_product_band() != "vuwezi") saveOnlineRewardProgress(notice);
  });
  on("game_time_progress_reward", [](const Value& reply) {
    if (!reply["result"].toBool()) return;
    saveOnlineRewardProgress(reply);
    auto& player = data().player;
    if (const int64_t gold = reply["gold"].toInt(); gold > 0) player.setGold(gold);
    // The stored total is dispatched, so the value is right even if the reply had no gold.
    mainController().dispatchGold(player.count(Grow::GOLD), player.getPlayerId());
  });
  on("update_player_gold", [](const Value& notice) {
    auto& player = data().player;
    if (notice.has("gold") && notice["playerId"] == player.getPlayerId())
      player.setGold(notice["gold"].toInt());
  });
  forwardToGame("update_player_gold");
}
