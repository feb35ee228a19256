// The controller of a fishing room. It owns the RoomData, which exists before the Room and outlives
// it.
#pragma once

#include "module/game/ui/controller/PlaySceneController.h"
#include "module/kelpora/script/room/RoomData.h"

class KelporaPlaySceneController : public PlaySceneController {
 public:
  explicit KelporaPlaySceneController(const Value& params);

  RoomData& getGameData() override { return roomData_; }
  void handleMsg(const Message& message) override;
  void onDestory() override;

 protected:
  Ref<VQMatchView> getMatchView(int viewId) override;
  std::vector<std::function<void()>> loadingSteps() override;
  void onRoomEntered(bool isReconnected) override;
  void onReconnected() override;

 private:
  void seatPlayers(const Value& players);
  void removePlayer(int64_t userId);

  RoomData roomData_;
};
