// Fixture with a fishing room that needs no server. Each call of openRoomFromSeat() creates the
// room as the player in that seat sees it. All these rooms run in one program, frame by frame
// together, and get the same messages.
//   Room& below = openRoomFromSeat(0), &above = openRoomFromSeat(2);
//   sendToRooms("kvor_create_fish", {{"fishId", …}, …});
//   runFor(1);
#pragma once

#include "module/game/data/ProjectConfig.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/room/KelporaPlaySceneController.h"
#include "module/kelpora/script/room/Room.h"
#include "test/StoreFixture.h"

class RoomFixture : public StoreFixture {
 protected:
  static constexpr int64_t kStartGold = 100'000;

  RoomFixture() {
    const auto* registeredGame = ProjectConfig::find(Kelpora::kId);
    game_ = registeredGame->createApp(registeredGame->def);
    game_->createMessageManagers();
    director().replaceScene(scene_);
    director().step(0);
  }
  ~RoomFixture() override {
    openRooms_.clear();
    director().endScenes();
  }

  static int64_t playerIdAtSeat(int seat) { return 1000 + seat; }

  // Creates the room as seen from this seat. All four seats are taken, and the room's clock is at
  // 100 s.
  Room& openRoomFromSeat(int seat, int zone = 1) {
    auto controller =
        make<KelporaPlaySceneController>(Value{{"gameId", Kelpora::kId}, {"zoneId", zone}});
    Value profiles = Value::list(), playerStates = Value::list();
    for (int seatNumber = 0; seatNumber < 4; ++seatNumber) {
      profiles.push(
          {{"seat", seatNumber}, {"playerId", playerIdAtSeat(seatNumber)}, {"nick", "player"}});
      playerStates.push(
          {{"seat", seatNumber}, {"gold", kStartGold}, {"cannonLevel", 10}, {"cannonPower", 1}});
    }
    controller->getGameData().ownUserId = playerIdAtSeat(seat);
    controller->handleMsg({.name = "add_game_player_info", .data = {{"playerInfoList", profiles}}});
    auto room = make<Room>(*controller);
    scene_->addChild(room);
    openRooms_.push_back({controller, room});
    room->handleMsg({.name = "kvor_init_game", .data = {{"curTime", 100'000}}});
    room->handleMsg({.name = "kvor_player_info", .data = {{"players", playerStates}}});
    return *room;
  }

  // Removes all rooms, even while something is going on in them.
  void removeRooms() {
    scene_->removeAllChildren();
    openRooms_.clear();
  }

  // Passes a server message to all rooms.
  void sendToRooms(const std::string& name, const Value& record = Value::record()) {
    for (const OpenRoom& openRoom : openRooms_)
      openRoom.room->handleMsg({.name = name, .data = record});
  }

 private:
  struct OpenRoom {
    Ref<KelporaPlaySceneController> controller;
    Ref<Room> room;
  };

  Ref<GameApp> game_;
  Ref<Scene> scene_ = make<Scene>();
  std::vector<OpenRoom> openRooms_;
};
