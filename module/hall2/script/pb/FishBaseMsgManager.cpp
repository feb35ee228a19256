/*
 * Connects the fishing messages to the lobby's data as well as to the game. Zone and race replies
 * are kept in fishRooms and equipment in the player data, while the game gets many of the same
 * messages by name. Requests that cost something are answered to their caller only by the reply
 * for the own seat.
 */
#include "module/hall2/script/pb/FishBaseMsgManager.h"

#include "module/game/controller/MainController.h"
#include "module/game/def/Grow.h"
#include "module/game/ui/controller/PlaySceneController.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/hall2/script/data/OfferData.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/sdk/scenestack/SceneStack.h"

namespace {

// Some replies are sent to all seats of a room. Only the one for the player's own seat ends the
// wait. Otherwise he could tap again and pay twice.
bool isForOwnSeat(const Value& reply) {
  // If the top scene is no room, the cast gives null and the reply counts as the player's own. So
  // does a reply without a seat.
  auto* roomController = dynamic_cast<PlaySceneController*>(sceneStack().getTop());
  return !roomController || !reply.has("seat") ||
         reply["seat"] == roomController->getGameData().ownSeatNumber;
}

}  // namespace

FishBaseMsgManager::FishBaseMsgManager() : BaseMsg("hall2/res/pb/PBFish_base.pb") {
  forwardToGame();
  on("fish_zone_info", [](const Value& reply) {
    if (reply.has("couponInfo")) data().offers.couponRoomInfo = reply["couponInfo"];
    data().fishRooms.setClassicRoomData(reply);
  });
  on("fish_conch_zone_info",
     [](const Value& reply) { data().fishRooms.setDragonTreasureInfo(reply); });
  on("fish_conch_exchange_torpedo_info",
     [](const Value& reply) { data().fishRooms.refreshDragonTreasureInfo(reply); });
  for (const char* replyName : {"fish_conch_zone_info", "fish_conch_exchange_torpedo_info"})
    forwardToGame(replyName);

  // What the player wears. In a room the server tells all seats, and the room handles it.
  const auto addEquipmentHandler = [this](const char* messageName, const char* field, int growId) {
    // In a room the reply may be about another seat, whose wing or cannon would overwrite the
    // player's own, so it is stored only while no zone is active. The field and id are captured by
    // value because the handler outlives this constructor.
    on(messageName, [field, growId](const Value& reply) {
      if (mainController().curZoneId == 0) data().player.setGrow(growId, reply[field].toInt());
    });
    forwardToGame(messageName);
  };
  addEquipmentHandler("fish_switch_wing", "wingId", Grow::USE_WING_ID);
  addEquipmentHandler("fish_switch_title_type", "titleType", Grow::KVOR_TITLE_TYPE);
  addEquipmentHandler("fish_switch_head_frame_type", "headFrameType", Grow::FrameType);

  addEquipmentHandler("fish_switch_cannon_type", "cannonType", Grow::KELPORA_CURRENT_GUN);

  const auto addRaceHandler = [this](const char* messageName, FishRace FishRooms::* race) {
    // The member pointer selects the race, so one handler body serves both goldRace and scoreRace.
    // matchInfo is written directly, hence the explicit changed().
    on(messageName, [race](const Value& reply) {
      (data().fishRooms.*race).matchInfo = reply;
      data().fishRooms.changed();
    });
    forwardToGame(messageName);
  };
  addRaceHandler("fish_match_info", &FishRooms::goldRace);
  addRaceHandler("fish_score_zone_info", &FishRooms::scoreRace);

  // The reply's content isn't used: success alone marks the award as claimed in the local data.
  onSuccess("fish_conch_day_award", [](const Value&) {
    constexpr int kClaimed = 1;
    data().fishRooms.changeDragonTreasureInfo({{"expertState", kClaimed}});
  });
  on("world_boss_start_or_over_push", [](const Value& notice) {
    redManager().updateRedState("btnPhoenixRank", notice["start"].toBool());
  });
  forwardToGame("world_boss_start_or_over_push");

  for (const char* request : {"fish_cannon_upgrade", "fish_lotter", "monkey_coin_compound",
                              "fish_call_ghost_ship", "fish_use_torpedo"}) {
    // With own seat 2, a reply for seat 1 leaves the caller waiting, yet the game still receives
    // it through forwardToGame().
    onWithDeferredAnswer(request, [this, request](const Value& reply) {
      if (isForOwnSeat(reply)) answerCaller(request, reply);
    });
    forwardToGame(request);
    preventRepeats(request);
  }
  setRequestBuilder("fish_cannon_upgrade", [](const Value& arguments) -> std::optional<Value> {
    return arguments["cannonLv"].toInt() > 0 ? arguments : Value::record();  // {}: the next level
  });
  // Type 2 keeps all arguments. For another type the extra fields are dropped and only the type is
  // sent.
  setRequestBuilder("color_exchange", [](const Value& arguments) -> std::optional<Value> {
    if (arguments["type"].toInt() == 2) return arguments;
    return Value{{"type", arguments["type"]}};
  });
}
