#include "module/kelpora/script/room/KelporaPlaySceneController.h"

#include "engine/draw/TextureAtlas.h"
#include "engine/layout/Layout.h"
#include "engine/scene/Director.h"
#include "engine/scene/RasterizeAhead.h"
#include "engine/sound/Audio.h"
#include "module/game/def/Grow.h"
#include "module/game/def/VQSceneDef.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/KelporaResources.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/room/Bounty.h"
#include "module/kelpora/script/room/KelporaRoundWaitView.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/scenestack/SceneRegistry.h"
#include "module/sdk/util/VQInterface.h"

KelporaPlaySceneController::KelporaPlaySceneController(const Value& params)
    : PlaySceneController(params) {
  roomData_.zoneId = zoneId;
  roomData_.ownUserId = data().player.getPlayerId();
  vqInterface().call("setRenderAfterTouch", {{"flag", false}});
  director().onForeground.connect(this, [] { closeAllPopup(); });
}

Ref<VQMatchView> KelporaPlaySceneController::getMatchView(int viewId) {
  if (viewId == MATCH_VIEW_PLAY) return make<Room>(*this);
  if (viewId == MATCH_VIEW_ROUND_WAIT) return make<KelporaRoundWaitView>(*this);
  return PlaySceneController::getMatchView(viewId);
}

// The steps to load a room. Each frame loads one figure, so that the progress bar moves.
// Rasterizing the sea takes longest, so it is started first and drawn last. Creating a page of the
// texture atlas takes long, too, so it is done here and not at the first shot.
std::vector<std::function<void()>> KelporaPlaySceneController::loadingSteps() {
  const Zone& zone = tables().zones[zoneId];
  std::vector<std::function<void()>> steps{[&zone] {
    textureAtlas().startNewPage();
    rasterizeAhead(*loadLayouts({tables().resources.backgroundLayout(zone)}));
  }};
  for (const std::string& figurePath : tables().resources.figurePathsOf(zone, tables().fish))
    steps.push_back([figurePath] {
      const auto& skeletonData = kelpora().loadedFigures[figurePath] =
          SkeletonData::get(figurePath);
      rasterizeAhead(*skeletonData->root);
    });
  const std::vector<std::string> layoutGroups[] = {
      {"kelpora/res/guns/Gun", "kelpora/res/guns/Wallet", "kelpora/res/guns/GunMenu",
       "kelpora/res/guns/WingPanel"},
      {"kelpora/res/hud/Menu", "kelpora/res/hud/GunGift", "kelpora/res/hud/Jackpot",
       "kelpora/res/skills/SkillButton", "kelpora/res/tasks/DayTask", "kelpora/res/weapons/Tray"},
      {tables().resources.backgroundLayout(zone)}};
  for (const auto& layouts : layoutGroups)
    steps.push_back([layouts] { prepareForDisplay(*loadLayouts(layouts)); });
  steps.push_back([] { sounds().preLoadGameEffect(); });
  return steps;
}

// An avatar frame whose time has run out is worn until the player leaves the room.
void KelporaPlaySceneController::onDestory() {
  const int avatarFrameId = int(data().player.count(Grow::FrameType));
  if (avatarFrameId && !ShopData::hasItem(avatarFrameId)) data().player.setGrow(Grow::FrameType, 0);
  sounds().clearSoundData();
  audio().stopAllEffects();
  PlaySceneController::onDestory();
}

// --- Players are seated immediately, even while the room loads ---

void KelporaPlaySceneController::handleMsg(const Message& message) {
  if (message.name == "add_game_player_info") seatPlayers(message.data["playerInfoList"]);
  if (message.name == "other_leave_game") removePlayer(message.data["playerId"].toInt());
  PlaySceneController::handleMsg(message);
}

void KelporaPlaySceneController::seatPlayers(const Value& players) {
  const bool wasUpsideDown = roomData_.fieldViewFor(0).isUpsideDown();  // for any height
  for (const Value& player : players) {
    const int seatNumber = int(player["seat"].toInt(-1));
    const int64_t userId = player["playerId"].toInt();
    const SeatRecord* previousSeat = roomData_.getPlayerInfoByUserId(userId);
    if (previousSeat && previousSeat->seatNumber != seatNumber) removePlayer(userId);
    const SeatRecord* occupant = roomData_.getPlayerInfo(seatNumber);
    if (occupant && occupant->userId != userId) removePlayer(occupant->userId);
    SeatRecord* seat = roomData_.giveSeatToPlayer(seatNumber, userId);
    if (!seat) continue;
    seat->nickName = player["nick"].toText();
    seat->figureId = int(player["headId"].toInt());
  }
  if (roomData_.fieldViewFor(0).isUpsideDown() == wasUpsideDown) return;
  const auto* room = dynamic_cast<Room*>(getCurrentView());
  const bool hadReceivedState = room && !room->awaitsState();
  renewPlayView();
  if (hadReceivedState) cmd("kvor_sync");  // the new view needs the state of the room
}

void KelporaPlaySceneController::removePlayer(int64_t userId) {
  const SeatRecord* seat = roomData_.getPlayerInfoByUserId(userId);
  if (!seat) return;
  const int seatNumber = seat->seatNumber;
  roomData_.removePlayerInfo(seatNumber);
  if (auto* room = dynamic_cast<Room*>(getCurrentView())) room->playerLeft(seatNumber);
}

// --- After a reconnect the server sends everything again ---

void KelporaPlaySceneController::onReconnected() {
  for (const SeatRecord& seat : roomData_.seats) removePlayer(seat.userId);
  roomData_.bounty->end();
}

void KelporaPlaySceneController::onRoomEntered(bool isReconnected) {
  if (!isReconnected) return;
  renewPlayView();
  closeAllPopup();
  hall().open("showPrivilegeGold");  // the new login may have added gold
}

REGISTER_CONTROLLER(Kelpora::kId, VQSceneDef::ID_PLAY, KelporaPlaySceneController);
