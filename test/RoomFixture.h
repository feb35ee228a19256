// Fixture with a fishing room that needs no server. Each call of openRoomAt() creates the room as
// the player in that seat sees it. All these rooms run in one program, frame by frame together, and
// get the same messages.
//   Room& below = openRoomAt(0), &above = openRoomAt(2);
//   serverSends("kvor_create_fish", {{"fishId", …}, …});
//   runFor(1);
#pragma once

#include "module/game/data/ProjectConfig.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/controller/KelporaPlaySceneController.h"
#include "module/kelpora/script/room/Room.h"
#include "test/StoreFixture.h"

class RoomFixture : public StoreFixture {
 protected:
  static constexpr int64_t kGold = 100'000;

  RoomFixture() {
    const auto* package = ProjectConfig::find(Kelpora::kId);
    game_ = package->make(package->def);
    game_->begin();
    director().replaceScene(scene_);
    director().step(0);
  }
  ~RoomFixture() override {
    views_.clear();
    director().endScenes();
  }

  static int64_t playerAt(int seat) { return 1000 + seat; }

  // Creates the room as seen from this seat. All four seats are taken, and the room's clock is at
  // 100 s.
  Room& openRoomAt(int seat, int zone = 1) {
    auto controller =
        make<KelporaPlaySceneController>(Value{{"gameId", Kelpora::kId}, {"zoneId", zone}});
    Value people = Value::list(), players = Value::list();
    for (int number = 0; number < 4; ++number) {
      people.push({{"seat", number}, {"playerId", playerAt(number)}, {"nick", "player"}});
      players.push({{"seat", number}, {"gold", kGold}, {"cannonLevel", 10}, {"cannonPower", 1}});
    }
    controller->getGameData().userId = playerAt(seat);
    controller->handleMsg({.name = "add_game_player_info", .data = {{"playerInfoList", people}}});
    auto room = make<Room>(*controller);
    scene_->addChild(room);
    views_.push_back({controller, room});
    room->handleMsg({.name = "kvor_init_game", .data = {{"curTime", 100'000}}});
    room->handleMsg({.name = "kvor_player_info", .data = {{"players", players}}});
    return *room;
  }

  // Removes all rooms, even while something is going on in them.
  void leave() {
    scene_->removeAllChildren();
    views_.clear();
  }

  // Passes a server message to all rooms.
  void serverSends(const std::string& name, const Value& record = Value::record()) {
    for (const View& view : views_) view.room->handleMsg({.name = name, .data = record});
  }

 private:
  struct View {
    Ref<KelporaPlaySceneController> controller;
    Ref<Room> room;
  };

  Ref<GameApp> game_;
  Ref<Scene> scene_ = make<Scene>();
  std::vector<View> views_;
};
