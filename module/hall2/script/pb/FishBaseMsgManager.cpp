#include "module/hall2/script/pb/FishBaseMsgManager.h"

#include "module/game/controller/MainController.h"
#include "module/hall2/script/data/Data.h"

FishBaseMsgManager::FishBaseMsgManager() : BaseMsg("hall2/res/pb/PBFish_base.pb") {
  toGame();
  on("fish_zone_info", [](const Value& reply) { data().fishRooms.setClassicRoomData(reply); });
  on("fish_conch_zone_info",
     [](const Value& reply) { data().fishRooms.setDragonTreasureInfo(reply); });
  toGame("fish_conch_zone_info");

  // What is worn in the lobby. In a room the server tells all seats, and the room hears of it.
  const auto wear = [this](const char* reply, const char* field, int growId) {
    on(reply, [field, growId](const Value& worn) {
      if (mainController().curZoneId == 0) data().player.setGrow(growId, worn[field].toInt());
    });
    toGame(reply);
  };
  wear("fish_switch_wing", "wingId", Grow::USE_WING_ID);
  wear("fish_switch_title_type", "titleType", Grow::KVOR_TITLE_TYPE);
  wear("fish_switch_head_frame_type", "headFrameType", Grow::FrameType);

  build("fish_cannon_upgrade", [](const Value& given) -> std::optional<Value> {
    return given["cannonLv"].toInt() > 0 ? given : Value::record();  // none: the next level
  });
  build("color_exchange", [](const Value& given) -> std::optional<Value> {
    if (given["type"].toInt() == 2) return given;
    return Value{{"type", given["type"]}};
  });
}
