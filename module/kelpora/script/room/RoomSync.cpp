// Synchronizes the room's clock with the server, and leaves the room if the server stops replying.
#include <algorithm>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/draw/Sprite.h"
#include "module/game/controller/KeepAlive.h"
#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/Units.h"
#include "module/sdk/pb/Cmd.h"

namespace {

class RoomSync : public Node {
 public:
  explicit RoomSync(Room& room) : room_(room) {
    setPosition(640, 130);
    requestClock();
    // If the state was sent before this room was created, it is lost. So request it again.
    performWithDelay(
        [this] {
          if (room_.awaitsState()) cmd("kvor_sync");
        },
        kStateTimeout);
    schedule([this] { retry(); }, kRetryInterval);
  }

  void onReply(const Value& time) {
    // After a long silence this may be the reply to the oldest request.
    const double sentAt = std::min(std::exchange(oldestRequestAt_, 0), pbManager().requestTime());
    removeAllChildren();
    room_.clock.sync(time, steadySeconds() - sentAt);
    if (firstRequests_ == kFirstRequests) return;
    ++firstRequests_;  // the first requests follow immediately, until the clock is right
    requestClock();
  }

 private:
  static constexpr int kFirstRequests = 5;
  static constexpr double kStateTimeout = 1, kRetryInterval = 4, kPoorConnectionSeconds = 6;

  void requestClock() {
    const double now = steadySeconds();
    if (!oldestRequestAt_) oldestRequestAt_ = now;
    if (now - oldestRequestAt_ > kPoorConnectionSeconds && getChildren().empty())
      addChild(make<Sprite>("game/netPoor.png"));
    cmd("kvor_cur_strp");
  }
  // Repeats the request for the room's state until the server sends it. Then does the same for the
  // player's seat, which the server may have cleared after a lost connection. Without either the
  // player can do nothing, so he leaves the room after a few attempts.
  void retry() {
    constexpr int kMaxRetries = 4;
    const bool isSeated = room_.ownSeat() && room_.ownSeat()->entered;
    int& unansweredRequests = room_.roomData.unansweredRequests;
    if (!keepAlive().isLogin() || (isSeated && !room_.awaitsState()))
      unansweredRequests = 0;
    else if (unansweredRequests++ == kMaxRetries)
      return leave();
    else if (room_.awaitsState())
      cmd("kvor_sync");
    else
      room_.requestSeat();
    requestClock();
  }

  void leave() {
    logWarn("left the room: the server sent no %s", missing().c_str());
    roomEntry().leaveNow(RoomEntry::kBusy);
  }
  std::string missing() const {
    if (room_.awaitsState()) return "KVOR_INIT_GAME_ACKC after KVOR_SYNC_REQC";
    if (room_.ownSeat()) return textf("seat %d in KVOR_PLAYER_INFO_ACKC", room_.ownSeat()->seat);
    return "seat for player " + std::to_string(data().player.getPlayerId()) +
           " in ADD_GAME_PLAYER_INFO_ACKC";
  }

  Room& room_;
  double oldestRequestAt_ = 0;  // time of the oldest request without a reply; 0 if there is none
  int firstRequests_ = 0;
};

REGISTER_ROOM_PART(RoomSync, RoomLayer::Front);

const bool steps = Room::addHandlers({
    {"kvor_cur_strp",
     [](Room& room, const Value& reply) {
       room.part<RoomSync>()->onReply(reply["curStep"]);
       if (reply.has("couponZoneTime"))
         data().player.setGrow(Grow::COUPON_ZONE_TIME_ID, reply["couponZoneTime"].toInt());
     }},
    // The program was in the background while the room went on. This requests its current state.
    {"forground",
     [](Room& room, const Value&) {
       room.clear();
       cmd("kvor_cur_strp");
       cmd("kvor_sync");
     }},
});

}  // namespace
