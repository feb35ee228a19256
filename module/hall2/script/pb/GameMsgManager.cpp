#include "module/hall2/script/pb/GameMsgManager.h"

#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/managers/Identity.h"
#include "module/public/script/core/MainController.h"
#include "module/public/script/utils/MessageBox.h"

GameMsgManager::GameMsgManager() : BaseMsg(13, "hall2/res/pb/PBGame.pb") {
  const auto needsZone = [](const Value& given) -> std::optional<Value> {
    if (given["zoneId"].isNull()) return {};
    return given;
  };
  build("enter_game", needsZone);
  build("enter_game_verify", needsZone);

  onThenAnswer("enter_game", [this](const Value& reply) { entered(reply); });
  on("exit_game", [this](const Value& reply) {
    if (!reply["result"].toBool()) return newTip(reply["failMsg"].toText());
    mainController().curZoneId = 0;
    passToScene("exit_game", reply);
    mainController().dispatch("exit_game_", reply);
  });
  on("player_domain_grow", [](const Value& reply) {
    data().game.setGrows(reply["intGrowId"], reply["intValue"]);
    data().game.setGrows(reply["longGrowId"], reply["longValue"]);
  });
  for (const char* told : {"add_game_player_info", "other_leave_game"})
    on(told, [event = std::string(told) + "_"](const Value& reply) {
      mainController().dispatch(event, reply);
    });
  for (const char* reply : {"player_domain_grow", "zone_info", "add_game_player_info",
                            "other_leave_game", "game_match_boradcast", "notice_boradcast"})
    toScene(reply);
}

// Who has to say first who he is does not get in: to those who asked, that is a refusal.
void GameMsgManager::entered(const Value& reply) {
  constexpr int kIdentityNeeded = 2;
  askIdentity(reply, this, [this, reply] {
    if (reply["result"].toBool()) {
      mainController().curGameId = int(reply["gameId"].toInt());
      mainController().curZoneId = int(reply["zoneId"].toInt());
    } else {
      newTip(reply["failMsg"].toText());
    }
    answer("enter_game", reply);
  });
  if (reply["identityTag"] == kIdentityNeeded) answer("enter_game", {{"result", false}});
}

GameBaseMsgManager::GameBaseMsgManager() : BaseMsg(17, "hall2/res/pb/PBGame_base.pb") {
  on("game_time_progress_reward", [](const Value& reply) {
    if (reply.has("gold")) data().game.setGrow(PlayerStore::GOLD, reply["gold"].toInt());
  });
  on("update_player_gold",
     [](const Value& reply) { mainController().dispatch("update_player_gold_", reply); });
}
