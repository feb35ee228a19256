#include "module/hall2/script/pb/GameMsgManager.h"

#include "module/game/controller/MainController.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/managers/Identity.h"
#include "module/public/script/utils/MessageBox.h"

GameMsgManager::GameMsgManager() : BaseMsg(13, "hall2/res/pb/PBGame.pb") {
  const auto needsZone = [](const Value& given) -> std::optional<Value> {
    if (given["zoneId"].toInt() == 0) return {};
    return given;
  };
  build("enter_game", needsZone);
  build("enter_game_verify", needsZone);

  onThenAnswer("enter_game", [this](const Value& reply) {
    askIdentity(reply, this, [this, reply](bool goesOn) {
      if (goesOn) return entered(reply);
      answer("enter_game", {{"result", false}});
    });
  });
  onThenAnswer("exit_game", [this](const Value& reply) { left(reply); });
  on("player_domain_grow", [](const Value& reply) {
    data().player.setGrows(reply["intGrowId"], reply["intValue"]);
    data().player.setGrows(reply["longGrowId"], reply["longValue"]);
  });
  on("add_game_player_info",
     [](const Value& push) { mainController().dispatch("add_game_player_info_", push); });
  on("other_leave_game", [this](const Value& push) {
    passToScene("other_leave_game", push);  // before the game forgets who sat there
    mainController().dispatch("other_leave_game_", push);
  });
  for (const char* reply :
       {"player_domain_grow", "zone_info", "game_match_boradcast", "notice_boradcast"})
    toScene(reply);
}

void GameMsgManager::entered(const Value& reply) {
  if (reply["result"].toBool()) {
    mainController().curGameId = int(reply["gameId"].toInt());
    mainController().curZoneId = int(reply["zoneId"].toInt());
  } else {
    newTip(reply["failMsg"].toText());
  }
  answer("enter_game", reply);
}

void GameMsgManager::left(const Value& reply) {
  if (reply["result"].toBool()) {
    mainController().curZoneId = 0;
    passToScene("exit_game", reply);
  } else {
    newTip(reply["failMsg"].toText());
  }
  if (!answer("exit_game", reply)) mainController().dispatch("exit_game_", reply);
}

GameBaseMsgManager::GameBaseMsgManager() : BaseMsg(17, "hall2/res/pb/PBGame_base.pb") {
  on("game_time_progress_info", [](const Value& push) {
    if (data().channelData.get_product_band() != "vuwezi")
      data().player.setPlayer({{"online_Progress", push}});
  });
  on("game_time_progress_reward", [](const Value& reply) {
    auto& player = data().player;
    if (reply.has("gold")) player.setGrow(Grow::GOLD, reply["gold"].toInt());
    mainController().dispatchGold(player.grow(Grow::GOLD), player.getPlayerId());
  });
  on("update_player_gold",
     [](const Value& push) { mainController().dispatch("update_player_gold_", push); });
}
