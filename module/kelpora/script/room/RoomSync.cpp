// Synchronizes the room's clock with the server, and leaves the room if the server stops replying.
#include <algorithm>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/node/Sprite.h"
#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/Units.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/pb/KeepAlive.h"

namespace {

class RoomSync : public Node {
 public:
  explicit RoomSync(Room& room) : room_(room) {
    setPosition(640, 130);
    requestServerTime();
    // If the state was sent before this room was created, it is lost. So request it again.
    performWithDelay(
        [this] {
          if (room_.awaitsState()) cmd("kvor_sync");
        },
        kStateTimeout);
    schedule([this] { repeatRequestsOrLeave(); }, kRetryInterval);
  }

  void handleServerTime(const Value& serverMillis) {
    // After a long silence this may be the reply to the oldest request. The replies after it count
    // as very old, since oldestRequestAt_ is 0 then. So they don't set the clock back.
    const double sentAt = std::min(std::exchange(oldestRequestAt_, 0), pbManager().requestSentAt());
    removeAllChildren();  // the sign for a poor connection
    room_.clock.sync(serverMillis, steadySeconds() - sentAt);
    if (immediateRequestCount_ == kMaxImmediateRequests) return;
    ++immediateRequestCount_;  // the first requests follow immediately, until the clock is right
    requestServerTime();
  }

 private:
  static constexpr int kMaxImmediateRequests = 5;
  static constexpr double kStateTimeout = 1, kRetryInterval = 4, kPoorConnectionSeconds = 6;

  void requestServerTime() {
    const double now = steadySeconds();
    if (!oldestRequestAt_) oldestRequestAt_ = now;
    if (now - oldestRequestAt_ > kPoorConnectionSeconds && getChildren().empty())
      addChild(make<Sprite>("game/netPoor.png"));
    cmd("kvor_cur_strp");
  }
  // Repeats the request for the room's state until the server sends it. Then does the same for the
  // player's seat, which the server may have cleared after a lost connection. Without either the
  // player can do nothing, so he leaves the room after a few attempts.
  void repeatRequestsOrLeave() {
    constexpr int kMaxRetries = 4;
    const bool isSeated = room_.ownSeat() && room_.ownSeat()->hasFullRecord;
    int& unansweredRequestCount = room_.roomData.unansweredRequestCount;
    if (!keepAlive().isLogin() || (isSeated && !room_.awaitsState()))
      unansweredRequestCount = 0;
    else if (unansweredRequestCount++ == kMaxRetries)
      return leave();
    else if (room_.awaitsState())
      cmd("kvor_sync");
    else
      room_.requestOwnSeat();
    requestServerTime();
  }

  void leave() {
    logWarn("left the room: the server sent no %s", missingReplyText().c_str());
    roomEntry().leaveNow(RoomEntry::kBusyText);
  }
  std::string missingReplyText() const {
    if (room_.awaitsState()) return "KVOR_INIT_GAME_ACKC after KVOR_SYNC_REQC";
    if (room_.ownSeat())
      return textf("seat %d in KVOR_PLAYER_INFO_ACKC", room_.ownSeat()->seatNumber);
    return "seat for player " + std::to_string(data().player.getPlayerId()) +
           " in ADD_GAME_PLAYER_INFO_ACKC";
  }

  Room& room_;
  double oldestRequestAt_ = 0;  // time of the oldest request without a reply; 0 if there is none
  int immediateRequestCount_ = 0;
};

REGISTER_ROOM_PART(RoomSync, RoomLayer::Front);

const bool areHandlersAdded = Room::addHandlers({
    {"kvor_cur_strp",
     [](Room& room, const Value& reply) {
       room.part<RoomSync>()->handleServerTime(reply["curStep"]);
       if (reply.has("couponZoneTime"))
         data().player.setGrow(Grow::COUPON_ZONE_TIME_ID, reply["couponZoneTime"].toInt());
     }},
    // The program was in the background while the room went on. This requests its current state.
    {"forground",
     [](Room& room, const Value&) {
       room.clearAndAwaitState();
       cmd("kvor_cur_strp");
       cmd("kvor_sync");
     }},
});

}  // namespace
