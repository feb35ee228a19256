#include "module/hall2/script/pb/GameMsgManager.h"

#include "module/game/controller/MainController.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/managers/Identity.h"

GameMsgManager::GameMsgManager() : BaseMsg("hall2/res/pb/PBGame.pb") {
  const auto needsZone = [](const Value& given) -> std::optional<Value> {
    if (given["zoneId"].toInt() == 0) return {};
    return given;
  };
  build("enter_game", needsZone);
  build("enter_game_verify", needsZone);

  on("enter_game", [this](const Value& reply) {
    roomEntry().pause();
    askIdentity(reply, this, [reply](bool goesOn) {
      roomEntry().decide(goesOn ? reply : Value{{"result", false}});
    });
  });
  on("exit_game", [](const Value& reply) { roomEntry().left(reply); });
  on("player_domain_grow", [](const Value& reply) {
    data().player.setGrows(reply["intGrowId"], reply["intValue"]);
    data().player.setGrows(reply["longGrowId"], reply["longValue"]);
  });
  for (const char* news : {"player_domain_grow", "zone_info", "add_game_player_info",
                           "other_leave_game", "game_match_boradcast", "notice_boradcast"})
    toGame(news);
}

GameBaseMsgManager::GameBaseMsgManager() : BaseMsg("hall2/res/pb/PBGame_base.pb") {
  on("game_time_progress_info", [](const Value& push) {
    if (data().channelData.get_product_band() != "vuwezi")
      data().player.setPlayer({{"online_Progress", push}});
  });
  on("game_time_progress_reward", [](const Value& reply) {
    auto& player = data().player;
    if (reply.has("gold")) player.setGrow(Grow::GOLD, reply["gold"].toInt());
    mainController().dispatchGold(player.grow(Grow::GOLD), player.getPlayerId());
  });
  toGame("update_player_gold");
}
